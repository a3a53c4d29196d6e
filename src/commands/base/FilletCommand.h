#pragma once

#include "commands/base/CornerSides.h"
#include "session/TemplatingCommand.h"

namespace vardel {

// Joins two lines or arcs at their corner: tap the one, then the other. What becomes of the corner, each
// command says.
class FilletCommand : public TemplatingCommand
{
public:
    int maxSteps() const override { return 2; }
    void onPagePointClicked(Point point) override { requestHit(filter::kLineOrArc, point, false); }
    void onPointerMove(Point point, std::chrono::milliseconds) override;
    void onPointerCancel() override { clearHighlightedElements(); }
    bool isReadyToExecute() const override { return _second.element && _first.element; }
    void executeCommand(bool shouldContinue) override;
    bool canUndoLastStep() const override { return _first.element != nullptr; }
    void undoLastStep() override;

protected:
    // The setting with the size of the corner, and the texts for a size of nothing and for one that does not
    // fit.
    struct Size {
        const char *setting, *missing, *tooBig;
    };
    FilletCommand(SessionContext &session, const CommandRow &row, Size size);

    // Brings both to the corner, where one may be used up and marked deleted, and answers what lies between
    // them: null for nothing. No answer when there is no room; they may have changed all the same.
    virtual std::optional<ElementPtr> join(Element &first, Point at1, Element &second, Point at2) const = 0;

    bool wantsStone() const override { return true; }
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    LogProperties parameters() const override;

private:
    // Also for copies of the sides that were found
    std::optional<ElementPtr> makeCorner(
        const CornerSides &sides, Element &first, Element &second, Point secondAt) const;
    void showCorner(const SideTap &second);
    void takeSecond(const SideTap &second);
    ElementList formerCorner() const; // what joined just the two ends that meet
    // Where the corner was, the seams that end there are drawn on to what takes its place, but those that end
    // on another one still do.
    struct SeamEnd {
        FoundElement line;
        bool isStart;
        ElementPtr other = {}; // the line on which it ends

        Point place() const { return isStart ? line.element->start() : line.element->end(); }
    };
    std::vector<SeamEnd> seamsAtCorner(const ElementList &formerCorner) const;
    void drawOn(const SeamEnd &seam, const ElementPtr &side); // null: to the corner
    void refuse(const char *text);
    void startOver();

    const Size _size;
    FoundElement _first, _second;
    SideTap _firstTap;
    Point _secondAt; // where it was tapped
    std::vector<HitResult> _hits; // under the pointer
};

// Sizes that the keypad offers for corners.
QVariantList cornerSizes(bool isMetric);

} // namespace vardel
