#pragma once

#include "session/TemplatingCommand.h"

namespace vardel {

struct LineEdge;

// Base of the commands that pick lines on edges and rework them. A tap waits until the edges are known. Picks
// on a page that has changed since, by an undo for example, are dropped: they may name lines that are gone.
class EdgeWorkCommand : public TemplatingCommand
{
public:
    using TemplatingCommand::TemplatingCommand;

    void initializeWithPreviousCommand(DesignCommand *) override { updateInputRequirementAndHint(); }
    void initializeWithAction(const QuickAction &action) override;
    void onPagePointClicked(Point point) override;
    void onPointerMove(Point point, std::chrono::milliseconds) override;
    void onPointerCancel() override { clearHighlightedElements(); }
    bool canUndoLastStep() const override { return !_selectedElements.isEmpty(); }
    void undoLastStep() override;
    void preview(DisplayList &list) const override; // the lengths of what is highlighted

protected:
    virtual ElementTypes pickedTypes() const { return filter::kLine; }
    virtual void forgetPicks() { selectionClear(true); }

    bool refuse(const char *text) const; // answers false
    bool requireLength(const char *setting, const char *error) const;

    bool isSeam(const Element &line) const;
    std::shared_ptr<LineEdge> edgeOf(const Element &line) const; // null when it is on none
    static constexpr float kBeside = 10; // how far from an edge its inside is looked for

    // Beside the middle, where the line's piece lies; missing when it is on none.
    Point insideOf(const Element &line, Point start, Point end) const;

    // Lines of a drop-in stay within it, and what takes their place joins them there.
    void addBeside(const Element &neighbour, const ElementPtr &added);
    void modify(const ElementPtr &line);
    void remove(const ElementPtr &line);
    void addLabel(const ElementPtr &label); // and ends; forgets the picks when it is none or there already

private:
    std::pair<QUuid, quint64> _pickedOn; // the page and its state at the last tap
};

} // namespace vardel
