/*
 * Answers searches on a page with a balanced binary tree of boxes around boxes. Building sorts out
 * what is finite, then halves the list of places again and again; node n has its halves at 2n + 1
 * and 2n + 2, so no links are stored. A search walks down from node 0 and skips each half whose
 * surrounding box fails the test. It must split ranges just as the building did, or boxes and
 * nodes no longer match. Long slanted lines go in as several pieces, which the search turns back
 * into their owner, named once.
 */
#include "core/BoxIndex.h"

#include <algorithm>
#include <bit>

namespace vardel {

static constexpr size_t kFewBoxes = 8; // not worth a division

// Boxes may lie either way round.
static Rect upright(Rect box)
{
    if (box.top > box.bottom)
        std::swap(box.top, box.bottom);
    if (box.left > box.right)
        std::swap(box.left, box.right);
    return box;
}

static bool touch(const Rect &a, const Rect &b)
{
    // Boxes that share no more than an edge or a corner touch as well.
    return a.left <= b.right && b.left <= a.right && a.top <= b.bottom && b.top <= a.bottom;
}

BoxIndex::BoxIndex(std::vector<Rect> boxes)
    : _boxes(std::move(boxes))
{
    build();
}

BoxIndex::BoxIndex(const std::vector<Thing> &things)
{
    constexpr float kMostParts = 32;
    Rect page;
    page.setMinMax();
    for (const Thing &thing : things)
        if (allValid(thing.start, thing.end)) {
            page.adjustRectangle(thing.start);
            page.adjustRectangle(thing.end);
        }
    // About the side of a cell if the things were spread evenly: 100 things on a page 50 wide give
    // 5.
    const float step = std::max(page.width(), page.height()) / std::sqrt(float(things.size()));
    for (size_t i = 0; i < things.size(); ++i) {
        const auto &[box, start, end] = things[i];
        const Point way = end - start;
        // The shorter extent decides, since the box of a nearly level or upright line is thin
        // already. With a step of 5, a way of 20 by 12 gives 2.4, hence three pieces.
        const float parts = std::min(std::abs(way.x), std::abs(way.y)) / step;
        // The negation also catches NaN, as from 0 / 0 when all ends coincide.
        if (!(parts > 1)) { // also without ends
            _boxes.push_back(box);
            _owners.push_back(i);
            continue;
        }
        const float count = std::ceil(std::min(parts, kMostParts));
        // What the box has beyond the line's own extent, halved for both sides; each piece gets
        // the same margin.
        const float besideX = (box.width() - std::abs(way.x)) / 2,
                    besideY = (box.height() - std::abs(way.y)) / 2;
        for (float part = 0; part < count; ++part) {
            const Point from = start.moved(way.x * part / count, way.y * part / count);
            Rect around = upright(Rect(from, from.moved(way.x / count, way.y / count)));
            around.left -= besideX, around.right += besideX;
            around.top -= besideY, around.bottom += besideY;
            _boxes.push_back(around);
            // Owners are added in rising order and each thing has at least one piece, so the last
            // owner tells the number of things.
            _owners.push_back(i);
        }
    }
    build();
}

void BoxIndex::build()
{
    for (size_t i = 0; i < _boxes.size(); ++i) {
        _boxes[i] = upright(_boxes[i]);
        // The sum is finite only if both sizes are. A box left out here keeps its place in _boxes,
        // so the numbers of the others stay right.
        if (std::isfinite(_boxes[i].width() + _boxes[i].height()))
            _places.push_back(i);
    }
    if (!_places.empty())
        build(0, 0, _places.size());
}

void BoxIndex::build(size_t node, size_t first, size_t last)
{
    if (node >= _nodes.size())
        _nodes.resize(node + 1);
    Rect around;
    around.setMinMax();
    for (size_t i = first; i < last; ++i)
        around.adjustRectangle(_boxes[_places[i]]);
    // Stored by index, as the calls below may grow the list and move it.
    _nodes[node] = around;
    if (last - first <= kFewBoxes)
        return;
    const bool isWide = around.width() > around.height();
    const auto centre = [&](size_t i) {
        const Rect &box = _boxes[i];
        // Twice the centre, which gives the same order without halving.
        return isWide ? box.left + box.right : box.top + box.bottom;
    };
    const size_t middle = (first + last) / 2;
    // Only parts the lower half from the upper, which is cheaper than sorting. The split goes by
    // count, so boxes with equal centres cannot make the tree deeper.
    std::nth_element(
        _places.begin() + first, _places.begin() + middle, _places.begin() + last,
        [&](size_t a, size_t b) { return centre(a) < centre(b); });
    build(2 * node + 1, first, middle);
    build(2 * node + 2, middle, last);
}

// isNear must hold for a surrounding box whenever isWanted holds for a box inside it; otherwise
// matches are lost.
template <class Near, class Test> std::vector<size_t> BoxIndex::collect(Near isNear, Test isWanted) const
{
    std::vector<size_t> found;
    const auto visit = [&](auto &self, size_t node, size_t first, size_t last) {
        if (!isNear(_nodes[node]))
            return;
        if (last - first <= kFewBoxes) {
            for (size_t i = first; i < last; ++i)
                if (isWanted(_boxes[_places[i]]))
                    found.push_back(_places[i]);
            return;
        }
        const size_t middle = (first + last) / 2;
        self(self, 2 * node + 1, first, middle);
        self(self, 2 * node + 2, middle, last);
    };
    if (!_places.empty())
        visit(visit, 0, 0, _places.size());
    const size_t count = _owners.empty() ? _boxes.size() : _owners.back() + 1;
    if (!_owners.empty())
        for (size_t &place : found)
            place = _owners[place];
    // With 6400 things, up to 99 finds are sorted; from 100 on, one bit per thing is set instead.
    // Both ways drop the repeated owners.
    if (found.size() < count / 64) {
        std::sort(found.begin(), found.end());
        found.erase(std::unique(found.begin(), found.end()), found.end());
        return found;
    }
    std::vector<uint64_t> marks(count / 64 + 1); // sooner in order than so many places sorted
    for (const size_t place : found)
        marks[place / 64] |= uint64_t(1) << place % 64;
    found.clear();
    // Each round clears the lowest bit that is set, so places come out rising: 130 is bit 2 of
    // word 2.
    for (size_t i = 0; i < marks.size(); ++i)
        for (uint64_t left = marks[i]; left; left &= left - 1)
            found.push_back(i * 64 + size_t(std::countr_zero(left)));
    return found;
}

std::vector<size_t> BoxIndex::find(const Rect &box) const
{
    const auto isNear = [place = upright(box)](const Rect &other) { return touch(other, place); };
    return collect(isNear, isNear);
}

namespace {

// What lies so near to a line
struct Band {
    Band(Point start, Point end, float reach)
        : start(start)
        , dx(double(end.x) - start.x)
        , dy(double(end.y) - start.y)
        , width(reach * std::hypot(dx, dy))
    {
        around = upright(Rect(start, end));
        around = Rect(around.top - reach, around.left - reach, around.bottom + reach, around.right + reach);
    }
    bool touches(const Rect &box) const
    {
        const double x = (double(box.left) + box.right) / 2 - start.x,
                     y = (double(box.top) + box.bottom) / 2 - start.y;
        // The extent of the box across the line, times the line's length. For a line from (0, 0)
        // to (10, 0), a box 2 wide and 4 high around (5, 3) gives 40; with a reach of 1 the test
        // is 30 <= 20 + 10, so it just touches.
        const double across = std::abs(dy) * box.width() + std::abs(dx) * box.height();
        return touch(box, around) && std::abs(x * dy - y * dx) <= across / 2 + width;
    }

    const Point start;
    // Members are initialised in this order, and width needs dx and dy.
    const double dx, dy, width;
    Rect around;
};

} // namespace

std::vector<size_t> BoxIndex::findAlong(Point start, Point end, float reach) const
{
    const Band band(start, end, reach);
    const auto isNear = [&band](const Rect &box) { return band.touches(box); };
    return collect(isNear, isNear);
}

std::vector<size_t> BoxIndex::findBeside(Point start, Point end, float reach) const
{
    const Band band(start, end, reach);
    // The stricter test is for single boxes only: the space around a group may stick out of the
    // band while a box in it does not.
    return collect(
        [&band](const Rect &box) { return band.touches(box); },
        [&band](const Rect &box) {
            return band.around.containsPoint(box.left, box.top)
                && band.around.containsPoint(box.right, box.bottom) && band.touches(box);
        });
}

} // namespace vardel
