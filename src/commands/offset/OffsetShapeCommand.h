#pragma once

#include "commands/base/SeamCut.h"
#include "session/TemplatingCommand.h"

namespace vardel {

// Pulls a countertop apart at a seam: the piece on one side of it moves away, and both keep a seam.
class OffsetShapeCommand final : public TemplatingCommand
{
public:
    OffsetShapeCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return 2; }
    void onPagePointClicked(Point point) override;
    void onPointerMove(Point point, std::chrono::milliseconds) override
    {
        requestHit(filter::kLineAndSeam, point, true);
    }
    bool isReadyToExecute() const override { return hasPiece() && _directionPoint.isValid(); }
    void executeCommand(bool shouldContinue) override;
    bool canUndoLastStep() const override { return !_selectedElements.isEmpty(); }
    void undoLastStep() override;
    QString quickActionDescription() const override;

protected:
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void onPagePointSelected(Point point, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    bool canShowVisualAids() const override { return hasPiece() && !_selectedElements.isEmpty(); }
    void updateVisualAidInfo() override;
    LogProperties parameters() const override;

private:
    ElementPtr seamOf(const HitResult &hit) const; // null for all that is none
    bool hasOffset() const;
    bool hasPiece() const { return !_cut.piece().empty(); }
    void findPiece();
    std::shared_ptr<LineElement> dividingLine() const;

    SeamCut _cut;
    Point _directionPoint;
};

} // namespace vardel
