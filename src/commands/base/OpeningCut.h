#pragma once

#include "core/Polygon.h"
#include "model/elements/Element.h"

#include <functional>

namespace vardel {

// Openings across the seams at which a piece is pulled off: each falls in two, closed along the seam.
class OpeningCut
{
public:
    struct Halves {
        ElementList taken, left; // with the piece, and where they were; new elements
    };

    // The seams as lines and arcs
    OpeningCut(ElementList seams, const Polygon &piece, const EdgeStyleSetEntity &styles);

    // None when no seam leads through. A hole to drill has no halves: it is lost.
    std::optional<Halves> halve(const Element &container) const; // a sink, an ellipse
    std::optional<Halves> halve(const ElementList &chain) const; // lines and arcs that hang together

private:
    std::optional<Halves> halveGroup(const Element &group) const;
    bool hasOpening(const ElementList &members) const;
    ElementList cutsThrough(const ElementList &sides) const;

    ElementList _seams;
    const Polygon &_piece;
    const EdgeStyleSetEntity &_styles;
};

// Takes from the others what hangs together, end to end, with lines and arcs of the list.
void takeHanging(ElementList &list, ElementList &others);
// What hangs together with the wanted ones, each chain in the order of the elements.
std::vector<ElementList> chainsOf(
    const ElementList &elements, const std::function<bool(const ElementPtr &)> &isWanted);

} // namespace vardel
