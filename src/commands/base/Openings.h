#pragma once

#include "commands/base/PieceAtSeams.h"

namespace vardel {

// Closed lines, a circle or a group on a page, in which no piece lies
struct Opening {
    ElementList elements; // of the page
    ElementList sides;
    std::vector<Polygon> holes;

    bool isBeside(const Polygon &piece) const; // or in it
};
std::vector<Opening> findOpenings(
    const ElementList &page, const std::vector<Piece> &pieces, const BuildContext &context);

// What lies in a group that holds pieces, also in groups in there; empty for any other element
ElementList membersBesidePieces(const ElementPtr &element, const std::vector<Piece> &pieces);

// What hangs together, end to end
std::vector<ElementList> chainsOf(const ElementList &lines, const BuildContext &context);
void addLines(ElementList &lines, const ElementList &elements); // with those in containers
Point pointWithin(const Polygon &piece);

} // namespace vardel
