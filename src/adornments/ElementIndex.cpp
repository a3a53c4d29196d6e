/*
 * Answers questions about a list of elements by putting their boxes into a box index and turning
 * the places it reports back into elements. Those places are positions in the list, so the list
 * and the index must be built together and stay unchanged.
 */
#include "adornments/ElementIndex.h"

namespace vardel {

using namespace geometry;

static std::vector<BoxIndex::Thing> thingsOf(const ElementList &elements)
{
    std::vector<BoxIndex::Thing> things;
    for (const ElementPtr &element : elements)
        if (element->type() == ElementType::Line)
            things.push_back({element->boundingBox(), element->start(), element->end()});
        else
            things.push_back({element->boundingBox()});
    return things;
}

ElementIndex::ElementIndex(ElementList elements)
    : _elements(std::move(elements))
    , _boxes(thingsOf(_elements))
{
    // Runs from the back so that, when two elements share a uuid, the earlier one is written last
    // and is the one that find() returns.
    for (size_t i = _elements.size(); i-- > 0;)
        _places[_elements[i]->uuid] = i;
}

ElementList ElementIndex::at(const std::vector<size_t> &places) const
{
    ElementList found;
    for (size_t i : places)
        found.push_back(_elements[i]);
    return found;
}

ElementList ElementIndex::near(const Rect &reach) const
{
    return at(_boxes.find(reach));
}

ElementList ElementIndex::beside(Point start, Point end, float reach) const
{
    return at(_boxes.findBeside(start, end, reach));
}

ElementList ElementIndex::touching(Point point) const
{
    ElementList found = near(reachOf(point));
    // The box search only narrows the choice; this test of the ends decides.
    std::erase_if(found, [point](const ElementPtr &element) { return !element->isCloseToEndpoint(point); });
    return found;
}

ElementPtr ElementIndex::find(QUuid uuid) const
{
    const auto place = _places.find(uuid);
    return place == _places.end() ? nullptr : _elements[*place];
}

Rect reachOf(const Element &element, float distance)
{
    Rect reach = element.boundingBox();
    // The length adds a ten-thousandth of itself: 10000 units widen the distance by 1 before
    // doubling.
    reach.inflate(2 * (distance + 1e-4f * element.length()));
    return reach;
}

Rect reachOf(Point point, float distance)
{
    Rect reach(point, point);
    reach.inflate(2 * distance);
    return reach;
}

} // namespace vardel
