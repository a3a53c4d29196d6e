/*
 * Lets the user go on unless a laser move past its first phase is running, which is told to cancel
 * while the caller gets false.
 */
#include "ui/designer/MovedLaser.h"

#include "commands/capture/CaptureRepositionLaserCommand.h"
#include "ui/designer/DesignerPageModel.h"

namespace vardel {

bool canEndCommand(const DesignerPageModel &page)
{
    const auto move = std::dynamic_pointer_cast<CaptureRepositionLaserCommand>(page.running());
    if (!move || move->phase() == RepositionPhase::FirstPhase)
        return true;
    move->cancel();
    return false;
}

} // namespace vardel
