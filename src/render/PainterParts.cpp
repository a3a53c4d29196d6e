#include "render/PainterParts.h"

#include <QPainter>
#include <QPainterPath>
#include <numbers>

namespace vardel {

// QPainter::drawArc() takes whole sixteenths of a degree: a flat arc would miss its corners by far.
void drawArc(QPainter &painter, const DisplayList::Arc &arc, const QTransform &map)
{
    constexpr double kLongestPart = std::numbers::pi / 2 + 1e-6; // a circle has four
    const int parts = std::max(1, int(std::ceil(std::abs(arc.sweep) / kLongestPart)));
    const double step = double(arc.sweep) / parts, reach = 4 * std::tan(step / 4) / 3;
    const auto at = [&](double angle, double along = 0) {
        const QPointF outward(std::cos(angle), std::sin(angle)), tangent(-outward.y(), outward.x());
        return map.map(QPointF(arc.center.x, arc.center.y) + arc.radius * (outward + along * tangent));
    };
    QPainterPath path(at(arc.startAngle));
    for (int part = 0; part < parts; ++part) {
        const double from = arc.startAngle + part * step, to = from + step;
        path.cubicTo(at(from, reach), at(to, -reach), at(to));
    }
    painter.strokePath(path, painter.pen());
}

} // namespace vardel
