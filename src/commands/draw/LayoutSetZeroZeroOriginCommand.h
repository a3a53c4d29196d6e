#pragma once

#include "commands/base/DrawCommand.h"
#include "model/entities/PagePlace.h"

namespace vardel {

// Moves the whole page so that a chosen point becomes its origin.
class LayoutSetZeroZeroOriginCommand final : public DrawCommand
{
public:
    LayoutSetZeroZeroOriginCommand(SessionContext &session, const CommandRow &row);
    static const CommandRow kRow;

    void executeCommand(bool) override;
    void undo() override;
    void redo() override;

protected:
    ElementTypes elementTypes() const override { return filter::kSetOrigin; }
    Input nextInput() const override { return Input::SnapPoint; }
    bool isComplete(const DesignElementList &picks) const override { return picks.size() == 1; }
    ElementList make(const DesignElementList &picks) const override; // the mark of the new origin

private:
    void moveBack(Point shift);

    Point _shift;
    PagePlace _place; // of the page before, or after the command while that is undone
};

} // namespace vardel
