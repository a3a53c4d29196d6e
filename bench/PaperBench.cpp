/*
 * Times pageJpg() for the first page of a kitchen job and, beside it, JPEG encoding alone, and
 * reports how the two compare.
 */
#include "exchange/Kitchen.h"
#include "exchange/PagePicture.h"

#include <QBuffer>
#include <QElapsedTimer>
#include <QImageReader>
#include <benchmark/benchmark.h>

using namespace vardel;

// The picture of a page; its ratio compares with encoding alone and should stay below 2.
static void paintPicture(benchmark::State &state)
{
    const Kitchen kitchen;
    const ExportJob job = kitchen.job();
    // Decoded from the page's own output, so encoding alone handles a picture of the same size.
    const QImage picture = QImage::fromData(pageJpg(job, 0).content);
    qint64 whole = 0, encoding = 0;
    QElapsedTimer timer;
    for (auto _ : state) {
        timer.start();
        benchmark::DoNotOptimize(pageJpg(job, 0));
        whole += timer.nsecsElapsed();
        // Set before the encoding starts, so that counts in the ratio but not in the reported
        // time.
        state.SetIterationTime(double(timer.nsecsElapsed()) / 1e9);
        QBuffer content;
        content.open(QIODevice::WriteOnly);
        timer.start();
        picture.save(&content, "jpg");
        encoding += timer.nsecsElapsed();
    }
    state.counters["ratio"] = double(whole) / double(encoding);
}
BENCHMARK(paintPicture)->UseManualTime()->Unit(benchmark::kMillisecond);
