/*
 * Tells files apart by their endings, sorts them and turns them into stored jobs. readPages picks
 * a reader by the kind of file and hands back pages without ids. importPages builds on it: it
 * drafts a job with newJobFor, proposes the DXF choices, sorts the files and gathers their pages
 * under fresh ids. importJobFile takes a whole job from one file and fits it to the user. Both end
 * in storeJob, which passes the job with its pages and layouts to one call of jobs::import.
 */
#include "exchange/OpenedFiles.h"

#include "core/TextOf.h"
#include "exchange/Packages.h"
#include "storage/Jobs.h"
#include "storage/Store.h"
#include "storage/UserState.h"

#include <QFileInfo>

#include <optional>

namespace vardel {

// The path has to end with the whole text, so "a.kvdc" is not taken for ".kvd" and the order of
// the table does not matter.
FileKind kindOfFile(const QString &path)
{
    static constexpr std::pair<const char *, FileKind> kEndings[]
        = {{".trovip", FileKind::Page},
           {".trovic", FileKind::Collection},
           {".kvd", FileKind::OldPage},
           {".kvdc", FileKind::OldCollection},
           {".dxf", FileKind::Dxf}};
    for (const auto &[ending, kind] : kEndings)
        if (path.endsWith(QLatin1String(ending), Qt::CaseInsensitive))
            return kind;
    return FileKind::Other;
}

namespace {

struct PageFile {
    explicit PageFile(const QString &path)
        : path(path)
        , name(QFileInfo(path).fileName())
    {
        // The first underscore ends the beginning: "kitchen_10.trovip" gives "kitchen_" and 10,
        // "kitchen_old.trovip" gives "kitchen_" and no number. A name without an underscore, or
        // starting with one, gets neither.
        const auto underscore = name.indexOf('_');
        if (underscore <= 0)
            return;
        beginning = name.left(underscore + 1);
        bool isNumber = false;
        const int page = name.sliced(underscore + 1).section('.', 0, -2).toInt(&isNumber);
        if (isNumber)
            number = page;
    }

    // Files without a common beginning go by their names. Of the others, those with a number come first.
    bool operator<(const PageFile &other) const
    {
        // Numbers are compared as numbers, so kitchen_2 comes before kitchen_10, which letters
        // would put the other way round. Equal numbers, or none on both sides, leave it to the
        // names. Names with one beginning lie together by letters too, which keeps the order
        // consistent for the sort.
        const bool isSeries
            = !beginning.isEmpty() && !beginning.compare(other.beginning, Qt::CaseInsensitive);
        if (isSeries && number != other.number)
            return number && other.number ? *number < *other.number : number.has_value();
        return name.compare(other.name, Qt::CaseInsensitive) < 0;
    }

    QString path, name, beginning;
    std::optional<int> number;
};

} // namespace

void sortPageFiles(QStringList &paths)
{
    std::vector<PageFile> files(paths.begin(), paths.end());
    // Files of the same name from different folders count as equal and keep the order they came
    // in.
    std::stable_sort(files.begin(), files.end());
    std::transform(files.begin(), files.end(), paths.begin(), [](const PageFile &file) { return file.path; });
}

static bool isDxf(const QString &path)
{
    return kindOfFile(path) == FileKind::Dxf;
}

void sortFiles(QStringList &paths)
{
    // A single file of another kind sends the whole list to sortPageFiles. An empty list passes
    // this test.
    if (std::ranges::all_of(paths, &isDxf))
        sortDrawingFiles(paths);
    else
        sortPageFiles(paths);
}

DxfChoices proposeChoices(QStringList files, EdgeStyles styles, const Units &units)
{
    // The list is a copy, so the caller keeps the files of other kinds.
    files.removeIf(std::not_fn(&isDxf));
    return DxfChoices(units, analyzeDxfFiles(files, std::move(styles)));
}

Response<std::vector<DrawingEntity>> readPages(
    const QString &path, EdgeStyles styles, const DxfChoices &choices)
{
    std::vector<DrawingEntity> pages;
    if (isDxf(path)) {
        Response<ImportedDxf> read = readDxfFile(path, std::move(styles), choices);
        if (!read)
            return read;
        pages.push_back(std::move(read->page));
    } else if (isJobFile(kindOfFile(path))) {
        Response<LoadedJob> read = readJobFile(path);
        if (!read)
            return read;
        pages = std::move(read->drawings);
    } else {
        Response<ImportedPage> read = readPageFile(path);
        if (!read)
            return read;
        pages.push_back(std::move(read->page));
    }
    for (DrawingEntity &page : pages)
        page.id = {}; // a new one is given when it is stored
    return pages;
}

// Drafts the job but stores nothing. It fails without a company, an initial status or a count.
// With 4 jobs counted, the name and the reference get number 5.
static Response<JobEntity> newJobFor(const Store &store, const QStringList &files)
{
    const auto &company = store.user->company;
    const std::optional<int> status = company ? company->getInitialJobStatusId() : std::nullopt;
    if (!status)
        return {RequestResult::Invalid, textOf("JobDialog_NoActiveStatus")};
    const Response<int> count = jobs::queryCount(store);
    if (!count)
        return count;
    QStringList added;
    for (const QString &file : files)
        added << "Added " + QFileInfo(file).fileName();
    JobEntity job;
    job.name = textOf("NewProjectName").arg(*count + 1);
    job.reference = textOf("NewProject_JobPrefix").arg(*count + 1);
    job.description = added.join(", ");
    job.edgeStyleSetId = store.user->firstOrDefaultEdgeStyleSet()->id;
    job.jobStatusId = *status;
    return job;
}

Response<JobEntity> createJobFromFiles(const Store &store, const QStringList &files)
{
    Response<JobEntity> job = newJobFor(store, files);
    if (job)
        if (const Response<> created = jobs::create(store, *job); !created)
            return created;
    return job;
}

// Ids and the drawing sequence have to be set before this call, because the rows are taken from
// the entities as they are.
static Response<JobEntity> storeJob(const Store &store, LoadedJob loaded)
{
    std::vector<Entity> children;
    for (const DrawingEntity &page : loaded.drawings)
        children.push_back(page.row());
    for (const LayoutEntity &layout : loaded.layouts)
        children.push_back(layout.row());
    if (const Response<> stored = jobs::import(store, loaded.job, std::move(children)); !stored)
        return stored;
    return std::move(loaded.job);
}

NewJob importPages(const Store &store, QStringList files, const Units &units)
{
    // Done before the files are sorted, so the description lists them in the order they were
    // given.
    NewJob result{newJobFor(store, files), {}};
    if (!result.job)
        return result;
    LoadedJob loaded;
    loaded.job = *result.job;
    loaded.job.id = QUuid::createUuid();
    const EdgeStyles styles = store.user->firstOrDefaultEdgeStyleSet();
    const DxfChoices choices = proposeChoices(files, styles, units);
    sortFiles(files);
    for (const QString &file : files) {
        Response<std::vector<DrawingEntity>> pages = readPages(file, styles, choices);
        if (!pages)
            result.unread << pages.message;
        for (DrawingEntity &page : *pages) {
            page.id = QUuid::createUuid();
            // The sequence grows together with the pages, so both hold the same ids in the same
            // order.
            loaded.job.drawingSequence << page.id;
            loaded.drawings.push_back(std::move(page));
        }
    }
    // A job without pages is not stored. Its empty message leaves the explanation to the reasons
    // in unread.
    result.job = loaded.drawings.empty() ? Response<JobEntity>(RequestResult::Invalid, {})
                                         : storeJob(store, std::move(loaded));
    return result;
}

Response<JobEntity> importJobFile(const Store &store, const QString &path)
{
    Response<LoadedJob> loaded = readJobFileFor(store, path);
    if (!loaded)
        return loaded;
    // The file may name a set of edge styles that this user does not have; the job then points to
    // the user's first or default one.
    const auto styles = store.user->activeEdgeStyleSets();
    if (std::ranges::find(styles, loaded->job.edgeStyleSetId, &EdgeStyleSetEntity::id) == styles.end())
        loaded->job.edgeStyleSetId = store.user->firstOrDefaultEdgeStyleSet()->id;
    if (loaded->job.name.isEmpty() && loaded->job.reference.isEmpty()) // it could not be found in the list
        loaded->job.name = QFileInfo(path).completeBaseName();
    return storeJob(store, std::move(*loaded));
}

} // namespace vardel
