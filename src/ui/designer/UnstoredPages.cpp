#include "ui/designer/UnstoredPages.h"

#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/LoadedJob.h"

namespace vardel {

QCoro::Task<UnstoredPages> unstoredPages(std::weak_ptr<SessionContext> open)
{
    co_await onWorker(&waitForStoredPages);
    UnstoredPages pages;
    if (const auto session = open.lock(); session && !session->isSaved())
        for (const auto &drawing : session->job->drawings())
            if (!drawing->waitUntilSaved())
                pages.push_back(drawing->snapshot());
    co_return pages;
}

void putInto(LoadedJob &job, const UnstoredPages &pages)
{
    for (const auto &page : pages) {
        const auto stored = std::ranges::find(job.drawings, page->id, &DrawingEntity::id);
        if (stored != job.drawings.end())
            *stored = *page;
    }
}

} // namespace vardel
