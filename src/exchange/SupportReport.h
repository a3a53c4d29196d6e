#pragma once

#include "storage/Response.h"

#include <QStringList>
#include <QUuid>

namespace vardel {

struct ExportJob;

// A zip with what support needs to look into a problem: the logs of the last day, both settings files, the
// user's attachments and the open job.
namespace supportReport {

struct Report {
    QString path; // below the data folder, as events name their attachments
    QStringList missing; // attachments that could not be read
};

// Blocks: for workers.
Response<Report> build(
    const QString &dataFolder, const QStringList &attachments, const ExportJob *job = nullptr);
void remove(const QString &dataFolder, QUuid report);

} // namespace supportReport
} // namespace vardel
