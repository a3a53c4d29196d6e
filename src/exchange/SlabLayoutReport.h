#pragma once

#include "storage/Response.h"

#include <QString>

#include <stop_token>

namespace vardel {

struct Store;

// Builds the pieces of all jobs and lays them out on a test slab, for whoever works on either: a row for each
// job and page with what could not be built or placed and what was repaired. Stores nothing but this file, of
// comma-separated values. Blocks: for workers.
Response<> writeSlabLayoutReport(const Store &store, const QString &path, std::stop_token stop = {});

QString slabLayoutReportName(const Store &store); // a new one for each second

} // namespace vardel
