/*
 * Fills a line of the job list in two steps: readRow() takes what the database row holds, and
 * setJobStatus() adds the name, order, colours and permissions of the status. The row has just the
 * status id, so the caller looks the status up in between.
 */
#include "storage/JobSummary.h"

#include "model/bootstrap/CompanyBootstrap.h"
#include "storage/DatabaseRow.h"

namespace vardel {

void JobSummary::setJobStatus(const JobStatus &status)
{
    jobStatus = status.name;
    jobStatusDisplayOrder = status.displayOrder;
    jobStatusFgColor = status.fgColor;
    jobStatusBgColor = status.bgColor;
    canEdit = status.checkEntityPermission(EntityType::Job, Permission::Update);
    canDelete = status.checkEntityPermission(EntityType::Job, Permission::Delete);
}

// The statements in JobSummaries.cpp name their columns, so a field added here needs its column in
// kColumns there too.
void readRow(const DatabaseRow &row, JobSummary &summary)
{
    row.read("id", summary.id);
    row.read("name", summary.name);
    row.read("reference", summary.reference);
    row.read("job_status_id", summary.jobStatusId);
    row.read("drawing_count", summary.drawingCount);
    row.read("is_dirty", summary.isDirty);
    row.read("is_pending_merge", summary.isPendingMerge);
    row.read("created_at", summary.createdAt);
    row.read("created_by", summary.createdBy);
    row.read("created_by_name", summary.createdByName);
    row.read("updated_at", summary.updatedAt);
    row.read("updated_by", summary.updatedBy);
    row.read("updated_by_name", summary.updatedByName);
}

} // namespace vardel
