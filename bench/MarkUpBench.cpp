#include "UiThread.h"
#include "ui/photos/MarkUpWindow.h"

using namespace vardel;

namespace {

// One step of the pen on a photo of 24 megapixels, until it is seen: within one frame, and with 200 marks at
// most 1.5 times as long as with none.
void drawOnPhoto(benchmark::State &state)
{
    MarkUpWindow open({6000, 4000});
    open.command()->setSetting("markupShapeDetection", false);
    open.use(PhotoMarkUpMode::Pen);
    for (int i = 0; i < state.range(0); ++i) {
        InkStroke stroke{MarkUpType::Pen, quint32(i), {}, {}};
        for (int j = 0; j < 200; ++j)
            stroke.inkPoints.push_back({{float(j) * 4, float(i) * 3 + float(j % 9)}, 0.5, 0, 0, 0});
        open.photo(0)->entity.markUps.push_back({1000, 667, 4, Qt::red, stroke});
    }
    open.photo(0)->save(true);
    (void)open.settle();
    int frames = 0, steps = 0;
    QObject::connect(open.window.get(), &QQuickWindow::frameSwapped, [&] { ++frames; });
    const auto move = [&] {
        frames = 0;
        ++steps;
        open.moveTo({100 + steps * 3., 300 + 200 * std::sin(steps * 0.1)});
    };
    (void)QTest::qWaitFor([&] { return open.open.session->work.isIdle(); }, 60000);
    open.press({100, 300});
    for (int i = 0; i < state.range(1); ++i) // a long stroke already
        open.moveTo({450 + 300 * std::sin(i * 0.013), 350 + 300 * std::sin(i * 0.017)});
    UiThread::measure(state, move, [&] { return frames > 0; });
    open.release({100, 300});
}
BENCHMARK(drawOnPhoto)
    ->ArgNames({"marks", "points"})
    ->Args({0, 0})
    ->Args({200, 0})
    ->Args({0, 3000})
    ->Iterations(200)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

// The pen is lifted: the mark is stored and painted with all others.
void finishMark(benchmark::State &state)
{
    MarkUpWindow open({6000, 4000});
    open.use(PhotoMarkUpMode::Pen);
    const auto draw = [&] {
        (void)open.settle();
        (void)QTest::qWaitFor([&] { return open.open.session->work.isIdle(); }, 60000);
        open.press({450, 350});
        for (int i = 0; i < state.range(0); ++i)
            open.moveTo({450 + 300 * std::sin(i * 0.013), 350 + 300 * std::sin(i * 0.017)});
        open.window->grabWindow(); // it has been seen
    };
    const auto lift = [&] { open.release({450, 350}); };
    UiThread::measure(state, lift, [&] { return open.canvas->isSettled(); }, draw);
}
BENCHMARK(finishMark)
    ->ArgName("points")
    ->Arg(100)
    ->Arg(3000)
    ->Iterations(30)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

} // namespace
