/*
 * Turns what happened into rows of the table event and hands those rows back until they are
 * removed. log() and logIssue() each build an Event and pass it to create(), where the row is
 * inserted; logException() goes through log(). query() gives the rows oldest first, and remove()
 * deletes them by the ids of what was read. Whatever writes here takes the user from the store, so
 * one must be set before; a company may be missing.
 */
#include "storage/Events.h"

#include "core/Installation.h"
#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/FieldArchive.h"
#include "model/bootstrap/SystemBootstrap.h"
#include "storage/Entities.h"

#include <nlohmann/json.hpp>

namespace vardel::events {

namespace {

// Where events come from: part of every detail but those of issues, which tell it themselves.
Json origin(const Store &store)
{
    const Installation &here = Installation::here();
    Json cohorts = Json::array();
    for (QUuid cohort : store.user->user.cohorts)
        cohorts.push_back(jsonOf(cohort));
    return {
        {"machineInfo",
         {{"build", jsonOf(here.version)},
          {"schemaVersion", jsonOf(Database::schemaVersion().toString())},
          {"machineName", jsonOf(here.machineName)},
          {"machineOS", jsonOf(here.osName + QStringLiteral(" - ") + here.osBuildVersion)}}},
        {"targetInfo", {{"targetId", jsonOf(SystemBootstrap::TargetId)}, {"cohorts", cohorts}}}};
}

Response<> create(const Store &store, const Event &event)
{
    // A null id goes in as an empty QVariant rather than as a uuid of zeros, for instance the
    // company of a user who has none.
    const auto optional = [](QUuid id) { return id.isNull() ? QVariant() : QVariant(id); };
    const auto added = store.db.execute(
        "insert into event (id, type_id, company_id, entity_id, detail, attachment_path, created_at, "
        "created_by) values (@Id, @TypeId, @CompanyId, @EntityId, @Detail, @AttachmentPath, @CreatedAt, "
        "@CreatedBy)",
        {{"@Id", QUuid::createUuid()},
         {"@TypeId", int(event.typeId)},
         {"@CompanyId", optional(event.companyId)},
         {"@EntityId", optional(event.entityId)},
         {"@Detail", event.detail},
         {"@AttachmentPath", event.attachmentPath},
         {"@CreatedAt", ticksNow()},
         {"@CreatedBy", store.user->user.id}});
    // A failed statement gives no number at all, which differs from 1 just as a count of 0 does:
    // both are answered as not written.
    return added == 1 ? Response<>() : entities::notWritten();
}

} // namespace

Response<> log(const Store &store, EventType type, const Json &detail)
{
    // The detail is copied member by member, since it is const and its nulls must go: {"a": 1,
    // "b": null} becomes {"a": 1}.
    Json members = Json::object();
    for (const auto &[key, value] : detail.items())
        if (!value.is_null())
            members[key] = value;
    // This comes after the copy, and update() overwrites: a detail with a member "machineInfo" or
    // "targetInfo" of its own loses it to the origin.
    members.update(origin(store));

    Event event;
    event.typeId = type;
    if (store.user->company)
        event.companyId = store.user->company->id;
    // Here the event belongs to the user, while logIssue() puts the job's id in the same field.
    event.entityId = store.user->user.id;
    event.detail = dumpIndentedJson(members);
    return create(store, event);
}

Response<> logException(const Store &store, const std::exception &error)
{
    const QString text = QString::fromUtf8(error.what());
    // The reference is to a polymorphic type, so typeid gives the class that was thrown, not
    // std::exception. How the name is spelled depends on the compiler.
    const QString whole = QString::fromLatin1(typeid(error).name()) + QStringLiteral(": ") + text;
    return log(
        store, EventType::ClientExceptionUnhandled, {{"ex", jsonOf(text)}, {"exDetail", jsonOf(whole)}});
}

Response<> logIssue(
    const Store &store, QUuid companyId, QUuid jobId, IssueDetail detail, const QString &attachmentPath)
{
    Json members = Json::object();
    // The archive writes into members, so they may be dumped only after fields() has run.
    FieldArchive archive = FieldArchive::writer(members);
    detail.fields(archive);

    Event event;
    event.typeId = EventType::ClientSessionIssue;
    event.companyId = companyId;
    event.entityId = jobId;
    event.detail = dumpJson(members);
    event.attachmentPath = attachmentPath;
    return create(store, event);
}

Response<std::vector<Event>> query(const Store &store)
{
    auto found = store.db.list<Event>("select * from event order by created_at");
    if (!found)
        return entities::notRead();
    return std::move(*found);
}

Response<> remove(const Store &store, const std::vector<QUuid> &ids)
{
    Database::Transaction transaction(store.db);
    // An id without a row is logged and passed over, and the others are still deleted. The answer
    // depends on the commit alone.
    for (QUuid id : ids)
        if (store.db.execute("delete from event where id = @Id", {{"@Id", id}}) != 1)
            logInfo(
                "Service.Cloud.Events",
                QStringLiteral("event delete failed, id:%1").arg(id.toString(QUuid::WithoutBraces)));
    return transaction.commit() ? Response<>() : entities::notWritten();
}

} // namespace vardel::events
