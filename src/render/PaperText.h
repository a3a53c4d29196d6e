#pragma once

#include <QColor>
#include <QFont>
#include <QPainter>

namespace vardel {

// How texts on paper look. The size is the font's, in units of the paper.
struct PaperText {
    double size = 9;
    QFont::Weight weight = QFont::Normal;
    QColor color = Qt::black;

    QSizeF measure(const QString &text) const; // of all its lines
    // Stands with its upper left corner, its middle or another side at the point, and is turned about it
    // clockwise.
    void draw(
        QPainter &painter, QPointF at, const QString &text, Qt::Alignment alignment = Qt::AlignLeft,
        double radians = 0) const;
    QString fitted(const QString &text, double width) const; // what has no room becomes "…"
    QString wrapped(const QString &text, double width) const; // with line breaks where it needs them
};

} // namespace vardel
