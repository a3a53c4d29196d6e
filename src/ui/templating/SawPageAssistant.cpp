/*
 * Turns the picked pages into groups of pieces on a worker, one page after the other, then builds
 * the saw pages from all groups and stores them in one step at the end. create() starts make(),
 * which handles failures and the final state, while makeAndStore() does the work. Both are static
 * and hold only a QPointer, because the assistant can go away at any wait; the stop token tells
 * them so, and it has to be asked after each wait before self is used again.
 */
#include "ui/templating/SawPageAssistant.h"

#include "core/FailureText.h"
#include "core/Logger.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "session/sawpages/AddSawPages.h"
#include "shapes/ShapeBuilder.h"

namespace vardel {

// Works on a copy of the job's list, so the erasing leaves the job alone. Saw pages are left out
// so that they aren't made into saw pages again.
static DrawingList pagesWithPieces(const JobContext &job)
{
    DrawingList pages = job.drawings();
    std::erase_if(
        pages, [](const auto &page) { return page->entity.isReferenceOnly || page->entity.isCNCSawPage; });
    return pages;
}

SawPageAssistant::SawPageAssistant(const std::shared_ptr<SessionContext> &session)
    : PagePicker(pagesWithPieces(*session->job), true)
    , _session(session)
{
}

void SawPageAssistant::create()
{
    start("make saw pages", [self = QPointer(this)]() -> QCoro::Task<> { co_await make(self); });
}

QCoro::Task<> SawPageAssistant::make(QPointer<SawPageAssistant> self)
{
    const std::stop_token stop = self->_stop.get_token(); // also asked when the assistant is gone
    QString failure;
    try {
        co_await makeAndStore(self, stop);
    } catch (const BuildCancelled &) {
    } catch (const std::exception &error) {
        logException("Template.Designer", {}, error);
        failure = failureText(error);
    }
    // The destructor requests a stop too, so this test has to precede every use of self. After a
    // cancel, finished() isn't emitted and isFinished() stays false.
    if (stop.stop_requested())
        co_return;
    self->_error = failure;
    self->_isFinished = true;
    emit self->finished();
}

QCoro::Task<> SawPageAssistant::makeAndStore(QPointer<SawPageAssistant> self, std::stop_token stop)
{
    // Session, styles, options and picked pages are copied into locals, so a change in the dialog
    // during the run doesn't reach it.
    const std::weak_ptr<SessionContext> session = self->_session;
    const std::shared_ptr<const EdgeStyleSetEntity> styles = session.lock()->job->edgeStyleSet;
    const SawPageOptions options = self->_options;
    const DrawingList picked = self->picked();
    std::vector<SawGroup> groups;
    for (const auto &page : picked) {
        const auto drawn = page->snapshot();
        const std::vector<SawGroup> made = co_await onWorker(&sawGroups, drawn, styles, options, stop);
        if (stop.stop_requested())
            co_return;
        if (made.empty())
            self->_missing << page->entity.displayName();
        groups.insert(groups.end(), made.begin(), made.end());
        ++self->_done;
        emit self->progressed();
    }
    // With no piece at all nothing is stored. The run still counts as finished, with a made count
    // of 0 and the pages listed as missing.
    if (groups.empty())
        co_return;
    std::vector<DrawingEntity> pages = co_await onWorker(&sawPages, groups, options);
    if (stop.stop_requested())
        co_return;
    self->_isStoring = true;
    emit self->progressed();
    const bool isMade = co_await addSawPages(session, std::move(pages), options.replacesEarlierPages);
    // Counts groups rather than stored pages: 4 groups give 4, even when the options put them onto
    // one page.
    if (isMade && !stop.stop_requested())
        self->_madeCount = int(groups.size());
}

} // namespace vardel
