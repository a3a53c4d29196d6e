// The laser tile
#include "session/DesignCommand.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"
#include "ui/designer/ActionTable.h"
#include "ui/templating/TemplatingPageModel.h"

namespace vardel {

static void capture(TemplatingPageModel &page)
{
    if (const auto command = page.running(); command && command->type() == "CaptureLineCommand")
        page.laser()->measure();
    else if (page.drawing()->entity.hasProjector())
        page.session()->commands.createCommand("CaptureLineCommand", true);
    else
        page.startCalibration("CaptureRepositionLaserCommand");
}

std::vector<ActionCode> captureActions()
{
    return {{"capture", capture, &TemplatingPageModel::canCapture}};
}

} // namespace vardel
