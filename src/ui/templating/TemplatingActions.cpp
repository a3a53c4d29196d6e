// What the menus and bars of the templating page offer: one table, and how its rows follow the page.
#include "core/TextOf.h"
#include "session/DesignCommand.h"
#include "session/DrawingContext.h"
#include "session/Services.h"
#include "session/SessionContext.h"
#include "session/settings/AppSettings.h"
#include "ui/templating/TemplatingPageModel.h"

namespace vardel {

using Page = TemplatingPageModel;

// A row acts in one of three ways, by run, by setting or by command, and trigger() looks for them
// in that order. A row with none of them counts as not built. The helpers below fill the fields by
// position, so a field added or moved in the middle shifts their values; add new ones at the end.
struct ActionRow {
    const char *place, *name; // place: the menu or bar
    const char *icon = nullptr; // null: the command's own
    const char *command = nullptr; // starts it
    SettingsGroup &(*settings)(AppSettings &) = nullptr;
    const char *setting = nullptr; // toggles it
    void (Page::*run)() = nullptr; // does something else
    bool (Page::*isEnabled)() const = nullptr; // null: always
    bool (Page::*isVisible)() const = nullptr;
    const char *(Page::*text)() const = nullptr; // key of a text that changes
    bool startsGroup = false; // in its menu
};

namespace {

using Rule = bool (Page::*)() const;

// For rows that call a method of the page. Without a rule the action is enabled and visible at all
// times.
constexpr ActionRow acts(
    const char *place, const char *name, const char *icon, void (Page::*run)(), Rule isEnabled = nullptr,
    Rule isVisible = nullptr)
{
    // The three nulls stand for command, settings and setting, which such a row leaves empty.
    return {place, name, icon, nullptr, nullptr, nullptr, run, isEnabled, isVisible};
}

// The icon stays null, so updateActions() takes the one of the command with this name.
constexpr ActionRow starts(const char *place, const char *name, const char *command, Rule isEnabled)
{
    return {place, name, nullptr, command, nullptr, nullptr, nullptr, isEnabled};
}

// A group of tools and the one that it begins with
constexpr ActionRow tools(const char *group, const char *icon, const char *command, Rule isEnabled)
{
    // The group's name is also the place of its tools: the row "draw" belongs to the tools whose
    // place is "draw". updateActions() relies on this to mark the group, so the two have to be
    // renamed together.
    return {"groups", group, icon, command, nullptr, nullptr, nullptr, isEnabled};
}

// Takes a function that picks the settings group instead of the group itself, because the table is
// constant and the settings are known only when a page uses it.
constexpr ActionRow toggles(
    const char *place, const char *name, SettingsGroup &(*settings)(AppSettings &), const char *setting)
{
    return {place, name, "", nullptr, settings, setting};
}

// There, but disabled until it is built
constexpr ActionRow later(const char *place, const char *name, const char *icon)
{
    // Without run, setting and command the row fails the isBuilt test in updateActions(), and that
    // is what disables it. A null rule alone would mean enabled.
    return {place, name, icon};
}

// The first of a group in its menu
constexpr ActionRow first(ActionRow row)
{
    // The row comes by value, so the changed copy is returned and the call can be wrapped round
    // any other helper, also in a constant table.
    row.startsGroup = true;
    return row;
}

// The method returns the key of a text, not the text itself. It takes the place of the key made
// from the row's name, so that undo and redo can change their wording with the state of the page.
constexpr ActionRow named(const char *(Page::*text)() const, ActionRow row)
{
    row.text = text;
    return row;
}

// Goes by the prefix, so "menuDraw" is a menu and "draw" is not. The place of a new bar must not
// begin with "menu", or toolGroup() would pass over its tools.
bool isMenu(const ActionRow &row)
{
    return std::string_view(row.place).starts_with("menu");
}

// Holds for the row "capture" too, which is made by acts() and has no command of its own.
bool isToolGroup(const ActionRow &row)
{
    return std::string_view(row.place) == "groups";
}

// A row stores the address of this function, and it is called with the current settings whenever
// the row is toggled or refreshed.
SettingsGroup &designer(AppSettings &settings)
{
    return settings.designer;
}

// Like designer(), but for another group of settings. A key only means something together with its
// group, so a toggle moved from one to the other needs both changed.
SettingsGroup &drawn(AppSettings &settings)
{
    return settings.designerTemplate;
}

} // namespace

// The table is static, so the span, the row pointers in _actions and the references held by the
// connections stay valid. Order matters: actions() returns the rows of a place as they stand here.
// A name may occur in several places, as drawLine does in "draw" and "menuDraw", and both then
// share one text key.
std::span<const ActionRow> TemplatingPageModel::actionTable()
{
    // These only name the methods. They are called for each row in updateActions(), so the table
    // itself never changes with the page.
    constexpr Rule job = &Page::canTemplate; // the job's status allows it
    constexpr Rule page = &Page::isPageReady;
    constexpr Rule selection = &Page::hasSelection;
    constexpr Rule laser = &Page::canMeasure;

    // clang-format off
    static constexpr ActionRow table[] = {
        // App bar
        acts("start", "home", "home", &Page::goHome),
        later("start", "check", "fact_check"),
        later("history", "quick", "bolt"),
        named(&Page::undoText, acts("history", "undo", "undo", &Page::undo, &Page::canUndo)),
        named(&Page::redoText, acts("history", "redo", "redo", &Page::redo, &Page::canRedo)),

        // Page flyout
        acts("addPage", "addBlankPage", "note_add", &Page::insertBlankPage, job),
        acts("addPage", "addLaserPage", "laser", &Page::insertLaserPage, &Page::canInsertLaserPage),
        acts("addPage", "addDuplicatePage", "content_copy", &Page::insertDuplicatePage, &Page::hasPage),
        acts("addPage", "addMirroredPage", "flip", &Page::insertMirroredPage, &Page::hasPage),
        later("addPage", "addSawPages", "precision_manufacturing"),

        // Action bar
        acts("groups", "capture", "laser", &Page::capture, &Page::canCapture),
        tools("erase", "eraser", "EraseElementCommand", job),
        tools("draw", "design_services", "DrawLineCommand", job),
        tools("measure", "straighten", "MeasureSingleLineCommand", job),
        tools("fillet", "radius", "FilletSharpCommand", job),
        tools("offset", "offElement", "OffsetElementCommand", job),
        tools("extend", "extend", "DrawExtendTrimCommand", job),
        tools("label", "text_fields", "LabelEdgeMeasurementCommand", job),
        tools("edgeStyles", "line_style", "EdgeStyleReviseCommand", job),
        tools("dropIn", "dropin", "DropInAddCommand", job),
        tools("multi", "highlight_alt", "MultiSelectCommand", job),
        acts("view", "bestFit", "fit_screen", &Page::bestFit),
        starts("view", "rotatePage", "RotatePageCommand", job),

        // Tools
        starts("capture", "captureLine", "CaptureLineCommand", laser),
        starts("capture", "captureArc", "CaptureArcCommand", laser),
        starts("capture", "captureReferencePoint", "CaptureReferencePointCommand", laser),
        starts("capture", "captureCircle", "CaptureCircleCommand", laser),
        starts("capture", "captureOpening", "CaptureOpeningCommand", laser),
        starts("capture", "captureCenterline", "CaptureCenterlineCommand", laser),
        starts("capture", "captureReposition", "CaptureRepositionLaserCommand", job),
        starts("draw", "drawRectangle", "DrawRectangleCommand", job),
        starts("draw", "drawEllipse", "DrawEllipseCommand", job),
        starts("draw", "drawLine", "DrawLineCommand", job),
        starts("draw", "drawArc", "DrawArcCommand", job),
        starts("draw", "drawReferencePoint", "DrawReferencePointCommand", job),
        starts("draw", "drawBumpout", "DrawBumpoutCommand", job),
        starts("draw", "drawScribeLine", "DrawScribeLineCommand", job),
        starts("draw", "drawBacksplash", "DrawBacksplashCommand", job),
        starts("draw", "drawNotch", "DrawNotchCommand", job),
        starts("draw", "drawSplitLine", "DrawSplitLineCommand", job),
        starts("draw", "drawSeamLine", "DrawSeamLineCommand", job),
        starts("extend", "extendTrim", "DrawExtendTrimCommand", job),
        starts("fillet", "filletSharp", "FilletSharpCommand", job),
        starts("fillet", "filletChamfer", "FilletChamferCommand", job),
        starts("fillet", "filletRadius", "FilletRadiusCommand", job),
        starts("offset", "offsetPoint", "OffsetPointCommand", job),
        starts("offset", "offsetElement", "OffsetElementCommand", job),
        starts("offset", "offsetEdge", "OffsetEdgeCommand", job),
        starts("offset", "offsetPolygon", "OffsetPolygonCommand", job),
        starts("offset", "offsetShape", "OffsetShapeCommand", job),
        starts("erase", "eraseElement", "EraseElementCommand", job),
        starts("erase", "eraseSegment", "EraseLineSegmentCommand", job),
        starts("erase", "eraseAll", "EraseAllElementsCommand", job),
        starts("dropIn", "dropInAdd", "DropInAddCommand", job),
        later("dropIn", "dropInImportDxf", "upload_file"),
        later("dropIn", "dropInSavePage", "bookmark_add"),
        starts("dropIn", "dropInOrigin", "LayoutSetZeroZeroOriginCommand", job),
        starts("edgeStyles", "edgeStyleRevise", "EdgeStyleReviseCommand", job),
        starts("edgeStyles", "edgeStyleReplace", "EdgeStyleReplaceCommand", job),
        starts("multi", "multiSelect", "MultiSelectCommand", job),
        starts("multi", "multiErase", "MultiEraseCommand", selection),
        starts("multi", "multiOffset", "MultiOffsetCommand", selection),
        starts("multi", "multiMove", "MultiMoveCommand", selection),
        starts("multi", "multiRotate", "MultiRotateCommand", selection),
        starts("multi", "multiRotateToEdge", "MultiRotateToEdgeCommand", selection),
        starts("multi", "multiGroup", "MultiGroupCommand", selection),
        starts("multi", "multiUngroup", "MultiUngroupCommand", selection),
        starts("multi", "multiPaste", "MultiPasteToPageCommand", selection),
        starts("multi", "multiReference", "MultiConvertToReferenceNoteCommand", selection),
        starts("measure", "measureLine", "MeasureSingleLineCommand", job),
        starts("measure", "measureParallel", "MeasureParallelLinesCommand", job),
        starts("measure", "measurePoints", "MeasurePointToPointCommand", job),
        starts("label", "labelText", "LabelTextCommand", job),
        starts("label", "labelEdge", "LabelEdgeMeasurementCommand", job),
        starts("label", "labelPoints", "LabelPointToPointMeasurementCommand", job),
        starts("label", "labelAngle", "LabelAngleCommand", job),
        starts("label", "labelSequence", "LabelSequenceTextCommand", job),

        // Menus
        later("menuFile", "savePageDxf", "architecture"),
        later("menuFile", "savePagePdf", "picture_as_pdf"),
        later("menuFile", "savePageJpg", "image"),
        later("menuFile", "savePageExchange", "ios_share"),
        later("menuFile", "checkPage", "fact_check"),
        first(later("menuFile", "saveJobPdf", "picture_as_pdf")),
        later("menuFile", "saveManifest", "list_alt"),
        later("menuFile", "saveJobZip", "folder_zip"),
        later("menuFile", "saveJobCollection", "inventory_2"),
        later("menuFile", "jobProperties", "description"),
        later("menuFile", "checkJob", "rule"),
        first(acts("menuFile", "closeJob", "close", &Page::goHome)),

        later("menuEdit", "pageProperties", "edit_note"),
        later("menuEdit", "combinePages", "merge"),
        later("menuEdit", "deletePages", "delete"),

        toggles("menuView", "viewAngles", drawn, "angles"),
        toggles("menuView", "viewRadius", drawn, "radius"),
        toggles("menuView", "viewMaxDimensions", drawn, "maxDimensions"),
        toggles("menuView", "viewDimensions", drawn, "dimensions"),
        toggles("menuView", "viewContiguousBreaks", drawn, "contiguousBreaks"),
        toggles("menuView", "viewCapturedPoints", drawn, "measuredPoints"),
        later("menuView", "viewDrawingBar", ""),
        later("menuView", "viewSummary", ""),
        toggles("menuView", "viewReferencePlane", drawn, "calibrationProjection"),
        toggles("menuView", "viewOrigin", drawn, "origins"),
        toggles("menuView", "viewEdgeLabels", designer, "edgeStyleLabels"),
        toggles("menuView", "viewSplashLabels", designer, "edgeStyleSplashLabels"),
        later("menuView", "viewSnapPoints", ""),
        first(later("menuView", "viewEdgeStyles", "layers")),
        acts("menuView", "viewBestFit", "fit_screen", &Page::bestFit),
        toggles("menuView", "viewAutoBestFit", designer, "autoBestFitMode"),

        acts("menuInsert", "insertLaserPage", "laser", &Page::insertLaserPage, &Page::canInsertLaserPage),
        acts("menuInsert", "insertLevelledPage", "laser", &Page::insertLeveledPage, job, &Page::isSelfLeveling),
        starts("menuInsert", "insertDropIn", "DropInAddCommand", page),
        first(acts("menuInsert", "insertBlankPage", "note_add", &Page::insertBlankPage, job)),
        acts("menuInsert", "insertDuplicatePage", "content_copy", &Page::insertDuplicatePage, page),
        acts("menuInsert", "insertMirroredPage", "flip", &Page::insertMirroredPage, page),
        first(later("menuInsert", "insertFromDxf", "upload_file")),
        later("menuInsert", "insertFromFile", "file_open"),
        later("menuInsert", "insertFromJob", "library_add"),
        later("menuInsert", "insertSawPages", "precision_manufacturing"),

        starts("menuDraw", "drawOrigin", "LayoutSetZeroZeroOriginCommand", page),
        starts("menuDraw", "drawAngle", "LabelAngleCommand", page),
        starts("menuDraw", "drawText", "LabelTextCommand", page),
        starts("menuDraw", "drawReferencePoint", "DrawReferencePointCommand", page),
        starts("menuDraw", "drawLine", "DrawLineCommand", page),
        starts("menuDraw", "drawArc", "DrawArcCommand", page),
        starts("menuDraw", "drawEllipse", "DrawEllipseCommand", page),
        starts("menuDraw", "drawRectangle", "DrawRectangleCommand", page),
        starts("menuDraw", "drawScribeLine", "DrawScribeLineCommand", page),
        starts("menuDraw", "drawSeamLine", "DrawSeamLineCommand", page),
        starts("menuDraw", "drawBumpout", "DrawBumpoutCommand", page),
        starts("menuDraw", "drawNotch", "DrawNotchCommand", page),
        starts("menuDraw", "drawBacksplash", "DrawBacksplashCommand", page),

        starts("menuTools", "toolsErase", "EraseElementCommand", page),
        starts("menuTools", "toolsExtendTrim", "DrawExtendTrimCommand", page),
        starts("menuTools", "toolsFillet", "FilletSharpCommand", page),
        starts("menuTools", "toolsOffset", "OffsetElementCommand", page),
        starts("menuTools", "toolsSplitLine", "DrawSplitLineCommand", page),
        starts("menuTools", "toolsSplitShape", "OffsetShapeCommand", page),
        first(starts("menuTools", "toolsFlipVertical", "OffsetFlipVerticalCommand", page)),
        starts("menuTools", "toolsFlipHorizontal", "OffsetFlipHorizontalCommand", page),
        first(starts("menuTools", "toolsRotate", "MultiRotateCommand", selection)),
        starts("menuTools", "toolsMove", "MultiMoveCommand", selection),
        starts("menuTools", "toolsGroup", "MultiGroupCommand", selection),
        starts("menuTools", "toolsReference", "MultiConvertToReferenceNoteCommand", selection),
        first(starts("menuTools", "toolsReplaceEdgeStyle", "EdgeStyleReplaceCommand", page)),

        later("menuPrint", "printCountertopLabels", "qr_code_2"),
        later("menuPrint", "printBacksplashLabels", "qr_code_2"),
    };
    // clang-format on
    return table;
}

// Makes one action for each row, owned by the page. It adds to _actions without clearing, so a
// second call would double every entry. Text, icon, check mark and enabled state are not set here
// but in updateActions(), which has to follow before the actions show anything useful.
void TemplatingPageModel::makeActions()
{
    for (const ActionRow &row : actionTable()) {
        // Compares the characters and not the pointers, as the two names come from different
        // tables. A row without a command matches nothing and ends up at end().
        const auto command = std::ranges::find_if(_services.commands, [&](const CommandRow &known) {
            return row.command && !qstrcmp(known.type, row.command);
        });
        auto *action = new PageAction(row.name, this);
        // A pointer turned into a bool: just the rows with a setting can be checked by the user.
        // Tools still get isChecked while their command runs.
        action->isCheckable = row.setting;
        action->startsGroup = row.startsGroup;
        // The row is captured by reference, which holds because it lies in the static table. A row
        // built in a local variable would be gone by the time the action is triggered.
        connect(action, &PageAction::triggered, this, [this, &row] { trigger(row); });
        // Keeps a pointer into _services.commands, so that list must not move its elements while
        // the page lives. Null stands both for a row without a command and for a command that
        // isn't registered.
        _actions.push_back({&row, command == _services.commands.end() ? nullptr : &*command, action});
    }
}

// Goes through the actions in table order. A place that no row has gives an empty list.
QList<QObject *> TemplatingPageModel::actions(const QString &place) const
{
    QList<QObject *> actions;
    for (const Action &action : _actions)
        if (place == action.row->place)
            actions << action.action;
    return actions;
}

// The first way to act that the row has is taken, and the others are not looked at.
void TemplatingPageModel::trigger(const ActionRow &row)
{
    // The group "capture" leaves here, so the cancelling further down doesn't apply to it.
    if (row.run)
        return (this->*row.run)();
    // The function picks the group and the string the value in it: viewAngles flips "angles" in
    // designerTemplate.
    if (row.setting)
        return row.settings(_services.settings).toggle(row.setting);
    const auto command = running();
    // A second press on a tool group ends its command. This compares with the group's own command
    // alone: with DrawLineCommand running, pressing "draw" cancels it, but with DrawArcCommand
    // running the same press starts DrawLineCommand. Tools and menu rows never cancel, they ask
    // for their command again.
    if (isToolGroup(row) && command && command->type() == row.command)
        _session->commands.cancelCommand();
    else
        _session->commands.createCommand(row.command, true);
}

// The tools shown are those beside which the running command stands.
QString TemplatingPageModel::toolGroup() const
{
    // There may be no running command, so the pointer is tested before each use.
    const auto command = running();
    // Menu and group rows are passed over because their place isn't the name of a tool group. For
    // DrawLineCommand the group row would otherwise win and give "groups"; so the tool drawLine is
    // found and gives "draw". If two bars had the same command, the earlier row would decide.
    for (const ActionRow &row : actionTable())
        if (command && command->type() == row.command && !isMenu(row) && !isToolGroup(row))
            return row.place;
    // Also reached with a command that only the menus offer, such as OffsetFlipVerticalCommand.
    return {};
}

// Works out the whole state of every action afresh from the page, the settings and the running
// command. Nothing is carried over from the last call, so it can be called as often as one of
// these changes.
void TemplatingPageModel::updateActions()
{
    const auto command = running();
    // Found once ahead of the loop, since toolGroup() walks the table itself.
    const QString group = toolGroup();
    // Here starts is the registered command of the row, or null, and hides the helper function of
    // the same name.
    for (const auto &[row, starts, action] : _actions) {
        PageAction::State state;
        // The row "home" gets the key "Action_home", while "undo" gets whatever key undoText()
        // returns at this moment.
        state.text = textOf(row->text ? (this->*row->text)() : QString("Action_") + row->name);
        // An icon in the row wins, even an empty one, so toggles stay without. Null falls back to
        // the command's icon, and to none if the command isn't registered.
        state.icon = row->icon ? row->icon : starts ? starts->icon : "";
        // Tool groups come first, as they are checked for any of their tools: DrawArcCommand
        // checks "draw" although the group itself starts DrawLineCommand. Next come the settings,
        // which show their stored value. What is left is checked while its own command runs, so
        // the tool and the menu row for one command are checked together.
        state.isChecked = isToolGroup(*row) ? group == row->name
            : row->setting                  ? row->settings(_services.settings).get<bool>(row->setting)
                                            : command && command->type() == row->command;
        // A command counts only if it is registered and has something to make it with. A row with
        // a name that isn't in the list is therefore disabled, whatever its rule says.
        const bool isBuilt = row->run || row->setting || (starts && starts->make);
        // The rule is asked only for a row that is built, and a row without a rule is enabled.
        state.isEnabled = isBuilt && (!row->isEnabled || (this->*row->isEnabled)());
        // Visibility doesn't depend on isBuilt, so unbuilt rows are still seen. Just
        // insertLevelledPage has a rule here and disappears when isSelfLeveling() is false.
        state.isVisible = !row->isVisible || (this->*row->isVisible)();
        action->setState(state);
    }
}

} // namespace vardel
