/*
 * Sends the events that wait in the store to the cloud, and logs how a synchronization ended.
 * EventUpload takes each event's attachment first, then gathers the events as JSON in batches.
 * Only those that the answer names leave the store, and their files go after them. A batch whose
 * content is refused is halved until the refused event stands alone. Whatever was not taken waits
 * for the next run, and the last failure of a request becomes the result.
 */
#include "cloud/EventUpload.h"

#include "cloud/Cloud.h"
#include "cloud/Synchronize.h"
#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/entities/Entity.h"
#include "storage/Database.h"
#include "storage/Events.h"
#include "storage/Store.h"

#include <QDir>
#include <QFile>
#include <QFileInfo>
#include <QUrl>

#include <nlohmann/json.hpp>

namespace vardel {

namespace {

constexpr qsizetype kBatchSize = 256 * 1024; // characters

// Throws when the detail is no JSON object. run() then logs and skips this event, so that one bad
// row does not hold up the others.
Json toJson(const Event &event)
{
    const auto optional = [](QUuid id) { return id.isNull() ? Json() : jsonOf(id); };
    Json detail = event.detail.isEmpty() ? Json() : parseOutsideJson(event.detail);
    if (!detail.is_null() && !detail.is_object())
        throw std::invalid_argument("its detail is no JSON object");
    return {
        {"eventId", jsonOf(event.id)},
        {"typeId", int(event.typeId)},
        {"companyId", optional(event.companyId)},
        {"entityId", optional(event.entityId)},
        {"detail", std::move(detail)},
        {"attachmentPath", jsonOf(event.attachmentPath)},
        {"createdAt", jsonOf(isoFromTicks(event.createdAt))},
        {"createdBy", jsonOf(event.createdBy)}};
}

QUuid idOf(const Json &event, const char *key)
{
    const Json *id = findKey(event, key);
    return id ? parseCanonical(stringOf(*id)) : QUuid();
}

class EventUpload
{
public:
    EventUpload(Cloud &cloud, const Store &store, std::stop_token stop)
        : _cloud(cloud)
        , _store(store)
        , _stop(std::move(stop))
    {
    }

    Response<> run()
    {
        const auto waiting = events::query(_store);
        if (!waiting)
            return waiting;
        Json batch = Json::array();
        qsizetype size = 0;
        for (const Event &event : *waiting) {
            // Left out of the batch, the event stays in the store, and the next run tries it again
            // with its file.
            if (!event.attachmentPath.isEmpty() && !sendAttachment(event))
                continue;
            try {
                batch.push_back(toJson(event));
            } catch (const std::exception &error) {
                logException(
                    "Service.Cloud.Events", "event " + event.id.toString(QUuid::WithoutBraces), error);
                continue;
            }
            size += dumpIndentedJson(batch.back()).size();
            // Tested after adding, so a batch may exceed the limit by its last event: three of 100
            // kB each go out together. An event larger than the limit still goes.
            if (size > kBatchSize) {
                send(batch);
                batch.clear();
                size = 0;
            }
        }
        send(batch);
        return _result;
    }

private:
    // False when the cloud could not take it now: the event waits with its file.
    bool sendAttachment(const Event &event)
    {
        QFile file(QDir(_store.db.dataFolder()).filePath(event.attachmentPath));
        QString failure;
        bool isLater = false;
        if (file.open(QFile::ReadOnly)) {
            const QByteArray name = QUrl::toPercentEncoding(QFileInfo(file).fileName());
            const CloudResponse response = _cloud.postStream(
                QStringLiteral("api/client2/event/attachment/issues/") + QString::fromLatin1(name), file,
                _stop);
            // These may pass with time. Any other answer, such as 404, is final, and the event
            // then goes without its attachment.
            isLater = !response.isAvailable || response.status == 401 || response.status == 408
                || response.status == 429 || response.status >= 500;
            // Only noted here. The file is deleted once the event itself is stored; if that
            // request fails, both are still there for the next run.
            if (!isLater)
                _settledFiles[event.id] = file.fileName();
            if (response.isOk())
                return true;
            failure = response.isAvailable ? statusName(response.status) : QStringLiteral("no answer");
        } else {
            // A file that cannot be opened does not hold the event back: isLater stays false and
            // the event is sent without it.
            failure = file.errorString();
        }
        logError(
            "Service.Sync",
            QStringLiteral("upload attachment for issue %1 failed: %2")
                .arg(event.id.toString(QUuid::WithoutBraces), failure));
        if (isLater)
            _result = {RequestResult::Unavailable, failure};
        return !isLater;
    }

    // Calls itself with both halves of a refused batch. Five events become 2 and 3; neither half
    // is ever empty, so this ends at single events.
    void send(const Json &events)
    {
        if (events.empty() || _stop.stop_requested())
            return;
        const CloudResponse response = _cloud.post("api/client2/event/upload2", dumpJson(events), _stop);
        if (response.isOk() && response.json && response.json->is_array()) {
            removeStored(*response.json);
        } else if (events.size() > 1 && _refusals.isOfContent(response)) {
            const auto middle = events.begin() + std::ptrdiff_t(events.size() / 2);
            send(Json(events.begin(), middle));
            send(Json(middle, events.end()));
        } else {
            // Reached with a refusal of content only by a single event. The status is tested
            // first, so that a 500 neither costs the file nor counts in _refusals.
            if (response.status < 500 && _refusals.isOfContent(response)) // it waits, without its file
                removeFile(idOf(events.front(), "eventId"));
            _result
                = {RequestResult::Unavailable,
                   QStringLiteral("event upload cloud request: %1").arg(statusName(response.status))};
        }
    }

    // The rows go before the files. If removing the rows fails, the files stay, and the next run
    // can send both again.
    void removeStored(const Json &answer)
    {
        std::vector<QUuid> ids;
        for (const Json &stored : answer)
            if (const QUuid id = idOf(stored, "Uuid"); !id.isNull())
                ids.push_back(id);
        if (const Response<> removed = events::remove(_store, ids); !removed) {
            _result = removed;
            return;
        }
        for (const QUuid id : ids)
            removeFile(id);
    }

    void removeFile(QUuid event)
    {
        // take() also forgets the entry; an event without an attachment has none and gives an
        // empty name.
        if (const QString file = _settledFiles.take(event); !file.isEmpty())
            QFile::remove(file);
    }

    Cloud &_cloud;
    const Store &_store;
    const std::stop_token _stop;
    Response<> _result;
    Refusals _refusals;
    QHash<QUuid, QString> _settledFiles; // by event: sent, or refused for good
};

} // namespace

Response<> uploadEvents(Cloud &cloud, const Store &store, std::stop_token stop)
{
    // The mutex is not recursive, so whoever calls this must not hold it.
    const std::lock_guard oneAtATime(cloud.synchronization);
    return EventUpload(cloud, store, std::move(stop)).run();
}

Response<> logSynchronization(const Store &store, EventType type, const SyncResult &result)
{
    const SyncStatistics &statistics = result.statistics;
    // The outcome is added to the number of the type: the values of EventType must follow each
    // other in the order of EventOutcome, beginning with the one that is passed in.
    const auto typeFor = [type](EventOutcome outcome) { return EventType(int(type) + int(outcome)); };
    Json detail = statistics.summarize();
    if (result) {
        // A success that brought no updates is logged as an outcome of its own.
        const bool isNew = statistics.counts.anyUpdates();
        return events::log(store, typeFor(isNew ? EventOutcome::Ok : EventOutcome::NoUpdate), detail);
    }
    // A failure keeps the errors, joined by commas, and three fields of the summary; the rest of
    // it is left out.
    return events::log(
        store, typeFor(EventOutcome::Failure),
        {{"reason", jsonOf(statistics.errors.join(','))},
         {"rootId", detail["rootId"]},
         {"daysToSync", detail["daysToSync"]},
         {"lastTimeSynced", detail["lastTimeSynced"]}});
}

} // namespace vardel
