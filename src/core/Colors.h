#pragma once

#include <QColor>

namespace vardel {

// WCAG contrast of two opaque colours, from 1 to 21.
double contrast(const QColor &a, const QColor &b);
QColor readableOn(const QColor &ground); // black or white

// Edge styles are stored in colours that may vanish on the drawing. Answers the nearest lightness of the same
// hue that can be read: on white paper, or on the dark theme's stone.
QColor shownEdgeColor(const QColor &stored, bool dark);

// Colours of the data are hexadecimal digits, with or without "#" before them.
QColor storedColor(const QString &text); // six or eight, alpha first; anything else is invalid
QColor colorFromArgb(const QString &text); // eight digits, alpha first; anything else is invalid
QColor colorFromRgb(
    const QString &text); // six or eight; what is no colour is a magenta that nobody overlooks

} // namespace vardel
