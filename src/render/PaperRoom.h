#pragma once

#include <QLineF>
#include <QPoint>
#include <QRectF>
#include <QSet>

namespace vardel {

// Where on the paper something stands already, so that texts find free spots.
class PaperRoom
{
public:
    void take(const QLineF &line);
    void take(const QRectF &text);
    bool isFree(const QRectF &text) const;

private:
    QSet<QPoint> _taken; // small squares
};

} // namespace vardel
