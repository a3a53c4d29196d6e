#pragma once

#include "session/DrawingContext.h"
#include "session/TemplatingCommand.h"

namespace vardel {

class EllipseElement;

// Erases the part of a line, an arc or an ellipse between two of its points. Of an ellipse, the third tap
// says which of the two parts.
class EraseLineSegmentCommand final : public TemplatingCommand
{
public:
    EraseLineSegmentCommand(SessionContext &session, const CommandRow &row);
    static const CommandRow kRow;

    int maxSteps() const override { return ellipse() ? 3 : 2; }
    void onPagePointClicked(Point point) override;
    void onPointerMove(Point point, std::chrono::milliseconds) override { look(point, true); }
    void onPointerCancel() override { clearHighlightedElements(); }
    bool isReadyToExecute() const override { return _selectedElements.size() == maxSteps(); }
    void executeCommand(bool shouldContinue) override;
    bool canUndoLastStep() const override { return !_selectedElements.isEmpty(); }
    void undoLastStep() override;

protected:
    void onSnapPointSelected(const HitResult &hit, const HitRequest &request) override;
    void onPagePointSelected(Point point, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    bool canShowVisualAids() const override { return isChoosingSide(); }
    void updateVisualAidInfo() override;
    LogProperties parameters() const override;

private:
    struct Parts {
        ElementList erased, left;
    };

    void look(Point point, bool isMouseMove);
    void showPart(const HitResult &hit);
    FoundElement findTarget(const Element &hit) const;
    FoundElement findTargetBetween(const FoundElement &hit, Point from, Point to) const;
    void cut();
    Parts divide(const EllipseElement &ellipse, Point side) const; // empty when it cannot be divided

    EllipseElement *ellipse() const;
    bool isChoosingSide() const { return ellipse() && _selectedElements.size() == 2; }

    FoundElement _target;
};

} // namespace vardel
