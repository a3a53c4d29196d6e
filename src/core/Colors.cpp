/*
 * Measures how well colours stand out from each other, picks or shifts colours until they can be
 * read, and parses hexadecimal texts. The choices all rest on contrast, which compares luminances
 * and ignores alpha.
 */
#include "core/Colors.h"

#include <cmath>
#include <optional>

namespace vardel {

static double luminance(const QColor &color)
{
    const auto linear
        = [](double part) { return part <= 0.04045 ? part / 12.92 : std::pow((part + 0.055) / 1.055, 2.4); };
    return 0.2126 * linear(color.redF()) + 0.7152 * linear(color.greenF()) + 0.0722 * linear(color.blueF());
}

double contrast(const QColor &a, const QColor &b)
{
    const auto [dark, bright] = std::minmax({luminance(a), luminance(b)});
    // White on black gives 1.05 / 0.05 = 21, equal colours give 1.
    return (bright + 0.05) / (dark + 0.05);
}

QColor readableOn(const QColor &ground)
{
    return contrast(ground, Qt::black) > contrast(ground, Qt::white) ? Qt::black : Qt::white;
}

QColor shownEdgeColor(const QColor &stored, bool dark)
{
    const QColor ground = dark ? QColor(0x1E262D) : QColor(Qt::white);
    const double enough = dark ? 4.5 : 3.5;
    const float step = dark ? 0.01f : -0.01f;
    float hue, saturation, lightness, alpha;
    stored.getHslF(&hue, &saturation, &lightness, &alpha);
    const bool grey = saturation == 0;
    // Greys are mirrored first, so black lines turn white on the dark ground instead of being
    // lightened step by step.
    if (dark && grey)
        lightness = 1 - lightness;

    QColor shown = dark && grey ? QColor::fromHslF(hue, saturation, lightness, alpha) : stored;
    // A colour that is readable already comes back as it is. The limit on lightness ends the loop
    // at white or black at the latest.
    while (contrast(shown, ground) < enough && (dark ? lightness < 1 : lightness > 0)) {
        lightness = std::clamp(lightness + step, 0.f, 1.f);
        shown = QColor::fromHslF(hue, saturation, lightness, alpha);
    }
    return shown;
}

static std::optional<QRgb> digitsOf(const QString &text)
{
    bool isNumber = false;
    const QRgb digits = (text.startsWith('#') ? text.mid(1) : text).toUInt(&isNumber, 16);
    return isNumber ? std::optional(digits) : std::nullopt;
}

QColor storedColor(const QString &text)
{
    return QColor(text.startsWith('#') ? text : '#' + text);
}

QColor colorFromArgb(const QString &text)
{
    const auto digits = digitsOf(text);
    // The length has to be checked: six digits such as FF0000 would otherwise pass as a colour
    // with alpha 0.
    return digits && text.size() == (text.startsWith('#') ? 9 : 8) ? QColor::fromRgba(*digits) : QColor();
}

QColor colorFromRgb(const QString &text)
{
    const QColor withAlpha = colorFromArgb(text);
    const auto digits = digitsOf(text);
    return withAlpha.isValid() ? withAlpha : digits ? QColor::fromRgb(*digits) : QColor(Qt::magenta);
}

} // namespace vardel
