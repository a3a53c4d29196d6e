/*
 * Sorts a job's pages into a given order and numbers them.
 */
#include "storage/LoadedJob.h"

#include <algorithm>

namespace vardel {

void LoadedJob::orderPages(const QList<QUuid> &order)
{
    // Unknown pages share the last place, so the stable sort keeps their order: with B, A given,
    // A, X, B becomes B, A, X.
    const auto place = [&](const DrawingEntity &page) {
        const auto index = order.indexOf(page.id);
        return index < 0 ? order.size() : index;
    };
    std::ranges::stable_sort(drawings, {}, place);
    int number = 0;
    for (DrawingEntity &page : drawings) {
        if (page.isReadable())
            page.sequenceIndex = ++number;
    }
}

} // namespace vardel
