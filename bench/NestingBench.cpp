/*
 * Times mouse and key input on the nesting page, up to the next frame or up to a stored layout
 * with a settled canvas. FullSlabs fills the slabs and sends mouse events to the canvas at places
 * given in layout coordinates. dragPieces() keeps one drag going for all its rounds, while
 * changePieces() pairs an action with the step that must come before it.
 */
#include "UiThread.h"
#include "ui/designer/PageAction.h"
#include "ui/nesting/OpenNesting.h"

using namespace vardel;

namespace {

// The nesting page with so many pieces of 60 x 60 on slabs with room for eight, or in one heap
class FullSlabs : public OpenNesting
{
public:
    // Expects a multiple of eight: 400 pieces ask for 50 slabs, but 20 would ask for two and put
    // the last four at index 2.
    explicit FullSlabs(int pieces, bool isHeap = false)
        : OpenNesting(pieces / kOnSlab)
    {
        for (int i = 0; i < pieces; ++i) {
            // Place 5 lands in column 1 of row 1, at (73, 73); the step of 70 leaves 10 between
            // pieces. In a heap the places repeat after 60 pieces, so 400 of them lie on top of
            // each other on slab 0.
            const int place = i % kOnSlab;
            if (isHeap)
                addPiece(0, 3 + float(i % 20), 3 + float(i % 30), 60, 60);
            else
                addPiece(i / kOnSlab, 3 + float(place % 4) * 70, 3 + float(place / 4) * 70, 60, 60);
        }
        start("ShapeEditCommand");
        (void)QTest::qWaitFor([this] { return isShown(); }, 60000);
    }
    bool isShown() const { return session().work.isIdle() && canvas->isSettled(); }
    const Shape &piece(int number) const { return layout().slabs[std::size_t(number)]->shapes.front(); }
    void send(QEvent::Type type, Point at) const
    {
        const QPointF place = canvas->viewport().toCanvas(at);
        // Qt reports in buttons() what is still held after the event, so a release carries none.
        const Qt::MouseButtons down = type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton;
        QMouseEvent event(type, place, place, Qt::LeftButton, down, {});
        QCoreApplication::sendEvent(canvas, &event);
    }
    void press(int slab) const { send(QEvent::MouseButtonPress, boxOf(piece(slab)).center()); }

    static constexpr int kOnSlab = 8;
};

// One frame while so many of all pieces are dragged from slab to slab
void dragPieces(benchmark::State &state)
{
    FullSlabs open(int(state.range(0)), state.range(2));
    const auto chosen = std::size_t(state.range(1));
    // Chooses in slab order: 100 of 400 pieces are those of the first twelve slabs and four of the
    // thirteenth.
    for (const auto &slab : open.layout().slabs)
        for (const auto &shape : slab->shapes)
            if (open.running()->shapeSelection().size() < chosen)
                open.running()->shapeSelectionAdd(shape);
    int frames = 0, steps = 0;
    QObject::connect(open.window.get(), &QQuickWindow::frameSwapped, [&] { ++frames; });
    // Slab 0 holds the first chosen piece, so the press falls on the selection and the moves below
    // drag all of it.
    open.press(0);
    (void)QTest::qWaitFor([&] { return open.isShown(); }, 60000);
    const auto move = [&] {
        frames = 0;
        ++steps;
        // x differs from the step before, so there is something new to paint. y stays between -40
        // and -46, above the places where the pieces were put.
        open.send(QEvent::MouseMove, {float(steps % 60) * (state.range(2) ? 1 : 10), -40 - float(steps % 7)});
    };
    UiThread::measure(state, move, [&] { return frames > 0; });
    // A press that altered the selection would have timed another number of pieces, so such a run
    // is reported as an error.
    if (open.running()->shapeSelection().size() != chosen)
        state.SkipWithError("other pieces were dragged");
}
BENCHMARK(dragPieces)
    ->ArgNames({"pieces", "chosen", "isHeap"})
    ->Args({16, 1, false})
    ->Args({400, 1, false})
    ->Args({400, 100, false})
    ->Args({400, 100, true})
    ->Iterations(200)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

// What ends with a stored layout and a sharp picture
void changePieces(
    benchmark::State &state, void (*change)(FullSlabs &, int), void (*prepare)(FullSlabs &, int))
{
    FullSlabs open(400);
    int step = 0;
    const auto isShown = [&] { return open.isShown(); };
    const auto begin = [&] {
        // Moves on to the next slab; the action then reads the same step. The remainder stays
        // within the 50 slabs.
        prepare(open, ++step % 50);
        (void)QTest::qWaitFor(isShown, 60000);
    };
    UiThread::measure(state, [&] { change(open, step % 50); }, isShown, begin);
}
void press(FullSlabs &open, int slab)
{
    open.press(slab);
}
void release(FullSlabs &open, int slab)
{
    open.send(QEvent::MouseButtonRelease, open.boxOf(open.piece(slab)).center().moved(5, 5));
}
void drag(FullSlabs &open, int slab)
{
    press(open, slab);
    // Goes 50 away and comes back to 5, the offset at which release() lets go.
    for (const float by : {50.f, 5.f})
        open.send(QEvent::MouseMove, open.boxOf(open.piece(slab)).center().moved(by, by));
}
void choose(FullSlabs &open, int slab)
{
    press(open, slab);
    open.send(QEvent::MouseButtonRelease, open.boxOf(open.piece(slab)).center());
}
// Acts on what is selected, whatever the slab, so choose() has to come first.
void nudge(FullSlabs &open, int)
{
    QTest::keyClick(open.window.get(), Qt::Key_Right);
}
void chooseAndNudge(FullSlabs &open, int slab)
{
    choose(open, slab);
    nudge(open, slab);
}
void undo(FullSlabs &open, int)
{
    static_cast<PageAction *>(open.page->action("undo"))->trigger();
}
void settings(benchmark::internal::Benchmark *benchmark)
{
    benchmark->Iterations(30)->UseManualTime()->Unit(benchmark::kMillisecond);
}
// The name comes first, then the action, then its preparation. Here release() ends the press of
// the round before.
BENCHMARK_CAPTURE(changePieces, press, press, release)->Apply(settings);
BENCHMARK_CAPTURE(changePieces, release, release, drag)->Apply(settings);
BENCHMARK_CAPTURE(changePieces, nudge, nudge, choose)->Apply(settings);
BENCHMARK_CAPTURE(changePieces, undo, undo, chooseAndNudge)->Apply(settings);

} // namespace
