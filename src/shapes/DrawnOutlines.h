#pragma once

#include "shapes/WorkShape.h"

#include <set>

namespace vardel {

// Outlines that were drawn as a whole and end nowhere else: each of their ends has another one so near that
// no third could be meant. Whatever they touch, they are pieces of their own.
class DrawnOutlines
{
public:
    static constexpr int kNone = -1, kDouble = -2, kStray = -3;

    explicit DrawnOutlines(const ElementList &drawn);

    // The outline that an element belongs to, none, or that it was drawn again beside one that does, or leads
    // nowhere
    int of(size_t element) const { return _outlineOf[element]; }
    const ElementList &operator[](int outline) const { return _outlines[size_t(outline)]; }
    int size() const { return int(_outlines.size()); }
    bool isRepeated(int outline) const
    {
        return _repeated.contains(outline);
    } // sides of both count as its own

private:
    void findRepeated();

    std::vector<ElementList> _outlines;
    std::vector<int> _outlineOf;
    std::set<int> _repeated;
};

// Whether every side of the outline lies on one of the other.
bool lieInOnePlace(const ElementList &outline, const ElementList &other);

} // namespace vardel
