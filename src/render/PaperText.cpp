/*
 * Measures, draws, shortens and wraps texts. Measuring and drawing share the same font at one
 * fixed pixel size and scale the result, so what was measured is what gets drawn. fitted() and
 * wrapped() rest on measure() and on the search in countFitting().
 */
#include "render/PaperText.h"

#include "render/TextMeasure.h"

#include <QFontMetricsF>
#include <algorithm>

namespace vardel {

namespace {

constexpr int kMeasuredAt = 100; // pixels; small fonts would be rounded to whole ones

bool needsShaping(const QString &text) // such as Hebrew, Arabic or Hindi
{
    return std::ranges::any_of(text, [](QChar c) { return c.unicode() >= 0x590 && c.unicode() < 0x1e00; });
}

QFont fontOf(QFont::Weight weight, const QString &text) // letters keep their proportions at any size
{
    QFont font("Open Sans");
    font.setPixelSize(kMeasuredAt);
    font.setWeight(weight);
    font.setHintingPreference(QFont::PreferNoHinting);
    if (!needsShaping(text))
        font.setStyleStrategy(QFont::PreferNoShaping); // no ligatures that a search would miss
    font.setKerning(false);
    return font;
}

} // namespace

QSizeF PaperText::measure(const QString &text) const
{
    return sizeOf(linesOf(text), QFontMetricsF(fontOf(weight, text))) * size / kMeasuredAt;
}

void PaperText::draw(
    QPainter &painter, QPointF at, const QString &text, Qt::Alignment alignment, double radians) const
{
    const QFont font = fontOf(weight, text);
    const QFontMetricsF metrics(font);
    const QStringList lines = linesOf(text);
    painter.save();
    painter.translate(at);
    painter.rotate(radians * 180 / M_PI);
    // From here on lengths are in pixels of the measuring font; a size of 8.5 scales them by
    // 0.085.
    painter.scale(size / kMeasuredAt, size / kMeasuredAt);
    painter.setFont(font);
    painter.setPen(color);
    const double height = metrics.height() * double(lines.size());
    // Texts are placed by their baseline, hence the ascent. Two centred lines with a height of 120
    // and an ascent of 90 get theirs at -30 and 90.
    double y = metrics.ascent();
    if (alignment & Qt::AlignVCenter)
        y -= height / 2;
    else if (alignment & Qt::AlignBottom)
        y -= height;
    for (const QString &line : lines) {
        const double width = metrics.horizontalAdvance(line);
        const double x = alignment & Qt::AlignHCenter ? -width / 2 : alignment & Qt::AlignRight ? -width : 0;
        painter.drawText(QPointF(x, y), line);
        y += metrics.height();
    }
    painter.restore();
}

// How many of the letters have room
static qsizetype countFitting(const PaperText &font, const QString &text, double width)
{
    // The first number always fits, the second never does. With 10 letters and room for 7 they go
    // from 0 and 11 over 5 and 11, 5 and 8, 6 and 8 to 7 and 8.
    qsizetype fitting = 0, tooMany = text.size() + 1;
    while (tooMany - fitting > 1) {
        const qsizetype half = (fitting + tooMany) / 2;
        (font.measure(text.left(half)).width() <= width ? fitting : tooMany) = half;
    }
    return fitting;
}

QString PaperText::fitted(const QString &text, double width) const
{
    static const QString more = QStringLiteral("\u2026");
    if (measure(text).width() <= width)
        return text;
    // When not even the dots have room the result is empty; when no letter fits beside them they
    // stand alone.
    const double room = width - measure(more).width();
    return room > 0 ? text.left(countFitting(*this, text, room)).trimmed() + more : QString();
}

QString PaperText::wrapped(const QString &text, double width) const
{
    QStringList lines;
    for (const QString &paragraph : linesOf(text)) {
        QString line; // missing until a word comes, so that blanks before the first one indent it
        for (QString word : paragraph.split(' ')) {
            const QString longer = line.isNull() ? word : line + ' ' + word;
            if (measure(longer).width() <= width) {
                line = longer;
                continue;
            }
            if (!line.trimmed().isEmpty())
                lines << line;
            // Cuts a word that is wider than a whole line: 25 letters with room for 10 give two
            // full lines, and 5 letters begin the next. If not one letter fits, the word stays
            // whole, as the loop would otherwise never end.
            for (qsizetype part = countFitting(*this, word, width); part < word.size() && part > 0;
                 part = countFitting(*this, word, width)) {
                lines << word.left(part);
                word.remove(0, part);
            }
            line = word;
        }
        // Also keeps empty paragraphs as empty lines.
        lines << line;
    }
    return lines.join('\n');
}

} // namespace vardel
