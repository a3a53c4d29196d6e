// Pages for the CNC saw, made of the pieces on the others
#include "core/TextOf.h"
#include "session/Worker.h"
#include "ui/designer/ActionTable.h"
#include "ui/templating/SawPageAssistant.h"
#include "ui/templating/TemplatingPageModel.h"

namespace vardel {

using Page = TemplatingPageModel;
using namespace std::chrono_literals;

// Up to two toasts come of one run. An error hides the count; with neither an error nor a made
// page the first part stays silent. The pages without a piece are told separately, so a run that
// made 3 pages and missed 1 shows a success and a warning.
static void tellOutcome(Toasts &toasts, const SawPageAssistant &made)
{
    const QString title = textOf("SawPages_Title");
    if (!made.error().isEmpty())
        toasts.show({Toasts::Error, title, textOf("SawPages_Failed"), made.error()}, 8s);
    else if (made.madeCount() > 0)
        toasts.show(
            {Toasts::Success, title,
             textOf(made.options().hasOnePiecePerPage ? "SawPages_Made" : "SawPages_MadeOne")
                 .arg(made.madeCount())},
            5s);
    if (!made.missing().isEmpty())
        toasts.show({Toasts::Warning, title, textOf("SawPages_Missing").arg(made.missing().join(", "))}, 8s);
}

static void insertSawPages(Page &page)
{
    // The assistant lives in the coroutine's frame and so outlasts the dialog. The page may be
    // destroyed while the dialog is open, hence the QPointer that is tested again after the wait.
    start("insert saw pages", [self = QPointer(&page)]() -> QCoro::Task<> {
        SawPageAssistant assistant(self->session());
        co_await self->showDialog("SawPagesDialog", assistant);
        if (self && assistant.isFinished())
            tellOutcome(*self->toasts(), assistant);
    });
}

// Both names lead to the same function, one for the page flyout and one for the Insert menu.
std::vector<ActionCode> sawPageActions()
{
    return {
        {"addSawPages", insertSawPages, &Page::canTemplate},
        {"insertSawPages", insertSawPages, &Page::canTemplate},
    };
}

} // namespace vardel
