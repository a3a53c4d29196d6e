#pragma once

#include "session/DesignCommand.h"
#include "session/ElementChanges.h"

namespace vardel {

class Polygon;

// Base of every command of the templating page: finds what lies under the pointer and commits to the undo
// stack of the page. One that changes the page only through _changes needs no undo() or redo() of its own.
class TemplatingCommand : public DesignCommand
{
public:
    using DesignCommand::DesignCommand;

    bool isReadyToExecute() const override { return false; }
    void executeCommand(bool shouldContinue) override;
    void undo() override;
    void redo() override;
    void undoLastStep() override;
    bool isElementInList(const Element *element) const override; // the element or a copy of it

    int edgeStyleIdentifier() const; // the edge style chosen on the page
    std::shared_ptr<const Polygon> findDrawingPolygonByPagePoint(Point point) const; // of a piece, or null

protected:
    void drawingUpdate(DrawingChange change); // also brings the containers of what has changed up to date

    // Runs the function with the page's edges and adornments up to date: at once, or when they are, if the
    // command still runs then. After a change they are missing for a moment.
    void whenAdorned(std::function<void()> function);

    // Asks the page's elements and calls the one of these four that fits the input wanted.
    void onHitRequest(HitRequest request);
    void requestHit(ElementTypes types, Point point, bool isMouseMove); // for the input that it waits for
    // Whether stone is meant where the old wall behind a scribed edge, or a cabinet below the top, lies a
    // little nearer to the finger.
    virtual bool wantsStone() const { return false; }
    virtual void onHitResult(const HitRequest &request, std::vector<HitResult> results);
    virtual void onPagePointSelected(Point, const HitRequest &) { }
    virtual void onElementSelected(const HitResult &, const HitRequest &) { }
    virtual void onElementPointSelected(const HitResult &, const HitRequest &) { }
    virtual void onSnapPointSelected(const HitResult &, const HitRequest &) { }

    // Whether the same is there already: drawn once more, nobody would see that there are two.
    bool isOnPage(const ElementList &made) const;

    // Where a line goes on as an arc, a tap on the end that both share means the line: it has a direction.
    static void preferLines(std::vector<HitResult> &hits);

    // A mark beside an end or, less exactly, the middle of an edge is meant in its place. Marks are the
    // reference points, or instead of them the ends of centerlines.
    static void preferMarks(std::vector<HitResult> &hits, bool areCenterlines);

    void dropLostPicks(); // all of them, when undo or redo has taken away or moved what one lies on

    void pushUndo(std::shared_ptr<DesignCommand> command) const;

    ElementChanges _changes;
};

} // namespace vardel
