#include "adornments/AdornmentRun.h"
#include "core/Cells.h"

namespace vardel {

using namespace geometry;

namespace {

constexpr float kShortestLine = kOneInch;
constexpr float kCompetingDistance = kOneInch; // corners this near to each other are one to the user

bool areSame(const Element &a, const Element &b)
{
    return (a.start().equals(b.start()) && a.end().equals(b.end()))
        || (a.start().equals(b.end()) && a.end().equals(b.start()));
}

Point closestEnd(const Element &line, Point point)
{
    return distance(point, line.end()) < distance(point, line.start()) ? line.end() : line.start();
}

// Whether the new angle takes the place of one that shares a line with it and has nearly the same corner;
// none when there is no such. The one stays whose other line reaches closer to the shared one's end.
std::optional<bool> replaces(const LineAngle &candidate, const LineAngle &known)
{
    const Point apart = known.intersection - candidate.intersection;
    if (std::abs(apart.x) > kCompetingDistance || !(std::hypot(apart.x, apart.y) < kCompetingDistance))
        return {};
    using Lines = std::pair<const LineElement &, const LineElement &>; // shared, other
    for (const auto &[shared, other] :
         {Lines(*candidate.line1, *candidate.line2), Lines(*candidate.line2, *candidate.line1)})
        for (const auto &[ours, theirs] :
             {Lines(*known.line1, *known.line2), Lines(*known.line2, *known.line1)})
            if (areSame(ours, shared)) {
                const Point end = closestEnd(shared, candidate.intersection);
                return distance(end, closestEnd(theirs, known.intersection))
                    > distance(end, closestEnd(other, candidate.intersection));
            }
    return {};
}

// The angles found so far, in their order, and by square inch of the page.
class AcceptedAngles
{
public:
    struct Angle {
        LineAngle angle;
        ShapeAdornments *shape;
        bool isReplaced = false;
    };

    bool accept(const Angle &candidate)
    {
        const Point corner = candidate.angle.intersection;
        const Cell cell = cellOf(corner);
        std::optional<size_t> first;
        bool isCloser = false;
        for (int x = cell.first - 1; x <= cell.first + 1; ++x)
            for (int y = cell.second - 1; y <= cell.second + 1; ++y)
                if (const auto near = _cells.find({x, y}); near != _cells.end())
                    for (size_t i : near->second)
                        if (!_angles[i].isReplaced && (!first || i < *first))
                            if (const auto answer = replaces(candidate.angle, _angles[i].angle)) {
                                first = i;
                                isCloser = *answer;
                            }
        if (first && !isCloser)
            return false;
        if (first)
            _angles[*first].isReplaced = true;
        _cells[cell].push_back(_angles.size());
        _angles.push_back(candidate);
        return true;
    }
    const std::vector<Angle> &all() const { return _angles; }

private:
    using Cell = std::pair<int, int>;
    struct Hash {
        size_t operator()(Cell cell) const { return qHashMulti(0, cell.first, cell.second); }
    };
    static Cell cellOf(Point point)
    {
        return {vardel::cellOf(point.x / kCompetingDistance), vardel::cellOf(point.y / kCompetingDistance)};
    }

    std::vector<Angle> _angles;
    std::unordered_map<Cell, std::vector<size_t>, Hash> _cells;
};

} // namespace

void findLineAngles(AdornmentRun &run)
{
    struct Side {
        LineEdgePtr edge;
        std::shared_ptr<LineElement> line;
        ShapeAdornments *shape;
        Rect reach;
        QSet<size_t> partners = {};
    };
    std::vector<Side> sides;
    for (const LineEdgePtr &edge : run.result.edges) {
        if (edge->isEdgeAnArcElement() || !allValid(edge->start, edge->end))
            continue;
        const auto line = std::make_shared<LineElement>(edge->start, edge->end);
        if (line->length() >= kShortestLine)
            sides.push_back(
                {edge, line, run.findShapeOf(edge),
                 reachOf(*line, LineElement::kMaxDistanceToIntersectPoint)});
    }
    AcceptedAngles accepted;
    for (size_t i = 0; i < sides.size(); ++i) {
        run.checkStop();
        for (size_t k = 0; k < sides.size(); ++k) {
            if (k == i || !sides[i].reach.intersectRect(sides[k].reach) || sides[k].partners.contains(i))
                continue;
            auto angle = sides[i].line->findPossibleIntersectPointForAngle(
                *sides[k].line, LineElement::kMaxDistanceToIntersectPoint);
            if (!angle)
                continue;
            angle->setIntersectedElements(*sides[i].edge, *sides[k].edge);
            if (accepted.accept({*angle, sides[i].shape}))
                sides[i].partners.insert(k);
        }
    }
    for (const AcceptedAngles::Angle &each : accepted.all())
        if (each.shape && !each.isReplaced)
            each.shape->lineAngles.push_back(each.angle);
}

} // namespace vardel
