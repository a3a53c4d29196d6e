/*
 * Holds the table of entries for the bars and menus of the nesting page, which NestingPageModel
 * hands to its base class when it is built. A row joins a place and an action name with an icon,
 * and where needed with a command, a condition on the page or a setting to switch. Conditions and
 * settings are stored as member pointers and functions, so the table depends on no page and no
 * settings object and one copy serves all pages.
 */
#include "ui/nesting/NestingMenus.h"

#include "session/settings/AppSettings.h"
#include "ui/nesting/NestingPageModel.h"

namespace vardel {

// Rows hold this function and not the group itself, which is found once there are settings to ask.
// A key counts together with its group: edgeStyleLabels, edgeStyleSplashLabels and autoBestFitMode
// belong to this one, and the other switches to the one below.
static SettingsGroup &designer(AppSettings &settings)
{
    return settings.designer;
}

// The row "snap" and the menu entry "viewSnapping" name the same key of this group, so the button
// and the entry share one state.
static SettingsGroup &nesting(AppSettings &settings)
{
    return settings.designerLayout;
}

// The table is static because the span merely points into it; a local array would be gone when the
// caller reads it. It is filled at the first call.
std::span<const ActionRow> nestingMenus()
{
    const OnPage<bool> nest = &NestingPageModel::canNest; // as the job's status lets
    const OnPage<bool> change = &NestingPageModel::canChangeSlabs;
    // Stricter than canNest: the layout must also hold something. On an empty layout pieces can
    // thus be nested, but there is nothing to edit or reset.
    const OnPage<bool> edit = &NestingPageModel::canEdit;
    // Does not ask whether the job may be nested, so by this condition the manifest and the cut
    // sheet can be saved for a locked job too.
    const OnPage<bool> slabs = &NestingPageModel::hasSlabs;

    // clang-format off
    static const ActionRow table[] = {
        // App bar
        acts("start", "home", "home"),
        acts("start", "check", "fact_check"),
        acts("history", "undo", "undo"),
        acts("history", "redo", "redo"),
        acts("addLayout", "addLayout", "add"),

        // Action bar
        tools("nest", "nest", "NestingCommand", nest),
        tools("edit", "open_with", "ShapeEditCommand", edit),
        tools("addSlab", "addSlab", "AddSlabCommand", edit),
        tools("deleteSlab", "deleteSlab", "RemoveSlabCommand", change),
        tools("resetLayout", "restart_alt", "ResetShapesAndSlabForJobCommand", edit),
        {"view", "snap", "magnet", nullptr, {}, nesting, "autoSnapShapeMode"},
        acts("view", "bestFit", "fit_screen"),

        // Tools
        {"edit", "turnShape", "turnShape", "ShapeEditCommand", edit},
        {"edit", "turnToEdge", "rotateToEdge", "RotateShapeToEdgesCommand", change},

        // Menus
        acts("menuFile", "checkNesting", "fact_check"),
        starts("menuFile", "resetAll", "ResetShapesAndSlabForJobCommand", edit),
        {"menuFile", "saveLayoutManifest", "list_alt", nullptr, slabs, nullptr, nullptr, true},
        {"menuFile", "saveCutSheet", "view_stream", nullptr, slabs},
        {"menuFile", "saveManufacturingZip", "folder_zip", nullptr, &NestingPageModel::canManufacture},
        first(acts("menuFile", "jobProperties", "description")),
        acts("menuFile", "jobDetails", "assignment"),
        first(acts("menuFile", "closeJob", "close")),

        acts("menuEdit", "layoutProperties", "edit_note"),
        starts("menuEdit", "moveSlab", "MoveSlabCommand", change),
        starts("menuEdit", "removeSlab", "RemoveSlabCommand", change),
        first(acts("menuEdit", "layoutBestFit", "fit_screen")),

        toggles("menuView", "viewGeometryLayer", nesting, "geometryLayer"),
        toggles("menuView", "viewDimensionLayer", nesting, "dimensionLayer"),
        toggles("menuView", "viewTextLayer", nesting, "textLayer"),
        toggles("menuView", "viewSnapping", nesting, "autoSnapShapeMode"),
        toggles("menuView", "viewSummary", nesting, "summaryDetails"),
        toggles("menuView", "viewLayoutBar", nesting, "layoutBar"),
        toggles("menuView", "viewEdgeLabels", designer, "edgeStyleLabels"),
        toggles("menuView", "viewSplashLabels", designer, "edgeStyleSplashLabels"),
        toggles("menuView", "viewShapeReferences", nesting, "slabShapeReference"),
        toggles("menuView", "viewSeamedTops", nesting, "seamShapeIssues"),
        toggles("menuView", "viewSawColors", nesting, "alphaCamMode"),
        toggles("menuView", "viewAutoBestFit", designer, "autoBestFitMode"),

        starts("menuInsert", "insertPieces", "NestingCommand", nest),
        starts("menuInsert", "insertSlab", "AddSlabCommand", edit),

        acts("menuPrint", "printSlabCountertops", "qr_code_2"),
        acts("menuPrint", "printSlabBacksplashes", "qr_code_2"),
        acts("menuPrint", "printSmallEdges", "qr_code_2"),
        acts("menuPrint", "printRemnants", "qr_code_2"),
    };
    // clang-format on
    return table;
}

} // namespace vardel
