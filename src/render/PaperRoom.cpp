#include "render/PaperRoom.h"

#include <cmath>

namespace vardel {

static constexpr double kSquare = 2, kLongest = 1e5; // points; nothing longer lies on a paper

static QPoint squareAt(QPointF point)
{
    return {int(std::floor(point.x() / kSquare)), int(std::floor(point.y() / kSquare))};
}

void PaperRoom::take(const QLineF &line)
{
    const double length = line.length();
    if (!(length < kLongest))
        return;
    const int steps = int(length / kSquare * 2) + 1;
    for (int i = 0; i <= steps; ++i)
        _taken.insert(squareAt(line.pointAt(double(i) / steps)));
}

void PaperRoom::take(const QRectF &text)
{
    for (double y = text.top(); y < text.bottom(); y += kSquare)
        take(QLineF(text.left(), y, text.right(), y));
}

bool PaperRoom::isFree(const QRectF &text) const
{
    const QPoint first = squareAt(text.topLeft()), last = squareAt(text.bottomRight());
    for (int y = first.y(); y <= last.y(); ++y)
        for (int x = first.x(); x <= last.x(); ++x)
            if (_taken.contains({x, y}))
                return false;
    return true;
}

} // namespace vardel
