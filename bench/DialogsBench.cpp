/*
 * Times three dialogs from the request until a named item in them is there, over a drawing with
 * one line for each edge style of the job. A single function measures; it is handed the function
 * that asks for the dialog and the item that proves it open. Between runs the dialog is cancelled
 * and awaited gone, since a leftover item would count as open at once.
 */
#include "LargePage.h"
#include "UiThread.h"
#include "ui/designer/PageAction.h"

using namespace vardel;

namespace {

// From the tap to the open dialog. No step holds the UI thread for 10 ms.
void openDialog(benchmark::State &state, void (*ask)(OpenPage &), const char *item)
{
    OpenPage open;
    JobContext &job = *open.page->session()->job;
    job.showDrawing(job.createBlankDrawing());
    for (const EdgeStyle &style : job.edgeStyleSet->styles()) { // each has its row
        // The number of elements so far is the height, so each line lies 1 below the last.
        const float y = float(job.drawing()->entity.elements.size());
        const auto line = std::make_shared<LineElement>(Point(0, y), Point(100, y));
        line->edgeStyle = style.styleId;
        job.drawing()->entity.addElement(line);
    }
    Ui ui = open.ui();
    const auto isOpen = [&] {
        if (!ui.has(item))
            return false;
        // qWait goes on processing events, so the fading continues while this check waits.
        QTest::qWait(300); // until it has faded in
        return true;
    };
    const auto prepare = [&] {
        // Before the first run there is no dialog to cancel.
        if (open.shell.dialogs.isOpen())
            ui.click("cancel");
        (void)QTest::qWaitFor([&] { return !ui.has(item); });
        QTest::qWait(300);
    };
    UiThread::measure(state, [&] { ask(open); }, isOpen, prepare);
}
void trigger(OpenPage &open, const char *action)
{
    qobject_cast<PageAction *>(open.page->action(action))->trigger();
}
void settings(OpenPage &open)
{
    open.shell.showDialog("SettingsDialog");
}
void edgeStyles(OpenPage &open)
{
    // This function is no coroutine and cannot await the replacement, so it starts it as a task.
    start("replace", [&open]() -> QCoro::Task<> {
        co_await open.page->session()->designer().replaceEdgeStyles(true);
    });
}
void jobDetails(OpenPage &open)
{
    trigger(open, "jobDetails");
}

void times(benchmark::internal::Benchmark *benchmark)
{
    benchmark->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(openDialog, settings, settings, "settingsTabs")->Apply(times);
BENCHMARK_CAPTURE(openDialog, edgeStyles, edgeStyles, "confirm")->Apply(times);
BENCHMARK_CAPTURE(openDialog, jobDetails, jobDetails, "detailsTabs")->Apply(times);

} // namespace
