#pragma once

#include "session/LayoutCommand.h"

namespace vardel {

enum class ShapeEditCommandMode {
    None = 0,
    Offset = 1,
    OffsetPoint = 2,
    Rotate = 4,
    DesignerSettingsRotate = 12
};

// Rests on the nesting page while no other command runs: pieces are selected, moved and turned. The page
// calls modifySelection(), then moves the pieces itself, lays them on the slab under them, notes here how
// they moved and executes. The setting "angle" turns them at once; however often it changes, that is one step
// for undo. It counts from how the pieces lay when they were chosen.
class ShapeEditCommand : public LayoutCommand
{
public:
    using LayoutCommand::LayoutCommand;
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    void modifySelection();
    void offset(float deltaX, float deltaY); // a nudge, or what a drag snapped to
    void offsetStart(Point point); // a drag
    void offsetEnd(Point point);
    void rotate(float radians); // adds to the turn so far
    void rotateUi(float radians); // the whole turn, as entered

    int mode() const { return _mode; } // flags of ShapeEditCommandMode
    Point offsetDelta() const { return _offsetDelta; }
    float radiansDelta() const { return _radiansDelta; }

    void initializeWithPreviousCommand(DesignCommand *previous) override;
    void abandon() override;
    int maxSteps() const override { return 1; }
    bool isReadyToExecute() const override;
    void executeCommand(bool shouldContinue) override;

protected:
    void onShapeSelection() override;
    void onSettingSet(const QString &key) override;
    LogProperties parameters() const override;

private:
    void add(ShapeEditCommandMode mode) { _mode |= int(mode); }
    void turnTo(float radians);

    int _mode = 0;
    Point _offsetDelta, _offsetStart;
    float _radiansDelta = 0;

    float _angleBefore = 0; // by which they were turned already
    std::shared_ptr<ShapeEditCommand> _turn; // the step that the angle changes
    bool _isFollowed = false; // by one for the same pieces
};

} // namespace vardel
