#pragma once

#include <QFile>
#include <QHash>
#include <QStringList>

#include <nlohmann/json.hpp>

#include <map>
#include <optional>
#include <set>

#include "core/Json.h"

namespace vardel {

struct DevQuery {
    QStringList roots; // ids
    bool withRelated = false; // also what others share with the first root
    std::set<int> types;
    int parentType = 0; // a record of this type is listed with all that lies below it
    qint64 epoch = 0; // ms since 1970
    bool activeOnly = false;
    qsizetype offset = 0, limit = 15000;
};

// The records, files and events of the stand-in cloud: in memory, and in a file when one is named.
class DevStore
{
public:
    DevStore(const QString &demoEmail, const QString &dataFile);

    const QByteArray &secret() const { return _secret; }
    QString userWithEmail(const QString &email) const; // the id, or nothing

    // What a user asks for or sends: rows of companies in which he does not work are unknown to him.
    Json list(DevQuery query, const QString &user) const;
    Json batch(const Json &ids, const QString &user) const;
    Json write(const Json &entities, bool asNew, const QString &user);
    bool mayUse(const QString &id, const QString &user) const;
    Json addEvents(const Json &events);
    bool saveAsset(const QString &id, const QByteArray &content);
    std::optional<QByteArray> asset(const QString &id) const;

    Json record(const QString &id) const; // null when unknown
    void edit(const QString &id, const Json &changes); // as if another user had done it
    void setFingerprint(const std::string &fingerprint); // in the record that clients keep
    const std::vector<Json> &events() const { return _events; }

    qint64 now() const; // ms since 1970
    qint64 clockMs = 0; // that its clock is ahead

private:
    struct Row {
        int typeId = 0, status = 0;
        QString path, revision;
        qint64 changedAt = 0; // by this server's clock
        qsizetype size = 0;
        Json entity; // as a batch hands it out
    };

    void put(const Json &entity, qint64 changedAt);
    void keep(const Json &entity, qint64 changedAt); // puts it and writes it to the file
    void load(const QString &demoEmail);
    void append(const Json &line);
    std::string userName(const std::string &id) const;
    std::string refusal(const Json &entity, bool asNew, const QStringList &domain) const;
    QStringList relatedTo(const QString &id) const;
    QStringList domainOf(const QString &user) const; // the ids whose rows he may use, in path form

    std::map<QString, Row> _rows; // listings follow the order of the ids
    std::vector<Json> _events;
    QHash<QString, QByteArray> _assets;
    QByteArray _secret;
    QFile _file;
};

} // namespace vardel
