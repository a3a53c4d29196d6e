/*
 * Turns a drawing and its adornments into entries of a DisplayList: fills, labels, markers,
 * corners and extents. The add functions only append, so the order of calls is the order in the
 * list. What is written needs its switch in AdornmentAids and, save for the overall size of the
 * page, an edge style that is showing. For radii, arcsWithRadius() picks and merges the arcs
 * first, and addRadius() then labels each ToldArc.
 */
#include "render/AdornmentDisplay.h"

#include "adornments/Adornments.h"
#include "adornments/SmoothCurves.h"
#include "core/Geometry.h"
#include "core/Units.h"
#include "model/edges/EdgeStyleLabel.h"
#include "model/elements/ArcElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/SlabShapeElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/EdgeStyleQueries.h"
#include "model/outline/OutlinePolygon.h"
#include "render/DrawingDisplay.h"

namespace vardel {

using namespace geometry;

// Sizes below one inch are not written, neither as dimension labels nor as extents in addSizes().
static constexpr float kShortestDimension = kOneInch;

// An outline without a polygon adds nothing, and neither does one that falls on one or two points;
// other exceptions go on to the caller.
static void addFill(DisplayList &list, const ElementList &outline, DisplayList::Fill::Kind kind)
{
    try {
        if (const auto polygon = createPolygonFromClockwiseOutline(outline))
            list.fills.push_back({kind, polygon->points()});
    } catch (const std::invalid_argument &) {
        // too small to be seen
    }
}

void addCutouts(DisplayList &list, const SlabShapeElement &shape, DisplayList::Fill::Kind below)
{
    for (const ElementPtr &cutout : shape.unfinishedCutouts)
        if (const ElementList *elements = cutout->elements())
            addFill(list, *elements, below);
}

void addPieces(DisplayList &list, const Adornments &adornments, const EdgeStyleSetEntity &styles)
{
    for (const auto &shape : stoneOf(adornments, styles)) {
        // The stone goes in before its own cutouts, so that fills painted in list order leave the
        // cutouts visible.
        addFill(list, shape->finishedOutline, DisplayList::Fill::Stone);
        addCutouts(list, *shape, DisplayList::Fill::Cutout);
    }
}

// The base line gives angle and span and, together with label.start, the place; label.start itself
// goes along as aside.
void addEdgeName(DisplayList &list, const EdgeStyleLabel &label)
{
    list.labels.push_back(
        {.at = getLinePointPerpendicularToPoint(label.baseLineStart, label.baseLineEnd, label.start),
         .text = label.text,
         .angle = findAngleBetweenPoints(label.baseLineStart, label.baseLineEnd),
         .tag = DisplayList::Tag::EdgeName,
         .span = float(distance(label.baseLineStart, label.baseLineEnd)),
         .aside = label.start,
         .edgeStyle = label.edgeStyle});
}

void addAdornments(
    DisplayList &list, const Adornments &adornments, const Units &units, const AdornmentAids &aids)
{
    // A null element counts as hidden, so the loops below need no check of their own.
    const auto isShowing = [&aids](const ElementPtr &element) {
        return element && aids.isEdgeStyleShowing(element->edgeStyle);
    };
    if (aids.contiguousBreaks)
        for (const ElementPoint &open : adornments.contiguousBreaks)
            if (isShowing(open.element))
                list.markers.push_back({open.point, DisplayList::Mark::Break, DrawingStyle::Normal, {}});
    if (aids.dimensions) {
        list.labels.reserve(list.labels.size() + adornments.dimensions.size());
        for (const DimensionMeasurement &dimension : adornments.dimensions)
            if (dimension.length >= kShortestDimension && aids.isEdgeStyleShowing(dimension.edgeStyleId))
                list.labels.push_back(
                    {.at = midPoint(dimension.start, dimension.end),
                     .text = units.formatWithUnit(dimension.length),
                     .angle = findAngleBetweenPoints(dimension.start, dimension.end),
                     .span = dimension.length,
                     .aside = dimension.outside});
    }
    for (const auto &label : adornments.allEdgeStyleLabels()) {
        const bool isOn = label->isBacksplashShape ? aids.edgeStyleSplashLabels : aids.edgeStyleLabels;
        if (isOn && aids.isEdgeStyleShowing(label->edgeStyle))
            addEdgeName(list, *label);
    }
    // An angle needs both of its elements showing. It is held in degrees but formatted from
    // radians, so 90 is passed on as about 1.571.
    if (aids.angles)
        for (const auto &shape : adornments.shapeAdornments)
            for (const LineAngle &angle : shape->lineAngles)
                if (isShowing(angle.intersectedElement1) && isShowing(angle.intersectedElement2))
                    list.corners.push_back(
                        {angle.intersection, angle.end1, angle.end2,
                         units.formatAngle(degreesToRadians(angle.angle))});
}

static void addRadius(DisplayList &list, const ToldArc &told, const Units &units, const AdornmentAids &aids)
{
    const ArcElement &arc = *told.arc;
    // Written as a negation so that NaN is refused along with zero and negative radii.
    if (!(arc.radius() > 0) || !aids.isEdgeStyleShowing(arc.edgeStyle))
        return;
    const QString text = "R " + units.formatWithUnit(arc.radius());
    // A full circle of radius 10 is labelled at its centre with a span of 20, an open arc at its
    // middle with the centre as aside.
    if (told.isCircle())
        list.labels.push_back(
            {.at = arc.origin(), .text = text, .tag = DisplayList::Tag::Radius, .span = 2 * arc.radius()});
    else
        list.labels.push_back(
            {.at = arc.mid(), .text = text, .tag = DisplayList::Tag::Note, .aside = arc.origin()});
}

bool ToldArc::isCircle() const
{
    // The limit is about 6.233: two arcs of 3.12 add up to 6.24 and count as a circle, two of 3.11
    // with 6.22 do not.
    constexpr float kOpen = 0.05f; // arcs of old files hardly meet
    return sweep > 2 * float(kPi) - kOpen;
}

static std::vector<ToldArc> arcsInContainer(const ElementList &children)
{
    constexpr float kSmallestRadius = 1.27f; // those of round shapes are told by none
    constexpr int kMostArcs = 16;
    const QSet<QUuid> ofCurves = arcsOfFreeCurves(children);
    std::vector<ToldArc> told;
    int count = 0;
    for (const ElementPtr &child : children) {
        const auto *arc = as<ArcElement>(child);
        // Arcs skipped here do not count towards kMostArcs. The tolerance lets in a radius that
        // rounding left just below the smallest.
        if (!arc || !isLive(*arc) || arc->radius() < kSmallestRadius - kEqualityTolerance
            || ofCurves.contains(arc->uuid))
            continue;
        // Counts arcs before merging, so a seventeenth empties the answer even if all lie on one
        // circle.
        if (++count > kMostArcs)
            return {};
        // Centre and radius are compared with the first arc of each group. Two halves of 3.14 thus
        // give one entry with a sweep of 6.28.
        const auto same = std::ranges::find_if(told, [arc](const ToldArc &other) {
            return other.arc->origin().closeTo(arc->origin(), kReasonableEqualityTolerance)
                && std::abs(other.arc->radius() - arc->radius()) < kReasonableEqualityTolerance;
        });
        if (same == told.end())
            told.push_back({arc, arc->sweep()});
        else
            same->sweep += arc->sweep();
    }
    return told;
}

// The entries point into the page's elements and hold only while those live. An arc directly on
// the page stands alone, without merging or a smallest radius; a container whose arcs are all left
// out still gives an empty entry.
std::vector<std::vector<ToldArc>> arcsWithRadius(const ElementList &page)
{
    const QSet<QUuid> ofCurves = arcsOfFreeCurves(page);
    std::vector<std::vector<ToldArc>> told;
    for (const ElementPtr &element : page) {
        const auto *arc = as<ArcElement>(element);
        if (!isLive(*element) || ofCurves.contains(element->uuid))
            continue;
        if (arc)
            told.push_back({{arc, arc->sweep()}});
        else if (const ElementList *children = element->elements())
            told.push_back(arcsInContainer(*children));
    }
    return told;
}

void addSizes(DisplayList &list, const DrawingEntity &drawing, const Units &units, const AdornmentAids &aids)
{
    using Place = DisplayList::Extent::Place;
    // Each size is tested on its own, so a long thin page can get one extent without the other.
    const auto add = [&](Point start, Point end, float size, Place place) {
        if (size >= kShortestDimension)
            list.extents.push_back({start, end, units.formatWithUnit(size), place});
    };
    if (aids.radius)
        for (const std::vector<ToldArc> &arcs : arcsWithRadius(drawing.elements))
            for (const ToldArc &told : arcs)
                addRadius(list, told, units, aids);
    if (aids.dimensions)
        for (const ElementPtr &element : drawing.elements)
            if (const auto *ellipse = as<EllipseElement>(element);
                ellipse && isLive(*ellipse) && aids.isEdgeStyleShowing(ellipse->edgeStyle)) {
                add(ellipse->top(), ellipse->bottom(), ellipse->height(), Place::Across);
                add(ellipse->getPointAtAngle(kPi), ellipse->getPointAtAngle(0), ellipse->width(),
                    Place::Across);
            }
    const Rect &box = drawing.boundingBox();
    if (aids.maxDimensions) { // an empty page has a tiny box
        add({box.left, box.bottom}, {box.right, box.bottom}, box.width(), Place::Beside);
        add({box.left, box.top}, {box.left, box.bottom}, box.height(), Place::Beside);
    }
}

} // namespace vardel
