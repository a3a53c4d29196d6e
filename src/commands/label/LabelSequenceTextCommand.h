#pragma once

#include "commands/base/EdgeWorkCommand.h"

namespace vardel {

class TextElement;

// Numbers the pieces: each tap puts the next number where it fits into the piece.
class LabelSequenceTextCommand : public EdgeWorkCommand
{
public:
    LabelSequenceTextCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    void initializeWithPreviousCommand(DesignCommand *previous) override;
    bool isReadyToExecute() const override { return !_changes.isEmpty(); }
    void executeCommand(bool) override;
    void undo() override;
    void redo() override;
    bool canUndoLastStep() const override { return false; }
    void onPointerMove(Point point, std::chrono::milliseconds time) override;
    void onPointerCancel() override;
    void preview(DisplayList &list) const override;
    QString quickActionDescription() const override;

protected:
    ElementTypes pickedTypes() const override { return filter::kLineEdge; }
    void onPagePointSelected(Point point, const HitRequest &request) override;
    // With elements as the input wanted, a number stands inside along the edge that was tapped.
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    LogProperties parameters() const override;

private:
    using Label = std::shared_ptr<TextElement>;

    bool canGoOn() const;
    Label makeLabel(Point start) const;
    Label labelInside(const Polygon &piece, Point at) const; // null when it does not fit
    Label labelAlong(const ElementPtr &line) const;
    void place(const Label &label);

    std::shared_ptr<const Polygon> _piece; // under the pointer
    Label _placed;
    Label _last; // placed by the tap before: the next number does not show on top of it
    Label _shown;
    int _number = 0; // on the label that was placed
};

} // namespace vardel
