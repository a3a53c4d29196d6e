/*
 * Times the photos page inside the whole program: opening it, sorting and grouping, marking up a
 * photo and scrolling. ManyPhotos stocks the store first, then opens the job and waits for the
 * page selector. The benchmarks go on only if isReady is set, and reach the program through its
 * shell and the items of its window.
 */
#include "StockedProgram.h"
#include "UiThread.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/PhotoEntity.h"
#include "session/settings/AppSettings.h"
#include "storage/Drawings.h"
#include "storage/Photos.h"

#include <QBuffer>

using namespace vardel;

namespace {

// A job with 300 photos, a third of them of no page, in the whole program
class ManyPhotos : public StockedProgram
{
public:
    ManyPhotos()
        : StockedProgram(1)
    {
        // An early return here or below leaves isReady false, and the benchmarks then end with an
        // error instead of timing an incomplete job.
        if (!isStocked)
            return;
        const Store &store = shell().services.store;
        job = jobs::summaries(store)->front().id;
        QImage picture(360, 270, QImage::Format_RGB32);
        picture.fill(Qt::darkGreen);
        QBuffer file;
        picture.save(&file, "jpg");
        std::vector<QUuid> pages;
        for (int i = 0; i < 20; ++i) {
            DrawingEntity page;
            page.name = "Unit " + QString::number(i);
            if (!drawings::create(store, *jobs::get(store, job), page))
                return;
            pages.push_back(page.id);
        }
        for (int i = 0; i < 300; ++i) {
            PhotoEntity photo("Photo " + QString::number(i));
            // Photos 0, 3, 6 and so on get no page, 100 in all. The other 200 spread evenly, ten
            // to each of the 20 pages; photo 4, for instance, goes to page 4.
            photo.assignedDrawing = i % 3 ? pages[i % pages.size()] : QUuid();
            if (!photos::create(store, job, photo, file.data(), file.data()))
                return;
        }
        // A fixed size keeps the visible part of the grid the same from run to run.
        static_cast<QQuickWindow *>(app->window())->resize(1600, 1000);
        // Opened after all is stored, so the job comes up with its pages and photos.
        shell().openJob(job.toString());
        isReady = QTest::qWaitFor([this] { return ui->has("pageSelector"); }, 60000);
        settle();
    }
    Shell &shell() { return app->shell(); }
    PhotoSettings &order() { return shell().services.settings.photo; }
    void settle()
    {
        (void)QTest::qWaitFor([this] { return shell().services.work.isIdle(); }, 60000);
        // Gives the event loop time to show what the finished work has delivered.
        QTest::qWait(200);
    }
    // The item is one that belongs to the page asked for; its presence tells that the page is
    // there.
    void show(const QString &page, const char *item)
    {
        shell().showDesigner(page);
        (void)QTest::qWaitFor([&] { return ui->has(item); }, 60000);
        settle();
    }

    QUuid job;
    bool isReady = false;
};

// From the templating page to the pictures
void openPhotos(benchmark::State &state)
{
    ManyPhotos open;
    if (!open.isReady)
        return state.SkipWithError("no photos");
    open.order().set("GroupPhotosBy", int(state.range(0)));
    // Ends when the item page3 exists. The preparation goes back to templating, so the photos page
    // is opened anew each round.
    UiThread::measure(
        state, [&] { open.shell().showDesigner("photos"); }, [&] { return open.ui->has("page3"); },
        [&] { open.show("templating", "pageSelector"); });
}
BENCHMARK(openPhotos)
    ->ArgName("grouped")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(10)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

// Another order or other groups
void listPhotos(benchmark::State &state, const char *key)
{
    ManyPhotos open;
    if (!open.isReady)
        return state.SkipWithError("no photos");
    open.show("photos", "page3");
    int value = 0;
    // Sets 1, 0, 1 and so on, so each round changes the setting.
    const auto change = [&] { open.order().set(key, value = 1 - value); };
    // The waiting is done by settle() itself, so the condition holds as soon as it returns.
    UiThread::measure(state, change, [&] {
        open.settle();
        return true;
    });
}
BENCHMARK_CAPTURE(listPhotos, order, "SortPhotosBy")
    ->Iterations(10)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(listPhotos, groups, "GroupPhotosBy")
    ->Iterations(10)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

// From the list to the photo that is marked up, and back
void markUpPhoto(benchmark::State &state)
{
    ManyPhotos open;
    if (!open.isReady)
        return state.SkipWithError("no photos");
    open.show("photos", "page3");
    bool isMarkingUp = false;
    const auto press = [&] {
        // Odd rounds go to the marked-up photo, even ones back to the list. The condition compares
        // with this flag and so serves both ways.
        isMarkingUp = !isMarkingUp;
        open.ui->click(isMarkingUp ? "markUp" : "photos");
    };
    UiThread::measure(state, press, [&] {
        open.settle();
        return open.ui->has("markUpCanvas") == isMarkingUp;
    });
}
BENCHMARK(markUpPhoto)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);

// One row further
void scrollPhotos(benchmark::State &state)
{
    ManyPhotos open;
    if (!open.isReady)
        return state.SkipWithError("no photos");
    open.order().set("GroupPhotosBy", int(state.range(0)));
    open.show("photos", "page3");
    // Grouped photos are scrolled in another item than ungrouped ones.
    QQuickItem *grid = open.ui->item(state.range(0) ? "photoGroups" : "photoGrid");
    const auto scroll = [&] { grid->setProperty("contentY", grid->property("contentY").toDouble() + 160); };
    UiThread::measure(state, scroll, [&] {
        // Lets the scroll start its work first; asked at once, the session could still be idle
        // from before.
        QTest::qWait(50);
        return open.shell().services.work.isIdle();
    });
}
BENCHMARK(scrollPhotos)
    ->ArgName("grouped")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(30)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
