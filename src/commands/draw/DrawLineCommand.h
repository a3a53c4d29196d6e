/*
 * Declares a line command whose number of picks depends on its mode. maxSteps follows the mode and
 * isComplete compares with it, so a single pick completes the line in the angle mode and is half
 * the input in the other two.
 */
#pragma once

#include "commands/base/DrawCommand.h"

namespace vardel {

// The order counts: the values are stored as numbers in the lineMode setting and serve as bit
// positions in the masks of the input rows. A new mode belongs at the end.
enum class LineMode { OnePointAngle, OnePointPerpendicular, TwoPoint };

// A line between two points, or of a given length: at an angle, or square to another line.
class DrawLineCommand final : public DrawCommand
{
public:
    DrawLineCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return lineMode() == LineMode::OnePointAngle ? 1 : 2; }
    ElementPtr previewElement() const override;
    QString quickActionDescription() const override;

protected:
    ElementTypes elementTypes() const override;
    bool isSnapping() const override;
    bool showsFreePoint() const override { return true; }
    Input nextInput() const override;
    QString nextHint() const override;
    bool isComplete(const DesignElementList &picks) const override { return picks.size() == maxSteps(); }
    ElementList make(const DesignElementList &picks) const override;
    QString refusal(const DesignElementList &picks) const override;
    // updateVisualAidInfo reads the first pick, so there must be one.
    bool canShowVisualAids() const override { return !_selectedElements.isEmpty(); }
    void updateVisualAidInfo() override;
    void onSettingSet(const QString &key) override;
    LogProperties parameters() const override
    {
        return buildParameterList("point", selectionPointElementsList());
    }

private:
    LineMode lineMode() const;
};

} // namespace vardel
