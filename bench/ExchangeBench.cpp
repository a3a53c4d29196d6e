/*
 * Measures how the exchange formats are written and read: pictures, DXF, PDF, job packages and the
 * zip of a whole job. Many benchmarks go through compare, which sets the work beside a related
 * piece of work and reports the quotient as the counter "ratio", so the limits given for them
 * depend little on the speed of the machine. The two imports run through the UI and are timed by
 * UiThread::measure, and readManyLayers is a plain loop that also reports the peak of memory. The
 * helpers in between make the pages and DXF files that serve as input.
 */
#include "UiThread.h"
#include "adornments/Adornments.h"
#include "exchange/Bundles.h"
#include "exchange/JobPdf.h"
#include "exchange/Kitchen.h"
#include "exchange/Manifest.h"
#include "exchange/OutputFile.h"
#include "exchange/Packages.h"
#include "exchange/PagePicture.h"
#include "exchange/dxf/DxfImport.h"
#include "exchange/dxf/PageDxf.h"
#include "model/elements/LineElement.h"
#include "session/TaskQueue.h"
#include "ui/home/HomeWindow.h"
#include "ui/templating/OpenPage.h"

#include <QBuffer>
#include <QElapsedTimer>
#include <QFile>
#include <QImageReader>
#include <benchmark/benchmark.h>

#include <charconv>
#include <random>
#include <sys/resource.h>

using namespace vardel;

namespace {

// The time of the work, and as its ratio how often that of the other work goes into it. Both get something
// new to work on each time.
template <class Prepare, class Work, class Other>
void compare(benchmark::State &state, Prepare prepare, Work work, Other other)
{
    QElapsedTimer timer;
    // The subject is made before the clock starts and destroyed after it was read, so neither
    // counts.
    const auto measure = [&](auto &what) {
        const auto subject = prepare();
        timer.start();
        what(subject);
        return double(timer.nsecsElapsed()) / 1e9;
    };
    double ours = 0, others = 0;
    for (auto _ : state) {
        // The other work goes first in each round. The ratio is that of the sums: 2 s and 4 s
        // beside 1 s and 3 s give 6 / 4 = 1.5, so long rounds weigh more than short ones.
        others += measure(other);
        const double time = measure(work);
        ours += time;
        // Only the work is reported as the time of the iteration, which is why each benchmark that
        // calls compare has to be registered with UseManualTime.
        state.SetIterationTime(time);
    }
    state.counters["ratio"] = ours / others;
}

// The picture of a page, beside encoding alone: below 2.
void paintPicture(benchmark::State &state)
{
    const Kitchen kitchen;
    // Decoded from the picture of the same page, so that encoding alone deals with the same size
    // and content.
    const QImage picture = QImage::fromData(pageJpg(kitchen.job(), 0).content);
    compare(
        state, [&] { return kitchen.job(); },
        [](const ExportJob &job) { benchmark::DoNotOptimize(pageJpg(job, 0)); },
        [&](const ExportJob &) {
            QBuffer content;
            content.open(QIODevice::WriteOnly);
            picture.save(&content, "jpg");
        });
}
BENCHMARK(paintPicture)->UseManualTime()->Unit(benchmark::kMillisecond);

// The DXF of a large page, beside the adornments that it needs: below 2.
void writeDxf(benchmark::State &state)
{
    Kitchen kitchen;
    DrawingEntity &page = kitchen.addPage("Tops", "[]");
    // 5000 lines make 1250 tops in 25 rows of 50. i / 50 is meant as a whole number, the row: top
    // 51 has its corner at (100, 100).
    for (int i = 0; i < int(state.range(0)) / 4; ++i) {
        const Point corner(float(i % 50) * 100, float(i / 50) * 100);
        const Point corners[] = {corner, corner.moved(80, 0), corner.moved(80, 60), corner.moved(0, 60)};
        for (int side = 0; side < 4; ++side)
            page.elements.push_back(std::make_shared<LineElement>(corners[side], corners[(side + 1) % 4]));
    }
    // Each side gets a job of its own, so that adornments computed for one are not found ready by
    // the other. Index 2 is the page added above.
    compare(
        state, [&] { return kitchen.job(); },
        [](const ExportJob &job) { benchmark::DoNotOptimize(pageDxf(job, 2)); },
        [](const ExportJob &job) { benchmark::DoNotOptimize(&job.adornmentsOf(job.pages[2])); });
}
BENCHMARK(writeDxf)->Arg(5000)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

// Lines that touch no other, from one axis to the other, and steps that form one chain
DrawingEntity pageOfLines(int count, bool areJoined)
{
    DrawingEntity page;
    page.id = QUuid::createUuid();
    Point at{0, 0};
    for (int i = 0; i < count; ++i) {
        const Point next = areJoined ? at.moved(i % 2 ? 30.f : 0.f, i % 2 ? 0.f : 30.f)
                                     : Point{float(i / 1000) + 0.125f, float(i % 1000) + 0.75f};
        if (!areJoined)
            at = {float(i % 1000) + 0.25f, float(i / 1000) + 0.5f};
        page.elements.push_back(std::make_shared<LineElement>(at, next));
        page.elements.back()->edgeStyle = 2;
        at = next;
    }
    page.finalizeForRendering();
    return page;
}

// The PDF of 10,000 lines beside that of 1,000: below 12.
void writePdfOfLines(benchmark::State &state)
{
    Kitchen many, few;
    many.loaded.drawings = {pageOfLines(10'000, state.range(0))};
    few.loaded.drawings = {pageOfLines(1000, state.range(0))};
    const auto write = [](const Kitchen &kitchen) { benchmark::DoNotOptimize(pagePdf(kitchen.job(), 0)); };
    // The kitchens stay the same, so there is nothing to prepare, but write makes a new job each
    // time and its making counts on both sides. Time that grows with the number of lines gives a
    // ratio of about 10, time that grows with its square about 100.
    compare(state, [] { return 0; }, [&](int) { write(many); }, [&](int) { write(few); });
}
BENCHMARK(writePdfOfLines)
    ->ArgName("joined")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(5)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

// Tops with a sink in each, or lines that hardly touch; the more there are, the larger is the page.
DrawingEntity spreadPage(int count, bool arePieces)
{
    DrawingEntity page;
    page.id = QUuid::createUuid();
    // As many columns as the root of the number of tops, so the page grows in both directions:
    // 10,000 lines give 1250 tops in 35 columns, 100,000 give 12,500 in 111. With fewer than 8
    // lines this is 0, but then the loop that divides by it does not run.
    const int columns = int(std::sqrt(count / 8));
    // Without a seed the generator starts from the same state each time, so the same arguments
    // give the same page.
    std::mt19937 random;
    std::uniform_real_distribution<float> uneven(0, 60);
    for (int i = 0; i < count / 8; ++i) {
        const Point corner(float(i % columns) * 400, float(i / columns) * 100);
        // At most 300 wide in columns of 400 and 62 deep in rows of 100, so neighbouring tops stay
        // apart.
        const float width = 240 + uneven(random), depth = 62;
        const Points top{corner, corner.moved(width, 0), corner.moved(width, depth), corner.moved(0, depth)};
        const Points sink{
            corner.moved(90, 8), corner.moved(150, 8), corner.moved(150, 54), corner.moved(90, 54)};
        for (const Points &outline : {top, sink})
            for (std::size_t side = 0; side < 4; ++side) {
                const Point start = outline[side], end = outline[(side + 1) % 4];
                // Called for each coordinate anew, so the two sides that meet at a corner are
                // shifted differently and the outline falls into loose lines. For pieces the shift
                // is 0 and the corners close.
                const auto away = [&] { return arePieces ? 0.f : uneven(random); };
                page.elements.push_back(
                    std::make_shared<LineElement>(start.moved(away(), away()), end.moved(away(), away())));
                page.elements.back()->edgeStyle = 2;
            }
    }
    page.finalizeForRendering();
    return page;
}

// The PDF of 100,000 lines beside that of 10,000 on a tenth of the area: below 12.
void writePdfOfPlan(benchmark::State &state)
{
    Kitchen many, few;
    many.loaded.drawings = {spreadPage(100'000, state.range(0))};
    few.loaded.drawings = {spreadPage(10'000, state.range(0))};
    const auto write = [](const Kitchen &kitchen) { benchmark::DoNotOptimize(pagePdf(kitchen.job(), 0)); };
    compare(state, [] { return 0; }, [&](int) { write(many); }, [&](int) { write(few); });
}
BENCHMARK(writePdfOfPlan)
    ->ArgName("pieces")
    ->Arg(0)
    ->Arg(1)
    ->Iterations(3)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

// The floor for readDxf to be compared with: cutting the text into lines and trying each as a
// number.
double splitIntoNumbers(std::string_view text)
{
    double sum = 0;
    while (!text.empty()) {
        const std::string_view line = text.substr(0, text.find('\n'));
        // After the last line there may be no line break to skip, so the length is capped at what
        // is left.
        text.remove_prefix(std::min(text.size(), line.size() + 1));
        // from_chars leaves the number as it is where a line holds no number, so words add 0.
        double number = 0;
        std::from_chars(line.data(), line.data() + line.size(), number);
        sum += number;
    }
    return sum;
}

// A drawing of another program; throws when it cannot be written.
void writeLines(const QString &path, std::size_t lines, std::size_t layers = 1)
{
    QByteArray text = "0\nSECTION\n2\nENTITIES\n";
    for (std::size_t i = 0; i < lines; ++i)
        text
            += QStringLiteral(
                   "0\nLINE\n5\n%1\n330\n1F\n100\nAcDbEntity\n8\n%4\n100\nAcDbLine\n10\n%2.25\n20\n%3.5\n30\n"
                   "0.0\n11\n%3.125\n21\n%2.75\n31\n0.0\n")
                   .arg(i + 100, 0, 16)
                   .arg(i % 1000)
                   .arg(i / 1000)
                   .arg(i % layers)
                   .toLatin1();
    if (const auto written = writeFile(path, text + "0\nENDSEC\n0\nEOF\n"); !written)
        throw std::runtime_error(written.message.toStdString());
}

// A drawing of another program, beside splitting its text into lines and numbers: below 4.
void readDxf(benchmark::State &state)
{
    const Kitchen kitchen;
    const QString path = kitchen.folder.filePath("lines.dxf");
    // Each LINE takes 12 pairs of a code and a value, thus 24 lines of text, so 100,000 of them
    // make 4166 elements.
    const auto lines = std::size_t(state.range(0)) / 24; // of text
    writeLines(path, lines);
    QFile file(path);
    if (!file.open(QFile::ReadOnly))
        return state.SkipWithError("the file cannot be read");
    const QByteArray text = file.readAll();
    // Analyzed once and outside the measurement, whereas readManyLayers counts the analysis too.
    const DxfChoices choices(kitchen.options.units, analyzeDxfFiles({path}, kitchen.loaded.edgeStyles));
    compare(
        state, [] { return 0; },
        [&](int) {
            const auto read = readDxfFile(path, kitchen.loaded.edgeStyles, choices);
            // A reader that drops lines would look fast, so the number of elements is checked each
            // time.
            if (!read || read->page.elements.size() != lines)
                state.SkipWithError("lines are missing");
        },
        [&](int) {
            benchmark::DoNotOptimize(splitIntoNumbers({text.constData(), std::size_t(text.size())}));
        });
}
// As many layers as lines: below 5 s and, with all that the program holds anyway, 500 MB.
void readManyLayers(benchmark::State &state)
{
    const Kitchen kitchen;
    const QString path = kitchen.folder.filePath("layers.dxf");
    writeLines(path, 200'000, 200'000);
    for (auto _ : state) {
        const DxfChoices choices(kitchen.options.units, analyzeDxfFiles({path}, kitchen.loaded.edgeStyles));
        benchmark::DoNotOptimize(readDxfFile(path, kitchen.loaded.edgeStyles, choices));
    }
    // ru_maxrss is the peak of the whole process up to now, in kilobytes on Linux. Benchmarks that
    // ran earlier in the same process count in it.
    rusage used;
    getrusage(RUSAGE_SELF, &used);
    state.counters["mostMB"] = double(used.ru_maxrss) / 1024;
}
BENCHMARK(readManyLayers)->Iterations(1)->Unit(benchmark::kMillisecond);

BENCHMARK(readDxf)->Arg(100'000)->UseManualTime()->Unit(benchmark::kMillisecond);

// The same as a new page of the open job, for the UI thread; each question is answered with what is proposed.
void importDxf(benchmark::State &state)
{
    OpenPage open;
    const QString path = open.company.folder.filePath("lines.dxf");
    writeLines(path, std::size_t(state.range(0)), std::size_t(state.range(1)));
    SessionContext &session = *open.page->session();
    std::size_t pages = 0;
    UiThread::measure(
        state, [&] { open.page->importFiles({path}); },
        [&] {
            // The check also answers the questions: it is called until the import is through and
            // presses Return whenever a dialog offers to confirm.
            if (open.ui().has("confirm"))
                open.ui().key(Qt::Key_Return);
            // Each run leaves one more page, so the number is compared with that taken before the
            // run. The new page alone is not the end: the queued work and the dialogs have to be
            // finished as well.
            return session.job->drawings().size() > pages && session.work.isIdle()
                && !open.shell.dialogs.isOpen();
        },
        [&] { pages = session.job->drawings().size(); });
}
BENCHMARK(importDxf)
    ->ArgNames({"lines", "layers"})
    ->Args({300, 1})
    ->Args({300, 100})
    ->Args({1000, 1000})
    ->Iterations(5)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);

// A large job of another shop, from the choice of its edge styles into the list of jobs
void importJob(benchmark::State &state)
{
    HomeWindow home;
    home.show();
    Kitchen kitchen;
    // A new id that the home company cannot know, so the import has to ask for the edge styles.
    kitchen.loaded.job.edgeStyleSetId = QUuid::createUuid();
    DrawingEntity &page = kitchen.addPage("Tops", "[]");
    for (int i = 0; i < 1000; ++i)
        page.elements.push_back(std::make_shared<LineElement>(Point(0, float(i)), Point(80, float(i))));
    // With 50 copies, the page of 1000 lines is there 51 times.
    for (int i = 0; i < int(state.range(0)); ++i)
        kitchen.loaded.drawings.push_back(page.duplicate());
    const QString path = home.company.folder.filePath("kitchen.trovic");
    if (const auto written = writeFile(path, jobPackage(kitchen.job()).content); !written)
        return state.SkipWithError("the file cannot be written");
    int jobs = 0;
    const auto count = [&] { return *jobs::queryCount(home.company.store); };
    UiThread::measure(
        state, [&] { home.shell.openFiles({path}); },
        [&] {
            if (home.ui().has("confirm"))
                home.ui().key(Qt::Key_Return);
            return !home.shell.dialogs.isOpen() && count() > jobs;
        },
        [&] { jobs = count(); });
}
BENCHMARK(importJob)->Arg(50)->Iterations(5)->UseManualTime()->Unit(benchmark::kMillisecond);

// A whole job in one zip, beside the files in it: below 1.3.
void writeZip(benchmark::State &state)
{
    Kitchen kitchen;
    PermissionMap rights;
    for (const auto right : {FeatureType::ShareDxf, FeatureType::SharePdf, FeatureType::ShareExchange})
        rights[int(right)] = "e";
    kitchen.store.user = std::make_shared<const UserState>(UserState{
        .user = {}, .company = {}, .access = Access(kitchen.db, {}, rights, {}), .edgeStyleSets = {}});
    // Two pages would make 2 * 4 + 3 = 11 files. They all come from one job, as in the zip, so
    // what the job keeps serves both sides alike.
    compare(
        state, [&] { return kitchen.job(); },
        [](const ExportJob &job) { benchmark::DoNotOptimize(jobZip(job, 0)); },
        [](const ExportJob &job) {
            for (std::size_t page = 0; page < job.pages.size(); ++page)
                for (auto *make : {&pageDxf, &pagePackage, &pageJpg, &pagePdf})
                    benchmark::DoNotOptimize(make(job, page));
            // Calls through a pointer get no default arguments, so the index is given here, though
            // importJob calls jobPackage without one.
            for (auto *make : {&jobPackage, &jobPdf, &jobManifestPdf})
                benchmark::DoNotOptimize(make(job, 0));
        });
}
BENCHMARK(writeZip)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
