#pragma once

#include "storage/LoadedJob.h"
#include "storage/Response.h"

#include <functional>

namespace vardel {

struct ExportedFile;
struct ExportJob;
struct Store;

// Pages and whole jobs with their edge styles, as files for other users of the program. Old ones are single
// JSON texts, which are only read. Reading stores nothing.

ExportedFile pagePackage(const ExportJob &job, std::size_t page);
ExportedFile jobPackage(const ExportJob &job, std::size_t = 0);

struct ImportedPage {
    DrawingEntity page; // without an id: it gets one when it is stored
    std::shared_ptr<const EdgeStyleSetEntity> edgeStyles; // null: the file has none
};
Response<ImportedPage> readPageFile(const QString &path);

// The job, its pages and its layouts have new ids and name each other by them.
using ImportProgress = std::function<void(const QString &message, int current, int total)>;
Response<LoadedJob> readJobFile(const QString &path, const ImportProgress &progress = {});
// The same with a job status that the active company has.
Response<LoadedJob> readJobFileFor(
    const Store &store, const QString &path, const ImportProgress &progress = {});

} // namespace vardel
