/*
 * Times the geometry behind a page without any window: build(), which finds the pieces, and
 * calculateAdornments(), which works out what is shown of it. The functions before the benchmarks
 * make pages that load the code in different ways, from ordinary kitchens to one long outline or a
 * dense grid. They share the signature ElementList(int), so that buildPage() and adornPage() can
 * take them as arguments.
 */
#include "adornments/Adornments.h"
#include "model/entities/DrawingEntity.h"
#include "shapes/Page.h"

#include <benchmark/benchmark.h>

using namespace vardel;

namespace {

// Wraps the parts in an element that holds others, such as a sink or a seam. The geometry is
// finalized after the parts are in, since it depends on them.
template <class Container> ElementPtr container(const ElementList &parts)
{
    const auto made = std::make_shared<Container>();
    *made->elements() = parts;
    made->finalizeGeometry();
    return made;
}

// A corner top with a sink and a seam, two splashes and an island: 20 elements
ElementList kitchen(float x, float y)
{
    ElementList page = lShape();
    page.push_back(container<DropInElement>(roundedRectangle(90, 12, 150, 52, 2.54f)));
    page.push_back(container<SeamLineElement>(chain({{65, 65}, {65, 0}}, kSeamEdge)));
    add(page, rectangle(0, 260, 240, 270, kWall));
    add(page, rectangle(0, 280, 200, 290, kWall));
    add(page, rectangle(100, 100, 220, 200));
    // The coordinates above are relative to the kitchen; this moves the whole to its place.
    for (const ElementPtr &element : page)
        element->offset(x, y);
    return page;
}

// Takes a number of elements, not of kitchens: 300 gives 15, in rows of ten. Anything below 20
// gives an empty page.
ElementList kitchens(int count)
{
    ElementList page;
    for (int i = 0; i < count / 20; ++i)
        add(page, kitchen(float(i % 10) * 300, float(i / 10) * 300));
    return page;
}

// One outline of short lines, as curves come from other programs
ElementList polyline(int count)
{
    Points corners;
    for (int i = 0; i < count; ++i) {
        // The radius equals the count, so the sides stay about 6.28 long however many there are.
        const double angle = -2 * std::numbers::pi * i / count;
        corners.emplace_back(float(count * std::cos(angle)), float(count * std::sin(angle)));
    }
    return closed(corners);
}

ElementList crossingGrid(int count)
{
    ElementList page;
    const float length = float(count) * 5;
    for (int i = 0; i < count / 2; ++i) {
        // For 60 lines, 30 run each way at 5, 15 and so on to 295, each 300 long. They make 900
        // crossings, a number that grows with the square of the count.
        const float at = float(i + 1) * 10 - 5;
        add(page, chain({{0, at}, {length, at}}));
        add(page, chain({{at, 0}, {at, length}}));
    }
    return page;
}

ElementList seamedTop(int seams)
{
    // Five seams give a top of 600 with seams at 100 to 500, which part it into six equal
    // stretches.
    const float length = float(seams + 1) * 100;
    ElementList page = rectangle(0, 0, length, 60);
    for (int i = 1; i <= seams; ++i)
        page.push_back(
            container<SeamLineElement>(chain({{float(i) * 100, 0}, {float(i) * 100, 60}}, kSeamEdge)));
    return page;
}

// One long splash with pieces drawn against it
ElementList besideSplash(int count)
{
    ElementList page = rectangle(0, 0, float(count) * 12.5f, 10);
    // The rectangles begin at y = 10, right on the long edge of the splash, with gaps of 10
    // between them.
    for (int i = 0; i < count / 4; ++i)
        add(page, rectangle(float(i) * 50, 10, float(i) * 50 + 40, 60));
    return page;
}

void buildPage(benchmark::State &state, ElementList (*make)(int))
{
    // Made once outside the loop, so only build() is timed.
    const ElementList page = make(int(state.range(0)));
    std::size_t pieces = 0;
    for (auto _ : state)
        pieces = build(page).shapes.size();
    state.counters["pieces"] = double(pieces);
}

// From a change of the page to what is shown of it.
void adornPage(benchmark::State &state, ElementList (*make)(int))
{
    DrawingEntity page;
    page.elements = make(int(state.range(0)));
    // Replaces real fonts by a plain rule: eight characters at size 10 measure 40 by 10.
    const MeasureText measureText = [](const QString &text, float size, const QString &) {
        return Rect(float(text.size()) * size / 2, size);
    };
    for (auto _ : state) {
        // Each round works on its own copy of the entity; the copying is inside the loop and
        // counts in the time.
        const DrawingEntity copy(page);
        if (!calculateAdornments({copy, EdgeStyleSetEntity::builtIn(), measureText}))
            state.SkipWithError("no result");
    }
}

void sizes(benchmark::internal::Benchmark *benchmark)
{
    benchmark->Arg(60)->Arg(300)->Arg(1000)->Arg(5000)->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(buildPage, kitchens, kitchens)->Apply(sizes);
BENCHMARK_CAPTURE(buildPage, polyline, polyline)->Apply(sizes);
BENCHMARK_CAPTURE(buildPage, crossingGrid, crossingGrid)->Apply(sizes);
BENCHMARK_CAPTURE(buildPage, besideSplash, besideSplash)->Arg(1000)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(buildPage, seamedTop, seamedTop)->Arg(5)->Arg(20)->Arg(50)->Unit(benchmark::kMillisecond);
// Adds a fifth size to the four from sizes().
BENCHMARK_CAPTURE(adornPage, kitchens, kitchens)->Apply(sizes)->Arg(20000);
BENCHMARK_CAPTURE(adornPage, polyline, polyline)->Apply(sizes);
BENCHMARK_CAPTURE(adornPage, crossingGrid, crossingGrid)
    ->Arg(60)
    ->Arg(300)
    ->Arg(1000)
    ->Arg(5000)
    ->Unit(benchmark::kMillisecond);

} // namespace
