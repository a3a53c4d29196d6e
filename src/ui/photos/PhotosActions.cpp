// What one does with the photos of a job
#include "session/DesignCommand.h"
#include "session/SessionContext.h"
#include "ui/designer/ActionTable.h"
#include "ui/photos/PhotosPageModel.h"

namespace vardel {

using Page = PhotosPageModel;

// Not again while it runs: that would end what was begun.
template <const char *Type> static void begin(Page &page)
{
    const auto command = page.running();
    if (page.isOpen() && (!command || command->type() != Type))
        page.session()->commands.createCommand(Type, true);
}

static constexpr char kBrowse[] = "PhotosCommand", kMarkUp[] = "MarkUpPhotoCommand",
                      kImport[] = "ImportPhotosCommand", kDelete[] = "DeletePhotosCommand",
                      kCapture[] = "CapturePhotoCommand";

static void markUp(Page &page)
{
    if (!page.isMarkingUp())
        begin<kBrowse>(page); // which knows the photo selected; an import goes on
    begin<kMarkUp>(page);
}

std::vector<ActionCode> photosActions()
{
    return {
        {"photos", begin<kBrowse>, &Page::isOpen},         {"markUp", markUp, &Page::hasSelection},
        {"importPhotos", begin<kImport>, &Page::isOpen},   {"deletePhotos", begin<kDelete>, &Page::hasPhotos},
        {"capturePhotos", begin<kCapture>, &Page::isOpen},
    };
}

} // namespace vardel
