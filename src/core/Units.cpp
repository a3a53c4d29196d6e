/*
 * Converts between centimetres and the chosen unit and writes lengths, areas and angles as text.
 * Lengths go through toDisplay and then become either a fraction or a decimal number; running
 * lengths and areas start from metres with factors of their own. Decimal texts follow the user's
 * locale, while the functions at the end ignore both locale and chosen unit.
 */
#include "core/Units.h"

#include "core/Geometry.h"
#include "core/Logger.h"

#include <QLocale>

namespace vardel {

Units::Units(UnitType type, int displayDecimals, int fractionalDenominator)
    : _type(type)
    , _displayDecimals(displayDecimals)
    , _fractionalDenominator(fractionalDenominator)
{
}

Units Units::fromId(int id, int displayDecimals, int fractionalDenominator)
{
    // An id is a position in UnitType, so reordering the enum changes what existing ids mean, and
    // Millimeters must stay last for this check.
    if (id < 0 || id > int(UnitType::Millimeters)) {
        logCritical("InternalError", QString("Unknown Unit of Measurement %1 defaulting to inches").arg(id));
        id = int(UnitType::DecimalInches);
    }
    return Units(UnitType(id), displayDecimals, fractionalDenominator);
}

QString Units::system() const
{
    return isImperial() ? "Imperial" : "Metric";
}

QString Units::typeName() const
{
    static constexpr const char *names[] = {"FractionInches", "Centimeters", "DecimalInches", "Millimeters"};
    // Guards the number of names only; their order must be kept equal to the enum's by hand.
    static_assert(std::size(names) == int(UnitType::Millimeters) + 1);
    return names[int(_type)];
}

QString Units::suffix() const
{
    return isImperial() ? "inch" : shortSuffix();
}

QString Units::shortSuffix() const
{
    return isImperial() ? "\"" : _type == UnitType::Millimeters ? "mm" : "cm";
}

float Units::toDisplay(float centimeters) const
{
    // 25.4 becomes 10 in inches and 254 in millimetres; toInternal multiplies by the same factors.
    return isImperial()                  ? centimeters / kInch
        : _type == UnitType::Millimeters ? centimeters / kMillimeter
                                         : centimeters;
}

float Units::toInternal(float displayed) const
{
    return isImperial()                  ? displayed * kInch
        : _type == UnitType::Millimeters ? displayed * kMillimeter
                                         : displayed;
}

QString Units::decimalText(double value, int decimals) const
{
    QLocale locale;
    locale.setNumberOptions(QLocale::OmitGroupSeparator);
    // Adding 0.0 turns a negative zero into a plain one, so a tiny negative length does not show
    // as "-0.00".
    return locale.toString(geometry::roundToEven(value, decimals) + 0.0, 'f', decimals);
}

QString Units::format(float centimeters, int decimals) const
{
    if (_type == UnitType::Inches)
        return toFractionByDenominator(toDisplay(centimeters), _fractionalDenominator);
    return decimalText(toDisplay(centimeters), _type == UnitType::Millimeters ? _displayDecimals : decimals);
}

QString Units::formatDecimal(float centimeters, int decimals) const
{
    return decimalText(toDisplay(centimeters), _type == UnitType::Millimeters ? _displayDecimals : decimals);
}

QString Units::formatWithUnit(float centimeters) const
{
    return formatWithUnit(centimeters, displayDecimals(), shortSuffix());
}

QString Units::formatWithUnit(float centimeters, int decimals, const QString &unit) const
{
    // Only a null unit is replaced by the suffix; one that is empty but not null is kept. Imperial
    // texts get no space, so that the inch mark follows the number directly.
    return format(centimeters, decimals) + (isImperial() ? "" : " ") + (unit.isNull() ? suffix() : unit);
}

QString Units::formatLinearWithUnit(float centimeters, int decimals, const QString &unit) const
{
    // 304.8 cm are 3.048 m, or 10 feet.
    const float meters = centimeters / 100;
    return isImperial() ? decimalText(meters * 3.28084f, decimals) + ' ' + (unit.isNull() ? "lf" : unit)
                        : decimalText(meters, decimals) + ' ' + (unit.isNull() ? "lm" : unit);
}

QString Units::formatAreaWithUnit(float squareCentimeters, int decimals, const QString &unit) const
{
    // A square metre has 10000 square centimetres; 20000 show as 2 sq m or 21.528 sq ft before
    // rounding.
    const float squareMeters = squareCentimeters / 10000;
    return isImperial()
        ? decimalText(squareMeters * 10.764f, decimals) + ' ' + (unit.isNull() ? "sq ft" : unit)
        : decimalText(squareMeters, decimals) + ' ' + (unit.isNull() ? "sq m" : unit);
}

QString Units::formatAngle(double radians) const
{
    // fmod keeps the sign, so -90 stays -90 and is lifted to 270 below. Rounding comes after that,
    // so 359.999 shows as 360.
    double degrees = std::fmod(geometry::radiansToDegrees(radians), 360);
    if (degrees < 0)
        degrees += 360;
    const int decimals = std::clamp(displayDecimals(), 1, 2); // half a degree is 2 cm at the end of a wall
    // The format 'g' drops trailing zeros, so a right angle reads 90; six digits are enough for
    // three before the point and two after it.
    return QLocale().toString(geometry::roundToEven(degrees, decimals), 'g', 6) + QChar(0xB0);
}

QString toFractionByDenominator(double value, int denominator)
{
    // NaN and infinity cannot be converted to the integers below.
    if (!std::isfinite(value))
        return QString::number(value);
    qint64 d = denominator > 0 ? denominator : 16;
    const double magnitude = std::abs(value);
    const qint64 whole = qint64(magnitude);
    // Rounding may fill up the whole fraction: 2.99 in sixteenths gives n = 16, which is halved to
    // 1/1 and added to the whole as 3.
    qint64 n = std::llround((magnitude - double(whole)) * double(d));
    // Halving reduces fully only if the denominator is a power of two: 2.375 gives 6/16, then 3/8.
    // With n = 0 such a denominator falls to 1, which marks a whole number.
    while (n % 2 == 0 && d % 2 == 0)
        n /= 2, d /= 2;
    const QString sign = value < 0 ? "-" : "";
    // What rounds to zero loses its sign: -0.01 in sixteenths reads "0".
    if (d <= 1)
        return (whole + n ? sign : "") + QString::number(whole + n);
    const QString fraction = QString::number(n) + '/' + QString::number(d); // large pages show thousands
    return sign + (whole ? QString::number(whole) + ' ' + fraction : fraction);
}

QString Fraction::toString() const
{
    return numerator == 0 || numerator == denominator ? QString("")
                                                      : QString("%1/%2").arg(numerator).arg(denominator);
}

// Searches between low and high, the part after the whole number give or take the accuracy. If
// that range reaches past 0 or 1, the nearby whole number is the answer: 2.995 within 0.01 gives
// 3/1.
Fraction Fraction::fromDouble(double value, double accuracy)
{
    const int sign = value < 0 ? -1 : 1;
    const double magnitude = std::abs(value);
    const int whole = int(magnitude);
    const double low = magnitude - whole - accuracy, high = magnitude - whole + accuracy;
    if (low < 0)
        return {sign * whole, 1};
    if (high > 1)
        return {sign * (whole + 1), 1};
    // Narrows two neighbours a/b and c/e from both sides until the one between them fits.
    int a = 0, b = 1, c = 1, e = int(1 / high);
    // For 2.375 within 0.01 the range is 0.365 to 0.385 and the neighbours are 0/1 and 1/2. The
    // first step makes the lower one 1/3, the second makes the upper one 2/5; then no step is
    // left, and 3/8 lies between them.
    for (;;) {
        // As many steps at once as keep a/b from passing low; none left means that the fraction
        // between the two has reached the range from below.
        if (const int steps = int((b * low - a) / (c - e * low)))
            a += steps * c, b += steps * e;
        else
            break;
        if (const int steps = int((c - e * high) / (b * high - a)))
            c += steps * a, e += steps * b;
        else
            break;
    }
    // The whole part goes into the numerator: 2 and 3/8 come back as 19/8.
    return {sign * (whole * (b + e) + a + c), b + e};
}

QString sensibleFloat(float value)
{
    // QString::number ignores the locale, unlike decimalText, so the separator is always a point.
    return QString::number(double(value), 'f', 2);
}

QString besideOriginal(float centimeters, int denominator)
{
    return QString("%1\" (%2cm)")
        .arg(toFractionByDenominator(centimeters / Units::kInch, denominator), sensibleFloat(centimeters));
}

QString inUnitSystem(float centimeters, bool metric, int denominator)
{
    return metric ? sensibleFloat(centimeters) + "cm"
                  : toFractionByDenominator(centimeters / Units::kInch, denominator) + '"';
}

} // namespace vardel
