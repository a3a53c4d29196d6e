#pragma once

#include "commands/base/SetCommand.h"

namespace vardel {

// Copies the set onto this page or another one. The copies are the next set, ready to be moved.
class MultiPasteToPageCommand final : public SetCommand
{
public:
    MultiPasteToPageCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    void onPagePointClicked(Point point) override;
    void executeCommand(bool) override;

protected:
    void updateInputRequirementAndHint() override;
    void onSettingSet(const QString &) override { updateInputRequirementAndHint(); }
    LogProperties parameters() const override;

private:
    bool isHere() const { return getSetting<bool>("pasteHereMode"); }
    void askForPage();
    void paste(const DrawingContext *source); // onto the page shown
    void place(const ElementList &copies, bool isOnOwnPage) const;

    Point _clicked; // missing when the page was chosen without a tap
    bool _isAsking = false;
};

} // namespace vardel
