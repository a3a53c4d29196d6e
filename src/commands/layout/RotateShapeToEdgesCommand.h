#pragma once

#include "core/Segment.h"
#include "session/LayoutCommand.h"

namespace vardel {

// Turns a piece until one of its edges runs along an edge of another piece on the same slab, or of the slab.
// The page tells the two edges and executes as soon as it is ready: the command turns the piece itself.
class RotateShapeToEdgesCommand : public LayoutCommand
{
public:
    using LayoutCommand::LayoutCommand;
    static const CommandRow kRow;

    // First the edge to be turned with its piece, then the one to turn it to; that may belong to no piece.
    void shapeSelectionAdd(const LayoutEntity::Slab &slab, const Shape &shape, const Segment &edge);
    const Segment &sourceShapeEdge() const { return _source; }
    const Segment &targetShapeEdge() const { return _target; }
    float radiansDelta() const { return _radiansDelta; }

    int maxSteps() const override { return 2; }
    void initializeWithPreviousCommand(DesignCommand *) override { }
    bool isReadyToExecute() const override;
    void executeCommand(bool shouldContinue) override;
    bool canUndoLastStep() const override { return shapeSelection().size() == 1; }
    void undoLastStep() override;

protected:
    void updateInputRequirementAndHint() override;
    LogProperties parameters() const override;

private:
    void calculateRotationAngle();

    QUuid _slab;
    Segment _source, _target;
    float _radiansDelta = 0;
};

} // namespace vardel
