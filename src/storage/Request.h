#pragma once

#include "storage/Response.h"

#include <QList>
#include <QUuid>
#include <initializer_list>

namespace vardel {

class Entity;
enum class EntityType : int;
class JobEntity;

// The first lines of every operation on stored records: one log entry, then all checks of its arguments.
//   if (const auto valid = checkRequest("Job.Get", {notEmpty("Id", id)}); !valid)
//       return valid;
Response<> checkRequest(const char *name, std::initializer_list<QString> faults = {});

// A fault in words, or nothing.
QString notEmpty(const char *property, QUuid value);
QString notEmpty(const char *property, const QString &value); // blank counts as empty
template <class List>
requires requires(const List &list) { list.isEmpty(); }
QString notEmpty(const char *property, const List &list)
{
    return list.isEmpty() ? notEmpty(property, QUuid()) : QString();
}
QString ofType(const char *property, const Entity &entity, EntityType type);
QString validJob(const JobEntity &job);

} // namespace vardel
