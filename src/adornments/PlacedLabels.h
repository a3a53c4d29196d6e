#pragma once

#include "adornments/EdgeStyleLabels.h"
#include "core/Cells.h"
#include "model/edges/EdgeStyleLabel.h"

#include <QHash>
#include <set>
#include <unordered_map>

namespace vardel {

// The labels of a page, found by the squares that they cover
class PlacedLabels
{
public:
    explicit PlacedLabels(float fontSize)
        : _side(std::max(20.f, 2 * fontSize)) // about as wide as a label
    {
    }

    void add(const EdgeStyleLabelPtr &label) // once more when it has moved
    {
        const size_t number = _numbers.value(label.get(), _labels.size());
        if (number == _labels.size()) {
            _labels.push_back(label);
            _numbers.insert(label.get(), number);
        }
        forEachSquare(*label, [&](quint64 square) { _squares.emplace(square, number); });
    }
    EdgeStyleLabels findOverlapped(const EdgeStyleLabel &label) const // in the order of their placing
    {
        std::set<size_t> near;
        forEachSquare(label, [&](quint64 square) {
            for (auto [it, end] = _squares.equal_range(square); it != end; ++it)
                near.insert(it->second);
        });
        EdgeStyleLabels overlapped;
        for (size_t number : near)
            if (label.isOverlapped(*_labels[number]))
                overlapped.push_back(_labels[number]);
        return overlapped;
    }

private:
    template <class F> void forEachSquare(const EdgeStyleLabel &label, F f) const
    {
        if (label.polygon.points().empty())
            return;
        const Rect &box = label.polygon.boundingBox();
        for (int x = cellOf(box.left / _side); x <= cellOf(box.right / _side); ++x)
            for (int y = cellOf(box.top / _side); y <= cellOf(box.bottom / _side); ++y)
                f(quint64(x) << 32 ^ quint32(y));
    }

    const float _side; // of a square
    EdgeStyleLabels _labels;
    QHash<const EdgeStyleLabel *, size_t> _numbers;
    std::unordered_multimap<quint64, size_t> _squares;
};

} // namespace vardel
