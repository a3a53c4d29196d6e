#pragma once

#include "commands/base/DrawCommand.h"

namespace vardel {

enum class ArcMode { TwoPointClockwise, TwoPointCounterclockwise, ThreePoint };

// An arc through three points, or of a given radius between two, on the side of a third.
class DrawArcCommand final : public DrawCommand
{
public:
    DrawArcCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return 3; }
    QString quickActionDescription() const override;

protected:
    Input nextInput() const override;
    QString nextHint() const override;
    bool isComplete(const DesignElementList &picks) const override { return picks.size() == 3; }
    ElementList make(const DesignElementList &picks) const override;
    QString refusal(const DesignElementList &picks) const override;
    bool canShowVisualAids() const override;
    void updateVisualAidInfo() override;
    void onSettingSet(const QString &key) override;
    LogProperties parameters() const override;

private:
    ArcMode arcMode() const;
    bool isTooFarApart(const DesignElementList &picks) const; // for the radius
};

} // namespace vardel
