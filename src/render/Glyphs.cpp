#include "render/Glyphs.h"

#include "render/TextMeasure.h"

#include <QCache>
#include <QFontMetricsF>
#include <QMutex>

namespace vardel {

QFont canvasFont(int pixels, QFont::Weight weight)
{
    QFont font("Open Sans");
    font.setPixelSize(pixels);
    font.setWeight(weight);
    return font;
}

static Glyphs layOut(const QString &text, int pixels, QFont::Weight weight)
{
    const QFont used = canvasFont(pixels, weight);
    const QFontMetricsF metrics(used);
    const QStringList lines = linesOf(text);
    Glyphs glyphs{{}, sizeOf(lines, metrics)};
    double y = (metrics.capHeight() + metrics.height() - glyphs.size.height()) / 2;
    for (const QString &line : lines) {
        glyphs.path.addText(-glyphs.size.width() / 2, y, used, line);
        y += metrics.height();
    }
    return glyphs;
}

static Glyphs copyOf(const Glyphs &glyphs) // Qt changes a path while it reads it: threads must not share one
{
    Glyphs copy{{}, glyphs.size};
    copy.path.addPath(glyphs.path);
    return copy;
}

// Laying out a text costs far more than filling its outline; the same few lengths return in every frame.
Glyphs glyphs(const QString &text, int pixels, QFont::Weight weight)
{
    constexpr qsizetype kMostBytes = 32 << 20;
    static QCache<std::pair<QString, int>, Glyphs> cache(kMostBytes);
    static QMutex mutex;
    const std::pair key(text, pixels * 1000 + int(weight));
    {
        const QMutexLocker lock(&mutex);
        if (const Glyphs *known = cache.object(key))
            return copyOf(*known);
    }
    Glyphs made = layOut(text, pixels, weight);
    const qsizetype bytes = made.path.elementCount() * qsizetype(sizeof(QPainterPath::Element)) + 500;
    const QMutexLocker lock(&mutex);
    cache.insert(key, new Glyphs(copyOf(made)), bytes);
    return made;
}

} // namespace vardel
