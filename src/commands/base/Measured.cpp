/*
 * Resolves a hit to one line element that can be measured, and builds the annotation that shows a
 * length, with start, end and origin set before its geometry is finalized.
 */
#include "commands/base/Measured.h"

#include "core/Geometry.h"
#include "model/elements/AnnotationLineMeasurementElement.h"
#include "model/elements/LineElement.h"
#include "model/elements/SeamLineElement.h"

namespace vardel {

ElementPtr measuredLine(const HitResult &hit, Point at)
{
    // A seam wraps its lines, so the one closest to the point is handed out.
    if (const auto *seam = as<SeamLineElement>(hit.element)) {
        LineElement *line = seam->findClosestLineElementFromPoint(at);
        return line ? line->shared_from_this() : nullptr;
    }
    return as<LineElement>(hit.element) ? hit.element : nullptr;
}

ElementPtr pinnedLength(Point start, Point end)
{
    const auto length = std::make_shared<AnnotationLineMeasurementElement>();
    length->setStart(start);
    length->setEnd(end);
    length->setOrigin(geometry::midPoint(start, end));
    length->finalizeGeometry();
    return length;
}

} // namespace vardel
