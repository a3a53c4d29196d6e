#pragma once

#include "commands/base/SetCommand.h"

namespace vardel {

// Chooses the set on which the next command works: a tap adds an element or takes it away, a drag chooses
// anew all that lies within its band.
class MultiSelectCommand final : public SetCommand
{
public:
    MultiSelectCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    void initializeWithPreviousCommand(DesignCommand *) override { } // a new set
    void executeCommand(bool) override { } // the next command does the work
    void onPagePointClicked(Point point) override;
    bool isPointerInteractionEnabled() const override;
    void onPointerDown(Point point, const HitResult *) override;
    void onPointerMove(Point point, std::chrono::milliseconds) override;
    void onPointerUp(Point point, std::chrono::milliseconds) override;
    void onPointerCancel() override;
    void preview(DisplayList &list) const override;

protected:
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    void onSettingSet(const QString &key) override;

private:
    Rect band() const;
    void endDrag();

    Point _from, _to; // corners of the band; missing while there is none
    ElementList _candidates; // for the band
    DesignElementList _before; // chosen when the drag began
};

} // namespace vardel
