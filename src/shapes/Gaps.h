#pragma once

#include "shapes/Tolerances.h"
#include "shapes/WorkShape.h"

namespace vardel {

// The next wider gap that is tried between two elements of an outline; -1 after the widest.
float nextTolerance(float tolerance);

// From which length on an element is more than a point, where the shortest has the given one.
float setMinimumPointSize(float shortest);

// Chains of lines and arcs that together close an outline become one shape, with the gaps between them left.
void joinAcrossGaps(WorkShapes &shapes);

// So small that the line can end beyond all of it
bool isSmallRounding(const Element &element, const Element &line);

// Whether the element goes on from this end of the other one at its start
bool meetsAtStart(const Element &element, const Element &other, Point end);

// Where an element of an outline leaves toward the next one, and where that is entered.
struct Joint {
    Joint(const Element &current, const Element &next);
    Joint(Point exit, const Element &current, Point entry, const Element &next); // at these of their ends
    bool isClosed() const { return exit.closeTo(entry, kSamePlace); }
    void meetAt(Point point, Element &current, Element &next) const;

    Point exit, entry;
    bool leavesAtStart, entersAtStart;
};

// Where the elements cross. Ends close to each other whose crossing lies far away meet half way. Throws
// ShapeBuilderException when there is no way to meet.
Point meetingOf(const Joint &joint, const Element &current, const Element &next);

// Brings both ends to where they meet.
void filletCurrentElementToNext(Element &current, Element &next);

void announceGap(float tolerance, QUuid drawing);

// Two loose ends beside the point meet, as they would later on in the outline.
void closeGapNear(Point point, const ElementList &elements, QUuid drawing);

// Outlines of arcs alone, and those of two elements, are known by their ends, which have to meet.
void closeGapsBesideArcs(const ElementList &elements, QUuid drawing);

// Two elements drawn a little beyond the corner at which they cross end there. The outline closes narrower
// gaps by itself.
void trimCrossedCorners(const ElementList &elements, QUuid drawing);

} // namespace vardel
