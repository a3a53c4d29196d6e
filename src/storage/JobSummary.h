#pragma once

#include <QList>
#include <QString>
#include <QUuid>
#include <optional>
#include <vector>

namespace vardel {

class DatabaseRow;
struct JobStatus;

// A line of the job list.
struct JobSummary {
    QUuid id;
    QString name, reference;
    int jobStatusId = 0;
    QString jobStatus; // its name; empty when the company has no such status
    int jobStatusDisplayOrder = 0;
    QString jobStatusFgColor, jobStatusBgColor;
    bool canEdit = false, canDelete = false; // as the status allows
    int drawingCount = 0;
    bool isDirty = false; // holds changes that the cloud lacks
    bool isPendingMerge = false; // changed here and in the cloud
    QUuid createdBy;
    QString createdByName;
    qint64 createdAt = 0; // times count 100 ns since the year 1, UTC
    QUuid updatedBy;
    QString updatedByName;
    qint64 updatedAt = 0;

    void setJobStatus(const JobStatus &status);
};
void readRow(const DatabaseRow &row, JobSummary &summary);

struct JobFilter {
    bool operator==(const JobFilter &) const = default;

    QUuid id{}; // of the one that may be found; null: any
    // Jobs about which the user is asked are found whatever dates, statuses and users say.
    qint64 from = 0, to = 0; // last change, 100 ns since the year 1, UTC; 0: no bound
    QString text{}; // in name or reference
    std::optional<QList<int>> statuses{}; // an empty list matches no job
    std::optional<QList<QUuid>> users{}; // created or last changed by one of them
};

enum class SortField : int {
    Name,
    Reference,
    CreatedBy,
    CreatedAt,
    UpdatedBy,
    UpdatedAt,
    Status,
    DrawingCount
};
enum class SortDirection : int { Ascending, Descending };

struct JobPage {
    SortField sortBy = SortField::UpdatedAt;
    SortDirection direction = SortDirection::Descending;
    int offset = 0, limit = 0; // limit 0: all rows
};

struct ListedJobs {
    std::vector<JobSummary> rows; // of one page
    int found = 0; // on all pages; unknown (0) when the page is empty
};

} // namespace vardel
