/*
 * Compares the tables that menus are built from with the tables of commands, exports, texts and
 * icons, so that an entry added to one and forgotten in another fails here. The first test looks
 * up what each row shows, the second whether each command and export can be reached or is listed
 * as an exception.
 */
#include "ui/designer/ActionTable.h"

#include "commands/CommandTable.h"
#include "core/TextOf.h"
#include "exchange/Exports.h"
#include "ui/kit/Looks.h"
#include "ui/nesting/NestingMenus.h"
#include "ui/photos/PhotosMenus.h"
#include "ui/templating/TemplatingMenus.h"

#include <QFontMetricsF>

using namespace vardel;

TEST(ActionTable, EachEntryHasItsTextAndItsIcon)
{
    const QFontMetricsF icons(QFont("Vardel Symbols", 24));
    // The font joins the letters of a name it knows into one sign as wide as "home"; an unknown
    // name stays a row of letters with another width.
    const auto isIcon = [&icons](const QString &name) { // own, or a name that the font makes one sign of
        return Looks::hasIcon(name) || icons.horizontalAdvance(name) == icons.horizontalAdvance("home");
    };
    for (const auto &menus : {templatingMenus(), nestingMenus(), photosMenus()})
        for (const ActionRow &row : menus) {
            const QString key = QString("Action_") + row.name;
            EXPECT_NE(textOf(key), key);
            EXPECT_TRUE(row.setting || !row.icon || isIcon(row.icon)) << row.name << ": " << row.icon;
        }
    for (const CommandRow &row : commandTable())
        EXPECT_TRUE(isIcon(row.icon)) << row.type << ": " << row.icon;
}

TEST(ActionTable, OffersEachCommandAndExport)
{
    QSet<QString> inMenus, coded;
    for (const auto &menus : {templatingMenus(), nestingMenus(), photosMenus()})
        for (const ActionRow &row : menus)
            inMenus << row.name << row.command << row.otherCommand;
    for (const ActionCode &code : actionCodes())
        coded << code.name;

    // Started by others, or by nobody yet
    const QSet<QString> commandsBeside{
        "CaptureProjectionCommand", "CombinePagesCommand", "LabelRemoveEdgeStyleCommand",
        "OptimizeShapesOnSlabForJobCommand", "OptimizeSlabCommand"};
    // The two truths must differ: a command is in a menu or in the list above, not in both and not
    // in neither, so an outdated exception fails as well.
    for (const CommandRow &row : commandTable())
        EXPECT_NE(inMenus.contains(row.type), commandsBeside.contains(row.type)) << row.type;
    const QSet<QString> exportsBeside{"saveSawFiles", "saveSlabPages"}; // parts of saveManufacturingZip
    for (const Export &each : exports()) {
        EXPECT_NE(inMenus.contains(each.name), exportsBeside.contains(each.name)) << each.name;
        EXPECT_NE(coded.contains(each.name), exportsBeside.contains(each.name))
            << each.name << " needs a line in ExportActions.cpp";
        // textOf gives the key back when there is no text, so exports with a code need a message
        // and the others must have none.
        EXPECT_NE(textOf(QString("Saved_") + each.name).startsWith("Saved_"), coded.contains(each.name))
            << each.name;
    }
}
