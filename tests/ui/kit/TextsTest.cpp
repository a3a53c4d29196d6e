#include "core/TextOf.h"

#include <QDirIterator>
#include <QFile>
#include <QRegularExpression>
#include <gtest/gtest.h>

using namespace vardel;

TEST(Texts, EveryKeyInTheSourcesHasAText)
{
    EXPECT_EQ(textOf("Kit_Close").toStdString(), "Close");
    EXPECT_EQ(textOf("Truck 2 laser").toStdString(), "Truck 2 laser") << "what is no key is shown itself";

    static const QRegularExpression use("(?:Texts\\.of|textOf)\\(\"([^\"]+)\"\\)");
    for (QDirIterator it(SOURCE_DIR "/src", {"*.qml", "*.cpp"}, QDir::Files, QDirIterator::Subdirectories);
         it.hasNext();) {
        QFile file(it.next());
        ASSERT_TRUE(file.open(QFile::ReadOnly));
        for (auto uses = use.globalMatch(QString::fromUtf8(file.readAll())); uses.hasNext();) {
            const auto key = uses.next().captured(1);
            EXPECT_NE(textOf(key), key) << file.fileName().toStdString();
        }
    }
}
