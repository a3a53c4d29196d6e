/*
 * Declares the command that holds the picked ends and the seam between them. Settings are read
 * afresh through style() whenever they are needed, so a change of mode between the two picks takes
 * effect on the second. The seam is kept apart from the picks, and drawing needs both.
 */
#pragma once

#include "commands/base/SeamCourse.h"
#include "session/TemplatingCommand.h"

namespace vardel {

// Cuts a piece in two along a seam, from a point of its outline to another side or point.
class DrawSeamLineCommand : public TemplatingCommand
{
public:
    DrawSeamLineCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return 2; }
    void onPointerMove(Point point, std::chrono::milliseconds) override { look(point, true); }
    void onPointerCancel() override { clearHighlightedElements(); }
    void onPagePointClicked(Point point) override { look(point, false); }
    // Both tests matter: after the first pick _seam is null, and after a refused repeat _seam is
    // still set but only one pick is left.
    bool isReadyToExecute() const override { return _seam && _selectedElements.size() == 2; }
    void executeCommand(bool shouldContinue) override;
    void preview(DisplayList &list) const override;
    bool canUndoLastStep() const override { return !_selectedElements.isEmpty(); }
    void undoLastStep() override;

    QuickAction createQuickAction() const override;
    QString quickActionDescription() const override;

protected:
    // True only while a side is asked for, which is the second step of the modes that do not run
    // to a point.
    bool wantsStone() const override { return has(requiredCommandInput(), DesignCommandInputTypes::Element); }
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    void onSnapPointSelected(const HitResult &hit, const HitRequest &request) override;
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void updateInputRequirementAndHint() override;
    void onSettingSet(const QString &key) override;
    LogProperties parameters() const override { return buildParameterList("element", _selectedElements); }

private:
    SeamStyle style() const;
    bool runsToPoint() const { return style().mode == SeamLineMode::StraightToPoint; }
    void look(Point point, bool isMouseMove);
    bool hasUsableSizes() const; // else it says what is wrong
    // Reads the first pick without a test, so callers must make sure there is one; the same holds
    // for findCourse().
    SeamStart seamStart() const;
    SeamCourse findCourse(const ElementPtr &target) const;
    void endOn(const ElementPtr &target);
    void showPreview(const std::shared_ptr<SeamLineElement> &seam); // or none
    void splitAt(const DesignElementWrapper &end);

    std::shared_ptr<SeamLineElement> _seam; // once both ends are chosen
};

} // namespace vardel
