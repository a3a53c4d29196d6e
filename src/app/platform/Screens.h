#pragma once

#include <QSize>

namespace vardel {

// GNOME tells the sizes of screens in pixels unless it has fractional scales, and Qt before 6.5 takes them
// for points: a tablet at 200 % seems to have twice its width and height. To be called after each start of
// Qt.
void correctScreens();

// By how much things shrink so that all controls fit on a small screen where they are shown large. That is
// the same for a tablet that is held upright: it is turned level later, and its panels stay above and beside.
double scaleThatFits(QSize screen, QSize panels, double shown);

} // namespace vardel
