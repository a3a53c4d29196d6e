/*
 * Waits for a session's saving to end, copies what is still unsaved, and lays these copies over a
 * job loaded from storage.
 */
#include "ui/designer/UnstoredRecords.h"

#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/LayoutContext.h"
#include "session/SessionContext.h"
#include "storage/LoadedJob.h"

namespace vardel {

QCoro::Task<UnstoredRecords> unstoredRecords(std::weak_ptr<SessionContext> session)
{
    const Response<> stored = co_await SessionContext::whenSaved(session);
    UnstoredRecords records;
    // Locked after the wait, since the weak pointer does not keep the session alive across it.
    const auto open = session.lock();
    if (stored || !open)
        co_return records;
    const JobContext &job = *open->job;
    // The job's own record goes along on any failure, even if only a page or a layout is unsaved.
    records.job = std::make_shared<const JobEntity>(job.entity);
    for (const auto &drawing : job.drawings())
        if (drawing->saver.isUnsaved())
            records.pages.push_back(drawing->snapshot());
    for (const auto &layout : open->job->layouts().list())
        if (layout->saver.isUnsaved())
            records.layouts.push_back(std::make_shared<const LayoutEntity>(layout->entity));
    co_return records;
}

template <class Kind>
static void replace(std::vector<Kind> &stored, const std::vector<std::shared_ptr<const Kind>> &records)
{
    for (const auto &record : records) {
        const auto old = std::ranges::find(stored, record->id, &Kind::id);
        // A record that is not found goes to the front; the casts to void give both branches one
        // type.
        old == stored.end() ? void(stored.insert(stored.begin(), *record)) : void(*old = *record);
    }
}

void UnstoredRecords::putInto(LoadedJob &loaded) const
{
    if (job)
        loaded.job = *job;
    replace(loaded.drawings, pages);
    replace(loaded.layouts, layouts);
}

} // namespace vardel
