/*
 * Times mirroring a page, making a saw page, combining two pages and reading the pages of another
 * job. The first two share pageAction(), which takes a changed number of drawings and a shown page
 * as the end. The preparations bring the job back to its starting pages, since the actions add or
 * remove some.
 */
#include "LargePage.h"
#include "UiThread.h"
#include "commands/page/CombinePagesCommand.h"
#include "session/Worker.h"
#include "storage/Drawings.h"
#include "ui/templating/OtherJobPages.h"
#include "ui/templating/SawPageAssistant.h"

using namespace vardel;

// What the user does with whole pages, of 5,000 lines each. No step holds the UI thread for 10 ms.
namespace {

constexpr int kLines = 5000;

// The action has to change the number of drawings, or the condition would not come true.
void pageAction(benchmark::State &state, void (*act)(LargePage &))
{
    LargePage open(kLines);
    SessionContext &session = *open.page->session();
    const auto first = session.job->drawing();
    std::size_t before = 0;
    UiThread::measure(
        state, [&] { act(open); }, [&] { return session.job->drawings().size() != before && open.isShown(); },
        [&] {
            DrawingList others = session.job->drawings();
            std::erase(others, first);
            // The first page is shown before the others go, so the page on show is not among those
            // deleted.
            session.job->showDrawing(first);
            QCoro::waitFor(session.job->deleteDrawings(others));
            waitForStoredPages();
            (void)QTest::qWaitFor([&] { return open.isShown(); }, 60000);
            // Counted last, when the deletion is through; an earlier count would include the pages
            // of the round before.
            before = session.job->drawings().size();
        });
}
void mirror(LargePage &open)
{
    JobContext &job = *open.page->session()->job;
    job.showDrawing(job.createHorizontalMirroredDrawing(open.drawing().entity));
}
void makeSawPage(LargePage &open)
{
    // Static, so the assistant outlives this call while the measurement waits for its page. The
    // next call replaces it.
    static std::unique_ptr<SawPageAssistant> assistant;
    assistant = std::make_unique<SawPageAssistant>(open.page->session());
    assistant->create();
}
BENCHMARK_CAPTURE(pageAction, mirror, mirror)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(pageAction, sawPage, makeSawPage)
    ->Iterations(5)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

// Two pages become one, and the other is deleted.
void combinePages(benchmark::State &state)
{
    // Half the lines for each of the two pages, so the combined one comes to 5,000.
    LargePage open(kLines / 2);
    SessionContext &session = *open.page->session();
    const auto target = session.job->drawing();
    const ElementList elements = target->entity.elements;
    UiThread::measure(
        state,
        [&] {
            start("combine", [&]() -> QCoro::Task<> {
                // A local of the coroutine, so the list stays alive across co_await. The source is
                // the last drawing, the duplicate that the preparation adds.
                const DrawingList sources{session.job->drawings().back()};
                co_await CombinePagesCommand::combine(target, sources, true, false);
            });
        },
        [&] { return session.job->drawings().size() == 1 && open.isShown(); },
        [&] {
            // The target gets its own elements back before it is duplicated; otherwise the
            // duplicate would take over the lines combined in the last round.
            target->entity.elements = elements;
            target->entity.finalizeForRendering();
            target->geometryChanged();
            session.job->createDuplicateDrawing(target->entity);
            waitForStoredPages();
            (void)QTest::qWaitFor([&] { return open.isShown(); }, 60000);
        });
}
BENCHMARK(combinePages)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);

// From choosing another job until its pages can be picked
void readOtherJob(benchmark::State &state)
{
    OpenPage open;
    const QUuid id = open.add("House");
    const JobEntity job = *jobs::get(open.company.store, id);
    for (int i = 0; i < 3; ++i) {
        DrawingEntity page;
        page.elements = tops(kLines);
        if (!drawings::create(open.company.store, job, page))
            return state.SkipWithError("a page was not stored");
    }
    OtherJobPages other(open.page->services(), *open.page->session()->job, {});
    // No page picker yet counts as not ready; after that, one page without a thumbnail is enough
    // to go on waiting.
    const auto hasPictures = [&] {
        const PagePicker *pages = other.pages();
        return pages && std::ranges::none_of(pages->picked(), [](const auto &page) {
                   return page->thumbnail.isNull();
               });
    };
    // Choosing nothing in the preparation makes the next choice a real change.
    UiThread::measure(state, [&] { other.choose(id.toString()); }, hasPictures, [&] { other.choose({}); });
}
BENCHMARK(readOtherJob)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
