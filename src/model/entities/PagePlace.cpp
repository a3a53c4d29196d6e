/*
 * Notes the coordinates of a page's elements as a flat list of floats and can trade them for the
 * present ones. Construction records them, and a second swap undoes the first. The numbers carry
 * no label and are matched by position alone, so the collected elements must be visited in the
 * same order and yield the same count each time. The page is held by plain pointer and must
 * outlive this object.
 */
#include "model/entities/PagePlace.h"

#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "model/elements/ArcElement.h"
#include "model/elements/CapturedPointElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/TextElement.h"
#include "model/entities/DrawingEntity.h"

namespace vardel {

PagePlace::PagePlace(DrawingEntity &page)
    : _page(&page)
    , _rotation(page.rotation)
{
    add(page.elements);
    add({page.capturedPoints.begin(), page.capturedPoints.end()});
    // Six coordinates per element and at most two more by kind: a text takes 6 + 1 = 7, a drop-in
    // 6 + 2 = 8.
    _numbers.reserve(_elements.size() * 8);
    for (const ElementPtr &element : _elements)
        exchange(*element);
}

void PagePlace::add(const ElementList &elements)
{
    for (const ElementPtr &element : elements) {
        _elements.push_back(element);
        // The arcs of an ellipse follow from it.
        if (const ElementList *children = element->elements();
            children && element->type() != ElementType::Ellipse)
            add(*children);
    }
}

void PagePlace::swap()
{
    _next = 0;
    for (const ElementPtr &element : _elements)
        exchange(*element);
    std::swap(_page->rotation, _rotation);
}

// Notes the number at first, and later puts the noted one in its place.
void PagePlace::exchange(float &value)
{
    if (_next == _numbers.size())
        _numbers.push_back(value);
    else
        std::swap(value, _numbers[_next]);
    ++_next;
}

void PagePlace::exchange(Element &element)
{
    // Asked before the first exchange: after the last number of a swap _next equals the size as
    // well, and an ellipse at the end would pass for one being noted.
    const bool isNoting = _next == _numbers.size();
    Point start = element.start(), end = element.end(), origin = element.origin();
    for (Point *point : {&start, &end, &origin})
        exchange(point->x), exchange(point->y);
    element.setStart(start), element.setEnd(end), element.setOrigin(origin);

    const auto exchangeValue = [&](float value, auto set) {
        exchange(value);
        set(value);
    };
    if (auto *arc = as<ArcElement>(&element))
        exchangeValue(arc->radius(), [arc](float radius) { arc->setRadius(radius); });
    else if (auto *angle = as<AnnotationAngleMeasurementElement>(&element))
        exchangeValue(angle->radius(), [angle](float radius) { angle->setRadius(radius); });
    else if (auto *text = as<TextElement>(&element))
        exchange(text->angle);
    else if (auto *dropIn = as<DropInElement>(&element))
        exchange(dropIn->initialOriginSnapPoint.x), exchange(dropIn->initialOriginSnapPoint.y);
    else if (auto *ellipse = as<EllipseElement>(&element)) {
        exchangeValue(ellipse->angle(), [ellipse](float angle) { ellipse->setAngle(angle); });
        // Its arcs were not collected, so they are made anew once its points and angle are back.
        if (!isNoting)
            ellipse->createArcElements();
    }
}

} // namespace vardel
