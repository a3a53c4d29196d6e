#include "render/DrawingDisplay.h"

#include "core/Geometry.h"
#include "core/Units.h"
#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "model/elements/ArcElement.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/TextElement.h"
#include "model/entities/DrawingEntity.h"

namespace vardel {

using Mark = DisplayList::Mark;

QString degreesText(float degrees)
{
    const long tenths = std::lround(degrees * 10);
    const QString whole = QString::number(tenths / 10);
    return (tenths % 10 ? whole + '.' + QString::number(tenths % 10) : whole) + QChar(0xB0);
}

void addElement(DisplayList &list, const Element &element, DrawingStyle style)
{
    if (element.isDeleted || !element.isValid())
        return;
    if (const auto *arc = as<ArcElement>(&element)) {
        list.arcs.push_back(
            {arc->origin(), arc->radius(), arc->angleStart(), arc->sweep(), arc->edgeStyle, style});
    } else if (element.type() == ElementType::Line) {
        list.lines.push_back({element.start(), element.end(), element.edgeStyle, style});
    } else if (element.type() == ElementType::ReferencePoint) {
        list.markers.push_back({element.origin(), Mark::Reference, style, {}});
    } else if (const auto *text = as<TextElement>(&element)) {
        list.labels.push_back(
            {.at = text->origin(),
             .text = text->text,
             .angle = text->angle,
             .tag = DisplayList::Tag::Note,
             .height = text->textFontSize(),
             .style = style});
    } else if (element.type() == ElementType::AnnotationLineMeasurement) {
        list.lines.push_back({element.start(), element.end(), element.edgeStyle, style});
    } else if (const auto *angle = as<AnnotationAngleMeasurementElement>(&element)) {
        list.arcs.push_back(
            {angle->origin(), angle->radius(), angle->angleStart(), angle->sweep(), angle->edgeStyle, style});
        list.labels.push_back({angle->mid(), degreesText(angle->angle()), 0, DisplayList::Tag::Note});
    } else if (const ElementList *children = element.elements()) {
        for (const ElementPtr &child : *children)
            addElement(list, *child, style);
    }
}

void addElements(DisplayList &list, const ElementList &elements)
{
    for (const ElementPtr &element : elements)
        if (element->state != ElementState::Conflicting)
            addElement(list, *element, DrawingStyle::Normal);
    for (const ElementPtr &element : elements)
        if (element->state == ElementState::Conflicting)
            addElement(list, *element, DrawingStyle::Differing);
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
    if (aids.calibrationPoints)
        for (Point point : drawing.calibration2DPoints)
            list.markers.push_back(
                {point.rotated({0, 0}, drawing.rotation), Mark::Calibration, DrawingStyle::Normal, {}});
    if (aids.measuredPoints)
        for (const auto &point : drawing.capturedPoints)
            list.markers.push_back({point->origin(), Mark::Captured, DrawingStyle::Normal, {}});
}

} // namespace vardel
