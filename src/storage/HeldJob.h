#pragma once

#include <QString>
#include <QUuid>

namespace vardel {

class Database;
class Entity;

// Held by whoever has a job open, from before its rows are read until after the last save: meanwhile a
// synchronisation does not replace what is stored of it.
class HeldJob
{
public:
    HeldJob(Database &db, QUuid jobId);
    ~HeldJob();
    HeldJob(const HeldJob &) = delete;

    // For the writing statement: whether a row of this table belongs to a held job.
    static QString condition(const QString &table);
    static bool prepare(Database &db); // before the condition is used
    static bool isHeld(Database &db, const Entity &row); // its job
    static bool isAny(Database &db); // also when that cannot be found out

private:
    Database &_db;
    const QUuid _holdId = QUuid::createUuid(); // the same job can be held twice
};

} // namespace vardel
