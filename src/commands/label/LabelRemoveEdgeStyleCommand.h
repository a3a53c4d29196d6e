#pragma once

#include "session/TemplatingCommand.h"

namespace vardel {

// Takes all texts off the page that name an edge style, and goes on with the command for texts.
class LabelRemoveEdgeStyleCommand final : public TemplatingCommand
{
public:
    using TemplatingCommand::TemplatingCommand;
    static const CommandRow kRow;

    bool isAutoRun() const override { return true; }
    bool isReadyToExecute() const override { return drawing(); }
    void executeCommand(bool) override;

private:
    void removeLabels(const ElementList &elements, const ElementPtr &container);
};

} // namespace vardel
