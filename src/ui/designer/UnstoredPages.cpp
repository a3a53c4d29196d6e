/*
 * Collects the pages of an open job that could not be saved and puts them, or a layout, over the
 * stored versions in a loaded job.
 */
#include "ui/designer/UnstoredPages.h"

#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/PageWriter.h"
#include "session/SessionContext.h"
#include "session/Worker.h"
#include "storage/LoadedJob.h"
#include "ui/designer/DesignerPageModel.h"

namespace vardel {

QCoro::Task<UnstoredPages> unstoredPages(QPointer<DesignerPageModel> page)
{
    co_await onWorker(&waitForStoredPages);
    UnstoredPages pages;
    // The page may have been destroyed during the wait, so the guarded pointer is tested only now.
    if (page && !page->isSaved())
        for (const auto &drawing : page->session()->job->drawings())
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

void putInto(LoadedJob &job, const LayoutEntity &layout)
{
    // Erasing and appending also adds a layout that was not loaded; either way it then stands
    // last.
    std::erase_if(job.layouts, [&layout](const LayoutEntity &stored) { return stored.id == layout.id; });
    job.layouts.push_back(layout);
}

} // namespace vardel
