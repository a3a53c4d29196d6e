#pragma once

#include "commands/base/DrawCommand.h"

namespace vardel {

enum class EllipseMode { Ellipse, Circle };

// An ellipse or circle of a given size around a point; on a line it turns to that line's direction.
class DrawEllipseCommand final : public DrawCommand
{
public:
    DrawEllipseCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    QString quickActionDescription() const override;

protected:
    bool isSnapping() const override { return getSetting<bool>("snappingMode"); }
    Input nextInput() const override { return isSnapping() ? Input::PagePointOrSnapPoint : Input::PagePoint; }
    bool isComplete(const DesignElementList &picks) const override { return picks.size() == 1; }
    ElementList make(const DesignElementList &picks) const override;
    QString refusal(const DesignElementList &picks) const override;
    LogProperties parameters() const override
    {
        return buildParameterList("point", selectionPointElementsList());
    }

private:
    bool isCircle() const { return getSetting<EllipseMode>("ellipseMode") == EllipseMode::Circle; }
};

} // namespace vardel
