#pragma once

#include "model/elements/Element.h"

namespace vardel {

class DrawingEntity;

// Where everything on a page lies, as plain numbers: all that moving, turning and flipping the whole page
// changes. A backup of each element would take too long.
class PagePlace
{
public:
    PagePlace() = default;
    explicit PagePlace(DrawingEntity &page);

    void swap(); // puts the page back, and keeps where it lay until then

private:
    void add(const ElementList &elements);
    void exchange(float &value);
    void exchange(Element &element);

    DrawingEntity *_page = nullptr;
    ElementList _elements; // with what is in containers
    std::vector<float> _numbers;
    std::size_t _next = 0;
    double _rotation = 0;
};

} // namespace vardel
