#pragma once

#include "shapes/SeamGeometry.h"
#include "shapes/WorkShape.h"

namespace vardel {

// Brings both ends of a seam of the shape onto one of the targets: its outline, cutouts, other seams. An end
// that misses them by up to an inch is moved along the seam, which is announced. Throws ShapeBuilderException
// where nothing is that near.
void bringSeamEndsTo(const ElementList &targets, SeamLineElement &seam, const WorkShape &shape);

// A seam drawn beside a long side leads along it, from corner to corner; else a sliver would be left there.
void leadSeamAlongSides(SeamLineElement &seam, const ElementList &sides, QUuid drawing);

// A seam drawn beside a side of an opening runs straight along it, so that no strip of stone stays between
// them.
void leadSeamAlongOpening(
    SeamLineElement &seam, const ElementList &opening, const ElementList &outline, QUuid drawing);

// A seam that passes a corner just before it ends, and would run on along the side behind, ends there.
void endSeamAtCorners(SeamLineElement &seam, const ElementList &sides, QUuid drawing);

} // namespace vardel
