#include "render/PainterParts.h"

#include <QPainter>
#include <numbers>

namespace vardel {

void drawArc(QPainter &painter, const DisplayList::Arc &arc, const QTransform &map)
{
    constexpr double kSixteenths = 16 * 180 / std::numbers::pi;
    const double radius = std::hypot(map.m11(), map.m12()) * arc.radius;
    const QPointF center = point(map, arc.center);
    // A turned view turns its arcs; Qt counts counter-clockwise on a canvas whose y grows downwards.
    const double turn = std::atan2(-map.m12(), map.m11());
    painter.drawArc(
        QRectF(center.x() - radius, center.y() - radius, 2 * radius, 2 * radius),
        int(std::lround((arc.startAngle + turn) * kSixteenths)), int(std::lround(arc.sweep * kSixteenths)));
}

} // namespace vardel
