#pragma once

#include <QElapsedTimer>
#include <QGuiApplication>
#include <QPointF>
#include <QStyleHints>

namespace vardel {

// Taps in a list that a tap can change, as one on a folder does: the rest of a double tap would hit whatever
// lies there now.
class ListTaps
{
public:
    void rowsChanged() { _sinceChange.start(); }
    bool isRest(QPointF at)
    {
        const int doubleTap = QGuiApplication::styleHints()->mouseDoubleClickInterval();
        const bool isNear = (at - std::exchange(_last, at)).manhattanLength() < 30;
        return isNear && _sinceChange.isValid() && _sinceChange.elapsed() < doubleTap;
    }

private:
    QElapsedTimer _sinceChange;
    QPointF _last{-100, -100};
};

} // namespace vardel
