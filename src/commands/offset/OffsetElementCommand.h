#pragma once

#include "commands/base/OffsetCommand.h"

namespace vardel {

// Offsets one element. Round ones and sinks grow or shrink instead of moving.
class OffsetElementCommand final : public OffsetCommand
{
public:
    OffsetElementCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;
    static std::vector<QuickAction> createDefaultQuickActions(const Units &units);

    QString quickActionDescription() const override;

protected:
    void pick(const HitResult &hit) override;
    bool offsetElements(const ElementList &elements, Point toward, float distance) override;
};

} // namespace vardel
