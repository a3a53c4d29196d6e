#pragma once

#include "commands/base/PhotoCommand.h"
#include "model/entities/MarkUp.h"

namespace vardel {

enum class PhotoMarkUpMode { None, Pen, Highlight, Erase, Text, Arrow, Stencil };

// Draws on a photo: each finished mark is one command, and one step to undo. The page reads and changes the
// tools through the settings.
class MarkUpPhotoCommand : public PhotoCommand
{
public:
    using PhotoCommand::PhotoCommand;
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    const std::shared_ptr<PhotoContext> &photoContext() const { return _photo; }
    void selectPhoto(const std::shared_ptr<PhotoContext> &photo) { _photo = photo; }
    void addSerializableMarkUp(const MarkUp &markUp);

    QString name() const override; // of the tool in use, as its icon
    QString icon() const override;
    void initializeWithPreviousCommand(DesignCommand *previous) override;
    bool isReadyToExecute() const override { return _photo && _markUp; }
    void executeCommand(bool shouldContinue) override;
    void undo() override;
    void redo() override;

protected:
    void onSettingSet(const QString &key) override;

private:
    std::shared_ptr<PhotoContext> _photo;
    std::optional<MarkUp> _markUp;
    bool _isErased = false; // by hand, before it was undone
};

} // namespace vardel
