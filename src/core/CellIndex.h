#pragma once

#include "core/Cells.h"

#include <bit>
#include <cstdint>
#include <utility>
#include <vector>

namespace vardel {

// Finds numbered things by the places where they lie. For many small searches in a row: two arrays hold it
// all.
class CellIndex
{
public:
    explicit CellIndex(size_t expected = 0) { resize(expected); }

    void add(double x, double y, size_t thing)
    {
        if (_entries.size() == _first.size())
            resize(2 * _entries.size());
        _entries.push_back({cellOf(x), cellOf(y), uint32_t(thing)});
        link(_entries.size() - 1);
    }

    // Calls f for each thing in the cells that the square around a place touches. Some may lie outside of it.
    template <class F> void forEachNear(double x, double y, double reach, F f) const
    {
        const int right = cellOf(x + reach), bottom = cellOf(y + reach);
        for (int column = cellOf(x - reach); column <= right; ++column)
            for (int row = cellOf(y - reach); row <= bottom; ++row)
                for (uint32_t i = _first[slotOf(column, row)]; i != kNone; i = _entries[i].next)
                    if (_entries[i].column == column && _entries[i].row == row)
                        f(size_t(_entries[i].thing));
    }

private:
    static constexpr uint32_t kNone = ~0U;
    struct Entry {
        int column, row;
        uint32_t thing, next = kNone; // in the same slot
    };

    size_t slotOf(int column, int row) const
    {
        const uint64_t key = uint64_t(uint32_t(column)) << 32 | uint32_t(row);
        return size_t(key * 0x9E3779B97F4A7C15 >> 32) & (_first.size() - 1);
    }
    void link(size_t entry)
    {
        uint32_t &first = _first[slotOf(_entries[entry].column, _entries[entry].row)];
        _entries[entry].next = std::exchange(first, uint32_t(entry));
    }
    void resize(size_t expected)
    {
        _first.assign(std::bit_ceil(std::max<size_t>(expected, 16)), kNone);
        _entries.reserve(_first.size());
        for (size_t i = 0; i < _entries.size(); ++i)
            link(i);
    }

    std::vector<uint32_t> _first; // of each slot; a power of two of them
    std::vector<Entry> _entries;
};

} // namespace vardel
