/*
 * Turns the entities of a DXF document into elements on a page. Both import functions first ask
 * toPage for the transform from file units to centimetres and then walk the entities; convert
 * chooses by type among the add functions, and blocks come back into convert through addReference,
 * one level deeper. New elements end in add, which settles their geometry, enforces the limits and
 * drops what has no usable place. The counters for tags, elements and letters run on through the
 * life of the object, and going over a limit throws TooLarge, which ends the import.
 */
#include "exchange/dxf/DxfConversion.h"

#include "core/Geometry.h"
#include "core/Logger.h"
#include "core/TextOf.h"
#include "exchange/dxf/DxfSpline.h"
#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "model/elements/AnnotationLineMeasurementElement.h"
#include "model/elements/ArcElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/LineElement.h"
#include "model/elements/Lists.h"
#include "model/elements/ReferencePointElement.h"
#include "model/elements/TextElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "model/outline/OutlineElements.h"
#include "render/TextMeasure.h"
#include "session/ElementMigration.h"

#include <cmath>
#include <numbers>
#include <numeric>

namespace vardel {

using std::numbers::pi;

namespace {

constexpr int kDeepestReference = 16;
constexpr std::size_t kMaxElements = 500'000, kMaxLetters = 2'000'000, kMaxTags = 200'000'000;
constexpr float kFarthest = 1e5; // centimetres from the middle; further away lengths become coarse
constexpr double kInvisible = 0.0005; // centimetres
constexpr double kRadians = pi / 180;
constexpr double kTextHeightRatio = 0.7; // of the box to the letters

// A type of its own, so that addReference can let it pass while other exceptions cost just the one
// reference.
struct TooLarge : std::runtime_error {
    TooLarge()
        : std::runtime_error(textOf("Import_TooLarge").toStdString())
    {
    }
};

Point pointOf(QPointF point)
{
    return {float(point.x()), float(point.y())};
}

double length(QPointF vector)
{
    return std::hypot(vector.x(), vector.y());
}

double cross(QPointF a, QPointF b)
{
    return a.x() * b.y() - a.y() * b.x();
}

double angleOf(QPointF vector)
{
    return std::atan2(vector.y(), vector.x());
}

QPointF mapVector(const QTransform &transform, QPointF vector)
{
    // Leaves out the translation, since directions and radii must not move with the page origin:
    // shifted by (100, 0), the vector (1, 0) stays (1, 0).
    return {
        transform.m11() * vector.x() + transform.m21() * vector.y(),
        transform.m12() * vector.x() + transform.m22() * vector.y()};
}

// Whether circles stay circles
bool keepsShapes(const QTransform &transform)
{
    // The images of both axes must be equally long and at right angles: scales of 2 and 2 pass, 2
    // and 1 do not, and a mirror image passes. The tolerances grow with the size, so the unit of
    // the file does not matter.
    const QPointF x = mapVector(transform, {1, 0}), y = mapVector(transform, {0, 1});
    const double size = length(x) + length(y);
    return std::abs(length(x) - length(y)) <= 1e-9 * size
        && std::abs(QPointF::dotProduct(x, y)) <= 1e-9 * size * size;
}

// Some kinds lie in a plane of their own, which may be seen from behind.
QTransform fromOwnPlane(const DxfEntity &entity, const QTransform &toPage)
{
    static constexpr std::string_view kKinds[]
        = {"ARC", "CIRCLE", "INSERT", "LWPOLYLINE", "POLYLINE", "SOLID", "TEXT"};
    // A negative 230 means that the plane's normal points away from the viewer, so x runs the
    // other way. Entities such as LINE and ELLIPSE have their points in the common coordinates and
    // are not mirrored here.
    const bool isBehind
        = entity.number(230, 1) < 0 && std::ranges::find(kKinds, entity.type) != std::end(kKinds);
    // Qt applies the left factor first: the mirroring happens in file coordinates, before the way
    // to the page.
    return isBehind ? QTransform::fromScale(-1, 1) * toPage : toPage;
}

// Whether the arc through both ends and the middle follows a curve to a twentieth of a millimetre, with less
// than half a degree between it and the next one. A straight line does, too.
bool isNearlyArc(const std::function<QPointF(double)> &at, double from, double to)
{
    constexpr double kFarthest = 0.0045, kFarthestPerLength = 0.0012; // centimetres
    // Both vectors count from the beginning, so the centre found below does, too. For a = (1, 1)
    // and b = (2, 0) area is -4 and toCenter (1, 0), a circle of radius 1.
    const QPointF begin = at(from), a = at((from + to) / 2) - begin, b = at(to) - begin;
    const double aa = QPointF::dotProduct(a, a), bb = QPointF::dotProduct(b, b), area = 2 * cross(a, b);
    // Without a distance between the ends no circle is fixed. A curve whose middle lies there,
    // too, passes; one that left and came back fails and gets divided further by the caller.
    if (bb <= 1e-9 * aa)
        return aa == 0; // a loop
    const bool isStraight = std::abs(area) <= 1e-9 * (aa + bb);
    const QPointF toCenter
        = isStraight ? QPointF() : QPointF(b.y() * aa - a.y() * bb, a.x() * bb - b.x() * aa) / area;
    // Grows with the chord: 1 cm allows 0.0012 cm, less than about 0.42 cm allows 0.0005 cm, and
    // from 3.75 cm on it stays at 0.0045 cm.
    const double limit = std::clamp(length(b) * kFarthestPerLength, kInvisible, kFarthest);
    // The fourth eighth is the middle, where the arc fits anyway. The quarters come first, as they
    // lie near the places where such a difference usually peaks, so a misfit tends to show early.
    for (const int eighth : {2, 6, 1, 3, 5, 7}) {
        const QPointF way = at(from + (to - from) * eighth / 8) - begin;
        const double away
            = isStraight ? cross(b, way) / length(b) : length(way - toCenter) - length(toCenter);
        if (std::abs(away) > limit)
            return false;
    }
    return true;
}

// What a reference shows of its block, which may stand in several columns and rows
QTransform placed(
    const DxfEntity &reference, const DxfBlock &block, QTransform place, int column = 0, int row = 0)
{
    // Each call acts before the ones above it, so read from below: base to the origin, scale,
    // column and row, turn, insertion point. Spacing is thus not scaled but turned. With base (1,
    // 0), scale 2, column 1 at spacing 10 and insertion point (100, 0), the block's point (3, 0)
    // goes to 4, 14 and 114.
    const QPointF at = reference.point();
    place.translate(at.x(), at.y());
    place.rotate(reference.number(50));
    place.translate(column * reference.number(44), row * reference.number(45));
    place.scale(reference.number(41, 1), reference.number(42, 1));
    place.translate(-block.base.x(), -block.base.y());
    return place;
}

// Frames and title blocks of the sheets that a drawing is plotted on
bool liesOnPaper(const DxfEntity &entity)
{
    return entity.integer(67) == 1;
}

bool liesWithin(const Rect &box, float distance)
{
    return std::ranges::all_of(std::array{box.left, box.right, box.top, box.bottom}, [distance](float side) {
        return std::abs(side) <= distance; // false for NaN
    });
}

constexpr float kShort = 1.01f * kMeets; // an edge that counts as a point

// Adds an element to the points of a curve, if it leads on from there without a corner.
bool goesOn(Points &way, const Element &element)
{
    Points more{element.start(), element.end()};
    if (element.type() == ElementType::Arc)
        more.insert(more.begin() + 1, element.mid());
    if (way.empty()) {
        way = std::move(more);
        return true;
    }
    const auto touches = [&](Point end) { return end.equals(more.front()) || end.equals(more.back()); };
    // The way may be met at its front: it is turned, so that the element can join at the back.
    if (!touches(way.back()) && touches(way.front()))
        std::ranges::reverse(way);
    if (!way.back().equals(more.front()))
        std::ranges::reverse(more);
    const Point in = way.back() - way.end()[-2], out = more[1] - more[0];
    // About 32 degrees: a turn by 30 (cosine 0.87) goes on, one by 45 (0.71) is a corner.
    constexpr double kCorner = 0.85; // cosine
    if (!way.back().equals(more.front())
        || in.x * out.x + in.y * out.y < kCorner * std::hypot(in.x, in.y) * std::hypot(out.x, out.y))
        return false;
    way.insert(way.end(), more.begin() + 1, more.end());
    return true;
}

} // namespace

DxfConversion::DxfConversion(
    const DxfDocument &document, const EdgeStyleSetEntity &styles, const DxfLayers &layers, DxfScale scale)
    : _document(document)
    , _styles(styles)
    , _scale(scale)
{
    // The first entry for a layer counts. _listed keeps pointers into layers, so that list must
    // outlive the conversion unchanged.
    for (const DxfLayerToEdge &layer : layers)
        if (!_listed.contains(layer.layerName))
            _listed.insert(layer.layerName, &layer);
}

// Drawings that count from a point of the land may lie kilometres away, where places on a page are coarse:
// they come near its origin.
QTransform DxfConversion::toPage()
{
    constexpr double kFar = 1e4; // centimetres
    constexpr std::size_t kSamples = 200'000; // bytes
    std::vector<Place> places;
    addPlaces(_document.entities(), {}, 0, kSamples, 1, places);
    // The weighted middle, not the mean, so that a few strays do not pull it away. Places 0,
    // 500000 and 500010 of weight 1 start with 1.5 left; the second brings it below 0 and is
    // taken.
    const auto farMiddle = [&](double Place::*along) {
        std::ranges::sort(places, {}, along);
        double left = std::accumulate(
                          places.begin(), places.end(), 0.,
                          [](double sum, const Place &place) { return sum + place.weight; })
            / 2;
        const auto middle = std::ranges::find_if(places, [&left](const Place &place) {
            left -= place.weight;
            return left <= 0;
        });
        const double value = middle == places.end() ? 0 : (*middle).*along;
        // Moves an axis only if its middle is over 100 m away, and by whole file units, which
        // keeps the fractions of coordinates as they were.
        return std::abs(value) * _scale.length > kFar ? std::round(value) : 0;
    };
    // Shifted as doubles before elements store floats; after that rounding the detail would be
    // lost.
    return QTransform::fromTranslate(-farMiddle(&Place::x), -farMiddle(&Place::y))
        * QTransform::fromScale(_scale.length, _scale.length);
}

// Where samples of the entities lie, and of those in blocks: enough to tell where a drawing is
void DxfConversion::addPlaces(
    std::string_view entities, const QTransform &toFile, int depth, std::size_t bytes, double weight,
    std::vector<Place> &places)
{
    constexpr std::size_t kMostReferences = 64, kFewestBytes = 100;
    // 1,000,000 bytes sampled with 200,000 give each place five times the weight.
    weight *= std::max(1., double(entities.size()) / double(bytes)); // for all that is not read
    std::vector<std::pair<const DxfBlock *, QTransform>> references;
    const auto add = [&](const DxfEntity &entity) {
        const std::string_view layer = entity.text(8);
        if (liesOnPaper(entity) || (depth == 0 ? !shouldImport(layer) : isHiddenInBlock(layer)))
            return;
        const QTransform map = fromOwnPlane(entity, toFile);
        if (entity.type == "INSERT") {
            if (const DxfBlock *block = _document.findBlock(entity.text(2)))
                references.emplace_back(block, placed(entity, *block, map));
            return;
        }
        const auto last = [&entity](int code) { // some begin with a point that means nothing
            const auto found
                = std::find_if(entity.tags.rbegin(), entity.tags.rend(), [code](const DxfTag &tag) {
                      return tag.code == code;
                  });
            return found == entity.tags.rend() ? 0 : found->number();
        };
        const QPointF at(last(10), last(20)), place = map.map(at);
        // An entity without these codes gives 0, 0, so points at the origin tell nothing and are
        // left out, as are infinite ones.
        if (!at.isNull() && std::isfinite(place.x() + place.y()))
            places.push_back({place.x(), place.y(), weight});
    };
    DxfDocument::forSamples(entities, bytes, add);
    // 200 references make a step of 4, so 50 are followed, each with a fiftieth of the bytes and
    // four times the weight.
    const std::size_t step = references.size() / kMostReferences + 1,
                      share = bytes / std::max<std::size_t>(references.size() / step, 1);
    // Ends at the depth limit or when the share gets too small, so blocks that multiply stay
    // cheap.
    if (depth < kDeepestReference && share >= kFewestBytes)
        for (std::size_t i = 0; i < references.size(); i += step)
            addPlaces(
                references[i].first->entities, references[i].second, depth + 1, share, weight * double(step),
                places);
}

ElementList DxfConversion::importEntities()
{
    return convert(_document.entities(), toPage(), {}, 0);
}

ElementList DxfConversion::importForDropIn(QString &description)
{
    static constexpr std::string_view kKinds[]
        = {"ARC", "CIRCLE", "ELLIPSE", "LINE", "LWPOLYLINE", "MTEXT", "POLYLINE", "SPLINE", "TEXT"};
    const QTransform toPage = this->toPage();
    ElementList elements;
    DxfDocument::forEach(_document.entities(), [&](const DxfEntity &entity) {
        if (std::ranges::find(kKinds, entity.type) == std::end(kKinds))
            return skip(entity.type);
        // Layers that are not listed are taken here; importEntities leaves them out.
        const DxfLayerToEdge *layer = findLayer(entity.text(8));
        if (layer && !layer->included)
            return;
        if (liesOnPaper(entity))
            return skip("on a sheet");
        if (entity.type == "TEXT")
            description += ", " + _document.withSigns(_document.decode(entity.text(1)));
        convert(entity, toPage, {entity.text(8), entity.integer(62, 256)}, 0, elements);
    });
    return withoutShortOnes(elements);
}

ElementList DxfConversion::convert(
    std::string_view entities, const QTransform &toPage, std::optional<Layer> reference, int depth)
{
    ElementList elements;
    DxfDocument::forEach(entities, [&](const DxfEntity &entity) {
        // Counts across all blocks: ten references to a block of ten references, six levels deep,
        // are a million entities out of a tiny file.
        _tags += entity.tags.size() + 1;
        if (_tags > kMaxTags)
            throw TooLarge();
        Layer layer{entity.text(8), entity.integer(62, 256)};
        if (reference && isHiddenInBlock(layer.name))
            return;
        // What lies in a block takes the layer of its reference; a reference in it may have a listed one.
        if (reference && !(entity.type == "INSERT" && findLayer(layer.name)))
            layer = *reference;
        if (!shouldImport(layer.name))
            return;
        if (liesOnPaper(entity))
            return skip("on a sheet");
        // Looks at the entity's own layer again, not the one taken from the reference. On these
        // layers a circle stands for a reference point at its centre and a line for a measurement.
        if (!entity.text(8).starts_with("internal_"))
            convert(entity, toPage, layer, depth, elements);
        else if (entity.type == "CIRCLE")
            add(std::make_shared<ReferencePointElement>(
                    pointOf(fromOwnPlane(entity, toPage).map(entity.point()))),
                elements);
        else if (entity.type == "LINE")
            addMeasurement(
                pointOf(toPage.map(entity.point(10))), pointOf(toPage.map(entity.point(11))), elements);
        else
            skip(entity.type);
    });
    return withoutShortOnes(elements);
}

void DxfConversion::convert(
    const DxfEntity &entity, const QTransform &toPage, const Layer &layer, int depth, ElementList &to)
{
    const std::string_view type = entity.type;
    const double radius = entity.number(40);
    if (type == "LINE") {
        addLine(toPage.map(entity.point(10)), toPage.map(entity.point(11)), edgeStyleOf(layer), to);
    } else if (type == "ARC" || type == "CIRCLE") {
        // Angles come in degrees; a circle is an arc from 0 to 2 pi, which addCurve recognizes as
        // closed.
        const bool isArc = type == "ARC";
        addCurve(
            fromOwnPlane(entity, toPage), entity.point(), {radius, 0}, {0, radius},
            isArc ? entity.number(50) * kRadians : 0, isArc ? entity.number(51) * kRadians : 2 * pi,
            edgeStyleOf(layer), to);
    } else if (type == "ELLIPSE") {
        // Code 11 is the major axis as seen from the centre, and 40 the ratio of the axes here,
        // not a radius. A normal pointing away flips the minor axis, so that the parameters 41 and
        // 42 run clockwise.
        const QPointF major = entity.point(11);
        const double ratio = radius * (entity.number(230, 1) < 0 ? -1 : 1); // of the axes
        addCurve(
            toPage, entity.point(), major, QPointF(-major.y(), major.x()) * ratio, entity.number(41, 0),
            entity.number(42, 2 * pi), edgeStyleOf(layer), to);
    } else if (type == "TEXT") {
        addText(entity, fromOwnPlane(entity, toPage), edgeStyleOf(layer), to);
    } else if (type == "MTEXT") {
        addParagraphs(entity, toPage, edgeStyleOf(layer), to);
    } else if (type == "LWPOLYLINE" || type == "POLYLINE") {
        addPolyline(entity, fromOwnPlane(entity, toPage), edgeStyleOf(layer), to);
    } else if (type == "INSERT") {
        addReference(entity, fromOwnPlane(entity, toPage), layer, depth, to);
    } else if (type == "SOLID") {
        const QTransform map = fromOwnPlane(entity, toPage);
        // The third and fourth corners are stored crosswise, so the outline runs 10, 11, 13, 12;
        // in order of their codes it would cross itself.
        for (const auto &[start, end] : {std::pair{10, 11}, {11, 13}, {13, 12}, {12, 10}})
            addLine(map.map(entity.point(start)), map.map(entity.point(end)), edgeStyleOf(layer), to);
    } else if (type == "SPLINE") {
        addSpline(entity, toPage, edgeStyleOf(layer), to);
    } else if (type == "DIMENSION") {
        addDimension(entity, toPage, to);
    } else if (type == "POINT") {
        add(std::make_shared<ReferencePointElement>(pointOf(toPage.map(entity.point()))), to);
    } else {
        skip(type);
    }
}

void DxfConversion::add(const ElementPtr &element, ElementList &to)
{
    if (const auto *text = as<TextElement>(element))
        _letters += std::size_t(text->text.size());
    if (++_elements > kMaxElements || _letters > kMaxLetters)
        throw TooLarge();
    element->finalizeGeometry();
    const Rect &box = element->boundingBox();
    // Three cases: within 1 km, finite but farther away, and the rest, such as invalid elements or
    // places that are NaN or infinite, for which liesWithin is false.
    if (element->isValid() && liesWithin(box, kFarthest))
        to.push_back(element);
    else if (element->isValid() && liesWithin(box, std::numeric_limits<float>::max()))
        skip("lying over 1 km from the rest");
    else
        skip("without a possible place");
}

// A curve in many short lines or arcs would leave its piece open, since each counts as a point.
ElementList DxfConversion::withoutShortOnes(const ElementList &elements)
{
    ElementList joined;
    for (auto next = elements.begin(); next != elements.end();) {
        const auto first = next;
        const int edgeStyle = (*first)->edgeStyle;
        Points way;
        while (next != elements.end() && (*next)->edgeStyle == edgeStyle && isAPoint(**next, kShort)
               && goesOn(way, **next))
            ++next;
        std::vector<std::size_t> cuts{0};
        // Cuts mark the points that lie more than kShort from the cut before, so that each new arc
        // is long enough to keep.
        for (std::size_t i = 1; i < way.size(); ++i)
            if (!way[i].closeTo(way[cuts.back()], kShort))
                cuts.push_back(i);
        // A single element, or a run that stays within kShort of its beginning, goes on unchanged.
        // The max takes at least one element, else the loop would stay at a long one forever.
        if (next - first < 2 || cuts.size() < 2) {
            next = std::max(next, first + 1);
            joined.insert(joined.end(), first, next);
            continue;
        }
        // With cuts at 0, 4 and 8 and the last point 10, the cut at 8 goes and the arcs run from 0
        // to 4 through 2 and from 4 to 10 through 7.
        if (!way.back().closeTo(way[cuts.end()[-2]], kShort)) // else it comes back, as a small circle does
            cuts.pop_back(); // what is left over would be short again
        cuts.push_back(way.size() - 1);
        for (std::size_t i = 1; i < cuts.size(); ++i)
            addArcThrough(
                way[cuts[i - 1]], way[(cuts[i - 1] + cuts[i]) / 2], way[cuts[i]], edgeStyle, joined);
    }
    return joined;
}

void DxfConversion::addLine(QPointF start, QPointF end, int edgeStyle, ElementList &to)
{
    auto line = std::make_shared<LineElement>();
    line->setStart(pointOf(start));
    line->setEnd(pointOf(end));
    line->edgeStyle = edgeStyle;
    add(line, to);
}

void DxfConversion::addArcThrough(Point start, Point mid, Point end, int edgeStyle, ElementList &to)
{
    const auto circle = geometry::findCircle(start, mid, end);
    // A middle within 0.0005 cm of the chord makes a line, since its circle would be huge and
    // badly fixed.
    if (!circle.center.isValid() || geometry::distanceToLine(mid, start, end) <= kInvisible)
        return addLine({start.x, start.y}, {end.x, end.y}, edgeStyle, to);
    auto arc = std::make_shared<ArcElement>();
    arc->edgeStyle = edgeStyle;
    arc->setStart(start);
    arc->setEnd(end);
    arc->finalizeInitialArcGeometry(circle.center, float(circle.radius), mid);
    add(arc, to);
}

void DxfConversion::addCurve(
    const QTransform &toPage, QPointF center, QPointF major, QPointF minor, double start, double end,
    int edgeStyle, ElementList &to)
{
    // The curve is center + a * cos(t) + b * sin(t), with t growing from start to end.
    center = toPage.map(center);
    QPointF a = mapVector(toPage, major), b = mapVector(toPage, minor);
    if (cross(a, b) < 0) { // mirrored: the same curve, run through the other way
        b = -b;
        // The old end, negated, is the new start: a quarter from 0 to pi / 2 becomes one from -pi
        // / 2 to 0, through the same points.
        start = std::exchange(end, -start) * -1;
    }
    // Scaled differently along its axes, a circle has new ones.
    const double size = QPointF::dotProduct(a, a) + QPointF::dotProduct(b, b);
    const double skew = 2 * QPointF::dotProduct(a, b),
                 stretch = QPointF::dotProduct(a, a) - QPointF::dotProduct(b, b);
    const bool isRound = std::abs(skew) + std::abs(stretch) <= 1e-6 * size;
    // Turns a and b to the perpendicular axes of the same ellipse, with the longer one as width. t
    // then counts from width, hence turn is taken off start and end.
    const double turn = isRound ? 0 : std::atan2(skew, stretch) / 2;
    const QPointF width = a * std::cos(turn) + b * std::sin(turn),
                  height = b * std::cos(turn) - a * std::sin(turn);
    start -= turn;
    // From 350 to 10 degrees gives -340 and so 20; a full circle gives 0 and so 360. What keeps a
    // sweep of 0 had equal ends and is skipped below.
    double sweep = std::fmod(end - turn - start, 2 * pi);
    if (sweep < 1e-9 && start != end - turn)
        sweep += 2 * pi;

    if (sweep > 2 * pi - 1e-4) {
        auto ellipse = std::make_shared<EllipseElement>();
        ellipse->setOrigin(pointOf(center));
        ellipse->setWidth(float(2 * length(width)));
        ellipse->setHeight(float(2 * length(isRound ? width : height)));
        ellipse->setAngle(isRound ? 0 : float(angleOf(width)));
        ellipse->createArcElements();
        ellipse->setEdgeStyle(edgeStyle);
        add(ellipse, to);
    } else if (!(sweep > 0)) {
        skip("of no length");
    } else if (isRound) {
        // ArcElement takes angles from the page's x axis, not from width.
        const double first = angleOf(width) + start;
        auto arc = std::make_shared<ArcElement>(
            pointOf(center), float(length(width)), float(first), float(first + sweep));
        arc->edgeStyle = edgeStyle;
        add(arc, to);
    } else {
        addPartOfEllipse(center, width, height, start, sweep, edgeStyle, to);
    }
}

void DxfConversion::addPartOfEllipse(
    QPointF center, QPointF width, QPointF height, double start, double sweep, int edgeStyle, ElementList &to)
{
    // The ends of arcs lie closer together where the curve is bent more.
    const double closeness = std::sqrt(std::max(1e-6, length(height) / length(width)));
    // For axes of 4 to 1 closeness is 0.5: a step of 10 degrees from the tip moves the ellipse's
    // own parameter by about 5. at() undoes this mapping, so the ends still meet start and sweep.
    const auto spaced
        = [&](double angle) { return std::atan2(std::sin(angle) / closeness, std::cos(angle)); };
    const double first = spaced(start);
    double spacedSweep = std::fmod(spaced(start + sweep) - first + 4 * pi, 2 * pi);
    if (spacedSweep < 1e-9)
        spacedSweep = 2 * pi;
    const auto at = [&](double part) {
        const double angle = first + spacedSweep * part, x = std::cos(angle), y = closeness * std::sin(angle);
        return center + (width * x + height * y) / std::hypot(x, y);
    };
    constexpr int kMostParts = 1000; // of one beyond measure, which no number of them would follow
    int parts = int(std::ceil(spacedSweep / (pi / 2)));
    for (int i = 0; i < parts && parts < kMostParts; ++i)
        if (!isNearlyArc(at, double(i) / parts, (i + 1.) / parts)) {
            // Starts over with more parts whenever one misses: 4, 5, 6, 7, 8, 10, 12 and so on.
            // From kMostParts on the parts are taken as they are.
            parts += 1 + parts / 8;
            i = -1;
        }
    for (int i = 0; i < parts; ++i)
        addArcThrough(
            pointOf(at(double(i) / parts)), pointOf(at((i + 0.5) / parts)), pointOf(at((i + 1.) / parts)),
            edgeStyle, to);
}

void DxfConversion::addArcsAlong(
    const Curve &at, double from, double end, int edgeStyle, ElementList &to, int depth)
{
    // Halving ten times allows 1024 arcs at most for one call from outside; at that depth the arc
    // is taken without a test.
    constexpr int kDeepest = 10;
    const double middle = (from + end) / 2;
    if (depth < kDeepest && !isNearlyArc(at, from, end)) {
        addArcsAlong(at, from, middle, edgeStyle, to, depth + 1);
        return addArcsAlong(at, middle, end, edgeStyle, to, depth + 1);
    }
    const Point first = pointOf(at(from)), last = pointOf(at(end));
    if (!first.equals(last))
        addArcThrough(first, pointOf(at(middle)), last, edgeStyle, to);
}

void DxfConversion::addSegment(
    const QTransform &toPage, QPointF from, QPointF to, double bulge, int edgeStyle, ElementList &list)
{
    const Point start = pointOf(toPage.map(to)), end = pointOf(toPage.map(from)); // against the polyline
    if (start.equals(end)) // such as where the first point of a closed one is repeated
        return;
    if (!(std::abs(bulge) > 1e-5))
        return addLine(toPage.map(to), toPage.map(from), edgeStyle, list);
    // The bulge is the tangent of a quarter of the arc's angle, positive for counter-clockwise.
    // right is half the chord turned clockwise: from (0, 0) to (2, 0) with bulge 1 it is (0, -1),
    // and the half circle passes (1, -1).
    const QPointF middle = (from + to) / 2, right((to - from).y() / 2, -(to - from).x() / 2);
    if (keepsShapes(toPage))
        return addArcThrough(start, pointOf(toPage.map(middle + right * bulge)), end, edgeStyle, list);
    const QPointF center = middle - right * ((1 - bulge * bulge) / (2 * bulge));
    const double radius = length(from - center);
    double first = angleOf(from - center), last = angleOf(to - center);
    // addCurve runs counter-clockwise, so a clockwise arc swaps its ends.
    if (bulge < 0)
        std::swap(first, last);
    addCurve(toPage, center, {radius, 0}, {0, radius}, first, last, edgeStyle, list);
}

void DxfConversion::addPolyline(
    const DxfEntity &entity, const QTransform &toPage, int edgeStyle, ElementList &to)
{
    struct Vertex {
        QPointF at;
        double bulge = 0;
        bool isOfFrame = false; // of a smoothed line
    };
    std::vector<Vertex> vertices;
    const bool isOld = entity.type == "POLYLINE"; // its vertices are entities
    constexpr int kMeshes = 16 | 64; // of a grid or of faces: their vertices are no outline
    if (isOld && entity.integer(70) & kMeshes)
        return skip("MESH");
    // An old polyline starts with tags of its own, among them a point that is no vertex; they are
    // passed over until the first code 0.
    bool isInVertex = !isOld;
    for (const DxfTag &tag : entity.tags) {
        if (tag.code == (isOld ? 0 : 10)) {
            vertices.emplace_back();
            isInVertex = true;
        }
        if (!isInVertex || vertices.empty())
            continue;
        if (tag.code == 10)
            vertices.back().at.setX(tag.number());
        else if (tag.code == 20)
            vertices.back().at.setY(tag.number());
        else if (tag.code == 42)
            vertices.back().bulge = tag.number();
        else if (tag.code == 70)
            vertices.back().isOfFrame = tag.integer() & 16;
    }
    // Goes before the segments are made, else the outline would run through the control points as
    // well.
    std::erase_if(vertices, std::mem_fn(&Vertex::isOfFrame));
    for (std::size_t i = 1; i < vertices.size(); ++i)
        addSegment(toPage, vertices[i - 1].at, vertices[i].at, vertices[i - 1].bulge, edgeStyle, to);
    const bool isClosed = entity.integer(70) & 1;
    // The bulge belongs to the edge that leaves its vertex, so the closing edge takes the last
    // one.
    if (isClosed && vertices.size() > 1)
        addSegment(toPage, vertices.back().at, vertices.front().at, vertices.back().bulge, edgeStyle, to);
}

void DxfConversion::addSpline(
    const DxfEntity &entity, const QTransform &toPage, int edgeStyle, ElementList &to)
{
    DxfSpline spline;
    spline.degree = entity.integer(71);
    for (const DxfTag &tag : entity.tags) {
        if (tag.code == 10)
            spline.points.emplace_back(tag.number(), 0);
        else if (tag.code == 20 && !spline.points.empty())
            spline.points.back().setY(tag.number());
        else if (tag.code == 40)
            spline.knots.push_back(tag.number());
        else if (tag.code == 41)
            spline.weights.push_back(tag.number());
    }
    if (spline.points.empty())
        return skip("SPLINE");
    if (!(entity.integer(70) & 4)) // not rational
        spline.weights.clear();
    const std::vector<double> parts = spline.parts();
    // Mapped before it is compared, since the tolerances of isNearlyArc are centimetres on the
    // page.
    const auto at = [&](double parameter) { return toPage.map(spline.pointAt(parameter)); };
    for (std::size_t i = 1; i < parts.size(); ++i)
        addArcsAlong(at, parts[i - 1], parts[i], edgeStyle, to);
}

void DxfConversion::addText(const DxfEntity &entity, const QTransform &toPage, int edgeStyle, ElementList &to)
{
    const QString value = _document.withSigns(_document.decode(entity.text(1)));
    const QPointF up = mapVector(toPage, {0, 1});
    QPointF along
        = mapVector(toPage, {std::cos(entity.number(50) * kRadians), std::sin(entity.number(50) * kRadians)});
    const double height = entity.number(40) * length(up); // centimetres
    const auto [style, size]
        = convertTextFontSize(float(geometry::roundToEven(height / _scale.length * _scale.fontSize, 1)));
    auto text = std::make_shared<TextElement>();
    text->text = value;
    text->setTextFontSize(size);
    text->fontSizeType = style;
    text->edgeStyle = edgeStyle;
    text->measure(&measureText);
    // Its first point is where the letters begin, its second one the place that it is justified to.
    enum Column { Center = 1, Right, Middle = 4 };
    enum Row { HalfWay = 2, Top };
    const int column = entity.integer(72), row = entity.integer(73);
    const bool isCentered = column == Center || column == Middle, isRight = column == Right;
    // Code 11 counts for justified text only, and if it is there; otherwise code 10 does.
    QPointF at = toPage.map(entity.point((isCentered || isRight || row) && entity.find(11) ? 11 : 10));
    along /= length(along);
    at -= along * text->width * (isCentered ? 0.5 : isRight ? 1 : 0);
    if (toPage.determinant() < 0) { // it stays readable and covers the same place
        // Mirrored text 10 wide that ran left from x = 0 now starts at -10 and runs right.
        at += along * text->width;
        along = -along;
    }
    text->angle = float(angleOf(along));
    // How far the foot of the letters lies below the point: nothing for text on its base line,
    // half the height for the middle, all of it for the top.
    const double below = column == Middle || row == HalfWay ? height / 2 : row == Top ? height : 0;
    text->setStart(
        pointOf(at + QPointF(0, text->height * kTextHeightRatio - below)).rotated(pointOf(at), text->angle));
    add(text, to);
}

void DxfConversion::addParagraphs(
    const DxfEntity &entity, const QTransform &toPage, int edgeStyle, ElementList &to)
{
    // Joined before decoding, since a piece may end within a character or a format code.
    std::string value;
    for (const int code : {3, 1}) // a long text comes in pieces, its end has a code of its own
        for (const DxfTag &tag : entity.tags)
            if (tag.code == code)
                value += tag.text;
    const double turn = entity.find(11) ? angleOf(entity.point(11)) : entity.number(50) * kRadians;
    const QPointF along = mapVector(toPage, {std::cos(turn), std::sin(turn)});
    const double height = entity.number(40) * length(mapVector(toPage, {0, 1})) / _scale.length;
    auto text = std::make_shared<TextElement>();
    text->text = _document.withSigns(DxfDocument::withoutFormats(_document.decode(value)));
    text->setTextFontSize(float(geometry::roundToEven(height * _scale.fontSize, 1)));
    text->edgeStyle = edgeStyle;
    text->angle = float(angleOf(along));
    text->measure(&measureText);
    // 5 is the centre: 4 gives column 1 and row 1, so the box moves left by half its width and up
    // by half its height.
    const int place = std::clamp(entity.integer(71, 1), 1, 9) - 1; // of the point in its box, row by row
    const Point at = pointOf(toPage.map(entity.point()));
    text->setStart(at.moved(-text->width * float(place % 3) / 2, text->height * float(place / 3) / 2)
                       .rotated(at, text->angle));
    add(text, to);
}

void DxfConversion::addReference(
    const DxfEntity &entity, const QTransform &toPage, const Layer &layer, int depth, ElementList &to)
{
    const DxfBlock *block = _document.findBlock(entity.text(2));
    if (!block)
        return;
    // Also ends a block that contains a reference to itself.
    if (depth >= kDeepestReference)
        return skip("INSERT nested too deeply");
    auto dropIn = std::make_shared<DropInElement>();
    const int columns = std::max(entity.integer(70), 1), rows = std::max(entity.integer(71), 1);
    try {
        for (int cell = 0; cell < columns; ++cell) {
            for (int row = 0; row < rows; ++row) {
                const QTransform place = placed(entity, *block, toPage, cell, row);
                const ElementList elements = convert(block->entities, place, layer, depth + 1);
                dropIn->elements()->insert(dropIn->elements()->end(), elements.begin(), elements.end());
                // Ends both loops: a grid of 10,000 by 10,000 cells of an empty block costs one
                // conversion.
                if (elements.empty()) // nor will there be any in the others
                    cell = columns, row = rows;
            }
        }
    } catch (const TooLarge &) {
        // Is a std::exception, too, so it needs its own handler first; else the limit would cost
        // one reference and the import would go on.
        throw;
    } catch (const std::exception &error) {
        logError("InternalError", QStringLiteral("Exception on importing DxfInsert: %1").arg(error.what()));
        return skip("INSERT");
    }
    dropIn->edgeStyle = edgeStyleOf(layer);
    dropIn->finalizeDropInCreation();
    if (!dropIn->elements()->empty())
        add(dropIn, to);
}

namespace {

struct AngleLegs {
    Point corner, start, end; // counter-clockwise
};

// Two lines make four angles: the one is meant in which the point lies.
AngleLegs legsOf(Point start1, Point end1, Point start2, Point end2, Point inside)
{
    // An end that both lines share is taken as it is; otherwise their intersection, and without
    // one start1.
    Point corner = start1.equals(start2) || start1.equals(end2) ? start1
        : end1.equals(start2) || end1.equals(end2)
        ? end1
        : geometry::findLineIntersection(start1, end1, start2, end2);
    if (!corner.isValid())
        corner = start1;
    Point leg1 = geometry::findFarthestPointToPoints(corner, start1, end1);
    Point leg2 = geometry::findFarthestPointToPoints(corner, start2, end2);
    const auto side = [corner](Point leg, Point point) { // above 0 left of the leg
        const Point a = leg - corner, b = point - corner;
        return double(a.x) * b.y - double(a.y) * b.x;
    };
    const auto opposite = [corner](Point leg) { return corner.moved(corner.x - leg.x, corner.y - leg.y); };
    // With the corner at (0, 0), legs to (1, 0) and (0, 1) and the point at (-1, 1), leg1 lies on
    // the other side of leg2 than the point and flips to (-1, 0). leg2 stays, and the swap below
    // makes the order (0, 1), (-1, 0).
    if (side(leg2, inside) * side(leg2, leg1) < 0)
        leg1 = opposite(leg1);
    if (side(leg1, inside) * side(leg1, leg2) < 0)
        leg2 = opposite(leg2);
    if (side(leg1, leg2) < 0)
        std::swap(leg1, leg2);
    return {corner, leg1, leg2};
}

} // namespace

void DxfConversion::addDimension(const DxfEntity &entity, const QTransform &toPage, ElementList &to)
{
    enum { Rotated, Aligned, TwoLines, ThreePoints = 5 };
    const auto at = [&](int code) { return pointOf(toPage.map(entity.point(code))); };
    const auto addAngle = [&](Point start, Point end, Point origin, Point onArc) {
        const auto radius = float(origin.distance(onArc));
        auto angle = std::make_shared<AnnotationAngleMeasurementElement>();
        angle->setStart(geometry::calculatePoint(origin, start, radius));
        angle->setEnd(geometry::calculatePoint(origin, end, radius));
        angle->setOrigin(origin);
        angle->setRadius(radius);
        add(angle, to);
    };
    switch (entity.integer(70) & 7) {
    case Aligned:
        return addMeasurement(at(14), at(13), to);
    case TwoLines: {
        // Without a point on the arc the place of the text tells which angle is meant.
        const Point onArc = at(entity.find(16) ? 16 : 11);
        const AngleLegs legs = legsOf(at(13), at(14), at(15), at(10), onArc);
        return addAngle(legs.start, legs.end, legs.corner, onArc);
    }
    case ThreePoints:
        return addAngle(at(13), at(14), at(15), at(10));
    case Rotated: {
        // The block holds the drawn dimension; exactly two references in it are taken as its
        // arrows, which mark the ends of the measured line.
        const DxfBlock *block = _document.findBlock(entity.text(2));
        if (!block)
            return skip("DIMENSION");
        Points arrows;
        int entities = 0;
        DxfDocument::forEach(block->entities, [&](const DxfEntity &part) {
            ++entities;
            if (part.type == "INSERT")
                arrows.push_back(pointOf(toPage.map(part.point())));
        });
        if (entities == 0)
            return skip("DIMENSION");
        if (arrows.size() == 2)
            return addMeasurement(arrows[0], arrows[1], to);
        // Code 10 lies on the dimension line beyond the second point: for points (0, 0) and (10,
        // 0) and a line at (10, 3), the other end is (0, 3).
        const Point line = at(10), first = at(13), second = at(14);
        return addMeasurement(line, first.moved(line.x - second.x, line.y - second.y), to);
    }
    default:
        skip("DIMENSION");
    }
}

void DxfConversion::addMeasurement(Point start, Point end, ElementList &to)
{
    auto measurement = std::make_shared<AnnotationLineMeasurementElement>();
    measurement->setStart(start);
    measurement->setEnd(end);
    measurement->setOrigin(geometry::midPoint(start, end));
    add(measurement, to);
}

const DxfConversion::NamedLayer &DxfConversion::named(std::string_view name)
{
    // Looked up once for each name, since the layer is asked for with each entity.
    const auto [entry, isNew] = _layersByName.try_emplace(name);
    if (isNew) {
        const DxfDocument::Layer *layer = _document.findLayer(name);
        entry->second = {_listed.value(_document.decode(name)), layer && layer->isHidden};
    }
    return entry->second;
}

bool DxfConversion::shouldImport(std::string_view layer)
{
    if (layer == dxfLayers::kDimensions)
        return true;
    const DxfLayerToEdge *listed = layer.empty() ? nullptr : findLayer(layer);
    return listed && listed->included;
}

// Off or frozen, and not wanted by the user either. What lies on layer 0 is shown like its reference.
bool DxfConversion::isHiddenInBlock(std::string_view layer)
{
    return layer != "0" && named(layer).isHidden && !shouldImport(layer);
}

int DxfConversion::edgeStyleOf(const Layer &layer)
{
    if (const DxfLayerToEdge *listed = findLayer(layer.name))
        return listed->edgeStyleId;
    // importForDropIn lets unlisted layers through, so a style is derived from name and colour.
    return edgeStyleOfUnlistedLayer(_document.decode(layer.name), layer.color, _styles);
}

} // namespace vardel
