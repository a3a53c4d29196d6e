/*
 * Declares a fillet command that brings its own settings, row, description and way to join, and
 * leaves the course of the command to FilletCommand.
 */
#pragma once

#include "commands/base/FilletCommand.h"

namespace vardel {

// Cuts the corner off with a line.
class FilletChamferCommand final : public FilletCommand
{
public:
    FilletChamferCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    QString quickActionDescription() const override;

protected:
    std::optional<ElementPtr> join(Element &first, Point at1, Element &second, Point at2) const override;
};

} // namespace vardel
