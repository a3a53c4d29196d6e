/*
 * Holds the rows of the templating page's bars, flyout and menus as one constant table and gives
 * out a view of it. A row names its place, its icon and either a command to start, a setting to
 * toggle, or nothing but a name. The named ones get their function elsewhere: sawPageActions()
 * supplies it for addSawPages and insertSawPages, together with the rule, so such names have to be
 * the same on both sides. Commands and settings are given as strings, which the compiler doesn't
 * check; a misspelt one still builds.
 */
#include "ui/templating/TemplatingMenus.h"

#include "session/settings/AppSettings.h"
#include "ui/templating/TemplatingPageModel.h"

namespace vardel {

// Serves the row "quick" and the toggles for edge labels, splash labels and automatic best fit. It
// is static, so it stays private to this source and doesn't clash with a function of the same name
// in another one. Rows store its address and not a settings object, which keeps the table
// independent of any page or session.
static SettingsGroup &designer(AppSettings &settings)
{
    return settings.designer;
}

// Serves the remaining toggles of the View menu. The key is not always like the row's name:
// viewReferencePlane toggles "calibrationProjection" and viewCapturedPoints toggles
// "measuredPoints". When a row is renamed, its key has to stay, as it names the value in the
// settings.
static SettingsGroup &drawn(AppSettings &settings)
{
    return settings.designerTemplate;
}

// The table is built on the first call and then kept, so the returned span stays valid until the
// program ends. Two rows are written out field by field because they need more than the helpers
// are given: "quick" is a toggle with an icon, and labelEdge names LabelSegmentMeasurementCommand
// as a further command in its last field. Their values go by position, so a change to the order of
// the fields in ActionRow has to be followed there. A name can stand in two places, as drawLine
// does in "draw" and "menuDraw".
std::span<const ActionRow> templatingMenus()
{
    // The usual rule for the tools in the bars, including captureReposition, which unlike the
    // other capture tools doesn't wait for canMeasure(). The group "capture" is given an empty
    // rule instead of this one. For each other group, the name given to tools() is the place of
    // the tools that belong to it, so "fillet" goes with filletSharp, filletChamfer and
    // filletRadius.
    const OnPage<bool> job = &TemplatingPageModel::hasPage; // that the job's status lets change
    // Used in the menus where the bars use the rule above, so one command can follow two rules:
    // DrawLineCommand goes by hasPage() in the bar "draw" and by isPageReady() in "menuDraw". A
    // change to when a command is offered has to be made in both places.
    const OnPage<bool> page = &TemplatingPageModel::isPageReady;
    // For the commands that work on selected elements. multiSelect itself goes by job instead,
    // since it has to be available while nothing is selected yet. In the Tools menu this rule
    // covers rotate, move, group and reference, and the rows around them go by page.
    const OnPage<bool> selection = &TemplatingPageModel::hasSelection;
    // For the capture tools from captureLine to captureCenterline. They are listed one by one with
    // this rule, so a new tool that measures needs it as well; the rule of the group isn't written
    // into its tools here.
    const OnPage<bool> laser = &TemplatingPageModel::canMeasure;

    // clang-format off
    static const ActionRow table[] = {
        // App bar
        acts("start", "home", "home"),
        acts("start", "check", "fact_check"),
        {"history", "quick", "bolt", nullptr, {}, designer, "uxQuickActions"},
        acts("history", "undo", "undo"),
        acts("history", "redo", "redo"),

        // Page flyout
        acts("addPage", "addBlankPage", "note_add"),
        acts("addPage", "addLaserPage", "laser"),
        acts("addPage", "addDuplicatePage", "content_copy"),
        acts("addPage", "addMirroredPage", "flip"),
        acts("addPage", "addSawPages", "precision_manufacturing"),

        // Action bar
        tools("capture", "laser", "CaptureLineCommand", {}),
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
        acts("view", "bestFit", "fit_screen"),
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
        acts("dropIn", "dropInImportDxf", "upload_file"),
        acts("dropIn", "dropInSavePage", "bookmark_add"),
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
        {"label", "labelEdge", nullptr, "LabelEdgeMeasurementCommand", job, nullptr, nullptr, false,
         "LabelSegmentMeasurementCommand"},
        starts("label", "labelPoints", "LabelPointToPointMeasurementCommand", job),
        starts("label", "labelAngle", "LabelAngleCommand", job),
        starts("label", "labelSequence", "LabelSequenceTextCommand", job),

        // Menus
        acts("menuFile", "savePageDxf", "architecture"),
        acts("menuFile", "savePagePdf", "picture_as_pdf"),
        acts("menuFile", "savePageJpg", "image"),
        acts("menuFile", "savePageExchange", "ios_share"),
        acts("menuFile", "checkPage", "fact_check"),
        first(acts("menuFile", "saveJobPdf", "picture_as_pdf")),
        acts("menuFile", "saveManifest", "list_alt"),
        acts("menuFile", "saveJobZip", "folder_zip"),
        acts("menuFile", "saveJobCollection", "inventory_2"),
        acts("menuFile", "jobProperties", "description"),
        acts("menuFile", "jobDetails", "assignment"),
        acts("menuFile", "checkJob", "rule"),
        first(acts("menuFile", "closeJob", "close")),

        acts("menuEdit", "pageProperties", "edit_note"),
        acts("menuEdit", "combinePages", "merge"),
        acts("menuEdit", "deletePages", "delete"),

        toggles("menuView", "viewAngles", drawn, "angles"),
        toggles("menuView", "viewRadius", drawn, "radius"),
        toggles("menuView", "viewMaxDimensions", drawn, "maxDimensions"),
        toggles("menuView", "viewDimensions", drawn, "dimensions"),
        toggles("menuView", "viewContiguousBreaks", drawn, "contiguousBreaks"),
        toggles("menuView", "viewCapturedPoints", drawn, "measuredPoints"),
        toggles("menuView", "viewDrawingBar", drawn, "drawingBar"),
        toggles("menuView", "viewSummary", drawn, "summaryDetails"),
        toggles("menuView", "viewReferencePlane", drawn, "calibrationProjection"),
        toggles("menuView", "viewOrigin", drawn, "origins"),
        toggles("menuView", "viewEdgeLabels", designer, "edgeStyleLabels"),
        toggles("menuView", "viewSplashLabels", designer, "edgeStyleSplashLabels"),
        toggles("menuView", "viewSnapPoints", drawn, "snapPoints"),
        first(acts("menuView", "viewEdgeStyles", "layers")),
        acts("menuView", "viewBestFit", "fit_screen"),
        toggles("menuView", "viewAutoBestFit", designer, "autoBestFitMode"),

        acts("menuInsert", "insertLaserPage", "laser"),
        acts("menuInsert", "insertLevelledPage", "laser"),
        starts("menuInsert", "insertDropIn", "DropInAddCommand", page),
        first(acts("menuInsert", "insertBlankPage", "note_add")),
        acts("menuInsert", "insertDuplicatePage", "content_copy"),
        acts("menuInsert", "insertMirroredPage", "flip"),
        first(acts("menuInsert", "insertFromDxf", "upload_file")),
        acts("menuInsert", "insertFromFile", "file_open"),
        acts("menuInsert", "insertFromJob", "library_add"),
        acts("menuInsert", "insertSawPages", "precision_manufacturing"),

        starts("menuDraw", "drawOrigin", "LayoutSetZeroZeroOriginCommand", page),
        starts("menuDraw", "drawAngle", "LabelAngleCommand", page),
        starts("menuDraw", "drawText", "LabelTextCommand", page),
        starts("menuDraw", "drawReference", "DrawReferencePointCommand", page),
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

        acts("menuPrint", "printCountertopLabels", "qr_code_2"),
        acts("menuPrint", "printBacksplashLabels", "qr_code_2"),
        acts("menuPrint", "saveShopSheet", "receipt_long"),
    };
    // clang-format on
    return table;
}

} // namespace vardel
