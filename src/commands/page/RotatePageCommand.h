#pragma once

#include "session/TemplatingCommand.h"

namespace vardel {

// Turns the whole page about its origin: by the degrees of "rotatePage", which follow a slider, or until a
// tapped line lies level or upright. However often the angle changes, it is one step for undo.
class RotatePageCommand final : public TemplatingCommand
{
public:
    RotatePageCommand(SessionContext &session, const CommandRow &row);
    static std::span<const SettingRow> settingRows();
    static const CommandRow kRow;

    void onPagePointClicked(Point point) override { look(point, false); }
    void onPointerMove(Point point, std::chrono::milliseconds) override { look(point, true); }
    void executeCommand(bool shouldContinue) override; // keeps the turn
    void abandon() override;
    bool isPartial() const override { return _isTurning; }
    void undo() override;

protected:
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    void onPagePointSelected(Point point, const HitRequest &request) override;
    void onSettingSet(const QString &key) override;
    LogProperties parameters() const override;

private:
    void look(Point point, bool isMouseMove);
    void turnTo(double radians); // from how the page lay at first

    double _radians = 0;
    bool _isTurning = false;
};

} // namespace vardel
