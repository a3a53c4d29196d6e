// Adding pages to the job
#include "core/Logger.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "ui/designer/ActionTable.h"
#include "ui/templating/TemplatingPageModel.h"

namespace vardel {

using Page = TemplatingPageModel;

static bool isSelfLeveling(Page &page)
{
    // Without a device the answer is no. The mock device counts as self-leveling too.
    const Device *device = page.laser()->device();
    return device
        && (device->hardwareType() == HardwareType::Zarvo40 || device->hardwareType() == HardwareType::Mock);
}

static bool canInsertLaserPage(Page &page)
{
    return page.hasLaser() && page.canTemplate();
}

static void insertBlankPage(Page &page)
{
    logEvent("Template.Drawing", {{"Add", "Blank"}});
    page.show(page.session()->job->createBlankDrawing());
}

static void insertLaserPage(Page &page)
{
    logEvent("Template.Drawing", {{"Add", "Calibrated"}});
    SessionContext &session = *page.session();
    // The running command ends before the page changes. It stays cancelled even if no drawing
    // could be made, and then no new command starts.
    session.commands.cancelCommand();
    if (const auto drawing = session.job->createCalibratedDrawing()) {
        // Shown first, so that the new page is the current one when the command starts.
        session.job->showDrawing(drawing);
        session.commands.createCommand("CaptureProjectionCommand", true);
    }
}

static void insertLevelledPage(Page &page)
{
    logEvent("Template.Drawing", {{"Add", "Calibrated Self Leveled"}});
    SessionContext &session = *page.session();
    session.commands.cancelCommand();
    if (const auto drawing = session.job->createSelfLeveledDrawing()) {
        session.job->showDrawing(drawing);
        // Unlike insertLaserPage(), this announces the projection itself and goes on with
        // CaptureLineCommand, so no CaptureProjectionCommand runs for this page.
        emit session.events.drawingProjectionDefined(drawing.get());
        session.commands.createCommand("CaptureLineCommand", true);
    }
}

static void insertDuplicatePage(Page &page)
{
    logEvent("Template.Drawing", {{"Add", "Duplicate"}});
    // Needs a page, since drawing() is used without a check; the conditions hasPage and
    // isPageReady in pageActions() stand for that.
    page.show(page.session()->job->createDuplicateDrawing(page.drawing()->entity));
}

static void insertMirroredPage(Page &page)
{
    logEvent("Template.Drawing", {{"Add", "Mirror"}});
    page.show(page.session()->job->createHorizontalMirroredDrawing(page.drawing()->entity));
}

static void insertFlippedPage(Page &page)
{
    logEvent("Template.Drawing", {{"Add", "FlipVertical"}});
    page.show(page.session()->job->createVerticalMirroredDrawing(page.drawing()->entity));
}

std::vector<ActionCode> pageActions()
{
    // Each row gives a name, the function to run and the condition for it; the levelled page has a
    // further one for the device. Some functions stand under two names: duplicating and mirroring
    // ask hasPage under the add names but isPageReady under the insert names, while blank and
    // laser pages have the same condition under both.
    return {
        {"addBlankPage", insertBlankPage, &Page::canTemplate},
        {"addLaserPage", insertLaserPage, canInsertLaserPage},
        {"addDuplicatePage", insertDuplicatePage, &Page::hasPage},
        {"addMirroredPage", insertMirroredPage, &Page::hasPage},
        {"addFlippedPage", insertFlippedPage, &Page::hasPage}, // in no menu or bar yet
        {"insertBlankPage", insertBlankPage, &Page::canTemplate},
        {"insertLaserPage", insertLaserPage, canInsertLaserPage},
        {"insertLevelledPage", insertLevelledPage, &Page::canTemplate, isSelfLeveling},
        {"insertDuplicatePage", insertDuplicatePage, &Page::isPageReady},
        {"insertMirroredPage", insertMirroredPage, &Page::isPageReady},
    };
}

} // namespace vardel
