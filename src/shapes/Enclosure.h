#pragma once

#include "core/Polygon.h"
#include "model/elements/Element.h"

namespace vardel {

// Than another piece, so that it is not the same one, drawn again beside itself.
inline constexpr float kMuchSmaller = 0.75f;

// Whether the polygon holds what tells where an element lies: the ends of a line or arc, the middle of
// everything else. An element of a kind that no piece can hold is announced and lies outside.
bool elementIsEnclosedBy(const Element &element, const Polygon &polygon);

// Whether connected lines and arcs inside the polygon part it, from one place on its outline to another.
bool leadsAcross(const ElementList &lines, const Polygon &polygon);

// Farther than uneven sides of pieces that touch run over each other.
bool reachesInto(const ElementList &outline, const Polygon &polygon);

inline bool isCutout(const Element &element)
{
    return element.type() == ElementType::DropIn || element.type() == ElementType::Ellipse;
}
Polygon cutoutPolygon(const Element &cutout); // empty when it has no outline

} // namespace vardel
