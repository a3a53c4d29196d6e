/*
 * Sorts live linear elements into chains whose ends lie close together, directly or through
 * others. The constructor does this once with the help of an index of end points, and
 * findContiguousElements then merely looks up the chains that an element's ends reach.
 */
#include "adornments/ElementChains.h"

#include "model/outline/EdgeStyleQueries.h"

namespace vardel {

static constexpr float kConnectionDistance = 5;

static ElementList linearOnes(const ElementList &elements)
{
    ElementList linear;
    for (const ElementPtr &element : elements)
        if (element->isLinear() && isLive(*element))
            linear.push_back(element);
    return linear;
}

static std::vector<Rect> endsOf(const ElementList &elements)
{
    std::vector<Rect> ends;
    // Puts the start of element i at 2i and its end at 2i + 1. findNeighbours relies on this:
    // place 7 is the end of element 3.
    for (const ElementPtr &element : elements)
        for (const Point end : {element->start(), element->end()})
            ends.emplace_back(end, end);
    return ends;
}

ElementChains::ElementChains(const ElementList &elements)
    : _elements(linearOnes(elements))
    , _ends(endsOf(_elements))
{
    for (const ElementPtr &first : _elements) {
        if (_chainOf.contains(first.get()))
            continue;
        // The size is the index that this chain will have once it is pushed below.
        _chainOf.insert(first.get(), _chains.size());
        ElementList chain{first};
        for (size_t i = 0; i < chain.size(); ++i)
            for (const ElementPtr &next : findNeighbours(*chain[i]))
                if (!_chainOf.contains(next.get())) {
                    _chainOf.insert(next.get(), _chains.size());
                    chain.push_back(next);
                }
        _chains.push_back(std::move(chain));
    }
}

ElementList ElementChains::findNeighbours(const Element &element) const
{
    ElementList found;
    for (const Point end : {element.start(), element.end()})
        for (const size_t place : _ends.find(reachOf(end, kConnectionDistance))) {
            const ElementPtr &other = _elements[place / 2];
            // The box search is coarse, so the distance itself decides. An element may be found
            // twice, or find itself; callers sort that out by chain.
            if (end.closeTo(place % 2 ? other->end() : other->start(), kConnectionDistance))
                found.push_back(other);
        }
    return found;
}

ElementList ElementChains::findContiguousElements(const Element &start) const
{
    if (!isLive(start))
        return {};
    std::vector<size_t> chains;
    ElementList found;
    // The start need not be among the indexed elements. It may then link two chains, and both are
    // returned, each once.
    for (const ElementPtr &neighbour : findNeighbours(start)) {
        const size_t chain = _chainOf[neighbour.get()];
        if (std::find(chains.begin(), chains.end(), chain) != chains.end())
            continue;
        chains.push_back(chain);
        found.insert(found.end(), _chains[chain].begin(), _chains[chain].end());
    }
    return found;
}

} // namespace vardel
