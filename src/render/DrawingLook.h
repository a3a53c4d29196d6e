#pragma once

#include "render/DisplayList.h"

#include <QColor>
#include <QHash>
#include <QPen>

namespace vardel {

class EdgeStyleSetEntity;

// Colours, widths and dashes of a drawing in one theme. Immutable once made: painters on several threads
// share it.
class DrawingLook
{
public:
    DrawingLook() = default;
    DrawingLook(const EdgeStyleSetEntity &styles, bool dark);

    bool knows(int edgeStyle) const { return _edges.contains(edgeStyle); }
    QPen pen(int edgeStyle, DrawingStyle style) const; // widths are pixels, whatever the zoom

    QColor ground, stone, slab, ink, ink2, accent, fill, inkFill, soft, warn, err, reference;
    QList<QColor> seamedTops; // by their numbers, again and again

private:
    struct Edge {
        QColor color;
        QList<qreal> dashes; // empty: solid
        float width = 3;
    };
    QHash<int, Edge> _edges;
};

} // namespace vardel
