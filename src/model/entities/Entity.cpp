/*
 * Reduces entities to plain rows and converts ids to and from the 32-digit form used in paths. Ids
 * in a path have a fixed width, so the root and the parent are cut from its two ends without
 * looking for dots.
 */
#include "model/entities/Entity.h"

namespace vardel {

namespace {
constexpr int kCanonicalLength = 32;
}

bool Entity::setAttributes(const QByteArray &text)
{
    _attributes = text;
    return true;
}

Entity Entity::row() const
{
    Entity row;
    row.id = id;
    row.typeId = typeId;
    row.path = path;
    row.name = name;
    row.description = description;
    row.tags = tags;
    row.attachments = attachments;
    row.version = version;
    row.status = status;
    row.createdAt = createdAt;
    row.createdBy = createdBy;
    row.createdByName = createdByName;
    row.updatedAt = updatedAt;
    row.updatedBy = updatedBy;
    row.updatedByName = updatedByName;
    row.revision = revision;
    row.localRevision = localRevision;
    // Asks the virtual method and not the member, so that a kind which overrides it supplies its
    // own text.
    row._attributes = attributes();
    row._isReadable = _isReadable;
    return row;
}

QString formatCanonical(QUuid id)
{
    return QString::fromLatin1(id.toByteArray(QUuid::Id128));
}

QUuid parseCanonical(QStringView text)
{
    if (text.size() != kCanonicalLength)
        return QUuid::fromString(text);
    QString dashed = text.toString();
    // From the back, so that a dash doesn't shift the places still to come; all four count digits
    // of the undashed text.
    for (int at : {20, 16, 12, 8})
        dashed.insert(at, QLatin1Char('-'));
    return QUuid::fromString(dashed);
}

QString formatChildPath(const Entity &parent)
{
    const QString id = formatCanonical(parent.id);
    return parent.path.isEmpty() ? id : parent.path + QLatin1Char('.') + id;
}

QUuid rootIdOfPath(QStringView path)
{
    return path.size() < kCanonicalLength ? QUuid() : parseCanonical(path.first(kCanonicalLength));
}

// For a path of one id, the parent is also the root.
QUuid parentIdOfPath(QStringView path)
{
    return path.size() < kCanonicalLength ? QUuid() : parseCanonical(path.last(kCanonicalLength));
}

} // namespace vardel
