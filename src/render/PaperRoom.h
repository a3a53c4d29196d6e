#pragma once

#include <QLineF>
#include <QPoint>
#include <QSet>
#include <QSizeF>
#include <array>

namespace vardel {

// A text of that size, turned about its middle
struct PaperBox {
    PaperBox(QPointF center, QSizeF size, double radians = 0);
    std::array<QPointF, 4> corners;
};

// Where on the paper something stands already, so that texts find free spots.
class PaperRoom
{
public:
    void take(const QLineF &line);
    void take(const PaperBox &text);
    bool isFree(const PaperBox &text) const;
    bool isFree(const QLineF &line) const; // what it only crosses does not count

private:
    QSet<QPoint> _taken; // small squares
};

} // namespace vardel
