#pragma once

#include <QUuid>
#include <functional>

namespace vardel {

class LayoutEntity;

// Slabs count from 1 in the order in which they are shown. They are numbered anew when one has no number or a
// number is missing.
void updateSlabSequence(LayoutEntity &layout);

// The pieces of each page count from 1 along the slabs. Those that lie on none keep their numbers, and all
// pieces of pages that the job no longer has count together.
void updatePartSequence(LayoutEntity &layout, const std::function<bool(QUuid)> &isPageOfJob);

// Numbers the slabs in the order in which they are listed, without those that are deleted.
void resequenceSlabs(LayoutEntity &layout);

} // namespace vardel
