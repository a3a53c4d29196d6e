#include "render/AdornmentDisplay.h"

#include "adornments/Adornments.h"
#include "core/Geometry.h"
#include "core/Units.h"
#include "model/edges/EdgeStyleLabel.h"
#include "model/elements/SlabShapeElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/OutlinePolygon.h"

namespace vardel {

using namespace geometry;

static void addFill(DisplayList &list, const ElementList &outline, DisplayList::Fill::Kind kind)
{
    try {
        if (const auto polygon = createPolygonFromClockwiseOutline(outline))
            list.fills.push_back({kind, polygon->points()});
    } catch (const std::invalid_argument &) {
        // too small to be seen
    }
}

void addPieces(DisplayList &list, const Adornments &adornments, const EdgeStyleSetEntity &styles)
{
    for (const auto &shape : adornments.shapes) {
        const ElementList &outline = shape->finishedOutline;
        if (std::all_of(outline.begin(), outline.end(), [&styles](const ElementPtr &element) {
                return styles.is(element->edgeStyle, kReference);
            }))
            continue; // closed, but no stone
        addFill(list, outline, DisplayList::Fill::Stone);
        for (const ElementPtr &cutout : shape->unfinishedCutouts)
            if (const ElementList *elements = cutout->elements())
                addFill(list, *elements, DisplayList::Fill::Cutout);
    }
}

void addAdornments(
    DisplayList &list, const Adornments &adornments, const Units &units, const AdornmentAids &aids)
{
    constexpr float kShortestDimension = kOneInch;
    const auto isShowing = [&aids](const ElementPtr &element) {
        return element && aids.isEdgeStyleShowing(element->edgeStyle);
    };
    if (aids.contiguousBreaks)
        for (const ElementPoint &open : adornments.contiguousBreaks)
            if (isShowing(open.element))
                list.markers.push_back({open.point, DisplayList::Mark::Break, DrawingStyle::Normal, {}});
    if (aids.dimensions)
        for (const DimensionMeasurement &dimension : adornments.dimensions)
            if (dimension.length >= kShortestDimension && aids.isEdgeStyleShowing(dimension.edgeStyleId))
                list.labels.push_back(
                    {.at = midPoint(dimension.start, dimension.end),
                     .text = units.formatWithUnit(dimension.length),
                     .angle = findAngleBetweenPoints(dimension.start, dimension.end),
                     .span = dimension.length,
                     .aside = dimension.outside});
    for (const auto &label : adornments.allEdgeStyleLabels()) {
        const bool isOn = label->isBacksplashShape ? aids.edgeStyleSplashLabels : aids.edgeStyleLabels;
        if (isOn && aids.isEdgeStyleShowing(label->edgeStyle))
            list.labels.push_back(
                {.at
                 = getLinePointPerpendicularToPoint(label->baseLineStart, label->baseLineEnd, label->start),
                 .text = label->text,
                 .angle = findAngleBetweenPoints(label->baseLineStart, label->baseLineEnd),
                 .tag = DisplayList::Tag::EdgeName,
                 .span = float(distance(label->baseLineStart, label->baseLineEnd)),
                 .aside = label->start,
                 .edgeStyle = label->edgeStyle});
    }
    if (aids.angles)
        for (const LineAngle &angle : adornments.allLineAngles())
            if (isShowing(angle.intersectedElement1) && isShowing(angle.intersectedElement2))
                list.corners.push_back(
                    {angle.intersection, angle.end1, angle.end2,
                     QString("%1°").arg(std::round(angle.angle * 10) / 10)});
}

} // namespace vardel
