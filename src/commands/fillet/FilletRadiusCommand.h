/*
 * Declares a fillet command that joins with an arc and can build default quick actions without an
 * instance.
 */
#pragma once

#include "commands/base/FilletCommand.h"

namespace vardel {

// Used by reference alone here, so the full type is left to the .cpp.
class Units;

// Rounds the corner.
class FilletRadiusCommand final : public FilletCommand
{
public:
    FilletRadiusCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;
    static std::vector<QuickAction> createDefaultQuickActions(const Units &units);

    QString quickActionDescription() const override;

protected:
    std::optional<ElementPtr> join(Element &first, Point at1, Element &second, Point at2) const override;
};

} // namespace vardel
