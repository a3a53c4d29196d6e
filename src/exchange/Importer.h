#pragma once

#include "exchange/dxf/DxfImport.h"
#include "storage/LoadedJob.h"
#include "storage/Response.h"

#include <QStringList>

namespace vardel {

struct Store;

// What a file holds, told by its ending in any letter case.
enum class FileKind { Other, Page, Collection, OldPage, OldCollection, Dxf };
FileKind kindOfFile(const QString &path);
constexpr bool isJobFile(FileKind kind) // whole jobs, in place of drawings for one
{
    return kind == FileKind::Collection || kind == FileKind::OldCollection;
}

// Files of pages are named with their number, such as "kitchen_10.trovip": puts them in the order of the
// pages.
void sortPageFiles(QStringList &paths);
void sortFiles(QStringList &paths); // drawings of other programs first, then pages, then jobs

using EdgeStyles = std::shared_ptr<const EdgeStyleSetEntity>;

struct ImportedPages {
    std::vector<DrawingEntity> pages; // in order, without ids
    QMap<QString, int> skipped; // what was left out, by kind
};

// A file of any kind that came from outside. A worker reads it, once. Then the user may choose, and a worker
// makes pages, a job or a drop-in of it. Nothing is stored: that is for the caller.
class Importer
{
public:
    static Response<Importer> read(const Store &store, const QString &path, EdgeStyles styles);

    const QString &path() const { return _path; }
    QString name() const; // of the file
    bool isJob() const { return isJobFile(kindOfFile(_path)); }
    bool isDrawing() const { return bool(_drawing); } // of another program
    bool hasUnit() const { return !_drawing || _drawing->unit() != DxfUnit::Unitless; }
    const DxfLayers &layers() const { return _layers; } // with the styles proposed for them
    const JobEntity &job() const { return _loaded.job; }
    const EdgeStyles &edgeStyles() const { return _loaded.edgeStyles; } // null: it brings none
    int missingPages() const { return _loaded.missingPages; }
    int nestedLayouts() const; // of a job; they go where its edge styles are replaced
    const std::vector<int> &usedStyles() const { return _usedStyles; } // by its pages, each once

    // A file becomes one of these: what was read goes into it. Other edge styles take the place of some of
    // its pages' own; what gets a negative one is left out.
    Response<ImportedPages> makePages(
        const EdgeStyles &styles, const DxfChoices &choices, const QHash<int, int> &replaced = {}) &&;
    Response<ImportedDropIn> makeDropIn(const EdgeStyles &styles, const DxfChoices &choices) &&;
    // With a name, so that it can be found. With a set other than its own it comes without layouts.
    LoadedJob makeJob(const EdgeStyles &styles, const QHash<int, int> &replaced = {}) &&;

private:
    QString _path;
    std::shared_ptr<const DxfDocument> _drawing;
    DxfLayers _layers;
    LoadedJob _loaded; // a whole job, or the one page of a file
    std::vector<int> _usedStyles;
};

// A job for the drawings in these files, with the pages made of them. It is named by the number of jobs and
// described by the files.
Response<LoadedJob> newJobFor(
    const Store &store, const QStringList &files, std::vector<DrawingEntity> pages = {});
Response<JobEntity> createJobFromFiles(const Store &store, const QStringList &files); // stores it, empty

struct StoredJobs {
    std::vector<JobEntity> jobs;
    QStringList errors; // of the others
};
StoredJobs storeJobs(const Store &store, std::vector<LoadedJob> jobs); // each one whole or not at all

} // namespace vardel
