/*
 * Times a templating page through its life: moving the view, saving, copying, checking, snapping,
 * measuring with the laser, taking pages from another job and opening a job. Most benchmarks
 * follow one pattern: the action clears a flag or notes a count, starts the work, and the
 * condition waits for a signal, a frame or a new state. Flags are cleared inside the action, so
 * that a signal from the round before does not end the new one. The page size usually comes from
 * the benchmark's argument.
 */
#include "LargePage.h"
#include "UiThread.h"
#include "session/TemplatingCommand.h"
#include "storage/Drawings.h"
#include "storage/LoadedJob.h"
#include "ui/designer/PageAction.h"

using namespace vardel;

namespace {

// One frame while the view moves
void moveView(benchmark::State &state, void (*step)(DrawingSurface &, int))
{
    LargePage open(int(state.range(0)));
    int steps = 0, frames = 0;
    QObject::connect(open.window.get(), &QQuickWindow::frameSwapped, [&] { ++frames; });
    // Clears the count before the step, so only a frame swapped afterwards ends the round.
    const auto move = [&] {
        frames = 0;
        step(*open.canvas, ++steps);
    };
    UiThread::measure(state, move, [&] { return frames > 0; });
    open.settle();
}
void pan(DrawingSurface &canvas, int step)
{
    // The sideways direction turns every 20 steps: steps 1 to 19 go by -5, 20 to 39 by 5. The
    // other axis drifts by 2 a step, 200 over 100 steps. The viewport is changed directly, so
    // viewMoved() has to follow.
    canvas.viewport().pan(step / 20 % 2 ? 5 : -5, 2);
    canvas.viewMoved();
}
void zoom(DrawingSurface &canvas, int step)
{
    // Shrinks in steps 1 to 19 and grows in 20 to 39. Twenty steps make a factor of about 1.8, and
    // the next twenty undo it, so the scale stays within bounds.
    canvas.zoomBy(step / 20 % 2 ? 1.03 : 1 / 1.03);
}
void sizes(benchmark::internal::Benchmark *benchmark)
{
    benchmark->Arg(1000)->Arg(5000)->Arg(20000)->Iterations(100)->UseManualTime()->Unit(
        benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(moveView, pan, pan)->Apply(sizes);
BENCHMARK_CAPTURE(moveView, zoom, zoom)->Apply(sizes);

// The same with every aid on: at most 1.5 times as long as with none
void panWithAids(benchmark::State &state)
{
    LargePage open(5000);
    // Sets the aids in both cases, off as well as on, so the comparison does not depend on their
    // defaults. The wait after both loops keeps the redrawing that they cause out of the first
    // round.
    for (const char *aid :
         {"angles", "radius", "maxDimensions", "dimensions", "contiguousBreaks", "measuredPoints",
          "calibrationProjection", "origins", "snapPoints"})
        open.settings.designerTemplate.set(aid, state.range(0) == 1);
    for (const char *aid : {"edgeStyleLabels", "edgeStyleSplashLabels"})
        open.settings.designer.set(aid, state.range(0) == 1);
    (void)QTest::qWaitFor([&] { return open.isShown(); }, 60000);
    int steps = 0, frames = 0;
    QObject::connect(open.window.get(), &QQuickWindow::frameSwapped, [&] { ++frames; });
    const auto move = [&] {
        frames = 0;
        // Shares pan() with the plain benchmark, so the two differ in the aids and not in the
        // movement.
        pan(*open.canvas, ++steps);
    };
    UiThread::measure(state, move, [&] { return frames > 0; });
    open.settle();
}
BENCHMARK(panWithAids)
    ->ArgName("aids")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(200)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

// From a change to the page as it is stored
void savePage(benchmark::State &state)
{
    LargePage open(int(state.range(0)));
    bool isStored = false;
    QObject::connect(
        &open.page->session()->events, &SessionEvents::recordSaved, open.page, [&] { isStored = true; });
    // The flag goes down before save(), since recordSaved may come at any time after it.
    const auto save = [&] {
        isStored = false;
        open.drawing().save();
    };
    UiThread::measure(state, save, [&] { return isStored; });
}
BENCHMARK(savePage)->Arg(300)->Arg(5000)->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);

// A copy of the page, until it is stored and has its picture
void copyPage(benchmark::State &state)
{
    LargePage open(int(state.range(0)));
    SessionContext &session = *open.page->session();
    bool isStored = false;
    QObject::connect(&session.events, &SessionEvents::recordSaved, open.page, [&] { isStored = true; });
    std::shared_ptr<DrawingContext> copy;
    const auto make = [&] {
        isStored = false;
        copy = session.job->createDuplicateDrawing(open.drawing().entity);
    };
    // Storing and painting the thumbnail may end in either order, so both are asked for.
    UiThread::measure(
        state, make, [&] { return isStored && !copy->thumbnail.isNull(); },
        [&] {
            // Removes the copy of the round before, so the job does not grow from round to round.
            // The first round has none yet.
            if (copy)
                QCoro::waitFor(session.job->deleteDrawing(copy));
        });
}
BENCHMARK(copyPage)->Arg(300)->Arg(5000)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);

// Times updateValidation() until the session sends drawingValidation.
void checkPage(benchmark::State &state)
{
    LargePage open(int(state.range(0)));
    bool isChecked = false;
    QObject::connect(&open.page->session()->events, &SessionEvents::drawingValidation, open.page, [&] {
        isChecked = true;
    });
    const auto check = [&] {
        isChecked = false;
        open.drawing().updateValidation();
    };
    UiThread::measure(state, check, [&] { return isChecked; });
}
BENCHMARK(checkPage)->Arg(300)->Arg(5000)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);

// Looks for what lies under the pointer, on a grid that crosses itself everywhere.
class Snapping : public TemplatingCommand
{
public:
    using TemplatingCommand::TemplatingCommand;
    // Builds the request for a snap point by hand, without a pointer event. The answer comes back
    // through onSnapPointSelected(), which keeps the type of point in found.
    void snapTo(Point point)
    {
        HitRequest request;
        request.pagePoint = point;
        request.elementTypes = filter::kSnapPoints;
        request.inputType = DesignCommandInputTypes::SnapPoint;
        onHitRequest(request);
    }
    void onSnapPointSelected(const HitResult &hit, const HitRequest &) override { found = hit.pointType; }
    void updateInputRequirementAndHint() override { }

    ElementPointType found = ElementPointType::None;
};

void snapToCrossing(benchmark::State &state)
{
    LargePage open(0);
    const int lines = int(state.range(0)) / 2;
    // With 300 lines there are 150 each way, at 0 to 149 and reaching from -1 to 150. So each
    // crosses all of the other direction, which makes 22,500 crossings.
    for (int i = 0; i < lines; ++i) {
        const float at = float(i), end = float(lines);
        add(open.drawing().entity.elements, {line(at, -1, at, end), line(-1, at, end, at)});
    }
    // Listens before geometryChanged(), so the signal cannot be missed.
    QSignalSpy adorned(&open.page->session()->events, &SessionEvents::drawingAdornments);
    open.drawing().geometryChanged();
    if (!QTest::qWaitFor([&] { return !adorned.isEmpty(); }, 60000))
        return state.SkipWithError("the crossings were not found");
    static constexpr CommandRow kRow = commandRow<Snapping>("Snapping", CommandGroup::Draw, "");
    const auto command = std::make_shared<Snapping>(*open.page->session(), kRow);
    // The first target is (11.2, 10.3), beside the crossing at (11, 10), and each further one lies
    // beside the next crossing. Twenty rounds reach 30.2, well inside the smaller grid.
    float at = 10.2f;
    UiThread::measure(
        state, [&] { command->snapTo({at += 1, 10.3f}); },
        [&] { return command->found == ElementPointType::Intersection; });
}
BENCHMARK(snapToCrossing)
    ->Arg(300)
    ->Arg(5000)
    ->Iterations(20)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

// One measured point with the line that it ends, until all is stored and shown
void measureLine(benchmark::State &state)
{
    LargePage open(0);
    LaserModel &laser = *open.page->laser();
    laser.connectTo(0);
    (void)QTest::qWaitFor([&] { return laser.isConnected(); });
    // Comes before the lines are filled in, because open.drawing() is asked for again afterwards
    // and they belong on the page open then.
    qobject_cast<PageAction *>(open.page->action("insertLevelledPage"))->trigger();
    open.drawing().entity.elements = tops(int(state.range(0)));
    open.drawing().geometryChanged();
    (void)QTest::qWaitFor([&] { return open.isShown(); }, 60000);
    std::size_t points = 0;
    const auto measure = [&] {
        // Counts the points before measuring; one more than that, on a shown page, ends the round.
        points = open.drawing().entity.rawMeasurements.size();
        laser.measure();
    };
    UiThread::measure(state, measure, [&] {
        return open.drawing().entity.rawMeasurements.size() > points && open.isShown();
    });
}
BENCHMARK(measureLine)->Arg(300)->Arg(5000)->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);

// Large pages of another job: it is chosen (0), its pages are shown (1), and their copies come in (2)
void takePages(benchmark::State &state)
{
    OpenPage open;
    JobContext &target = *open.page->session()->job;
    // Gives the other job the edge style set of the target, so both jobs work with the same one.
    const JobEntity job = jobs::load(open.company.store, open.add("House", {}, target.edgeStyleSet->id))->job;
    constexpr std::size_t kPages = 3;
    for (std::size_t i = 0; i < kPages; ++i) {
        DrawingEntity page;
        page.elements = tops(5000);
        if (!drawings::create(open.company.store, job, page))
            return state.SkipWithError("a page was not stored");
    }
    Ui ui = open.ui();
    const auto step = std::size_t(state.range(0));
    std::size_t before = 0;
    // Entry i is the button whose click leads to the state that isDone[i] looks for. "confirm"
    // stands twice: first it shows the pages, then it takes them.
    static constexpr const char *buttons[] = {"otherJob:House", "confirm", "confirm"};
    const std::function<bool()> isDone[]
        = {[&] { return ui.has("confirm") && ui.item("confirm")->isEnabled(); },
           [&] { return ui.has("pickPages"); },
           [&] { return target.drawings().size() == before + kPages && !ui.has("pickPages"); }};
    QQuickItem *button = nullptr;
    // Emits the signal directly, so no mouse event has to find the button.
    UiThread::measure(
        state, [&] { QMetaObject::invokeMethod(button, "clicked"); },
        [&] {
            if (!isDone[step]())
                return false;
            // Waits only after the state is reached; qWait() keeps the event loop running
            // meanwhile.
            QTest::qWait(500); // their pictures
            return true;
        },
        [&] {
            // Closes what the last round left open and waits until it is gone, so the clicks below
            // do not reach old buttons.
            if (ui.has("cancel"))
                ui.click("cancel");
            ui.waitGone("cancel");
            open.page->insertFromJob({});
            // Walks through the steps before the measured one: for argument 2 it chooses the job
            // and shows its pages, and leaves the second "confirm" to the action.
            for (std::size_t i = 0; i < step; ++i) {
                ui.click(buttons[i]);
                (void)QTest::qWaitFor(isDone[i], 60000);
            }
            // Counted after those steps, so that exactly the copies of this round make up the
            // difference of three.
            before = target.drawings().size();
            // Looked up anew in each round, because the picker has been opened again since.
            button = ui.item(buttons[step]);
            QTest::qWait(500);
        });
}
BENCHMARK(takePages)->DenseRange(0, 2)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

void openJob(benchmark::State &state)
{
    OpenPage open;
    const QUuid id = open.add("House");
    const JobEntity job = jobs::load(open.company.store, id)->job;
    for (int i = 0; i < 20; ++i) {
        DrawingEntity page;
        page.elements = tops(300);
        if (!drawings::create(open.company.store, job, page))
            return state.SkipWithError("a page was not stored");
    }
    const auto *canvas = qobject_cast<DrawingSurface *>(open.ui().item("canvas"));
    std::shared_ptr<SessionContext> before;
    const auto begin = [&] {
        // Holding the old session keeps its address in use, so a new one cannot be taken for it in
        // the condition.
        before = open.page->session();
        open.shell.session.reset(); // as on the way home
        open.shell.openJob(id.toString());
        open.page->open();
    };
    UiThread::measure(state, begin, [&] {
        const auto session = open.page->session();
        // A new session alone is not enough: its current drawing must have its adornments and the
        // canvas must have settled.
        return session != before && session->job->drawing()->adornments && canvas->isSettled();
    });
}
BENCHMARK(openJob)->Iterations(10)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
