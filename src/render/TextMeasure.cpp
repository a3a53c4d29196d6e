#include "render/TextMeasure.h"

#include <QFontMetricsF>

namespace vardel {

Rect measureText(const QString &text, float fontSize, const QString &fontName)
{
    constexpr int kMeasuredAt = 100; // pixels; small ones would be rounded
    QFont font(fontName.isEmpty() ? QString("Open Sans") : fontName);
    font.setPixelSize(kMeasuredAt);
    font.setWeight(QFont::DemiBold);
    const QFontMetricsF metrics(font);
    const float scale = fontSize / kMeasuredAt;
    return Rect(float(metrics.horizontalAdvance(text)) * scale, float(metrics.height()) * scale);
}

} // namespace vardel
