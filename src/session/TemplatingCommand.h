#pragma once

#include "session/DesignCommand.h"

namespace vardel {

class Polygon;

// Base of every command of the templating page: finds what lies under the pointer and commits to the undo
// stack of the page.
class TemplatingCommand : public DesignCommand
{
public:
    using DesignCommand::DesignCommand;

    bool isReadyToExecute() const override { return false; }
    void executeCommand(bool shouldContinue) override;
    void undo() override;
    void redo() override;
    void undoLastStep() override;
    void updateUi() override;
    bool isElementInList(const Element *element) const override; // the element or a copy of it

    int edgeStyleIdentifier() const; // the edge style chosen on the page
    std::shared_ptr<const Polygon> findDrawingPolygonByPagePoint(Point point) const; // of a piece, or null
    virtual QString quickActionDescription() const { return name(); }

protected:
    // Asks the page's elements and calls the one of these four that fits the input wanted.
    void onHitRequest(HitRequest request);
    virtual void onHitResult(const HitRequest &request, std::vector<HitResult> results);
    virtual void onPagePointSelected(Point, const HitRequest &) { }
    virtual void onElementSelected(const HitResult &, const HitRequest &) { }
    virtual void onElementPointSelected(const HitResult &, const HitRequest &) { }
    virtual void onSnapPointSelected(const HitResult &, const HitRequest &) { }

    void pushUndo(std::shared_ptr<DesignCommand> command) const;
};

} // namespace vardel
