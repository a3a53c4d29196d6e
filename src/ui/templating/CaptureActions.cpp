// The laser tile, and moving the laser
#include "core/TextOf.h"
#include "session/CaptureCommand.h"
#include "session/DrawingContext.h"
#include "session/SessionContext.h"
#include "ui/designer/ActionTable.h"
#include "ui/templating/TemplatingPageModel.h"

namespace vardel {

// A running capture that is not stepable, or that captures lines, takes the measurement. With a
// stepable capture of another type it goes on as if none ran: a ready page starts a line capture,
// one that is not ready is calibrated first.
static void capture(TemplatingPageModel &page)
{
    const auto command = page.running();
    const CaptureCommand *running = command ? command->asCapture() : nullptr;
    if (running && (!running->isStepable() || running->type() == "CaptureLineCommand"))
        page.measure();
    else if (page.isPageReady())
        page.session()->commands.createCommand("CaptureLineCommand", true);
    else
        page.startCalibration();
}

static void moveLaser(TemplatingPageModel &page)
{
    const QString command = "CaptureRepositionLaserCommand";
    // This has to be asked before isPageReady, or a drawing made without calibration could be sent
    // to calibrate.
    if (!page.hasPage() || page.drawing()->entity.isNonCalibratedDrawing)
        page.toasts()->info(textOf(command), textOf("CaptureRepositionLaserCommand_NoLaserPage"));
    else if (!page.isPageReady())
        page.startCalibration();
    else if (!page.running() || page.running()->type() != command) // else its points would be lost
        page.session()->commands.createCommand(command, true);
}

std::vector<ActionCode> captureActions()
{
    // captureReposition has no condition here, which is why moveLaser itself deals with a missing
    // page.
    return {{"capture", capture, &TemplatingPageModel::canCapture}, {"captureReposition", moveLaser}};
}

} // namespace vardel
