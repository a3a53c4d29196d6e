#pragma once

#include "exchange/dxf/DxfImport.h"
#include "model/entities/JobEntity.h"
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
void sortFiles(QStringList &paths); // in the order in which a job takes them

using EdgeStyles = std::shared_ptr<const EdgeStyleSetEntity>;

// Layers of drawings take the styles proposed for them.
DxfChoices proposeChoices(QStringList files, EdgeStyles styles, const Units &units);

// All pages of a file of any kind, without ids. Nothing is stored.
Response<std::vector<DrawingEntity>> readPages(
    const QString &path, EdgeStyles styles, const DxfChoices &choices);

// A job for the drawings in these files. It is named by the number of jobs and described by the files.
Response<JobEntity> createJobFromFiles(const Store &store, const QStringList &files);

// The same with all their pages in order, stored at once or not at all.
struct NewJob {
    Response<JobEntity> job; // without a message when no file could be read
    QStringList unread; // why files are left out, one each
};
NewJob importPages(const Store &store, QStringList files, const Units &units);

// A file's job as a new one of the active company, which gives it a status and edge styles when it knows
// neither.
Response<JobEntity> importJobFile(const Store &store, const QString &path);

} // namespace vardel
