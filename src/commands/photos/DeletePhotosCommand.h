#pragma once

#include "commands/base/PhotoCommand.h"

namespace vardel {

// Deletes photos in a dialog; what ran before goes on while there are photos left.
class DeletePhotosCommand : public PhotoCommand
{
public:
    using PhotoCommand::PhotoCommand;
    static const CommandRow kRow;

    const PhotoList &selectedPhotos() const { return _selectedPhotos; }
    void selectPhotos(const PhotoList &photos); // an empty list changes nothing
    // The one that was marked up, unless it is deleted
    std::shared_ptr<PhotoContext> photoBefore() const;

    void initializeWithPreviousCommand(DesignCommand *previous) override;
    bool isReadyToExecute() const override { return !_selectedPhotos.empty(); }
    void executeCommand(bool shouldContinue) override;

private:
    QString _previousCommandId;
    PhotoList _selectedPhotos;
    std::shared_ptr<PhotoContext> _photoBefore;
};

} // namespace vardel
