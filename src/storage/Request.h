#pragma once

#include "storage/Response.h"

#include <QList>
#include <QUuid>
#include <initializer_list>

namespace vardel {

class JobEntity;

// The first lines of every operation on stored records: one log entry, then all checks of its arguments.
//   if (const auto valid = checkRequest("Job.Get", {notEmpty("Id", id)}); !valid)
//       return valid;
Response<> checkRequest(const char *name, std::initializer_list<QString> faults = {});

// A fault in words, or nothing.
QString notEmpty(const char *property, QUuid value);
QString notEmpty(const char *property, const QString &value); // blank counts as empty
QString validJob(const JobEntity &job);

} // namespace vardel
