#include "UiThread.h"
#include "commands/base/OutlineOffset.h"
#include "model/elements/Make.h"
#include "session/OpenJob.h"
#include "shapes/Page.h"

#include <QTest>

using namespace vardel;

namespace {

// What a hover shows of a corner, on a page of so many lines
void previewCorner(benchmark::State &state)
{
    OpenJob open;
    open.job().showDrawing(open.job().createBlankDrawing());
    ElementList page;
    for (int i = 0; i < state.range(0) / 4; ++i)
        add(page,
            rectangle(
                float(i % 25) * 100, float(i / 25) * 100, float(i % 25) * 100 + 80,
                float(i / 25) * 100 + 60));
    open.page().entity.elements = page;
    open.page().entity.finalizeForRendering();
    open.page().geometryChanged();
    (void)QTest::qWaitFor([&] { return open.page().isAdorned(); }, 60000);
    const auto command = open.start("FilletRadiusCommand");
    command->onPagePointClicked({40, 0});
    for (auto _ : state)
        command->onPointerMove({80, 30}, {});
}
BENCHMARK(previewCorner)->Arg(300)->Arg(3000)->Unit(benchmark::kMicrosecond);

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
        benchmark::DoNotOptimize(offsetOutline(sides, -20));
    }
}
BENCHMARK(offsetLargeOutline)->Arg(400)->Arg(1600)->Unit(benchmark::kMicrosecond);

} // namespace
