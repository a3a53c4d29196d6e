/*
 * Turns page elements into entries of a DisplayList that a painter can later show without the
 * elements. addElement sorts out what is hidden, chooses the entry by element type and calls
 * itself for the children of a container, handing its style, units and edge filter down. The other
 * functions add to the same list: addElements runs over a whole page in two passes, the rest
 * append single markers and labels. Nothing here removes or reorders entries, so the order of
 * calls decides what lies on top within one kind.
 */
#include "render/DrawingDisplay.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "model/elements/ArcElement.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/TextElement.h"
#include "model/entities/DrawingEntity.h"

namespace vardel {

using Mark = DisplayList::Mark;

static void addText(DisplayList &list, const TextElement &text, DrawingStyle style)
{
    // A rollover becomes a filled box behind the text and the label itself stays Normal; a
    // selection becomes an outline and the label keeps the Selected style as well.
    const Points corners = text.boundingBoxCornerPoints();
    if (style == DrawingStyle::Rollover || style == DrawingStyle::SelectedFromHighlights) {
        list.fills.push_back({DisplayList::Fill::Rollover, corners});
        style = DrawingStyle::Normal;
    } else if (style == DrawingStyle::Selected) {
        // The modulus closes the outline: with four corners, the last line runs from corner 3 back
        // to corner 0.
        for (std::size_t i = 0; i < corners.size(); ++i)
            list.lines.push_back({corners[i], corners[(i + 1) % corners.size()], 0, style});
    }
    list.labels.push_back(
        {.at = text.origin(),
         .text = text.text,
         .angle = text.angle,
         .tag = DisplayList::Tag::Text,
         .height = text.textFontSize(),
         .edgeStyle = text.edgeStyle,
         .style = style});
}

void addElement(
    DisplayList &list, const Element &element, DrawingStyle style, const Units *units,
    const std::function<bool(int)> &isEdgeStyleShowing)
{
    // Only lines and arcs are put to the filter, and an empty filter shows them all. A container
    // is not tested itself but passes the filter on to its children.
    const bool isEdge = element.type() == ElementType::Line || element.type() == ElementType::Arc;
    // Returning before the recursion also hides the children of a deleted or invalid container.
    if (element.isDeleted || !element.isValid()
        || (isEdge && isEdgeStyleShowing && !isEdgeStyleShowing(element.edgeStyle)))
        return;
    if (const auto *arc = as<ArcElement>(&element)) {
        list.arcs.push_back(
            {arc->origin(), arc->radius(), arc->angleStart(), arc->sweep(), arc->edgeStyle, style});
    } else if (element.type() == ElementType::Line) {
        list.lines.push_back({element.start(), element.end(), element.edgeStyle, style});
    } else if (element.type() == ElementType::ReferencePoint) {
        list.markers.push_back({element.origin(), Mark::Reference, style, {}});
    } else if (const auto *text = as<TextElement>(&element)) {
        addText(list, *text, style);
    } else if (element.type() == ElementType::AnnotationLineMeasurement) {
        const bool isTold = style == DrawingStyle::Running; // by the label that goes with what is new
        const float length = float(element.start().distance(element.end()));
        // The extent is added even without a figure, so the measure stays visible when there are
        // no units or while it is running.
        list.extents.push_back(
            {element.start(), element.end(), units && !isTold ? units->formatWithUnit(length) : QString(),
             DisplayList::Extent::Pinned, style});
    } else if (const auto *angle = as<AnnotationAngleMeasurementElement>(&element)) {
        // The element holds its angle in degrees but the formatter takes radians: 90 goes in as
        // about 1.571.
        list.angles.push_back(
            {{angle->origin(), angle->radius(), angle->angleStart(), angle->sweep(), 0, style},
             units ? units->formatAngle(geometry::degreesToRadians(angle->angle())) : QString()});
    } else if (const ElementList *children = element.elements()) {
        // The parts of a reference note are ghosted whatever style was asked for, except Selected
        // and Differing, which must stay recognisable. The changed style reaches nested containers
        // too.
        const bool isNote = element.type() == ElementType::ReferenceNote;
        if (isNote && style != DrawingStyle::Selected && style != DrawingStyle::Differing)
            style = DrawingStyle::Ghosted;
        for (const ElementPtr &child : *children)
            addElement(list, *child, style, units, isEdgeStyleShowing);
        // Added once for each note, after its children, and also when the filter has hidden all of
        // its edges.
        if (isNote)
            list.labels.push_back(
                {.at = element.boundingBox().center(),
                 .text = textOf("Page_Reference"),
                 .tag = DisplayList::Tag::Watermark});
    }
}

void addElements(DisplayList &list, const ElementList &elements, const Units *units)
{
    // Conflicting elements wait for the second pass, because later entries of a kind are painted
    // over earlier ones. Only the state of the outer element counts; its children follow it.
    for (const ElementPtr &element : elements)
        if (element->state != ElementState::Conflicting)
            addElement(list, *element, DrawingStyle::Normal, units);
    for (const ElementPtr &element : elements)
        if (element->state == ElementState::Conflicting)
            addElement(list, *element, DrawingStyle::Differing, units);
}

void addSnapPoint(DisplayList &list, Point point, DrawingStyle style)
{
    if (point.isValid())
        list.markers.push_back({point, Mark::Snap, style, {}});
}

void addLength(DisplayList &list, const Element &element, const Units &units, DisplayList::Tag tag)
{
    constexpr float kShortest = 2.54f; // shorter ones would hide their line
    const bool isPinned = element.type() == ElementType::AnnotationLineMeasurement;
    // A pinned distance is the straight way between its ends and is labelled at any length. For
    // others the linear length must reach the limit: 2.5 gives no label, 2.54 does.
    const float length = isPinned ? float(element.start().distance(element.end())) : element.linearLength();
    if (isPinned || length >= kShortest)
        list.labels.push_back(
            {element.mid(), units.formatWithUnit(length),
             geometry::findAngleBetweenPoints(element.start(), element.end()), tag});
}

void addAids(DisplayList &list, const DrawingEntity &drawing, const DrawingAids &aids)
{
    if (aids.origins)
        list.markers.push_back({{0, 0}, Mark::Origin, DrawingStyle::Normal, {}});
    // Calibration points are turned about the page origin by the rotation of the drawing; captured
    // points are taken as they stand.
    if (aids.calibrationPoints)
        for (Point point : drawing.calibration2DPoints)
            list.markers.push_back(
                {point.rotated({0, 0}, drawing.rotation), Mark::Calibration, DrawingStyle::Normal, {}});
    if (aids.measuredPoints)
        for (const auto &point : drawing.capturedPoints)
            list.markers.push_back({point->origin(), Mark::Captured, DrawingStyle::Normal, {}});
}

} // namespace vardel
