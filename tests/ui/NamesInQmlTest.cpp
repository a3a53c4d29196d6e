/*
 * Checks that the capitalised names with a member, such as a value of an enumeration, which the
 * QML files read do exist. The sources are searched as text, each name found becomes a small
 * function in one generated component, and that component calls them all and lists those that give
 * undefined or throw.
 */
#include "core/TextFile.h"
#include "support/Paths.h"
#include "ui/PageWindow.h"

#include <QDirIterator>
#include <QRegularExpression>
#include <gtest/gtest.h>

using namespace vardel;

// A misspelt enumeration or member of a singleton is undefined, and QML goes on without a word.
TEST(NamesInQml, OfEnumerationsAndSingletonsAreKnown)
{
    // Comments, imports and quoted texts are removed first, as names in them are not read by the
    // program. The look-ahead leaves out handlers such as Keys.onPressed, which are set and not
    // read.
    static const QRegularExpression noCode("//.*|import .*|\"[^\"\n]*\""),
        use("\\b[A-Z]\\w*\\.(?!on[A-Z])\\w+");
    QStringList readers;
    for (QDirIterator it(projectFile("src/ui"), {"*.qml"}, QDir::Files, QDirIterator::Subdirectories);
         it.hasNext();) {
        const QString code = readTextFile(it.next())->remove(noCode);
        for (auto uses = use.globalMatch(code); uses.hasNext();)
            readers << QString("'%1': () => %1").arg(uses.next().captured());
    }
    readers.removeDuplicates();
    // Without this floor an empty list, as from a moved folder, would pass.
    ASSERT_GT(readers.size(), 300);

    PageWindow around;
    prepareEngine(around.engine);
    QQmlComponent component(&around.engine);
    component.setData(
        R"(import QtQuick; import QtQuick.Shapes; import QtQuick.Templates as T; import QtMultimedia
        import Vardel.Ui
        Item {
            property string unknown
            function isKnown(read) { try { return read() !== undefined } catch (error) { return false } }
            Component.onCompleted: unknown = Object.entries({)"
            + readers.join(',').toUtf8()
            + R"(}).filter(each => !isKnown(each[1])).map(each => each[0]).join(" ")
        })",
        {});
    const std::unique_ptr<QObject> item(component.create());
    ASSERT_TRUE(item) << component.errorString().toStdString();
    EXPECT_EQ(item->property("unknown").toString().toStdString(), "");
}
