#pragma once

#include <QString>

namespace vardel {

// What the user knows a job by: JobEntity or JobSummary
template <class Job> QString nameOf(const Job &job)
{
    return job.name.trimmed().isEmpty() ? job.reference : job.name;
}

} // namespace vardel
