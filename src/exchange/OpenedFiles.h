#pragma once

#include "storage/Response.h"

#include <QStringList>

namespace vardel {

class JobEntity;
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

// A job for the drawings in these files. It is named by the number of jobs and described by the files.
Response<JobEntity> createJobFromFiles(const Store &store, const QStringList &files);

} // namespace vardel
