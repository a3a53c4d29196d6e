#pragma once

#include <QFont>
#include <QPainterPath>
#include <QSizeF>

namespace vardel {

// The outline of a text on the canvas
struct Glyphs {
    QPainterPath path; // centred on the origin
    QSizeF size;
};

QFont canvasFont(int pixels, QFont::Weight weight);
Glyphs glyphs(const QString &text, int pixels, QFont::Weight weight); // from any thread

} // namespace vardel
