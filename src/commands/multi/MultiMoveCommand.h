#pragma once

#include "commands/base/SetCommand.h"

namespace vardel {

// Moves the set: it follows a drag anywhere on the page, or one of its points goes to a point beside it.
class MultiMoveCommand final : public SetCommand
{
public:
    MultiMoveCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return isByPoints() ? 2 : 1; }
    void onPagePointClicked(Point point) override;
    bool isPointerInteractionEnabled() const override { return !isByPoints(); }
    void onPointerDown(Point point, const HitResult *) override;
    void onPointerMove(Point point, std::chrono::milliseconds) override;
    void onPointerUp(Point point, std::chrono::milliseconds) override;
    void onPointerCancel() override;
    bool canUndoLastStep() const override { return isByPoints() && _from.isValid(); }
    void undoLastStep() override;
    void preview(DisplayList &list) const override;

protected:
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    void onSnapPointSelected(const HitResult &hit, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    void onSettingSet(const QString &key) override;
    LogProperties parameters() const override;

private:
    bool isByPoints() const;
    void look(Point point, bool isMouseMove);
    void startOver();
    void moveTo(Point point);

    Point _from, _to; // where the drag began, or the point of the set that was picked
    ElementList _dragged; // copies that follow the pointer
};

} // namespace vardel
