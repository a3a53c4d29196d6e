#pragma once

#include "commands/base/PhotoCommand.h"

#include "storage/Response.h"

#include <QUuid>

namespace vardel {

// Takes photos in the camera dialog, which hands over each one.
class CapturePhotoCommand : public PhotoCommand
{
public:
    using PhotoCommand::PhotoCommand;
    static const CommandRow kRow;

    std::shared_ptr<DrawingContext> assignToDrawing; // the page that the dialog proposes; null: none

    bool isAutoRun() const override { return true; }
    void executeCommand(bool) override { executeAndBrowse(PhotoAction::Capture); }

    // Stores a photo in the background, both images as JPEG.
    void onCapturePhotoFeedToStreamsCompleted(
        const QByteArray &original, const QByteArray &thumbnail, QUuid assignedPageId);
    Response<> stored; // how that ended for the latest one
};

} // namespace vardel
