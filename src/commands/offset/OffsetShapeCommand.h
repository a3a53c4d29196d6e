#pragma once

#include "session/TemplatingCommand.h"

namespace vardel {

// Pulls a countertop apart at its seams: the piece that they bound moves away, and each side keeps a seam.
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
    bool hasPiece() const { return !_piece.empty(); }
    QList<QUuid> seams() const;
    void findPiece();
    QCoro::Task<> showPiece();
    QCoro::Task<> pullOff();
    std::shared_ptr<LineElement> dividingLine() const;

    ElementList _piece; // copies of its sides
    Point _directionPoint;
    bool _isWorking = false;
    Point _nextTap; // while it works
};

} // namespace vardel
