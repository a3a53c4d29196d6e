/*
 * Adds finished pages to the open job one at a time, waits until they are saved, and then either
 * shows the first or takes them all out again. Earlier saw pages are deleted only once that save
 * has succeeded, so a failure leaves them in place. Up to the end of the save the session is held
 * weakly, since it may close during a wait.
 */
#include "session/sawpages/AddSawPages.h"

#include "core/TextOf.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"

#include <QCoroTimer>

namespace vardel {

// The earlier pages go last, when the new ones are on the disk.
static QCoro::Task<> replace(JobContext &job, DrawingList earlier)
{
    if (earlier.empty())
        co_return;
    const std::weak_ptr<SessionContext> session = job.session.weak_from_this();
    const bool areGone = co_await job.deleteDrawings(std::move(earlier));
    if (const auto open = session.lock(); open && !areGone)
        open->designer().popup(
            UxDesignerPopupType::Error, textOf("SawPages_Title"), textOf("Page_NotDeleted"));
}

QCoro::Task<bool> addSawPages(
    std::weak_ptr<SessionContext> session, std::vector<DrawingEntity> pages, bool replacesEarlierPages)
{
    // Listed before anything is added: the new pages may carry the same flag and would otherwise
    // be deleted along with the earlier ones.
    DrawingList earlier, added;
    if (const auto open = session.lock(); open && replacesEarlierPages)
        std::ranges::copy_if(open->job->drawings(), std::back_inserter(earlier), [](const auto &page) {
            return page->entity.isCNCSawPage;
        });
    bool isStored = true;
    for (DrawingEntity &page : pages) {
        co_await QCoro::sleepFor(std::chrono::milliseconds(0)); // there may be many
        const auto open = session.lock();
        if (!open)
            co_return false;
        const auto drawing = open->job->addDrawing(std::move(page), true);
        if (!(isStored = drawing != nullptr))
            break;
        added.push_back(drawing);
    }
    co_await SessionContext::whenSaved(session);
    const auto open = session.lock();
    if (!open)
        co_return false;
    // A page that is still unsaved after the wait could not be stored, and one such page undoes
    // them all.
    for (const auto &page : added)
        isStored = isStored && !page->saver.isUnsaved();
    if (!isStored) {
        co_await open->job->deleteDrawings(added);
        co_return false;
    }
    open->designer().showDrawing(*added.front());
    co_await replace(*open->job, earlier);
    co_return true;
}

} // namespace vardel
