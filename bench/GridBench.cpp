/*
 * Measures the grid of pages in a job with 200 of them: opening it, and scrolling it by one row.
 * ManyPages builds the job and waits for the pictures, so that making them is not measured. Both
 * benchmarks give up if the pictures are not there in time. A step is done once the item of a
 * certain page exists.
 */
#include "UiThread.h"
#include "model/elements/LineElement.h"
#include "ui/templating/OpenPage.h"

using namespace vardel;

namespace {

// A job of 200 pages, once each has its picture
class ManyPages : public OpenPage
{
public:
    ManyPages()
    {
        JobContext &job = *page->session()->job;
        for (int i = 0; i < 200; ++i) {
            DrawingEntity drawing;
            drawing.id = QUuid::createUuid();
            drawing.name = "Unit " + QString::number(i);
            for (int line = 0; line < 60; ++line)
                drawing.addElement(
                    std::make_shared<LineElement>(Point(float(line) * 5, 0), Point(float(line) * 5, 100)));
            job.addDrawing(drawing, false);
        }
        // A constructor cannot skip the benchmark, so it only notes after at most 20 s whether the
        // pictures came.
        hasPictures = QTest::qWaitFor(
            [&] {
                return std::ranges::count_if(
                           job.drawings(), [](const auto &each) { return !each->thumbnail.isNull(); })
                    == 200;
            },
            20000);
    }
    void press(const char *name) // at once
    {
        QMetaObject::invokeMethod(ui().item(name), "clicked");
    }

    bool hasPictures = false;
};

// From the tap to the pictures
void openPages(benchmark::State &state)
{
    ManyPages open;
    if (!open.hasPictures)
        return state.SkipWithError("no pictures");
    Ui ui = open.ui();
    const auto close = [&] {
        // The grid has to be gone before the next run, or page9 would be found at once.
        ui.key(Qt::Key_Escape);
        (void)ui.waitGone("pages");
        QTest::qWait(100);
    };
    UiThread::measure(state, [&] { open.press("pageSelector"); }, [&] { return ui.has("page9"); }, close);
}
BENCHMARK(openPages)->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);

// One row further
void scrollPages(benchmark::State &state)
{
    ManyPages open;
    if (!open.hasPictures)
        return state.SkipWithError("no pictures");
    Ui ui = open.ui();
    open.press("pageSelector");
    QQuickItem *grid = ui.item("pages");
    // A row is 160 high and holds 3 pages, so the first scroll waits for page15 and the 40th for
    // page132. More than 62 runs would ask for pages beyond the last, page199.
    int last = 12;
    const auto scroll = [&] {
        grid->setProperty("contentY", grid->property("contentY").toDouble() + 160);
        last += 3;
    };
    UiThread::measure(state, scroll, [&] { return ui.has("page" + QString::number(last)); });
}
BENCHMARK(scrollPages)->Iterations(40)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
