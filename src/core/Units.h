#pragma once

#include <QString>

namespace vardel {

enum class UnitType { Inches, Centimeters, DecimalInches, Millimeters };

// How lengths, areas and angles are shown. Inside, lengths are centimetres, whatever is shown.
class Units
{
public:
    static constexpr float kInch = 2.54f, kFoot = 30.48f, kMillimeter = 0.1f;

    explicit Units(UnitType type = UnitType::Inches, int displayDecimals = 2, int fractionalDenominator = 16);
    static Units fromId(
        int id, int displayDecimals, int fractionalDenominator); // an unknown id: decimal inches

    Units withType(int id) const { return fromId(id, _displayDecimals, _fractionalDenominator); }
    UnitType type() const { return _type; }
    bool isImperial() const { return _type == UnitType::Inches || _type == UnitType::DecimalInches; }
    bool isMetric() const { return !isImperial(); }
    QString system() const; // "Imperial" or "Metric"
    QString typeName() const;
    QString suffix() const; // "inch", "cm", "mm"
    QString shortSuffix() const; // the inch mark, "cm", "mm"
    int displayDecimals() const { return _type == UnitType::Inches ? 3 : _displayDecimals; }
    int fractionalDenominator() const { return _fractionalDenominator; }

    float toDisplay(float centimeters) const;
    float toInternal(float displayed) const;

    QString format(float centimeters) const { return format(centimeters, displayDecimals()); }
    QString format(
        float centimeters, int decimals) const; // fractions and millimetres keep their own decimals
    QString formatDecimal(float centimeters, int decimals) const; // never a fraction
    QString formatWithUnit(float centimeters) const; // with the short suffix, as on the drawing
    QString formatWithUnit(float centimeters, int decimals, const QString &unit = {}) const;
    QString formatLinearWithUnit(
        float centimeters, int decimals, const QString &unit = {}) const; // feet, metres
    QString formatAreaWithUnit(float squareCentimeters, int decimals, const QString &unit = {}) const;
    QString formatAngle(double radians) const; // in degrees, 0 to 360

private:
    QString decimalText(double value, int decimals) const;

    UnitType _type;
    int _displayDecimals, _fractionalDenominator;
};

// "2 3/8" for 2.375; whole and half values are reduced.
QString toFractionByDenominator(double value, int denominator);

struct Fraction {
    int numerator = 0, denominator = 1;

    QString toString() const; // empty for nothing and for a whole
    // The simplest fraction within the accuracy, which is above 0 and below 1.
    static Fraction fromDouble(double value, double accuracy);
};

QString sensibleFloat(float value); // "31.75": two decimals, whatever the user's country
// "12 1/2" (31.75cm)" and "31.75cm" or "12 1/2"", whatever unit is chosen.
QString besideOriginal(float centimeters, int denominator);
QString inUnitSystem(float centimeters, bool metric, int denominator);

} // namespace vardel
