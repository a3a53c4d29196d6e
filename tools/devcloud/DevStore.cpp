#include "devcloud/DevStore.h"

#include "devcloud/DemoCompanies.h"
#include "model/bootstrap/CompanyBootstrap.h"
#include "model/entities/Entity.h"

#include <QDateTime>
#include <QDir>
#include <QSet>
#include <QUuid>

namespace vardel {

namespace {

constexpr int Accepted = 0, Refused = 2;

QString textAt(const Json &object, const char *key)
{
    const auto member = object.find(key);
    return member != object.end() && member->is_string() ? QString::fromStdString(member->get<std::string>())
                                                         : QString();
}

QString pathForm(QString id)
{
    return id.remove('-');
}

// An entry that ends with a dot stands for one row alone, not for what lies below it.
bool liesIn(const QStringList &domain, const QString &path)
{
    return std::any_of(domain.begin(), domain.end(), [&](const QString &entry) {
        return entry.endsWith('.') ? path == entry : path.contains(entry);
    });
}

} // namespace

DevStore::DevStore(const QString &demoEmail, const QString &dataFile)
    : _file(dataFile)
{
    load(demoEmail);
}

// The file holds one JSON object per line: the first tells when the server first started, each other one is a
// record as it was accepted. A line cut off by a crash was never answered and is skipped.
void DevStore::load(const QString &demoEmail)
{
    std::vector<Json> lines;
    bool torn = false;
    if (!_file.fileName().isEmpty()) {
        if (!_file.open(QIODevice::ReadWrite))
            throw std::runtime_error("cannot open " + _file.fileName().toStdString());
        while (!_file.atEnd()) {
            const QByteArray line = _file.readLine();
            torn = !line.endsWith('\n');
            if (Json json = Json::parse(line.toStdString(), nullptr, false); json.is_object())
                lines.push_back(std::move(json));
        }
        if (torn)
            _file.write("\n");
    }
    if (lines.empty()) {
        const QByteArray secret = QUuid::createUuid().toByteArray(QUuid::Id128);
        lines.push_back(
            {{"firstStart", QDateTime::currentMSecsSinceEpoch()}, {"secret", secret.toStdString()}});
        append(lines.front());
    }

    _secret = textAt(lines.front(), "secret").toLatin1();
    const QDateTime firstStart
        = QDateTime::fromMSecsSinceEpoch(lines.front().at("firstStart").get<qint64>(), Qt::UTC);
    for (const Json &entity : demoRows(demoEmail, firstStart))
        put(entity,
            QDateTime::fromString(textAt(entity, "updatedAt"), Qt::ISODateWithMs).toMSecsSinceEpoch());
    for (size_t i = 1; i < lines.size(); ++i)
        put(lines[i].at("entity"), lines[i].at("changedAt").get<qint64>());
}

void DevStore::append(const Json &line)
{
    if (!_file.isOpen())
        return;
    _file.write(QByteArray::fromStdString(line.dump()) + '\n');
    _file.flush();
}

qint64 DevStore::now() const
{
    return QDateTime::currentMSecsSinceEpoch() + clockMs;
}

void DevStore::put(const Json &entity, qint64 changedAt)
{
    Row &row = _rows[textAt(entity, "id")];
    row.typeId = entity.value("typeId", 0);
    row.status = entity.value("status", 0);
    row.path = textAt(entity, "path");
    row.revision = textAt(entity, "revision");
    row.changedAt = changedAt;
    row.entity = entity;
    row.size = qsizetype(entity.dump().size());
}

void DevStore::keep(const Json &entity, qint64 changedAt)
{
    put(entity, changedAt);
    append({{"changedAt", changedAt}, {"entity", entity}});
}

QString DevStore::userWithEmail(const QString &email) const
{
    for (const auto &[id, row] : _rows)
        if (row.typeId == int(EntityType::BootstrapUser)
            && textAt(row.entity.at("attributes"), "email").compare(email, Qt::CaseInsensitive) == 0)
            return textAt(row.entity.at("attributes"), "id");
    return {};
}

std::string DevStore::userName(const std::string &id) const
{
    const auto user = _rows.find(QString::fromStdString(id));
    return user != _rows.end() && user->second.typeId == int(EntityType::User)
        ? user->second.entity.value("name", "")
        : "";
}

// What it has relations to: a user's companies, and what other companies share with one. Without capabilities
// there is nothing but the name.
QStringList DevStore::relatedTo(const QString &id) const
{
    QStringList related;
    for (const auto &[relation, row] : _rows)
        if (row.typeId == int(EntityType::Relation) && row.status == 1 && row.path.startsWith(id + '.')) {
            const bool isNameOnly = row.entity.at("attributes").at("capabilities").empty();
            related << row.path.sliced(id.size() + 1) + (isNameOnly ? "." : "");
        }
    return related;
}

QStringList DevStore::domainOf(const QString &user) const
{
    QStringList domain{pathForm(user), formatCanonical(CompanyBootstrap::SystemId)};
    for (const QString &company : relatedTo(domain.first()))
        domain << company << relatedTo(company);
    return domain;
}

bool DevStore::mayUse(const QString &id, const QString &user) const
{
    const auto row = _rows.find(id);
    return row == _rows.end() || liesIn(domainOf(user), pathForm(id) + '.' + row->second.path);
}

Json DevStore::list(DevQuery query, const QString &user) const
{
    const QStringList domain = domainOf(user);
    if (query.withRelated)
        query.roots << relatedTo(pathForm(query.roots.first()));
    struct Group // records that are listed together
    {
        qint64 changedAt = 0;
        std::vector<std::pair<const QString *, const Row *>> rows;
    };
    const auto isBelow = [&](const QString &id, const Row &row) {
        const QString path = pathForm(id) + '.' + row.path;
        return liesIn(domain, path)
            && std::any_of(query.roots.begin(), query.roots.end(), [&](const QString &root) {
                   return path.contains(pathForm(root));
               });
    };

    QSet<QString> parents;
    for (const auto &[id, row] : _rows)
        if (query.parentType && row.typeId == query.parentType)
            parents.insert(pathForm(id));

    std::map<QString, Group> groups; // by the id in path form of the parent; one group without parent type
    for (const auto &[id, row] : _rows) {
        if (!query.types.contains(row.typeId) || !isBelow(id, row) || (query.activeOnly && row.status != 1))
            continue;
        QString key;
        if (query.parentType) {
            if (row.typeId == query.parentType)
                key = pathForm(id);
            else
                for (const QString &ancestor : row.path.split('.'))
                    if (parents.contains(ancestor))
                        key = ancestor;
        } else if (row.changedAt < query.epoch) {
            continue;
        }
        Group &group = groups[key];
        group.changedAt = std::max(group.changedAt, row.changedAt);
        group.rows.push_back({&id, &row});
    }

    std::vector<const Group *> sorted;
    for (const auto &[key, group] : groups)
        if (group.changedAt >= query.epoch)
            sorted.push_back(&group);
    std::stable_sort(
        sorted.begin(), sorted.end(), [](auto *a, auto *b) { return a->changedAt > b->changedAt; });

    Json page = Json::array();
    qsizetype at = 0;
    for (const Group *group : sorted) {
        if (at >= query.offset + query.limit)
            break;
        for (const auto &[id, row] : group->rows) {
            const bool isPastEnd = !query.parentType && at >= query.offset + query.limit;
            if (at++ < query.offset || isPastEnd)
                continue;
            page.push_back(
                {{"id", id->toStdString()},
                 {"revision", row->revision.toStdString()},
                 {"status", row->status},
                 {"size", row->size}});
        }
    }
    return page;
}

Json DevStore::batch(const Json &ids, const QString &user) const
{
    const QStringList domain = domainOf(user);
    Json found = Json::array();
    for (const Json &text : ids) {
        const QString id = QString::fromStdString(text.get<std::string>());
        const auto row = _rows.find(id);
        if (row != _rows.end() && liesIn(domain, pathForm(id) + '.' + row->second.path))
            found.push_back(row->second.entity);
    }
    return found;
}

std::string DevStore::refusal(const Json &entity, bool asNew, const QStringList &domain) const
{
    const auto known = _rows.find(textAt(entity, "entityId"));
    if (!liesIn(domain, textAt(entity, "path"))
        || (known != _rows.end() && !liesIn(domain, known->second.path)))
        return "not authorized";
    if (known == _rows.end())
        return {};
    if (asNew)
        return "already exists";
    return known->second.revision == textAt(entity, "revision") ? "" : "changed meanwhile";
}

Json DevStore::write(const Json &entities, bool asNew, const QString &user)
{
    const QStringList domain = domainOf(user);
    Json results = Json::array();
    for (const Json &sent : entities) {
        const QString id = textAt(sent, "entityId"), revision = textAt(sent, "localRevision");
        const auto known = _rows.find(id);
        std::string refused;
        if (known == _rows.end() || known->second.revision != revision) { // else its first answer was lost
            const QString text = textAt(sent, "attributes");
            const Json attributes = text.isEmpty() ? Json() : Json::parse(text.toStdString(), nullptr, false);
            refused = attributes.is_discarded() ? "attributes are no JSON" : refusal(sent, asNew, domain);
            if (refused.empty()) {
                Json entity = sent;
                entity.erase("entityId");
                entity.erase("localRevision");
                entity["id"] = id.toStdString();
                entity["attributes"] = attributes;
                entity["attachments"] = nullptr;
                entity["revision"] = revision.toStdString();
                entity["createdByName"] = userName(textAt(sent, "createdBy").toStdString());
                entity["updatedByName"] = userName(textAt(sent, "updatedBy").toStdString());
                keep(entity, now());
            }
        }
        results.push_back(
            {{"id", id.toStdString()},
             {"result", refused.empty() ? Accepted : Refused},
             {"message", refused}});
    }
    return results;
}

Json DevStore::record(const QString &id) const
{
    const auto row = _rows.find(id);
    return row == _rows.end() ? Json() : row->second.entity;
}

void DevStore::edit(const QString &id, const Json &changes)
{
    Json entity = record(id);
    entity.merge_patch(changes);
    entity["revision"] = QUuid::createUuid().toString(QUuid::WithoutBraces).toStdString();
    keep(entity, now());
}

void DevStore::setFingerprint(const std::string &fingerprint)
{
    for (const auto &[id, row] : _rows)
        if (row.typeId == int(EntityType::BootstrapSystem))
            return edit(id, {{"attributes", {{"database", {{"fingerprint", fingerprint}}}}}});
}

Json DevStore::addEvents(const Json &events)
{
    Json stored = Json::array();
    for (const Json &event : events) {
        _events.push_back(event);
        stored.push_back({{"Uuid", event.at("eventId")}});
    }
    return stored;
}

bool DevStore::saveAsset(const QString &id, const QByteArray &content)
{
    if (QUuid::fromString(id).isNull())
        return false;
    if (!_file.isOpen()) {
        _assets[id] = content;
        return true;
    }
    QDir().mkpath(_file.fileName() + ".files");
    QFile file(_file.fileName() + ".files/" + id);
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size();
}

std::optional<QByteArray> DevStore::asset(const QString &id) const
{
    if (const auto kept = _assets.find(id); kept != _assets.end())
        return *kept;
    QFile file(_file.fileName() + ".files/" + id);
    if (QUuid::fromString(id).isNull() || !_file.isOpen() || !file.open(QIODevice::ReadOnly))
        return {};
    return file.readAll();
}

} // namespace vardel
