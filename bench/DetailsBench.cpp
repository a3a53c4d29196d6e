/*
 * Times the dialog of the job details in four steps: opening it, going to the cutouts, adding one
 * and confirming. The steps form a table in which each builds on the one before, so a benchmark
 * picks its step by index and first runs those with lower indexes. Named items in the UI tell when
 * a step is done. The page behind the dialog is made once and serves all runs of a benchmark.
 */
#include "UiThread.h"
#include "session/JobDetailsContext.h"
#include "ui/templating/OpenPage.h"

using namespace vardel;

// The dialog of the job details with ten cutouts, step by step. None holds the UI thread for 10 ms.
namespace {

constexpr int kCutouts = 10;

class OpenDetails : public OpenPage
{
public:
    OpenDetails()
    {
        JobContext &job = *page->session()->job;
        // The job refers to its details by id, so they are saved before it gets that id.
        JobDetailsContext made(job, {});
        EXPECT_TRUE(made.save());
        job.entity.jobDetailsId = made.entity.id;
    }
    void fill()
    {
        page->session()->job->jobDetails()->entity.categories
            = {{"Cutout", std::vector<Category>(kCutouts, {"Cutout", {}})}};
    }
    void open() { QMetaObject::invokeMethod(page->action("jobDetails"), "trigger"); }
    void showCutouts() { QMetaObject::invokeMethod(ui().item("detailsTabs"), "choose", Q_ARG(QVariant, 3)); }
    void press(const char *button) { QMetaObject::invokeMethod(ui().item(button), "clicked"); }
    bool has(const char *item) { return ui().has(item); }
};

struct Step {
    void (*act)(OpenDetails &);
    bool (*isDone)(OpenDetails &);
};
// Rows count from 0: ten cutouts reach up to fields9, so fields9 tells that the last is there and
// fields10 that one was added.
constexpr Step kSteps[]
    = {{[](OpenDetails &page) { page.open(); }, [](OpenDetails &page) { return page.has("detailsName"); }},
       {[](OpenDetails &page) { page.showCutouts(); }, [](OpenDetails &page) { return page.has("fields9"); }},
       {[](OpenDetails &page) { page.press("addEntry"); },
        [](OpenDetails &page) { return page.has("fields10"); }},
       {[](OpenDetails &page) { page.press("confirm"); },
        [](OpenDetails &page) { return !page.has("detailsTabs"); }}};

void details(benchmark::State &state, std::size_t step)
{
    OpenDetails page;
    const auto isDone = [&](std::size_t which) { return kSteps[which].isDone(page); };
    UiThread::measure(
        state, [&] { kSteps[step].act(page); }, [&] { return isDone(step); },
        [&] {
            // Only the last step closes the dialog by itself. One left open would make isDone true
            // before the next run has done anything.
            if (page.has("detailsTabs")) {
                page.press("cancel");
                EXPECT_TRUE(page.ui().waitGone("detailsTabs"));
            }
            // Back to ten entries, so that fields10 cannot come from an earlier run.
            page.fill();
            for (std::size_t before = 0; before < step; ++before) {
                kSteps[before].act(page);
                EXPECT_TRUE(QTest::qWaitFor([&] { return isDone(before); }, 60000));
            }
        });
}
BENCHMARK_CAPTURE(details, open, 0)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(details, cutouts, 1)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(details, add, 2)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(details, save, 3)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
