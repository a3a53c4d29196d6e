#pragma once

#include "session/TemplatingCommand.h"

namespace vardel {

class TextElement;

// Puts texts on the page. A tap on one edits it: it follows the settings, and it can be dragged.
class LabelTextCommand final : public TemplatingCommand
{
public:
    LabelTextCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    int maxSteps() const override { return edited() ? 2 : 1; }
    void initializeWithPreviousCommand(DesignCommand *previous) override;

    void onPagePointClicked(Point point) override;
    bool isPointerInteractionEnabled() const override { return edited(); }
    bool isGripAt(Point point) override { return edited() && textAt(point); }
    void onPointerDown(Point point, const HitResult *) override;
    void onPointerMove(Point point, std::chrono::milliseconds) override;
    void onPointerUp(Point point, std::chrono::milliseconds) override;
    void onPointerCancel() override;

    bool isReadyToExecute() const override { return !_changes.isEmpty(); }
    void executeCommand(bool) override;
    void undo() override;
    void redo() override;
    bool canUndoLastStep() const override { return edited(); }
    void undoLastStep() override;

    bool canRender() const override { return true; }
    void preview(DisplayList &list) const override;
    ElementPtr previewElement() const override;
    QString quickActionDescription() const override;

protected:
    void onHitResult(const HitRequest &request, std::vector<HitResult> hits) override;
    void updateInputRequirementAndHint() override;
    void onSettingSet(const QString &key) override;
    LogProperties parameters() const override;

private:
    using Clock = std::chrono::steady_clock;

    TextElement *edited() const; // null while new texts are placed
    ElementPtr textAt(Point point);
    void edit(const ElementPtr &text);
    void stopEditing();
    void showSettings(); // those of the edited text
    void refreshRunning() const;
    void place(Point point);
    bool isAsSet(const TextElement &text, const QString &key) const;
    void apply(TextElement &text, const QString &key) const;
    void takeBackUnfinished(const QString &key);

    ElementPtr _text; // the edited one
    ElementPtr _hit; // by the last hit request
    QString _changedKey; // of the setting that this command has applied
    Clock::time_point _changedAt;
    bool _isApplying = false;

    Point _dragStart, _dragEnd; // missing while nothing is dragged
    bool _isDragged = false; // far enough to be meant
};

} // namespace vardel
