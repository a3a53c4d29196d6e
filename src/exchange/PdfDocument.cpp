/*
 * Builds a PDF in memory, page by page. The first newPage starts the painter, so it must come
 * before any drawing, footers included; finish ends the painter and only then hands out the bytes.
 */
#include "exchange/PdfDocument.h"

#include "render/PaperText.h"

#include <stdexcept>

namespace vardel {

// The buffer is opened before the writer gets it, which needs _buffer to be declared ahead of
// _writer.
PdfDocument::PdfDocument(
    const QPageSize &size, QPageLayout::Orientation orientation, const QMarginsF &margins,
    const QString &title)
    : _writer((_buffer.open(QIODevice::WriteOnly), &_buffer))
{
    constexpr int kPointsPerInch = 72;
    _writer.setResolution(kPointsPerInch);
    _writer.setPageLayout(QPageLayout(size, orientation, margins, QPageLayout::Point));
    _writer.setCreator("Vardel");
    _writer.setTitle(title);
}

QPainter &PdfDocument::newPage()
{
    // Starting the painter opens the first page by itself; a new one is asked for only from the
    // second call on.
    if (!(_painter.isActive() ? _writer.newPage() : _painter.begin(&_writer)))
        throw std::runtime_error("The PDF could not be written");
    return _painter;
}

void PdfDocument::drawFooter(const QString &left, const QString &middle, const QString &right)
{
    constexpr double kHeight = 13, kInset = 5;
    const PaperText font{9, QFont::Normal, "#696969"};
    const double line = size().height() - kHeight, width = size().width();
    _painter.setPen(QPen(QColor("#DCDCDC"), 1));
    _painter.drawLine(QLineF(0, line, width, line));
    const QString name = font.fitted(middle, width / 3);
    // What is left beside the centred name: with a width of 600 and a name of 100, the left text
    // gets 250 - 15 = 235.
    const double room = (width - font.measure(name).width()) / 2 - 3 * kInset;
    font.draw(_painter, {kInset, line + 1}, font.fitted(left, room));
    font.draw(_painter, {width / 2, line + 1}, name, Qt::AlignHCenter);
    font.draw(_painter, {width - kInset, line + 1}, right, Qt::AlignRight);
}

QByteArray PdfDocument::finish()
{
    // Also fails when no page was ever begun.
    if (!_painter.end())
        throw std::runtime_error("The PDF could not be written");
    return _buffer.data();
}

} // namespace vardel
