/*
 * Measures editing on pages of some hundreds or thousands of lines: previews under the pointer,
 * dragging a set, ending a line, seams, undoing an origin and, without any page, the offset of an
 * outline. The benchmarks with a page build their own LargePage, act on it through pointer events,
 * commands or undo, and wait either for a swapped frame or until the page is computed and shown.
 * What their callbacks share are local variables of the benchmark, captured by reference.
 */
#include "LargePage.h"
#include "UiThread.h"
#include "commands/base/OutlineOffset.h"
#include "commands/base/SeamCourse.h"
#include "render/DisplayList.h"

#include <QTimer>

using namespace vardel;

namespace {

// The taps bring the command to the point where it has something to preview; the hovers are the
// places between which the pointer then goes to and fro.
struct Preview {
    const char *command;
    Points taps, hovers;
};
// Places refer to the first top, which reaches from (0, 0) to (80, 60): {40, 60} is the middle of
// a long side, {80, 30} that of a short one. Each row needs at least one hover, as preview() takes
// the remainder by their number; with two, every move changes the place.
const Preview kPreviews[]
    = {{"DrawLineCommand", {{0, 0}}, {{80, 60}, {80, 0}}},
       {"DrawRectangleCommand", {{0, 0}}, {{-20, -20}, {-20, 20}}},
       {"DrawArcCommand", {{0, 0}, {80, 0}}, {{40, -20}, {40, 20}}},
       {"DrawEllipseCommand", {}, {{40, 30}, {41, 30}}},
       {"DrawNotchCommand", {{40, 60}}, {{40, 70}, {40, 50}}},
       {"DrawScribeLineCommand", {{40, 60}}, {{40, 70}, {40, 50}}},
       {"FilletRadiusCommand", {{40, 60}}, {{80, 30}, {100, 30}}},
       {"FilletChamferCommand", {{40, 60}}, {{80, 30}, {0, 30}}},
       {"OffsetElementCommand", {{40, 60}}, {{40, 70}, {40, 50}}},
       {"OffsetPolygonCommand", {{40, 60}}, {{40, 70}, {40, 50}}},
       {"LabelEdgeMeasurementCommand", {{40, 60}}, {{40, 70}, {40, 50}}},
       {"LabelAngleCommand", {{40, 60}, {80, 30}}, {{90, 70}, {70, 50}}},
       {"LabelSequenceTextCommand", {}, {{40, 30}, {41, 30}}}};

// What the running command shows for one move of the pointer, with its frame
void preview(benchmark::State &state, const Preview &row)
{
    LargePage open(int(state.range(0)));
    open.start(row.command);
    for (const Point tap : row.taps)
        open.tap(tap);
    // After taps there must be a step to undo, and without taps there must be none. The type is
    // compared as well, in case another command is running by now.
    if (open.command().type() != row.command || open.command().canUndoLastStep() == row.taps.empty())
        return state.SkipWithError("not all taps were taken");
    int frames = 0;
    QObject::connect(open.window.get(), &QQuickWindow::frameSwapped, [&] { ++frames; });
    std::size_t moves = 0;
    const auto move = [&] {
        frames = 0;
        // Counted up before use, so with two hovers the first move goes to hovers[1] and the
        // second to hovers[0].
        open.hover(row.hovers[++moves % row.hovers.size()]);
        open.window->update(); // a frame comes also where the move changes nothing
    };
    UiThread::measure(state, move, [&] { return frames > 0; });
}

// One step of a set of 300 lines under the finger
void dragSet(benchmark::State &state)
{
    LargePage open(int(state.range(0)));
    open.start("MultiSelectCommand");
    const ElementList &all = open.drawing().entity.elements;
    // The page must have at least 300 elements. The smallest one asked for has 300 / 4 = 75 tops
    // with 4 sides each, which is just enough.
    open.command().selectionAddElements({all.begin(), all.begin() + 300});
    open.start("MultiMoveCommand");
    int frames = 0;
    QObject::connect(open.window.get(), &QQuickWindow::frameSwapped, [&] { ++frames; });
    Point at{40, 30};
    open.press(at);
    // The length of one screen pixel on the page. At a zoom of 2 it is 0.5, so the first drag goes
    // 15 units and each measured one 1.5 to the side.
    const float pixel = 1 / open.canvas->zoom();
    open.drag(at = at.moved(30 * pixel, 0)); // farther than a tap may slip
    const auto move = [&] {
        frames = 0;
        open.drag(at = at.moved(3 * pixel, pixel));
    };
    UiThread::measure(state, move, [&] { return frames > 0; });
    DisplayList shown;
    open.command().preview(shown);
    // Frames come whether or not the drag took hold, so the preview is asked at the end if it
    // holds all 300 lines.
    if (shown.lines.size() != 300)
        state.SkipWithError("the set was not dragged");
}

// The tap that ends a line, until all is stored and shown
void tapLine(benchmark::State &state)
{
    LargePage open(int(state.range(0)));
    open.start("DrawLineCommand");
    const auto count = [&] { return open.drawing().entity.countElements(); };
    int before = 0;
    float x = 0;
    UiThread::measure(
        state, [&] { open.tap({x + 80, 60}); }, [&] { return count() > before && open.isShown(); },
        [&] {
            // Counted before the first tap, so that isDone waits for what the second one adds. The
            // first run goes from (200, 0) to (280, 60), the next from (400, 0) to (480, 60).
            before = count();
            open.tap({x += 200, 0}); // far enough from the last one not to be a double tap
        });
}

// The first seam on a page, from the choice of the tool on: longestCpuMs below 10.
void firstSeam(benchmark::State &state)
{
    LargePage open(int(state.range(0)));
    const auto tapNext = [&open](Point at) { // an event of its own, as from a hand
        QMetaObject::invokeMethod(
            qApp,
            [&open, at] {
                open.hover(at);
                open.tap(at);
            },
            Qt::QueuedConnection);
    };
    bool isEnding = false;
    const auto countSeams = [&] {
        return std::ranges::count(open.drawing().entity.elements, ElementType::SeamLine, &Element::type);
    };
    const auto begin = [&] {
        open.start("DrawSeamLineCommand");
        tapNext({40, 0});
    };
    UiThread::measure(state, begin, [&] {
        // The check is called again and again and also drives the command: once the first tap has
        // become a step that can be undone, it queues the second. isEnding keeps it from queuing
        // more.
        if (!isEnding && open.command().canUndoLastStep()) {
            isEnding = true;
            tapNext({30, 60});
        }
        return countSeams() == 1 && open.isShown();
    });
}

// A top that parts at its seam, from the tap on the seam on: longestCpuMs below 10.
void pullApart(benchmark::State &state)
{
    LargePage open(int(state.range(0)));
    // Cuts the first top, 80 wide, into two halves of 40. The entity is changed directly, so it is
    // finalized and its change announced by hand, and all of that is awaited before the
    // measurement.
    open.drawing().entity.addElement(makeStraightSeam({40, 0}, {40, 60}, kSeamEdge));
    open.drawing().entity.finalizeForRendering();
    open.drawing().geometryChanged();
    (void)QTest::qWaitFor([&] { return open.isShown(); }, 60000);
    // Two such delays make up at least 1.2 s of the whole, so the elapsed time says little here
    // and longestCpuMs is what counts.
    const auto tapNext = [&open](Point at) { // later than the second half of a double tap
        QTimer::singleShot(600, qApp, [&open, at] { open.tap(at); });
    };
    bool isEnding = false;
    const auto begin = [&] {
        open.start("OffsetShapeCommand");
        tapNext({40, 20});
    };
    UiThread::measure(state, begin, [&] {
        // The seam is highlighted once the first tap has chosen it; only then does the second tap,
        // at (60, 20), pick the half to the right of it.
        if (!isEnding && !open.command().highlightedElements().isEmpty()) {
            isEnding = true;
            tapNext({60, 20});
        }
        return open.drawing().undoRedo.canUndo() && open.isShown();
    });
}

// The whole page moves, and back
void undoOrigin(benchmark::State &state)
{
    LargePage open(int(state.range(0)));
    open.start("LayoutSetZeroZeroOriginCommand");
    const auto isShown = [&] { return open.isShown(); };
    UiThread::measure(
        state, [&] { open.drawing().undoRedo.undo(); }, isShown,
        [&] {
            // The undo before has put the first top back to (0, 0), so its corner is at (80, 60)
            // again in each run.
            open.start("LayoutSetZeroZeroOriginCommand");
            open.tap({80, 60});
            (void)QTest::qWaitFor(isShown, 60000);
        });
}

void moves(benchmark::internal::Benchmark *benchmark)
{
    benchmark->Iterations(50)->UseManualTime()->Unit(benchmark::kMillisecond);
}
void commands(benchmark::internal::Benchmark *benchmark)
{
    benchmark->Arg(300)->Arg(5000)->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK(dragSet)->Arg(300)->Arg(3000)->Apply(moves);
BENCHMARK(tapLine)->Apply(commands);
// A single run for each page: the seam stays there, and the check wants exactly one.
BENCHMARK(firstSeam)->Arg(300)->Arg(5000)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(pullApart)->Arg(300)->Arg(4900)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(undoOrigin)->Apply(commands);

// Registers one benchmark for each row while static variables are initialized, thus before main.
// kPreviews has to stand above it, since variables of one file are initialized in their order.
const bool arePreviewsKnown = [] {
    for (const Preview &row : kPreviews)
        benchmark::RegisterBenchmark((std::string("preview/") + row.command).c_str(), preview, row)
            ->Arg(300)
            ->Arg(5000)
            ->Apply(moves);
    return true;
}();

// The outline is a regular polygon around a circle with a radius of 200. With 400 sides each spans
// 0.9 degrees and is about 3.14 long. The sides are built anew while the clock is paused, so only
// the offset counts.
void offsetLargeOutline(benchmark::State &state)
{
    const int count = int(state.range(0));
    for (auto _ : state) {
        state.PauseTiming();
        ElementList sides;
        for (int i = 0; i < count; ++i)
            sides.push_back(std::make_shared<LineElement>(
                ray(200, 360. * i / count)->end(), ray(200, 360. * (i + 1) / count)->end()));
        state.ResumeTiming();
        if (!offsetOutline(sides, -20))
            return state.SkipWithError("not offset");
    }
}
BENCHMARK(offsetLargeOutline)->Arg(400)->Arg(1600)->Unit(benchmark::kMicrosecond);

} // namespace
