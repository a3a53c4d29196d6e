#pragma once

#include "core/Units.h"
#include "exchange/dxf/DxfDocument.h"
#include "exchange/dxf/DxfLayers.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/DropinEntity.h"
#include "storage/Response.h"

#include <QCoro/QCoroTask>
#include <QHash>
#include <QMap>
#include <stop_token>

namespace vardel {

class SessionContext;

// Drawings of other programs. These functions block: they are for workers. What is wrong with a file is
// logged and told in one message.

Response<std::shared_ptr<const DxfDocument>> openDxfFile(const QString &path);

struct DxfChoices {
    explicit DxfChoices(const Units &units, DxfLayers layers = {});

    DxfUnit unit; // of files that name none
    QHash<QString, DxfUnit> units; // the same for single files, by path
    DxfLayers layers;
};

struct ImportedDxf {
    DrawingEntity page; // not stored yet
    QMap<QString, int> skipped; // what was left out, by kind
};
Response<ImportedDxf> makePage(
    const DxfDocument &document, const EdgeStyleSetEntity &styles, const DxfChoices &choices);
struct ImportedDropIn {
    DropinEntity dropIn; // not stored yet
    QMap<QString, int> skipped;
};
Response<ImportedDropIn> makeDropIn(
    const DxfDocument &document, const EdgeStyleSetEntity &styles, const DxfChoices &choices);

// The same for files that are read for this alone

QStringList findDxfFilesWithoutUnit(const QStringList &paths);

// The layers on which something lies, with the styles proposed for them; the user may change both.
DxfLayers analyzeDxfFiles(const QStringList &paths, std::shared_ptr<const EdgeStyleSetEntity> styles);
Response<ImportedDxf> readDxfFile(
    const QString &path, std::shared_ptr<const EdgeStyleSetEntity> styles, const DxfChoices &choices);
Response<DropinEntity> readDxfDropIn(
    const QString &path, std::shared_ptr<const EdgeStyleSetEntity> styles, const DxfChoices &choices);

// Files that end in an underscore and a number are in the order of these numbers.
void sortDrawingFiles(QStringList &paths);

// Adds each file as a page to the open job and tells of it: of its page, or why there is none. Answers
// whether all were taken.
using DxfImported = std::function<void(const QString &path, const DrawingEntity *page, const QString &error)>;
QCoro::Task<bool> importDxfFiles(
    std::shared_ptr<SessionContext> session, QStringList paths, DxfChoices choices, DxfImported tell = {},
    std::stop_token stop = {});

} // namespace vardel
