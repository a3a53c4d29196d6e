#include "core/BoxIndex.h"

#include <algorithm>

namespace vardel {

static constexpr size_t kFewBoxes = 8; // not worth a division

BoxIndex::BoxIndex(std::vector<Rect> boxes)
    : _boxes(std::move(boxes))
{
    for (size_t i = 0; i < _boxes.size(); ++i)
        if (std::isfinite(_boxes[i].width() + _boxes[i].height()))
            _places.push_back(i);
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
    _nodes[node] = around;
    if (last - first <= kFewBoxes)
        return;
    const bool isWide = around.width() > around.height();
    const auto centre = [&](size_t i) {
        const Rect &box = _boxes[i];
        return isWide ? box.left + box.right : box.top + box.bottom;
    };
    const size_t middle = (first + last) / 2;
    std::nth_element(
        _places.begin() + first, _places.begin() + middle, _places.begin() + last,
        [&](size_t a, size_t b) { return centre(a) < centre(b); });
    build(2 * node + 1, first, middle);
    build(2 * node + 2, middle, last);
}

void BoxIndex::collect(
    size_t node, size_t first, size_t last, const Rect &box, std::vector<size_t> &found) const
{
    if (!_nodes[node].intersectRect(box))
        return;
    if (last - first <= kFewBoxes) {
        for (size_t i = first; i < last; ++i)
            if (_boxes[_places[i]].intersectRect(box))
                found.push_back(_places[i]);
        return;
    }
    const size_t middle = (first + last) / 2;
    collect(2 * node + 1, first, middle, box, found);
    collect(2 * node + 2, middle, last, box, found);
}

std::vector<size_t> BoxIndex::find(const Rect &box) const
{
    std::vector<size_t> found;
    if (!_places.empty())
        collect(0, 0, _places.size(), box, found);
    std::sort(found.begin(), found.end());
    return found;
}

} // namespace vardel
