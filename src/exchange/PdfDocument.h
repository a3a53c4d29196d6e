#pragma once

#include <QBuffer>
#include <QPainter>
#include <QPdfWriter>

namespace vardel {

// A document in memory. Its painter counts in points from the upper left corner within the margins.
class PdfDocument
{
public:
    PdfDocument(
        const QPageSize &size, QPageLayout::Orientation orientation, const QMarginsF &margins,
        const QString &title);

    QPainter &newPage();
    bool hasPages() const { return _painter.isActive(); }
    QPainter &painter() { return _painter; }
    QSizeF size() const { return {double(_writer.width()), double(_writer.height())}; } // within the margins
    void drawFooter(const QString &left, const QString &middle, const QString &right);
    QByteArray finish(); // throws when it could not be written

private:
    QBuffer _buffer;
    QPdfWriter _writer;
    QPainter _painter;
};

} // namespace vardel
