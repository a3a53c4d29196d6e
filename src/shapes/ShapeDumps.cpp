#include "shapes/ShapeDumps.h"

#include "core/Geometry.h"
#include "core/Logger.h"
#include "model/elements/ArcElement.h"

namespace vardel {

static constexpr const char *kCategory = "InternalError";

void dumpElement(const Element &element, int kinds)
{
    const auto *arc = as<ArcElement>(&element);
    if ((element.type() == ElementType::Line && !(kinds & kLogLines)) || (arc && !(kinds & kLogArcs)))
        return;
    QString text = QString("%1: es:%2, st:%3, %4:%5")
                       .arg(nameOf(element.type()))
                       .arg(element.edgeStyle)
                       .arg(element.start().toString(), arc ? "end" : "ed", element.end().toString());
    if (arc) {
        const double start = geometry::radiansToDegrees(arc->angleStart());
        const double end = geometry::radiansToDegrees(arc->angleEnd());
        text += QString(", angleSt:%1, angleEnd:%2, angleDiff:%3")
                    .arg(start, 0, 'f', 4)
                    .arg(end, 0, 'f', 4)
                    .arg(end - start, 0, 'f', 4);
    }
    logDebug(kCategory, text);
}

void dumpElements(const QString &title, const ElementList &elements, int kinds)
{
    logDebug(kCategory, title);
    for (const ElementPtr &element : elements)
        dumpElement(*element, kinds);
}

} // namespace vardel
