#pragma once

#include "core/Rect.h"

#include <vector>

namespace vardel {

// Finds which of many boxes lie in some part of a page, without looking at all of them. A box that is not
// finite lies nowhere.
class BoxIndex
{
public:
    struct Thing {
        Rect box;
        Point start = {}, end = {}; // of a straight line; missing for all else
    };
    explicit BoxIndex(std::vector<Rect> boxes);
    // A slanted line is found only near to where it runs, not in all of its box.
    explicit BoxIndex(const std::vector<Thing> &things);

    // Places in the list, in its order
    std::vector<size_t> find(const Rect &box) const; // of what touches the box
    std::vector<size_t> findAlong(
        Point start, Point end, float reach) const; // of what comes so near to a line
    std::vector<size_t> findBeside(
        Point start, Point end, float reach) const; // but not of what only crosses it

private:
    void build();
    void build(size_t node, size_t first, size_t last);
    // Those that hold for a box, looked for where the first holds for the space around others
    template <class Near, class Test> std::vector<size_t> collect(Near isNear, Test isWanted) const;

    std::vector<Rect> _boxes;
    std::vector<size_t> _owners; // the things that the boxes belong to; empty: each has one
    std::vector<size_t> _places; // the boxes, neighbours together
    std::vector<Rect> _nodes; // around halves of halves of them
};

} // namespace vardel
