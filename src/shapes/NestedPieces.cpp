/*
 * Checks a layout's pieces in two ways: whether a page still draws the same ones, and whether some
 * lie on each other on a slab. For the first, each piece is reduced to its saw lines around its
 * centroid, and the two sets must pair up whatever the position and rotation. For the second, the
 * pieces of a slab are compared pair by pair. The saw lines point into the pieces, which must
 * outlive them.
 */
#include "shapes/NestedPieces.h"

#include "model/entities/DrawingEntity.h"
#include "model/entities/LayoutEntity.h"
#include "model/outline/OutlinePolygon.h"
#include "shapes/ShapeBuilder.h"

namespace vardel {

namespace {

constexpr double kSame = 0.03; // centimetres; rounding adds up to less, however often a piece is turned

// The lines and arcs along which a piece is sawn, seen from its middle.
class SawLines
{
public:
    explicit SawLines(const SlabShapeElement &piece)
        : _middle(piece.unfinishedPolygon().centroid())
    {
        for (const ElementList *list :
             {&piece.unfinishedOutline, &piece.unfinishedCutouts, &piece.finishedCutouts})
            add(*list);
        for (const Element *line : _lines)
            for (const Point end : {line->start(), line->end()})
                if (!_farthest.isValid() || reachOf(end) > reachOf(_farthest))
                    _farthest = end;
    }

    // The farthest end must have a counterpart at the same distance, so each such end of the other
    // piece gives a turn to try. With the farthest end at 30 degrees and a candidate at 120, the
    // turn is 90 degrees.
    bool operator==(const SawLines &other) const
    {
        const double reach = reachOf(_farthest);
        // Negated so that a NaN distance counts as unequal too.
        if (!(std::abs(reach - other.reachOf(other._farthest)) <= kSame))
            return false;
        for (const Element *line : other._lines)
            for (const Point end : {line->start(), line->end()}) {
                const double turn = other._middle.radiansTo(end) - _middle.radiansTo(_farthest);
                // Checked both ways, or a piece would equal one that has the same lines and some
                // more.
                if (std::abs(reach - other.reachOf(end)) <= kSame && liesOn(other, turn)
                    && other.liesOn(*this, -turn))
                    return true;
            }
        return false;
    }

private:
    void add(const ElementList &list)
    {
        for (const ElementPtr &element : list) {
            if (element->isDeleted)
                continue;
            if (const ElementList *children = element->elements())
                add(*children);
            else if (element->isLinear())
                _lines.push_back(element.get());
        }
    }

    double reachOf(Point point) const { return _middle.distance(point); }

    // Lines may be divided in other places.
    bool liesOn(const SawLines &other, double turn) const
    {
        return std::ranges::all_of(_lines, [&](const Element *line) {
            // The middle tells an arc from a straight line between the same ends. The three points
            // may lie on different lines of the other piece.
            return std::ranges::all_of(std::array{line->start(), line->mid(), line->end()}, [&](Point point) {
                const Point from = (point - _middle).rotated(turn);
                return other.passes(other._middle.moved(from.x, from.y), line->edgeStyle);
            });
        });
    }
    bool passes(Point point, int edgeStyle) const
    {
        return std::ranges::any_of(_lines, [=](const Element *line) {
            return line->edgeStyle == edgeStyle
                && (line->shortestDistanceToPoint(point) <= kSame || line->start().closeTo(point, kSame)
                    || line->end().closeTo(point, kSame));
        });
    }

    Point _middle, _farthest;
    std::vector<const Element *> _lines;
};

bool liesIn(const SlabShapeElement &piece, const SlabShapeElement &other)
{
    // Only asked when isIntersectedOrContained() has said no, so one corner stands for the piece.
    // front() needs a polygon with points, which overlap() has checked.
    return other.unfinishedPolygon().containsPoint(piece.unfinishedPolygon().points().front())
        && std::ranges::none_of(other.unfinishedCutouts, [&](const ElementPtr &cutout) {
               const ElementList *sides = cutout->elements();
               const auto hole = sides ? createPolygonFromClockwiseOutline(*sides) : std::nullopt;
               // Only a hole around the whole piece makes room; a cutout that gives no polygon
               // makes none.
               return hole && hole->containsNestedPolygon(piece.unfinishedPolygon());
           });
}

bool overlap(const SlabShapeElement &a, const SlabShapeElement &b)
{
    if (a.unfinishedPolygon().points().empty() || b.unfinishedPolygon().points().empty()
        || !a.boundingBox().intersectRect(b.boundingBox()))
        return false;
    return a.isIntersectedOrContained(b) || liesIn(a, b) || liesIn(b, a);
}

} // namespace

bool hasOwnPieces(const DrawingEntity &page)
{
    return !page.isReferenceOnly && !page.isCNCSawPage;
}

bool areNestedAsDrawn(const LayoutEntity &layout, const DrawingEntity &page, const EdgeStyleSetEntity &styles)
{
    std::vector<SawLines> nested;
    const auto add = [&](const std::vector<LayoutEntity::Shape> &shapes) {
        for (const LayoutEntity::Shape &shape : shapes)
            if (shape->jobDrawingUuid == page.id && !shape->isDeleted)
                nested.emplace_back(*shape);
    };
    for (const LayoutEntity::Slab &slab : layout.slabs)
        add(slab->shapes);
    add(layout.unassignedSlabShapes);

    // The page may match as a template layout or as an ordinary one; either will do.
    return std::ranges::any_of(std::array{false, true}, [&](bool isTemplateLayout) {
        const BuildResult built = buildShapesFromDrawing(
            page, styles, {.isTemplateLayout = isTemplateLayout, .shouldLogErrors = false});
        std::vector<SawLines> drawn;
        for (const auto &shape : built.shapes)
            drawn.emplace_back(*shape);
        // Also false when the counts differ, as with three nested pieces and two drawn ones. None
        // on both sides is a match.
        return std::is_permutation(nested.begin(), nested.end(), drawn.begin(), drawn.end());
    });
}

QList<int> slabsWithOverlaps(const LayoutEntity &layout)
{
    QList<int> numbers;
    for (const LayoutEntity::Slab &slab : layout.slabs) {
        if (slab->isDeleted || slab->isTemplateSlabConfigured())
            continue;
        const auto &shapes = slab->shapes;
        // Each piece is compared with those before it, so a pair is looked at once, and the break
        // keeps a slab from being listed twice.
        for (auto shape = shapes.begin(); shape != shapes.end(); ++shape)
            if (std::any_of(
                    shapes.begin(), shape, [&](const auto &other) { return overlap(**shape, *other); })) {
                numbers << slab->slabSequence;
                break;
            }
    }
    return numbers;
}

} // namespace vardel
