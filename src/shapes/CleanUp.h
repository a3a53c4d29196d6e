#pragma once

#include "model/elements/Element.h"

namespace vardel {

struct BuildContext;

// Steps of cleanUpElements, each on a list of working copies.

// Whether it only tells something about the page: marks, notes and measurements.
bool elementIsNotRequiredForLayout(const Element &element);
void markChildElementsAsDeleted(Element &container);
void removeElementsMarkedForDeletion(ElementList &elements); // also inside containers

// Containers are dissolved into their parts; what stays are drill holes and cutouts of very many parts.
void promoteDropInToATopLevelElement(ElementList &elements, const BuildContext &context);
void promoteEllipseToATopLevelElement(ElementList &elements, const EdgeStyleSetEntity &styles);
void fixSmallHoles(ElementList &elements, const BuildContext &context);

// What was drawn twice, as a whole or in part. Lines and arcs, or parts of them, that are taken out are
// answered.
ElementList fixOverlappingElements(const ElementList &elements, QUuid drawing);
void removeOverlaidSeamLineElements(ElementList &elements, QUuid drawing);
ElementList removeOverlaidLineAndArcElements(ElementList &elements, QUuid drawing);
// The same line or arc, or one that lies on the other as a whole.
bool liesOn(const Element &element, const Element &carrier);
// As far as uneven corners let a line stray from the one that it was drawn over.
bool liesBeside(const Element &line, const Element &other);
// Where one of these touched others in the middle of what it lay on, that gets a corner.
void splitWhereOthersTouched(ElementList &elements, const ElementList &drawnOver);

void removeTextElementsFromSeamLines(const ElementList &elements);
// Throws where somebody has crossed out a piece.
void testForIntersectingColoredLines(const ElementList &elements, const EdgeStyleSetEntity &styles);
// Seams that were drawn piece by piece, as loose lines. What lies on the given sides stays a line.
void migrateLooseSeams(ElementList &elements, const ElementList &sides, const BuildContext &context);
// Seams with wrong parts, between the corners of an outline or as its sides
void fixSeamLines(ElementList &elements, const BuildContext &context);

} // namespace vardel
