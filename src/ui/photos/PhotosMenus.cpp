/*
 * Lays out the photos page as one table of rows: the app bar, the action bar, the menus and the
 * mark-up tools. The action bar's names and command types repeat those in photosActions(), so a
 * renamed one must change in both places.
 */
#include "ui/photos/PhotosMenus.h"

namespace vardel {

// The mark-up tools share one action and one command type and differ just in name and icon.
static ActionRow marksUp(const char *name, const char *icon)
{
    return {"markUp", name, icon, "MarkUpPhotoCommand"};
}

// The span only refers to the table, which is static so that it outlives the call.
std::span<const ActionRow> photosMenus()
{
    // clang-format off
    static const ActionRow table[] = {
        // App bar
        acts("start", "home", "home"),
        acts("history", "undo", "undo"), // always off
        acts("history", "redo", "redo"),

        // Action bar
        tools("photos", "photo_library", "PhotosCommand", {}),
        tools("markUp", "draw", "MarkUpPhotoCommand", {}),
        tools("importPhotos", "add_photo_alternate", "ImportPhotosCommand", {}),
        tools("deletePhotos", "delete", "DeletePhotosCommand", {}),
        tools("capturePhotos", "photo_camera", "CapturePhotoCommand", {}),

        // Menus
        acts("menuFile", "saveJobPdf", "picture_as_pdf"),
        acts("menuFile", "saveManifest", "list_alt"),
        acts("menuFile", "saveJobZip", "folder_zip"),
        acts("menuFile", "saveJobCollection", "inventory_2"),
        first(acts("menuFile", "closeJob", "close")),

        acts("menuJob", "jobDetails", "assignment"),

        acts("menuPrint", "printCountertopLabels", "qr_code_2"),
        acts("menuPrint", "printBacksplashLabels", "qr_code_2"),
        acts("menuPrint", "saveShopSheet", "receipt_long"),

        // Tools
        marksUp("markUpPen", "edit"),
        marksUp("markUpHighlighter", "border_color"),
        marksUp("markUpEraser", "eraser"),
        marksUp("markUpText", "title"),
        marksUp("markUpArrow", "north_east"),
        marksUp("markUpStencil", "category"),
    };
    // clang-format on
    return table;
}

} // namespace vardel
