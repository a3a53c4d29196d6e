#pragma once

#include "session/DrawingContext.h"
#include "session/ElementChanges.h"

// What commands that change single elements ask of the page.
namespace vardel {

// Whether it can still be seen: an undo may have taken away what a command has picked.
bool isLive(const FoundElement &found);

// The page's own elements in place of copies with the same identities; without those that are gone.
std::vector<FoundElement> findLive(const DrawingContext &page, const ElementList &copies);

// A tap at a seam may name the seam as a whole. Then its line or arc at that point is meant.
HitResult memberOfSeam(const HitResult &hit);

// Marks it deleted, and its container as well when nothing else is left in there.
void erase(ElementChanges &changes, const FoundElement &found);

} // namespace vardel
