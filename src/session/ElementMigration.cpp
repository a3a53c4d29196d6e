#include "session/ElementMigration.h"

#include "core/Geometry.h"
#include "model/elements/LineElement.h"

namespace vardel {

void orderLineStartEndPoints(const ElementList &elements)
{
    for (const ElementPtr &element : elements) {
        if (!element->isValid())
            continue;
        if (const ElementList *children = element->elements()) {
            orderLineStartEndPoints(*children);
        } else if (element->type() == ElementType::Line) {
            const Point start = element->start(), end = element->end();
            const int order = geometry::compareFloatNumbers(start.x, end.x);
            if (order > 0 || (order == 0 && geometry::compareFloatNumbers(start.y, end.y) < 0)) {
                element->setStart(end);
                element->setEnd(start);
            }
        }
    }
}

} // namespace vardel
