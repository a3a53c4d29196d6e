/*
 * Checks that a later start on the same folder hands its files to the program already running
 * there, and that a dead program's lock doesn't keep a new one out. Both ends of the exchange live
 * in one process, so the second start runs on a thread of its own while the first one's event loop
 * turns in wait().
 */
#include "app/platform/SingleInstance.h"

#include <QTemporaryDir>
#include <QtTest>
#include <gtest/gtest.h>
#include <thread>

namespace vardel {

// The parameter tells whether /tmp was cleared since the first program began, or the lasting folder has gone.
class HandingOver : public testing::TestWithParam<bool>
{
};
INSTANTIATE_TEST_SUITE_P(, HandingOver, testing::Bool());

TEST_P(HandingOver, ALaterStartHandsItsFilesOver)
{
    QTemporaryDir folder, other, lasting;
    const QString place = lasting.path() + '/';
    SingleInstance first(folder.path(), place);
    ASSERT_EQ(first.start({}), SingleInstance::First);
    // Sockets are listed only with QDir::System. The same name exists in the temporary folder, so
    // either of the two can be removed.
    const QString name = QDir(place).entryList(QDir::System).value(0);
    EXPECT_TRUE(QFile::remove((GetParam() ? QDir::tempPath() + '/' : place) + name));
    EXPECT_EQ(SingleInstance(other.path()).start({}), SingleInstance::First);

    QSignalSpy startedAgain(&first, &SingleInstance::startedAgain);
    QByteArray token; // with which the window may come to the front
    QObject::connect(&first, &SingleInstance::startedAgain, [&] { token = qgetenv("XDG_ACTIVATION_TOKEN"); });
    auto outcome = SingleInstance::First;
    std::thread second([&] {
        outcome = SingleInstance(folder.path(), place).start({"/jobs/kitchen.dxf", "sink.dxf"}, "tap");
    });
    EXPECT_TRUE(startedAgain.wait(kPatience));
    second.join();
    EXPECT_EQ(outcome, SingleInstance::HandedOver);
    EXPECT_EQ(token, "tap");
    EXPECT_EQ(
        startedAgain.value(0).value(0).toStringList(),
        QStringList({"/jobs/kitchen.dxf", QDir::current().absoluteFilePath("sink.dxf")}));
    // /dev/null is no folder, so nothing can be created below it.
    EXPECT_EQ(SingleInstance("/dev/null/t").start({}), SingleInstance::NoFolder);
}

TEST(SingleInstanceTest, TheLockThatADeadProgramLeftOnAnotherComputerFalls)
{
    QTemporaryDir folder;
    QFile left(folder.filePath("Vardel.lock"));
    ASSERT_TRUE(left.open(QFile::WriteOnly));
    left.write("1\nvardel\nworkshop\n0123456789abcdef0123456789abcdef\n\n");
    // Written out before the time is set, as a later write would make the file new again.
    left.flush();
    ASSERT_TRUE(left.setFileTime(QDateTime::currentDateTime().addDays(-1), QFile::FileModificationTime));
    left.close();
    SingleInstance first(folder.path());
    EXPECT_EQ(first.start({}), SingleInstance::First);
    // After 10 ms the lock is older than the 1 ms allowed below, so its age alone would let it
    // fall.
    QThread::msleep(10);
    QLockFile second(left.fileName());
    second.setStaleLockTime(1);
    EXPECT_FALSE(second.tryLock()) << "a living one keeps it";
}

} // namespace vardel
