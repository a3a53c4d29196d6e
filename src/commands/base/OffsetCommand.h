#pragma once

#include "session/DrawingContext.h"
#include "session/TemplatingCommand.h"

namespace vardel {

class EllipseElement;
class Units;

// Sets what was tapped apart by a distance, toward the next tap: itself, or a copy while the original stays.
class OffsetCommand : public TemplatingCommand
{
public:
    int maxSteps() const override { return 2; }
    void onPagePointClicked(Point point) override;
    void onPointerMove(Point point, std::chrono::milliseconds) override { requestHit(_types, point, true); }
    bool isReadyToExecute() const override { return !_picked.empty() && _directionPoint.isValid(); }
    void executeCommand(bool shouldContinue) override;
    bool canUndoLastStep() const override { return !_picked.empty(); }
    void undoLastStep() override;

protected:
    using Input = DesignCommandInputTypes;

    OffsetCommand(SessionContext &session, const CommandRow &row, ElementTypes types, Input pickInput);

    // Moves these, which stand for what was picked, toward the point. False when nothing would remain; they
    // may have changed all the same.
    virtual bool offsetElements(const ElementList &elements, Point toward, float distance) = 0;
    virtual void pick(const HitResult &hit) = 0;
    virtual void tellNoRoom();

    void pickElements(const std::vector<FoundElement> &elements, const HitResult &hit);
    void startOver();
    bool hasOffset() const; // else the user is told

    bool wantsStone() const override { return _pickInput == Input::ElementAndReferenceOnTop; }
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void onPagePointSelected(Point point, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    bool canShowVisualAids() const override { return !_picked.empty(); }
    void updateVisualAidInfo() override;
    void onSettingSet(const QString &) override { updateInputRequirementAndHint(); }
    LogProperties parameters() const override;

private:
    const ElementTypes _types;
    const Input _pickInput;
    std::vector<FoundElement> _picked;
    Point _directionPoint;
};

// Grows or shrinks by the distance all round. False when nothing would remain.
bool offsetEllipse(EllipseElement &ellipse, Point toward, float distance);

// What a quick action with these values is called.
QString describeOffset(
    const char *text, const Units &units, float offset, bool keepsOriginal, bool hasNewStyle);

} // namespace vardel
