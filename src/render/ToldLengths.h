#pragma once

#include <QMultiHash>
#include <QPoint>
#include <QString>

namespace vardel {

// The lengths that are written already. A narrow strip, such as a backsplash, tells that of its two long
// sides once.
class ToldLengths
{
public:
    explicit ToldLengths(double narrow)
        : _narrow(narrow)
    {
    }

    struct Side {
        QPointF middle, outward; // of length 1
        QString length;
    };
    void add(const Side &side) { _sides.insert({cellOf(side.middle), side.length}, side); }
    bool isToldAcross(const Side &side) const; // by the other side of the same strip

private:
    QPoint cellOf(QPointF point) const;

    const double _narrow;
    QMultiHash<std::pair<QPoint, QString>, Side> _sides;
};

} // namespace vardel
