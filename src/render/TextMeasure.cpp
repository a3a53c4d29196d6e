/*
 * Measures text of several lines: it is split at line breaks, the widest line gives the width and
 * the number of lines the height.
 */
#include "render/TextMeasure.h"

#include <QRegularExpression>

namespace vardel {

Rect measureText(const QString &text, float fontSize, const QString &fontName)
{
    constexpr int kMeasuredAt = 100; // pixels; small ones would be rounded
    QFont font(fontName.isEmpty() ? QString("Open Sans") : fontName);
    font.setPixelSize(kMeasuredAt);
    font.setWeight(QFont::DemiBold);
    const QSizeF size = sizeOf(linesOf(text), QFontMetricsF(font));
    const float scale = fontSize / kMeasuredAt;
    return Rect(float(size.width()) * scale, float(size.height()) * scale);
}

QStringList linesOf(const QString &text)
{
    // The pair comes first, or a Windows line break would count as two.
    static const QRegularExpression lineBreak("\r\n|\r|\n");
    return text.split(lineBreak);
}

QSizeF sizeOf(const QStringList &lines, const QFontMetricsF &metrics)
{
    double width = 0;
    for (const QString &line : lines)
        width = std::max(width, metrics.horizontalAdvance(line));
    return {width, metrics.height() * double(lines.size())};
}

} // namespace vardel
