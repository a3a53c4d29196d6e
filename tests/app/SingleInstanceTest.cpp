#include "app/platform/SingleInstance.h"

#include <QTemporaryDir>
#include <QtTest>
#include <gtest/gtest.h>
#include <thread>

namespace vardel {

TEST(SingleInstanceTest, ALaterStartHandsItsFilesOver)
{
    QTemporaryDir folder, other;
    SingleInstance first(folder.path());
    ASSERT_EQ(first.start({}), SingleInstance::First);
    EXPECT_EQ(SingleInstance(other.path()).start({}), SingleInstance::First);

    QSignalSpy startedAgain(&first, &SingleInstance::startedAgain);
    QByteArray token; // with which the window may come to the front
    QObject::connect(&first, &SingleInstance::startedAgain, [&] { token = qgetenv("XDG_ACTIVATION_TOKEN"); });
    auto outcome = SingleInstance::First;
    std::thread second([&] {
        outcome = SingleInstance(folder.path()).start({"/jobs/kitchen.dxf", "sink.dxf"}, "tap");
    });
    EXPECT_TRUE(startedAgain.wait(kPatience));
    second.join();
    EXPECT_EQ(outcome, SingleInstance::HandedOver);
    EXPECT_EQ(token, "tap");
    EXPECT_EQ(
        startedAgain.value(0).value(0).toStringList(),
        QStringList({"/jobs/kitchen.dxf", QDir::current().absoluteFilePath("sink.dxf")}));
    EXPECT_EQ(SingleInstance("/dev/null/t").start({}), SingleInstance::NoFolder);
}

} // namespace vardel
