/*
 * Writes a segment as text from those of its two ends.
 */
#include "core/Segment.h"

namespace vardel {

QString Segment::toString() const
{
    return QString("[Segment: A=%1 B=%2]").arg(a.toString(), b.toString());
}

} // namespace vardel
