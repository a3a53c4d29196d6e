/*
 * Tries out the building of pieces and their layout on slabs with the stored jobs and writes the
 * findings as comma-separated text. Jobs are fetched a hundred at a time; for each, rowsOf builds
 * the pieces of its pages and lays them on one large test slab that is the same for all. Rows are
 * written and flushed after each hundred. A job that throws gets a row with its error, whereas a
 * failing query, a failing file or a stop request ends the report.
 */
#include "exchange/SlabLayoutReport.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "shapes/ShapeBuilder.h"
#include "shapes/SlabBuilder.h"
#include "storage/Jobs.h"
#include "storage/LoadedJob.h"
#include "storage/Store.h"
#include "storage/UserState.h"

#include <QFile>

namespace vardel {

namespace {

constexpr int kPage = 100; // jobs
// 508 centimetres are 200 inches, the number in the name of the test slab.
constexpr float kSide = 508, kMargin = 2; // centimetres

SlabProduct testSlab()
{
    SlabProduct slab;
    // A new id on each run; the slab exists only for this report.
    slab.productUuid = QUuid::createUuid().toString(QUuid::WithoutBraces);
    slab.brandId = slab.retailerId = 1;
    slab.brandName = "Internal";
    slab.retailerName = "Debugging";
    slab.name = "Slab 200";
    slab.material = "Debug";
    slab.color = "Red";
    slab.thickness = "2cm";
    slab.height = slab.width = kSide;
    slab.workMargin = {kMargin, kMargin, kMargin, kMargin};
    slab.isCustom = true;
    // Both places take the same value: 508 x 508 cm.
    slab.dimensions = QStringLiteral("%1 x %1 cm").arg(kSide);
    return slab;
}

QString clean(QString text)
{
    // Fields are written without quotes, so a comma or line break within one would shift the
    // columns behind it.
    return text.remove('\r').remove('\n').remove(',');
}

// One row; its last field is a list, which no other follows.
QString row(QStringList fields, const std::vector<Fix> &fixes)
{
    for (QString &field : fields)
        field = clean(field);
    QStringList titles;
    for (const Fix &fix : fixes)
        titles << clean(fix.title);
    // The number of fixes comes first, then each title as a field of its own: two fixes end the
    // row with 2, A, B. Rows can therefore be longer than the heading.
    return fields.join(',') + ',' + QString::number(fixes.size()) + ", " + titles.join(", ");
}

QString timeText(qint64 ticks)
{
    return timeOf(ticks).toLocalTime().toString("yyyy-MM-dd HH:mm:ss");
}

// Rows of the job and its pages; throws when the job cannot be read.
QStringList rowsOf(
    const Store &store, const JobSummary &summary, const SlabProduct &slab, std::stop_token stop)
{
    Response<LoadedJob> loaded = jobs::load(store, summary.id);
    // The caller catches this for each job and goes on with the next.
    if (!loaded)
        throw std::runtime_error(loaded.message.toStdString());
    const JobEntity &job = loaded->job;
    // A job without edge styles of its own is built with the first set of the user, or a default
    // one.
    const auto styles = loaded->edgeStyles ? loaded->edgeStyles : store.user->firstOrDefaultEdgeStyleSet();

    loaded->orderPages(job.drawingSequence); // their names tell their place

    QStringList rows;
    SlabShapes shapes;
    std::vector<Fix> fixes;
    for (DrawingEntity &drawing : loaded->drawings) {
        // Such pages get no row, and their pieces do not go on the slabs either.
        if (drawing.isReferenceOnly)
            continue;
        const BuildResult built = buildShapesFromDrawing(drawing, *styles, {}, stop);
        QString errors;
        for (const BuildError &error : built.errors)
            errors += error.error + ' ';
        // The fields must keep the order of the heading in writeSlabLayoutReport. Those about
        // slabs stay empty here, as the layout is made for the job as a whole.
        rows << row(
            {job.reference,
             job.name,
             drawing.displayName(),
             QString::number(built.shapes.size()),
             QString::number(built.errors.size()),
             {},
             {},
             errors,
             {},
             summary.updatedByName,
             timeText(drawing.updatedAt),
             summary.createdByName,
             timeText(drawing.createdAt),
             summary.jobStatus,
             "Doc"},
            built.fixes);
        shapes.insert(shapes.end(), built.shapes.begin(), built.shapes.end());
        fixes.insert(fixes.end(), built.fixes.begin(), built.fixes.end());
    }

    // Lives only in this function; just its numbers reach the report.
    LayoutEntity layout;
    layout.name = "ReportLayout";
    // The call returns the pieces that found no place, and their number is the count of slab
    // errors.
    const auto unplaced = layoutShapesOnSlab(layout, slab, shapes, {loaded->drawings, *styles}).size();
    const QString errors = QStringLiteral("A piece fits on no slab ").repeated(qsizetype(unplaced));
    // The row of the job can only be made after its pages but stands before them.
    rows.prepend(
        row({job.reference,
             job.name,
             {},
             {},
             {},
             QString::number(layout.slabs.size()),
             QString::number(unplaced),
             {},
             errors,
             job.updatedByName,
             timeText(job.updatedAt),
             job.createdByName,
             timeText(job.createdAt),
             summary.jobStatus,
             "Job"},
            fixes));
    return rows;
}

} // namespace

Response<> writeSlabLayoutReport(const Store &store, const QString &path, std::stop_token stop)
{
    const SlabProduct slab = testSlab();
    logDebug("Service.Layout", ">>>>>>>>>>>> " + slab.slabInfoEnhancedDescription() + " <<<<<<<<<<<<<<<<<<");
    QFile file(path);
    // An existing file of that name is emptied.
    if (!file.open(QFile::WriteOnly | QFile::Text))
        return {RequestResult::Unavailable, file.errorString()};
    // The heading is the first row of the first hundred jobs and is written with them.
    QStringList rows{
        "job_ref, job_name, job_doc_name, shape_count, shape_error_count, slab_count, slab_error_count, "
        "shape_errors, slab_errors, updated_by, updated_at, created_by, created_at, status, type, "
        "autofix_count, "
        "autofixes"};
    // Ends at the first fetch that brings nothing: 250 jobs take four, at 0, 100, 200 and 300.
    for (int done = 0;; done += kPage) {
        const auto page = jobs::summaries(store, {}, {.offset = done, .limit = kPage});
        if (!page)
            return page;
        if (page->empty())
            return {};
        for (const JobSummary &job : *page) {
            // Asked before each job. The rows of earlier hundreds are in the file by then, those
            // of the current one are dropped.
            if (stop.stop_requested())
                return {RequestResult::Canceled, {}};
            try {
                // The rows arrive only when the whole job is done, so a job that throws leaves no
                // half set of them.
                rows << rowsOf(store, job, slab, stop);
            } catch (const std::exception &error) { // one job that fails is a finding, not the end
                logException("Service.Layout", job.name, error);
                rows << clean(job.reference) + ',' + clean(job.name) + ",,,,,,," + clean(error.what());
            }
        }
        const QByteArray text = rows.join('\n').toUtf8() + '\n';
        // Flushing here makes a full disk show up at once and not after all jobs.
        if (file.write(text) != text.size() || !file.flush())
            return {RequestResult::Unavailable, file.errorString()};
        // Without this the next round would write the same rows again.
        rows.clear();
    }
}

QString slabLayoutReportName(const Store &store)
{
    // The time, to the second, keeps the reports of one company apart.
    return QStringLiteral("slabs_%1_%2.csv")
        .arg(store.user->company->id.toString(QUuid::WithoutBraces))
        .arg(QDateTime::currentDateTime().toString("yyyy-MM-dd_HHmmss"));
}

} // namespace vardel
