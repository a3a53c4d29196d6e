#include "core/Segment.h"

#include <QString>

namespace vardel {

QString Segment::toString() const
{
    return QString("[Segment: A=%1 B=%2]").arg(a.toString(), b.toString());
}

} // namespace vardel
