#include "shapes/DrawnOutlines.h"

#include "core/BoxIndex.h"
#include "model/elements/Lists.h"
#include "model/outline/OutlineElements.h"
#include "shapes/CleanUp.h"
#include "shapes/Gaps.h"

#include <map>
#include <set>

namespace vardel {

using namespace geometry;

namespace {

using Ends = std::vector<int>; // element i begins at end 2 i and stops at end 2 i + 1

constexpr double kNever = 1e3; // the cost of what is impossible, also in a sum

int otherEnd(int end)
{
    return end ^ 1;
}

// Two elements of an outline that are entered at one place
struct Crossroads {
    enum class Outcome { // for the way between them, the best first
        CutOff,
        TurnedAround, // after which others may be cut off
        Doubtful // ends were joined in a wrong way here, and who knows where else they were
    };
    size_t from, to;
    Outcome outcome;
    double cost;

    bool isBetterThan(const Crossroads &other) const
    {
        return std::pair(outcome, cost) < std::pair(other.outcome, other.cost);
    }
};

using Outcome = Crossroads::Outcome;

// Finds for each end the one at which the outline goes on.
class EndPairs
{
public:
    explicit EndPairs(const ElementList &elements);

    int partnerOf(int end) const { return _partners[end]; } // -1: it has none
    // Elements that belong to no outline: those that end alone, and those that were drawn again
    const std::vector<int> &strays() const { return _strays; }
    const std::vector<int> &doubles() const { return _doubles; }
    // Where an outline passes a place twice it holds two pieces. It is told by the ends at which its elements
    // are entered.
    void part(const Ends &outline, std::vector<Ends> &outlines);

private:
    double gap(int a, int b) const { return _points[a].distance(_points[b]); }
    double turnAt(int a, int b) const;
    double costOf(int a, int b) const;
    void pair(int a, int b)
    {
        _partners[a] = b;
        _partners[b] = a;
    }
    void pairNearest(Ends ends);
    Ends bestPairs(Ends ends) const; // two by two; none when some have no partner
    double gapsOf(const Ends &ends) const;
    void pairAll(const Ends &ends);
    void leaveOutStrays(std::vector<Ends> &places);
    void leaveOutDoubles(const std::vector<Ends> &oddPlaces);
    Ends placeOf(int end);
    std::optional<Crossroads> findCrossroads(const Ends &outline) const;

    const ElementList &_elements;
    Points _points;
    std::vector<float> _across; // how far they lie in a direction in which hardly any line runs
    Ends _partners, _inOrder; // across the page
    std::vector<bool> _isSeen;
    std::vector<int> _strays, _doubles;
};

EndPairs::EndPairs(const ElementList &elements)
    : _elements(elements)
    , _partners(2 * elements.size(), -1)
    , _isSeen(2 * elements.size())
{
    for (const ElementPtr &element : elements)
        for (const Point point : {element->start(), element->end()}) {
            _inOrder.push_back(int(_points.size()));
            _points.push_back(point);
            _across.push_back(0.8f * point.x + 0.6f * point.y);
        }
    std::sort(_inOrder.begin(), _inOrder.end(), [&](int a, int b) { return _across[a] < _across[b]; });
    std::vector<Ends> places;
    for (const int end : _inOrder)
        if (!_isSeen[end])
            places.push_back(placeOf(end));
    leaveOutStrays(places);
    constexpr size_t kMost = 12; // four pieces in one corner, two of them with a small rounding there
    std::vector<Ends> oddPlaces;
    for (const Ends &ends : places)
        if (ends.size() > kMost)
            pairNearest(ends);
        else if (ends.size() % 2 == 0)
            pairAll(ends);
        else if (ends.size() > 1)
            oddPlaces.push_back(ends);
    leaveOutDoubles(oddPlaces);
}

// A line that begins at a corner and ends where nothing else does. Longer ways may be sides that miss each
// other.
void EndPairs::leaveOutStrays(std::vector<Ends> &places)
{
    std::vector<size_t> placeOf(_points.size());
    for (size_t i = 0; i < places.size(); ++i)
        for (const int end : places[i])
            placeOf[end] = i;
    for (Ends &place : places) {
        Ends &others = places[placeOf[otherEnd(place.front())]];
        if (place.size() > 1 || others.size() < 3)
            continue;
        std::erase(others, otherEnd(place.front()));
        _strays.push_back(place.front() / 2);
    }
}

// How an outline turns where it goes on at these ends: 1 back along the side on which it came, -1 straight on
double EndPairs::turnAt(int a, int b) const
{
    const Element &one = *_elements[a / 2], &other = *_elements[b / 2];
    if (one.type() != other.type() || std::min(one.length(), other.length()) <= kLongSide)
        return 0;
    if (one.type() == ElementType::Arc) // either leads along the other or not
        return std::min(one.shortestDistanceToPoint(other.mid()), other.shortestDistanceToPoint(one.mid()))
            <= kWidestGap;
    const auto directionOf = [&](int end) { return _points[end].radiansTo(_points[otherEnd(end)]); };
    return std::cos(directionOf(a) - directionOf(b));
}

// Of lines in one place those go together that make a corner, and were drawn in one go and in one style.
double EndPairs::costOf(int a, int b) const
{
    constexpr double kStraightOn = 0.2, kOtherStyle = 0.1, kStep = 0.002;
    constexpr int kFarAway = 10;
    const double straight = std::cos(kHorizontalVerticalToleranceRadians);
    if (a == otherEnd(b) || gap(a, b) > kWidestGap)
        return kNever;
    const double turn = turnAt(a, b);
    if (turn > straight)
        return kNever;
    return gap(a, b) + kStraightOn * (turn < -straight)
        + kOtherStyle * (_elements[a / 2]->edgeStyle != _elements[b / 2]->edgeStyle)
        + kStep * std::min(std::abs(a / 2 - b / 2), kFarAway);
}

// The ends that lie near it, or near each other
Ends EndPairs::placeOf(int end)
{
    Ends ends{end};
    _isSeen[end] = true;
    for (size_t i = 0; i < ends.size(); ++i) {
        const float across = _across[ends[i]];
        auto other = std::lower_bound(
            _inOrder.begin(), _inOrder.end(), across - kWidestGap,
            [&](int end, float first) { return _across[end] < first; });
        for (; other != _inOrder.end() && _across[*other] <= across + kWidestGap; ++other)
            if (!_isSeen[*other] && gap(ends[i], *other) <= kWidestGap) {
                _isSeen[*other] = true;
                ends.push_back(*other);
            }
    }
    return ends;
}

// Of a curve of very short lines: those so near each other that no third can be meant
void EndPairs::pairNearest(Ends ends)
{
    struct Near {
        int end = -1;
        double distance = kWidestGap, next = kBothMiss; // to it, and to the second
    };
    std::map<int, Near> near;
    std::sort(ends.begin(), ends.end(), [&](int a, int b) { return _across[a] < _across[b]; });
    for (auto i = ends.begin(); i != ends.end(); ++i)
        for (auto j = i + 1; j != ends.end() && _across[*j] - _across[*i] <= kWidestGap; ++j) {
            const double away = gap(*i, *j);
            if (costOf(*i, *j) >= kNever)
                continue;
            for (const auto &[end, other] : {std::pair(*i, *j), std::pair(*j, *i)}) {
                Near &known = near[end];
                if (away > known.distance)
                    known.next = std::min(known.next, away);
                else
                    known = {other, away, known.end < 0 ? known.next : known.distance};
            }
        }
    constexpr double kAlike = 0.02;
    for (const auto &[end, known] : near)
        if (const Near &other = near[known.end];
            other.end == end && std::min(known.next, other.next) > 2 * known.distance + kAlike)
            pair(end, known.end);
}

// So that all gaps together are smallest
Ends EndPairs::bestPairs(Ends ends) const
{
    Ends best;
    double least = kNever;
    const std::function<void(size_t, double)> pairFrom = [&](size_t first, double cost) {
        if (cost >= least)
            return;
        if (first == ends.size()) {
            least = cost;
            best = ends;
            return;
        }
        for (size_t i = first + 1; i < ends.size(); ++i) {
            std::swap(ends[first + 1], ends[i]);
            pairFrom(first + 2, cost + costOf(ends[first], ends[first + 1]));
            std::swap(ends[first + 1], ends[i]);
        }
    };
    pairFrom(0, 0);
    return best;
}

void EndPairs::pairAll(const Ends &ends)
{
    const Ends best = ends.size() == 2 && costOf(ends[0], ends[1]) < kNever ? ends : bestPairs(ends);
    for (size_t i = 0; i < best.size(); i += 2)
        pair(best[i], best[i + 1]);
}

double EndPairs::gapsOf(const Ends &ends) const
{
    const Ends best = bestPairs(ends);
    double gaps = best.size() == ends.size() ? 0 : kNever;
    for (size_t i = 0; i < best.size(); i += 2)
        gaps += gap(best[i], best[i + 1]);
    return gaps;
}

// A side that was drawn twice leaves an end too many at both its corners. The one that fits worse goes.
void EndPairs::leaveOutDoubles(const std::vector<Ends> &oddPlaces)
{
    constexpr double kAlike = 0.05;
    std::map<int, size_t> places;
    for (size_t i = 0; i < oddPlaces.size(); ++i)
        for (const int end : oddPlaces[i])
            places[end] = i;
    const auto without = [&](int end) {
        Ends ends = oddPlaces[places[end]];
        std::erase(ends, end);
        return ends;
    };
    std::vector<std::pair<long, int>> doubles; // of two that fit alike the earlier one
    for (const auto &[end, place] : places)
        if (end % 2 == 0 && places.contains(otherEnd(end)) && places[otherEnd(end)] != place) {
            const Element &line = *_elements[end / 2];
            const Ends &here = oddPlaces[place];
            if (std::any_of(here.begin(), here.end(), [&](int other) {
                    const Element &beside = *_elements[other / 2];
                    return other != end && (liesBeside(line, beside) || liesOn(line, beside));
                })) {
                const double gaps = gapsOf(without(end)) + gapsOf(without(otherEnd(end)));
                if (gaps < kNever)
                    doubles.emplace_back(std::lround(gaps / kAlike), end);
            }
        }
    std::sort(doubles.begin(), doubles.end());
    std::set<size_t> solved;
    for (const auto &[cost, end] : doubles)
        if (!solved.contains(places[end]) && !solved.contains(places[otherEnd(end)])) {
            for (const int each : {end, otherEnd(end)}) {
                pairAll(without(each));
                solved.insert(places[each]);
            }
            _doubles.push_back(end / 2);
        }
}

std::optional<Crossroads> EndPairs::findCrossroads(const Ends &outline) const
{
    std::vector<double> way{0};
    std::vector<size_t> inOrder;
    for (const int entry : outline) {
        inOrder.push_back(inOrder.size());
        way.push_back(way.back() + _elements[entry / 2]->linearLength());
    }
    const auto acrossOf = [&](size_t i) { return _across[outline[i]]; };
    std::sort(inOrder.begin(), inOrder.end(), [&](size_t a, size_t b) { return acrossOf(a) < acrossOf(b); });
    std::optional<Crossroads> best;
    for (auto i = inOrder.begin(); i != inOrder.end(); ++i)
        for (auto j = i + 1; j != inOrder.end() && acrossOf(*j) - acrossOf(*i) <= kBothMiss; ++j) {
            const auto [first, second] = std::minmax(*i, *j);
            const double around = way[second] - way[first];
            if (std::min(around, way.back() - around) < kShortestWayAround)
                continue;
            const int one = outline[first], other = outline[second];
            const int before = _partners[one], beforeOther = _partners[other];
            const double now = costOf(before, one) + costOf(beforeOther, other),
                         cut = costOf(before, other) + costOf(beforeOther, one),
                         turned = costOf(before, beforeOther) + costOf(one, other);
            const bool isCut = cut < kNever, isPossible = isCut || turned < kNever;
            if (!isPossible && gap(one, other) > kWidestGap)
                continue;
            constexpr double kMostWidening = 0.25; // of the gaps
            const double widening = (isCut ? gap(before, other) + gap(beforeOther, one)
                                           : gap(before, beforeOther) + gap(one, other))
                - gap(before, one) - gap(beforeOther, other);
            const Outcome outcome = !isPossible || widening > kMostWidening ? Outcome::Doubtful
                : isCut                                                     ? Outcome::CutOff
                                                                            : Outcome::TurnedAround;
            const Crossroads here{first, second, outcome, (isCut ? cut : turned) - now};
            if (!best || here.isBetterThan(*best))
                best = here;
        }
    return best;
}

void EndPairs::part(const Ends &outline, std::vector<Ends> &outlines)
{
    const auto crossroads = findCrossroads(outline);
    if (!crossroads) {
        outlines.push_back(outline);
        return;
    }
    if (crossroads->outcome == Outcome::Doubtful)
        return;
    Ends rest = outline;
    const auto from = rest.begin() + int(crossroads->from), to = rest.begin() + int(crossroads->to);
    const int one = *from, other = *to, before = _partners[one], beforeOther = _partners[other];
    if (crossroads->outcome == Outcome::CutOff) {
        pair(before, other);
        pair(beforeOther, one);
        part({from, to}, outlines);
        rest.erase(from, to);
        return part(rest, outlines);
    }
    pair(before, beforeOther);
    pair(one, other);
    std::reverse(from, to);
    std::transform(from, to, from, otherEnd);
    if (const auto next = findCrossroads(rest); next && next->outcome == Outcome::CutOff)
        part(rest, outlines);
}

} // namespace

// Then ends of several pieces in one place were taken for each other.
static bool leadsBackAlongItself(const ElementList &outline)
{
    std::vector<Rect> boxes;
    for (const ElementPtr &side : outline)
        boxes.push_back(side->boundingBox());
    const BoxIndex index(boxes);
    for (size_t i = 0; i < outline.size(); ++i)
        for (const size_t j : index.find(boxes[i])) {
            Points common;
            for (const auto &[one, other] : {std::pair(i, j), std::pair(j, i)})
                for (const Point end : {outline[one]->start(), outline[one]->end()})
                    if (j < i && outline[one]->type() == ElementType::Line
                        && outline[other]->type() == ElementType::Line
                        && outline[other]->shortestDistanceToPoint(end) <= kMeets)
                        common.push_back(end);
            for (const Point end : common)
                if (end.distance(common.front()) > kWidestGap)
                    return true;
        }
    return false;
}

DrawnOutlines::DrawnOutlines(const ElementList &drawn)
    : _outlineOf(drawn.size(), -1)
{
    EndPairs pairs(drawn);
    std::vector<Ends> outlines;
    std::vector<bool> isPassed(drawn.size());
    for (size_t first = 0; first < drawn.size(); ++first) {
        Ends outline;
        int entry = isPassed[first] ? -1 : int(2 * first);
        while (entry >= 0 && !isPassed[size_t(entry / 2)]) {
            outline.push_back(entry);
            isPassed[size_t(entry / 2)] = true;
            entry = pairs.partnerOf(otherEnd(entry));
        }
        if (!outline.empty() && entry == outline.front())
            pairs.part(outline, outlines);
    }
    for (const int element : pairs.strays())
        _outlineOf[size_t(element)] = kStray;
    for (const int element : pairs.doubles())
        _outlineOf[size_t(element)] = kDouble;
    for (const Ends &outline : outlines) {
        ElementList sides;
        for (const int entry : outline)
            sides.push_back(drawn[size_t(entry / 2)]);
        if (leadsBackAlongItself(sides))
            continue;
        for (const int entry : outline)
            _outlineOf[size_t(entry / 2)] = int(_outlines.size());
        _outlines.push_back(std::move(sides));
    }
    findRepeated();
}

bool lieInOnePlace(const ElementList &outline, const ElementList &other)
{
    return std::all_of(outline.begin(), outline.end(), [&](const ElementPtr &side) {
        return std::any_of(other.begin(), other.end(), [&](const ElementPtr &twin) {
            return liesOn(*side, *twin) || liesOn(*twin, *side) || liesBeside(*side, *twin)
                || (arcsShareBothVertices(*side, *twin, kNearlyMeets)
                    && side->mid().closeTo(twin->mid(), kNearlyMeets));
        });
    });
}

// A piece that was drawn again in the same place is one. The later one stays.
void DrawnOutlines::findRepeated()
{
    std::vector<std::pair<Rect, int>> boxes;
    for (const ElementList &outline : _outlines)
        boxes.emplace_back(boundingBoxOf(outline), int(boxes.size()));
    std::stable_sort(
        boxes.begin(), boxes.end(), [](const auto &a, const auto &b) { return a.first.left < b.first.left; });
    const auto isAlike = [](const Rect &a, const Rect &b) {
        return a.topLeft().closeTo(b.topLeft(), kMeets) && a.bottomRight().closeTo(b.bottomRight(), kMeets);
    };
    std::map<int, int> laterOf;
    for (auto i = boxes.begin(); i != boxes.end(); ++i)
        for (auto j = i + 1; j != boxes.end() && j->first.left - i->first.left <= kMeets; ++j)
            if (isAlike(i->first, j->first) && lieInOnePlace(_outlines[i->second], _outlines[j->second])) {
                const auto [earlier, later] = std::minmax(i->second, j->second);
                laterOf[earlier] = later;
                _repeated.insert({earlier, later});
            }
    for (int &outline : _outlineOf)
        for (auto later = laterOf.find(outline); later != laterOf.end(); later = laterOf.find(outline))
            outline = later->second;
}

} // namespace vardel
