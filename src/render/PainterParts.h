/*
 * Maps points and arcs to paper, normalizes vectors and sets the opacity of colours.
 */
#pragma once

#include "render/DisplayList.h"

#include <QColor>
#include <QTransform>
#include <cmath>

class QPainter;

namespace vardel {

// What the painters of display lists share

inline QPointF point(const QTransform &map, Point p)
{
    return map.map(QPointF(p.x, p.y));
}

inline QPointF unit(QPointF vector)
{
    const double length = std::hypot(vector.x(), vector.y());
    // Points that coincide have no direction and give a null vector, not a division by zero.
    return length > 0 ? vector / length : QPointF();
}

inline QColor tint(QColor color, float alpha)
{
    color.setAlphaF(alpha);
    return color;
}

void drawArc(QPainter &painter, const DisplayList::Arc &arc, const QTransform &map);

} // namespace vardel
