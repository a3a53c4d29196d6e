/*
 * Writes elements to the debug log, either as a readable listing or as parametric equations. The
 * functions for shapes pass their element lists on to the functions for lists, which log the title
 * and then go through the elements one by one. An element takes one log entry, or none if the mask
 * leaves its kind out.
 */
#include "shapes/ShapeDumps.h"

#include "core/Geometry.h"
#include "core/Logger.h"
#include "model/elements/ArcElement.h"

namespace vardel {

static constexpr const char *kCategory = "InternalError";

// With kLogLines alone an arc is dropped, while an element that is neither line nor arc passes
// even with a mask of 0.
static bool isWanted(const Element &element, int kinds)
{
    return element.type() == ElementType::Line ? kinds & kLogLines
        : element.type() == ElementType::Arc   ? kinds & kLogArcs
                                               : true;
}

void dumpElement(const Element &element, int kinds)
{
    const auto *arc = as<ArcElement>(&element);
    if (!isWanted(element, kinds))
        return;
    QString text = QString("%1: es:%2, st:%3, %4:%5")
                       .arg(nameOf(element.type()))
                       .arg(element.edgeStyle)
                       .arg(element.start().toString(), arc ? "end" : "ed", element.end().toString());
    if (arc) {
        // The difference is the plain signed one: an arc from 350 to 10 degrees is logged with
        // angleDiff -340.0000.
        const double start = geometry::radiansToDegrees(arc->angleStart());
        const double end = geometry::radiansToDegrees(arc->angleEnd());
        text += QString(", angleSt:%1, angleEnd:%2, angleDiff:%3")
                    .arg(start, 0, 'f', 4)
                    .arg(end, 0, 'f', 4)
                    .arg(end - start, 0, 'f', 4);
    }
    logDebug(kCategory, text);
}

void dumpElements(const QString &title, const ElementList &elements, int kinds)
{
    logDebug(kCategory, title);
    for (const ElementPtr &element : elements)
        dumpElement(*element, kinds);
}

void dumpShape(const QString &title, const WorkShape &shape, int kinds)
{
    dumpElements(title, shape.elements, kinds);
}

void dumpShapes(const QString &title, const WorkShapes &shapes, int kinds)
{
    // The title comes again before the elements of each shape; an empty list logs nothing.
    for (const WorkShapePtr &shape : shapes)
        dumpShape(title, *shape, kinds);
}

void dumpDesmosElement(const Element &element, int kinds)
{
    if (!isWanted(element, kinds))
        return;
    // Angles stay in radians, as t is the argument of cos and sin. Any other element is written as
    // the straight way from start to end: (2, 3) to (6, 3) becomes (2+4t,3+0t), which is the start
    // at t = 0 and the end at t = 1.
    if (const auto *arc = as<ArcElement>(&element))
        logDebug(
            kCategory,
            QString("(%1+%3\\cos t,%2+%3\\sin t), %4<t<%5")
                .arg(arc->origin().x)
                .arg(arc->origin().y)
                .arg(arc->radius())
                .arg(arc->angleStart())
                .arg(arc->angleEnd()));
    else
        logDebug(
            kCategory,
            QString("(%1+%3t,%2+%4t)")
                .arg(element.start().x)
                .arg(element.start().y)
                .arg(element.end().x - element.start().x)
                .arg(element.end().y - element.start().y));
}

void dumpDesmosElements(const QString &title, const ElementList &elements, int kinds)
{
    logDebug(kCategory, title);
    for (const ElementPtr &element : elements)
        dumpDesmosElement(*element, kinds);
}

void dumpDesmosShape(const QString &title, const WorkShape &shape, int kinds)
{
    dumpDesmosElements(title, shape.elements, kinds);
}

void dumpDesmosShapes(const QString &title, const WorkShapes &shapes, int kinds)
{
    for (const WorkShapePtr &shape : shapes)
        dumpDesmosShape(title, *shape, kinds);
}

} // namespace vardel
