#pragma once

#include "model/entities/EntityType.h"

#include <QByteArray>
#include <QString>
#include <QUuid>

namespace vardel {

class TypedEntity;

// One stored row. Everything particular to a kind lives in `attributes`, a JSON object as UTF-8 text;
// a plain Entity keeps that text as it is, the kinds (see TypedEntity) turn it into members.
class Entity
{
public:
    Entity() = default;
    explicit Entity(EntityType type)
        : typeId(type)
    {
    }
    Entity(const Entity &) = default;
    Entity(Entity &&) noexcept = default;
    Entity(const TypedEntity &) = delete; // would lose the attributes: use row()
    Entity &operator=(const Entity &) = default;
    Entity &operator=(Entity &&) noexcept = default;
    virtual ~Entity() = default;

    virtual QByteArray attributes() const { return _attributes; }
    // False when the text cannot be read. The entity then keeps it as it is and must not be stored.
    virtual bool setAttributes(const QByteArray &text);
    bool isReadable() const { return _isReadable; }

    Entity row() const; // a plain copy with the attributes as text

    bool isDeleted() const { return status == EntityStatus::Deleted; }
    bool isInactive() const { return status == EntityStatus::Inactive; }
    bool isDirty() const { return !localRevision.isNull(); } // holds changes that the cloud lacks

    QUuid id;
    EntityType typeId{};
    QString path; // ids of the ancestors, root first, 32 digits each, joined by "."; the own id is not in it
    QString name, description, tags, attachments, version;
    EntityStatus status{};
    qint64 createdAt = 0; // times count 100 ns since the year 1, UTC
    QUuid createdBy;
    QString createdByName;
    qint64 updatedAt = 0;
    QUuid updatedBy;
    QString updatedByName;
    QUuid revision; // last agreed with the cloud; null: never uploaded
    QUuid localRevision; // of the latest local change; null: in step with the cloud

protected:
    QByteArray _attributes;
    bool _isReadable = true;
};

QString formatCanonical(QUuid id); // 32 digits, as ids stand in paths
QUuid parseCanonical(QStringView text); // any form of an id; null when it is none
QString formatChildPath(const Entity &parent); // the path of a child of `parent`
QUuid rootIdOfPath(QStringView path);
QUuid parentIdOfPath(QStringView path);

} // namespace vardel
