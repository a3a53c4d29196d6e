#pragma once

#include "commands/base/OffsetCommand.h"

namespace vardel {

// Turns a line about its other end by moving this one sideways, or moves a reference point.
class OffsetPointCommand final : public OffsetCommand
{
public:
    OffsetPointCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    QString quickActionDescription() const override;

protected:
    void onSnapPointSelected(const HitResult &hit, const HitRequest &request) override;
    void pick(const HitResult &hit) override;
    bool offsetElements(const ElementList &elements, Point toward, float distance) override;
};

} // namespace vardel
