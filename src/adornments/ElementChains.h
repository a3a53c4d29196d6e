#pragma once

#include "adornments/ElementIndex.h"

namespace vardel {

// Which lines and arcs of a page hang together: one reaches them from each other over gaps of at most 5 cm.
class ElementChains
{
public:
    explicit ElementChains(const ElementList &elements);

    // What an element is connected with, itself included when it is one of them.
    ElementList findContiguousElements(const Element &start) const;

private:
    ElementList findNeighbours(const Element &element) const;

    ElementList _elements;
    BoxIndex _ends; // two of each element
    std::vector<ElementList> _chains;
    QHash<const Element *, size_t> _chainOf;
};

} // namespace vardel
