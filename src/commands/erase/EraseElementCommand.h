#pragma once

#include "session/DrawingContext.h"
#include "session/TemplatingCommand.h"

namespace vardel {

// Erases what is tapped. Of a sink the user says whether the tapped side goes or all of it.
class EraseElementCommand final : public TemplatingCommand
{
public:
    EraseElementCommand(SessionContext &session, const CommandRow &row);
    static const CommandRow kRow;

    void onPagePointClicked(Point point) override { look(point, false); }
    void onPointerMove(Point point, std::chrono::milliseconds) override { look(point, true); }
    bool isReadyToExecute() const override;
    void executeCommand(bool shouldContinue) override;

protected:
    void onElementSelected(const HitResult &hit, const HitRequest &request) override;
    LogProperties parameters() const override;

private:
    void look(Point point, bool isMouseMove);
    void askWhatToErase(const HitResult &hit);

    FoundElement _target;
    bool _isAsking = false;
};

} // namespace vardel
