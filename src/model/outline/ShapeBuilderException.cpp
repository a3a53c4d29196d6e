/*
 * Gathers both ends of each line and arc in a list, an arc's end before its start, and passes over
 * elements of other types.
 */
#include "model/outline/ShapeBuilderException.h"

namespace vardel {

Points buildPointListForErrorMessages(const ElementList &elements)
{
    Points points;
    for (const ElementPtr &element : elements) {
        if (element->type() == ElementType::Line)
            points.insert(points.end(), {element->start(), element->end()});
        else if (element->type() == ElementType::Arc)
            points.insert(points.end(), {element->end(), element->start()});
    }
    return points;
}

} // namespace vardel
