/*
 * Times work on layouts: opening a job that holds ten of them, moving all pieces, laying out by
 * command and nesting fresh square pieces. FullLayouts builds the shared start: one page is nested
 * once, its layout is copied, and the job is reopened. The benchmarks hand UiThread::measure() an
 * action and a condition that tells when its effect is there. Where a round uses up its starting
 * state, a preparation is handed over as well.
 */
#include "UiThread.h"
#include "commands/layout/AddSlabCommand.h"
#include "commands/layout/NestingCommand.h"
#include "commands/layout/OptimizeShapesOnSlabForJobCommand.h"
#include "commands/layout/ShapeEditCommand.h"
#include "session/OpenLayout.h"

using namespace vardel;

namespace {

// Ten layouts with sixty pieces each, from a page of 5,000 lines
class FullLayouts : public OpenLayout
{
public:
    FullLayouts()
    {
        // Rectangles in this style fill up the page without becoming pieces; the count of 60
        // expected after nesting holds that.
        const int reference = EdgeStyleSetEntity::builtIn().getReferenceEdgeStyle().styleId;
        ElementList lines;
        for (int i = 0; i < 60; ++i) {
            const float x = float(i % 10) * 200, y = float(i / 10) * 100;
            add(lines, rectangle(x, y, x + 150, y + 60));
        }
        // Runs on the size of the list, not on i. The filling starts at x = 3000, clear of the
        // pieces, which end at 9 * 200 + 150 = 1950.
        for (int i = 0; lines.size() < 5000; ++i) {
            const float x = 3000 + float(i % 50) * 20, y = float(i / 50) * 20;
            add(lines, rectangle(x, y, x + 10, y + 10, reference));
        }
        const auto page = addPage(lines);
        designer.layoutChoice = {{page}, "grey"};
        nest();
        EXPECT_EQ(layout().summary().shapeCount, 60);
        // Starts at 1 because the nested layout is the first of the ten.
        for (int i = 1; i < 10; ++i) {
            LayoutEntity copy = layout().entity;
            // Without this the copy would carry the id of the layout it was made from.
            copy.id = {};
            job().layouts().addLayout(std::move(copy))->save();
        }
        reopen();
        // The earlier choice names the page from before reopen(), so it is made again from the
        // job's present drawings.
        designer.layoutChoice = {job().drawings(), "grey"};
    }
    void nest() { (void)run<NestingCommand>(); }
    // Tells that a layout command has ended and ShapeEditCommand is current again. No current
    // command counts as not resting.
    bool isResting() const
    {
        const auto current = session->commands.current();
        return current && current->type() == "ShapeEditCommand";
    }
};

void moveAllPieces(benchmark::State &state)
{
    FullLayouts open;
    open.start("ShapeEditCommand");
    const auto move = [&] {
        const auto edit = std::dynamic_pointer_cast<ShapeEditCommand>(open.session->commands.current());
        for (const auto &slab : open.slabs())
            for (const auto &shape : slab->shapes)
                edit->shapeSelectionAdd(shape);
        edit->modifySelection();
        edit->offset(1, 1);
        edit->executeCommand(true);
        // Takes the move back, so the next round starts from the same places. The undo is part of
        // the measured action.
        open.layout().undoRedo.undo();
    };
    UiThread::measure(state, move, [] { return true; });
}

template <class Command> void layOut(benchmark::State &state)
{
    FullLayouts open;
    const auto begin = [&] { open.start(Command::kRow.type); };
    UiThread::measure(state, begin, [&] { return open.isResting(); });
}

// So many square pieces; clockMs tells how long it takes, nearly all of it on a worker.
void nestPieces(benchmark::State &state)
{
    OpenLayout open;
    const float side = float(state.range(1));
    ElementList lines;
    for (int i = 0; i < state.range(0); ++i) {
        const float x = float(i % 20) * 100, y = float(i / 20) * 100;
        add(lines, rectangle(x, y, x + side, y + side));
    }
    open.designer.layoutChoice = {{open.addPage(lines)}, "grey"};
    const auto isResting = [&] {
        const auto current = open.session->commands.current();
        return current && current->type() == "ShapeEditCommand";
    };
    // Nesting ends when ShapeEditCommand is current again, which isResting looks for.
    const auto nest = [&] { open.session->commands.createCommand("NestingCommand", true); };
    UiThread::measure(state, nest, isResting, [&] { open.layout().resetSlabLayouts(); });
    state.counters["slabs"] = double(open.slabs().size());
}

void openLayouts(benchmark::State &state)
{
    FullLayouts open;
    Response<LoadedJob> loaded(RequestResult::Invalid);
    // Must run before each show, which moves the loaded job out of the response.
    const auto load = [&] {
        open.session.reset();
        loaded = SessionContext::loadJob(open.company.store, open.id);
    };
    const auto show = [&] {
        open.session = SessionContext::open(
            {open.company.store, open.settings, open.userSettings, open.commands}, std::move(*loaded));
        open.session->attach(&open.designer);
        open.job().activate();
    };
    UiThread::measure(state, show, [&] { return open.session->work.isIdle(); }, load);
}

void settings(benchmark::internal::Benchmark *benchmark)
{
    benchmark->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);
}
BENCHMARK(openLayouts)->Apply(settings);
BENCHMARK(moveAllPieces)->Apply(settings);
BENCHMARK(layOut<NestingCommand>)->Apply(settings);
BENCHMARK(nestPieces)
    ->ArgNames({"pieces", "side"})
    ->Args({100, 85})
    ->Args({400, 85})
    ->Args({400, 25}) // a hundred to a slab
    ->Iterations(5)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(layOut<OptimizeShapesOnSlabForJobCommand>)->Apply(settings);

} // namespace
