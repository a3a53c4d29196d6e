/*
 * Counts the photos kept on this device and removes local ones on request. Both ways go through
 * run, which leaves the storage work to a worker and ends with a fresh count, so the summary also
 * follows a removal that failed halfway.
 */
#include "ui/settings/LocalPhotosModel.h"

#include "cloud/AssetTransfer.h"
#include "core/TextOf.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "storage/Assets.h"
#include "ui/Shell.h"
#include "ui/kit/Texts.h"

#include <QPointer>

namespace vardel {

LocalPhotosModel::LocalPhotosModel(QObject *parent)
    : QObject(parent)
{
    run(false);
}

void LocalPhotosModel::remove()
{
    run(true);
}

void LocalPhotosModel::run(bool isRemoving)
{
    // canRemove is false from here until the count is back, so changed is emitted at both ends.
    _isBusy = true;
    emit changed();
    start("local photos", [self = QPointer(this), isRemoving]() -> QCoro::Task<> {
        const Services &services = Shell::instance()->services;
        const Store store = services.store;
        const assets::IsInCloud isInCloud = assets::askingCloud(services.cloud, store);
        Response<> removed;
        if (isRemoving)
            removed = co_await onWorker(&assets::removeLocalPhotos, store, isInCloud);
        const Response<assets::LocalPhotos> local = co_await onWorker(&assets::countLocalPhotos, store);
        if (!self)
            co_return;
        // A failed count leaves the earlier numbers standing.
        if (local) {
            self->_count = local->count;
            self->_unsent = local->unsent;
            self->_bytes = local->bytes;
        }
        // If both steps failed, the message of the removal wins.
        self->_error = !removed ? removed.message : local ? QString() : local.message;
        self->_isBusy = false;
        emit self->changed();
    });
}

QString LocalPhotosModel::summary() const
{
    if (_count == 0)
        return textOf("Photos_LocalNone");
    // Each arg fills the lowest marker left: first the count, then the size, and the unsent number
    // only in the text that has a place for it.
    const QString text
        = textOf(_unsent ? "Photos_LocalUnsent" : "Photos_Local").arg(_count).arg(Texts::fileSize(_bytes));
    return _unsent ? text.arg(_unsent) : text;
}

} // namespace vardel
