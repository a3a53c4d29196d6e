#pragma once

#include "commands/base/SetCommand.h"
#include "core/Geometry.h"

namespace vardel {

// Moves the set by a length, straight toward the side of it that is tapped.
class MultiOffsetCommand final : public SetCommand
{
public:
    MultiOffsetCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    void onPagePointClicked(Point point) override;

protected:
    bool canShowVisualAids() const override { return !set().empty(); }
    void updateVisualAidInfo() override;
    LogProperties parameters() const override;

private:
    geometry::QuadrantIndicator _direction = geometry::QuadrantIndicator::Undefined;
};

} // namespace vardel
