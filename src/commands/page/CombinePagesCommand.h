#pragma once

#include "model/entities/DrawingEntity.h"
#include "model/entities/PagePlace.h"
#include "session/TemplatingCommand.h"

namespace vardel {

// Copies what is on other pages onto the page shown, side by side, and centres it all. The other pages can be
// deleted once the page is stored; then there is no way back.
class CombinePagesCommand final : public TemplatingCommand
{
public:
    using TemplatingCommand::TemplatingCommand;
    static const CommandRow kRow;

    // Shows the target and combines the sources into it. False: not all was done, and nothing is deleted
    // whose copy is not stored.
    static QCoro::Task<bool> combine(
        std::shared_ptr<DrawingContext> target, DrawingList sources, bool deletesSources,
        bool includesCapturedPoints);

    DrawingList sources;
    bool deletesSources = false;
    bool includesCapturedPoints = false;

    QCoro::Task<bool> combinePages();

    bool isReadyToExecute() const override { return drawing() && !sources.empty(); }
    void executeCommand(bool shouldContinue) override;
    bool canUndo() const override { return !_isFinal; }
    void undo() override;
    void redo() override;

private:
    void addCopies();
    void shift(Point by); // the page, and what is measured from now on

    DrawingEntity::CapturedPoints _addedPoints;
    Point _shift;
    PagePlace _place; // where all lies on the other side of the shift
    bool _isFinal = false;
};

} // namespace vardel
