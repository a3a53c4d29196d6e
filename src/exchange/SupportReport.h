#pragma once

#include "storage/Response.h"

#include <QStringList>
#include <QUuid>

namespace vardel {

struct ExportJob;

// A zip with what support needs to look into a problem: the logs of the last day, both settings files, the
// user's attachments and the open job.
namespace supportReport {

// Answers its path below the data folder, as events name their attachments. Blocks: for workers.
Response<QString> build(
    const QString &dataFolder, const QStringList &attachments, const ExportJob *job = nullptr);
void remove(const QString &dataFolder, QUuid report);

} // namespace supportReport
} // namespace vardel
