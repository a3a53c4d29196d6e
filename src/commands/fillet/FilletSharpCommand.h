#pragma once

#include "commands/base/FilletCommand.h"

namespace vardel {

// Lengthens or cuts both to where they meet.
class FilletSharpCommand final : public FilletCommand
{
public:
    FilletSharpCommand(SessionContext &session, const CommandRow &row);
    static const CommandRow kRow;
    static std::vector<QuickAction> createDefaultQuickActions();

    QString quickActionDescription() const override;

protected:
    std::optional<ElementPtr> join(Element &first, Point at1, Element &second, Point at2) const override;
};

} // namespace vardel
