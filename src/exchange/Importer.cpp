/*
 * Reads drawing, page and job files and turns them into pages, a drop-in or whole jobs.
 * Importer::read parses a file once and keeps the result, so that the user's choices can be made
 * in between; then one of the make methods consumes it. A DXF is kept as a drawing, while a page
 * file is put into a LoadedJob with one page, so that pages and jobs share the later steps. The
 * free functions at the end create new jobs and hand them to the store.
 */
#include "exchange/Importer.h"

#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/Packages.h"
#include "model/elements/DropInElement.h"
#include "storage/Jobs.h"
#include "storage/Store.h"
#include "storage/UserState.h"

#include <QFileInfo>

#include <optional>
#include <set>

namespace vardel {

// Goes by the ending alone, in any case: "Plan.DXF" is a DXF. The order of the table does not
// matter, since a name ending in ".kvdc" does not end in ".kvd".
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

// A path with its name taken apart once, so that sorting need not do it at each comparison.
struct PageFile {
    explicit PageFile(const QString &path)
        : path(path)
        , name(QFileInfo(path).fileName())
    {
        const auto underscore = name.indexOf('_');
        if (underscore <= 0)
            return;
        beginning = name.left(underscore + 1);
        bool isNumber = false;
        // The whole text between the first underscore and the last dot has to be a number.
        // "Kitchen_10.trovip" gives "Kitchen_" and 10; "Kitchen_10_b.trovip" gives the same
        // beginning, but no number.
        const int page = name.sliced(underscore + 1).section('.', 0, -2).toInt(&isNumber);
        if (isNumber)
            number = page;
    }

    // Files without a common beginning go by their names. Of the others, those with a number come first.
    bool operator<(const PageFile &other) const
    {
        // Within a series 2 comes before 10, which plain names would turn round. The beginning
        // includes the underscore, so the files of a series lie together in the order of names
        // too, and both rules form one consistent order, as sorting demands.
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
    // Stable, so files of the same name from different folders keep the order in which they were
    // given.
    std::stable_sort(files.begin(), files.end());
    std::transform(files.begin(), files.end(), paths.begin(), [](const PageFile &file) { return file.path; });
}

static bool isDxf(const QString &path)
{
    return kindOfFile(path) == FileKind::Dxf;
}

// Drawings come first, then pages, then jobs. Jobs keep their given order, and files of an unknown
// kind are sorted among the pages.
void sortFiles(QStringList &paths)
{
    QStringList drawings, pages, jobs;
    for (const QString &path : paths)
        (isDxf(path) ? drawings : isJobFile(kindOfFile(path)) ? jobs : pages) << path;
    sortDrawingFiles(drawings);
    sortPageFiles(pages);
    paths = drawings + pages + jobs;
}

// Any failure to read is passed on as it is, and no Importer comes out then.
Response<Importer> Importer::read(const Store &store, const QString &path, EdgeStyles styles)
{
    Importer file;
    file._path = path;
    if (isDxf(path)) {
        auto drawing = openDxfFile(path);
        if (!drawing)
            return drawing;
        file._drawing = std::move(*drawing);
        // The layers are worked out with the styles given now, so these must not be null for a
        // DXF.
        file._layers = layersOf(*file._drawing, *styles);
    } else if (file.isJob()) {
        Response<LoadedJob> job = readJobFileFor(store, path);
        if (!job)
            return job;
        file._loaded = std::move(*job);
    } else {
        Response<ImportedPage> page = readPageFile(path);
        if (!page)
            return page;
        file._loaded.drawings.push_back(std::move(page->page));
        file._loaded.edgeStyles = std::move(page->edgeStyles);
    }
    // The set drops duplicates and sorts: pages with the styles 7, 3 and 7 give 3 and 7. For a DXF
    // there are no pages yet, so the list stays empty.
    std::set<int> used;
    for (const DrawingEntity &page : file._loaded.drawings)
        for (const int id : page.getAllElementEdgeStyles())
            used.insert(id);
    file._usedStyles.assign(used.begin(), used.end());
    return file;
}

QString Importer::name() const
{
    return QFileInfo(_path).fileName();
}

// Moves the pages out, so it can be called only once for each file read.
Response<ImportedPages> Importer::makePages(
    const EdgeStyles &styles, const DxfChoices &choices, const QHash<int, int> &replaced) &&
{
    ImportedPages made;
    // A page made from a DXF gets its styles from the choices, so the map of replaced styles is
    // applied only to the pages below.
    if (_drawing) {
        Response<ImportedDxf> imported = makePage(*_drawing, *styles, choices);
        if (!imported)
            return imported;
        made.pages.push_back(std::move(imported->page));
        made.skipped = std::move(imported->skipped);
    }
    for (DrawingEntity &page : _loaded.drawings) {
        page.id = {}; // a new one is given when it is stored
        // The map leads from the style ids in the file to those that take their place.
        page.updateElementsWithEdgeStyleMap(replaced);
        made.pages.push_back(std::move(page));
    }
    return made;
}

// Only for a DXF: the drawing is used without asking whether there is one.
Response<ImportedDropIn> Importer::makeDropIn(const EdgeStyles &styles, const DxfChoices &choices) &&
{
    // The namespace is needed, since the method hides the free function of the same name.
    Response<ImportedDropIn> made = vardel::makeDropIn(*_drawing, *styles, choices);
    if (made && made->dropIn.dropInElement->elements()->empty())
        return {RequestResult::Invalid, textOf("DropIn_EmptyFile").arg(name())};
    return made;
}

// Has to be asked before makeJob, which moves the layouts out.
int Importer::nestedLayouts() const
{
    return int(std::ranges::count(_loaded.layouts, false, &LayoutEntity::isEmpty));
}

LoadedJob Importer::makeJob(const EdgeStyles &styles, const QHash<int, int> &replaced) &&
{
    LoadedJob made = std::move(_loaded);
    // With the same style set the job keeps its layouts, and the map is not used. With another one
    // the layouts are dropped and the styles of the pages replaced.
    if (made.job.edgeStyleSetId != styles->id) {
        made.job.edgeStyleSetId = styles->id;
        made.layouts.clear();
        for (DrawingEntity &page : made.drawings)
            page.updateElementsWithEdgeStyleMap(replaced);
    }
    // One of the two is enough to tell the job by. Otherwise "Kitchen.v2.trovic" names it
    // "Kitchen.v2".
    if (made.job.name.isEmpty() && made.job.reference.isEmpty())
        made.job.name = QFileInfo(_path).completeBaseName();
    return made;
}

// Only puts the job together; the caller has to store it. The files are not read, just named in
// the description.
Response<LoadedJob> newJobFor(const Store &store, const QStringList &files, std::vector<DrawingEntity> pages)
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
    LoadedJob loaded;
    JobEntity &job = loaded.job;
    job.id = QUuid::createUuid();
    // With four jobs in the store the new one gets the number 5, in its name and its reference
    // alike.
    job.name = textOf("NewProjectName").arg(*count + 1);
    job.reference = textOf("NewProject_JobPrefix").arg(*count + 1);
    job.description = added.join(", ");
    job.edgeStyleSetId = store.user->firstOrDefaultEdgeStyleSet()->id;
    job.jobStatusId = *status;
    for (DrawingEntity &page : pages) {
        // Each id goes into the page and the sequence together, so the job shows the pages in the
        // order in which they were passed.
        page.id = QUuid::createUuid();
        job.drawingSequence << page.id;
    }
    loaded.drawings = std::move(pages);
    return loaded;
}

// The job starts without pages; the files are only mentioned in it.
Response<JobEntity> createJobFromFiles(const Store &store, const QStringList &files)
{
    Response<LoadedJob> made = newJobFor(store, files);
    if (!made)
        return made;
    if (const Response<> created = jobs::create(store, made->job); !created)
        return created;
    return std::move(made->job);
}

// Pages and layouts go to the store as rows in one call together with their job.
static Response<> storeJob(const Store &store, LoadedJob &loaded)
{
    std::vector<Entity> children;
    for (const DrawingEntity &page : loaded.drawings)
        children.push_back(page.row());
    for (const LayoutEntity &layout : loaded.layouts)
        children.push_back(layout.row());
    return jobs::import(store, loaded.job, std::move(children));
}

// Each job is stored by itself, so one failure does not stop the rest: of three jobs with a bad
// second one, two come back along with one error.
StoredJobs storeJobs(const Store &store, std::vector<LoadedJob> jobs)
{
    StoredJobs result;
    for (LoadedJob &loaded : jobs) {
        const Response<> stored = storeJob(store, loaded);
        // A reference into the job, which is moved away on success. The log and the error text
        // therefore use the job only while it is still whole.
        const QString &name = loaded.job.name.isEmpty() ? loaded.job.reference : loaded.job.name;
        logEvent(
            "Dashboard.Job", {{"Add Imported Job", stored ? "Success" : "Failure"}},
            {{"jobName", loaded.job.name}, {"jobRef", loaded.job.reference}});
        if (stored)
            result.jobs.push_back(std::move(loaded.job));
        else
            result.errors << textOf("Import_NotStored").arg(name, stored.message);
    }
    return result;
}

} // namespace vardel
