#pragma once

#include "core/Units.h"
#include "model/entities/Entity.h"

#include <QHash>
#include <QVariantList>

namespace vardel {

class DrawingEntity;
class JobDetailsEntity;
class JobEntity;
class LayoutEntity;
class PhotoEntity;
struct EdgeStylesValue;
struct Store;

using PageNames = QHash<QUuid, QString>; // of a job

// What two versions of a row say, side by side in words. Beside the usual lines there are those in which the
// versions differ.
class ConflictFacts
{
public:
    ConflictFacts(const Store &store, const PageNames &pages, const Units &units)
        : _store(store)
        , _pages(pages)
        , _units(units)
    {
    }

    void add(const Entity &local, const Entity &cloud); // what all rows have
    void add(const JobEntity &local, const JobEntity &cloud);
    void add(const DrawingEntity &local, const DrawingEntity &cloud);
    void add(const LayoutEntity &local, const LayoutEntity &cloud);
    void add(const JobDetailsEntity &local, const JobDetailsEntity &cloud);
    void add(const PhotoEntity &local, const PhotoEntity &cloud);
    void addDifferent(const JobDetailsEntity &local, const JobDetailsEntity &cloud);

    QString nameOf(QUuid id) const; // of a person, a place or a row; empty for none
    QString namesOf(const EdgeStylesValue &styles) const;

    QVariantList list; // maps of name, local, cloud and differs

private:
    void add(const QString &name, const QString &local, const QString &cloud, bool differs);
    void addChange(const Entity &local, const Entity &cloud); // when and by whom
    void addDifferent(const char *key, const QString &local, const QString &cloud);
    void addDifferent(const char *key, bool local, bool cloud);

    const Store &_store;
    const PageNames &_pages;
    const Units _units;
};

} // namespace vardel
