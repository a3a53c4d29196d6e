/*
 * Edits one number from key presses, steps and picked values, and gives its text for a field and
 * for a keypad. _value holds the number, a length in centimetres, and _typed the text in the unit
 * shown; while _typed is null, the text is derived from _value. Keys and steps make a candidate
 * text, which fits checks and take turns into the new _value. setValue, setUnitType and a change
 * of the unit settings go through start instead, which drops the typed text and does not emit
 * typed.
 */
#include "ui/kit/KeypadModel.h"

#include "core/Geometry.h"
#include "core/TextOf.h"
#include "session/Services.h"
#include "session/settings/AppSettings.h"
#include "ui/Shell.h"

#include <QRegularExpression>

namespace vardel {

// Without zeros that say nothing: 12.50 is 12.5.
static QString plain(double value, int decimals)
{
    QString text = QString::number(value, 'f', decimals);
    // Without a point there are no idle zeros: 100 would be cut to 1.
    if (decimals > 0) {
        while (text.endsWith('0'))
            text.chop(1);
        if (text.endsWith('.'))
            text.chop(1);
    }
    // -0.04 with one decimal is "-0.0", which the loop cuts to "-0".
    return text == "-0" ? "0" : text;
}

// A stored length has lost digits, and so has its conversion: the shortest text that still stands for it is
// the one that was typed.
static QString shortest(double length, int decimals)
{
    for (int i = 0; i < decimals; ++i) {
        const QString text = QString::number(length, 'f', i);
        // The tolerance is relative, near the precision of a float: 12.3000002 is refused as "12",
        // 0.3 away, but accepted as "12.3".
        if (std::abs(text.toDouble() - length) <= 3e-7 * std::abs(length))
            return text;
    }
    return plain(length, decimals);
}

// On a keyboard one also types 30 1/4 or 30.1/4, and 2'6 or 2 1/2'.
static bool isFraction(const QString &text)
{
    return text.contains(' ') || text.contains('/') || text.contains('\'');
}

// Feet count twelve each: 2'6 is 12 * 2 + 6 = 30. In 30.1/4 the point parts the whole from the
// fraction, which gives 30.25. Until a denominator is there, only the whole counts, so "30 1/" is
// 30.
static double numberOf(const QString &text)
{
    if (const auto feet = text.indexOf('\''); feet >= 0)
        return 12 * numberOf(text.left(feet)) + numberOf(text.mid(feet + 1).trimmed());
    if (!isFraction(text))
        return text.toDouble();
    const auto blank = std::max(text.indexOf(' '), text.indexOf('.'));
    const double whole = text.left(std::max<qsizetype>(blank, 0)).toDouble();
    const double numerator = text.mid(blank + 1).section('/', 0, 0).toDouble(),
                 denominator = text.section('/', 1).toDouble();
    return denominator > 0 ? whole + numerator / denominator : whole;
}

KeypadModel::KeypadModel(QObject *parent)
    : QObject(parent)
{
    // Text typed in the old unit would mean another length in the new one, so it is dropped and
    // derived again.
    if (const Shell *shell = Shell::instance())
        connect(&shell->services.settings.general, &SettingsGroup::changed, this, [this](const QString &key) {
            if (_kind == Length && AppSettings::isUnitKey(key))
                start();
        });
}

Units KeypadModel::units() const
{
    const Shell *shell = Shell::instance();
    const Units chosen = shell ? shell->services.settings.units() : Units();
    return _unitType < 0 ? chosen : chosen.withType(_unitType);
}

// A value that comes back from where it is stored has lost digits; the text stays as it was typed.
void KeypadModel::setValue(double value)
{
    // Compared as floats, since a stored length may come back with only that precision; a restart
    // here would wipe the text while the user is typing.
    if (float(value) == float(_value))
        return;
    _value = value;
    start();
}

void KeypadModel::setUnitType(int unitType)
{
    if (unitType == _unitType)
        return;
    _unitType = unitType;
    start();
}

void KeypadModel::start()
{
    // Null, not "0": press then begins a new text, and typedText falls back to the value.
    _typed = {};
    emit changed();
}

QString KeypadModel::typedText() const
{
    return _typed.isNull()   ? plainText()
        : isFraction(_typed) ? plain(numberOf(_typed), mostDecimals())
                             : _typed;
}

QString KeypadModel::plainText() const
{
    if (_kind != Length)
        return plain(_value, mostDecimals());
    constexpr int kOfMillimeters = 2; // also where drawings show none: 12.5 is not 12
    const Units units = this->units();
    return shortest(
        units.toDisplay(float(_value)),
        units.type() == UnitType::Millimeters ? std::max(units.displayDecimals(), kOfMillimeters)
                                              : mostDecimals());
}

QString KeypadModel::valueText() const
{
    if (_kind != Length)
        return plainText() + (_kind == Angle ? "°" : "");
    const Units units = this->units();
    const QString text = units.type() == UnitType::Inches ? units.format(float(_value)) : plainText();
    return !_showsUnit ? text : text + (units.isImperial() ? "" : " ") + units.shortSuffix();
}

QString KeypadModel::text() const
{
    if (isInInches() && !isFraction(_typed))
        return toFractionByDenominator(typedText().toDouble(), units().fractionalDenominator());
    return (isFraction(_typed) ? _typed : typedText()) + (_kind == Angle ? "°" : "");
}

QString KeypadModel::unitText() const
{
    return _kind != Length ? QString() : isInInches() ? vardel::textOf("Keypad_Inches") : units().suffix();
}

int KeypadModel::mostDecimals() const
{
    static constexpr int usual[] = {1, 5, 2};
    // The table is indexed by Kind, so its order must be that of the enum.
    static_assert(std::size(usual) == Angle + 1);
    return _decimals < 0 ? usual[_kind] : _decimals;
}

bool KeypadModel::fits(const QString &text) const
{
    // An optional part in feet, then inches as a decimal or a mixed fraction. Since keys come one
    // by one, unfinished texts such as "30 1/" and "2'" must match too.
    static const QRegularExpression fraction("^((\\d{1,4}(\\.\\d*)?|(\\d{1,4}[ .])?\\d{1,3}/\\d{1,3}) ?' ?)?"
                                             "(\\d{0,3}\\.\\d{0,5}|(\\d{1,6}[ .])?(\\d{1,3}(/\\d{0,3})?)?)$");
    if (isFraction(text))
        return mostDecimals() > 0 && (isInInches() || !text.contains('\'')) && fraction.match(text).hasMatch()
            && (_highest <= 0 || numberOf(text) <= _highest);
    const int wholeDigits = _kind == Angle ? 3 : 6;
    const auto point = text.indexOf('.');
    return (point < 0 ? text.size() : point) <= wholeDigits
        && (point < 0 || (mostDecimals() > 0 && text.size() - point - 1 <= mostDecimals()))
        && (_highest <= 0 || text.toDouble() <= _highest);
}

void KeypadModel::press(const QString &key)
{
    // A lone 0 gives way to the next digit, so that 0 and 5 make 5 rather than 05; before a point
    // it stays.
    const QString before = _typed == "0" && key != "." ? QString() : _typed;
    if (key == "." && before.contains('.'))
        return;
    QString text = before.isEmpty() && key == "." ? "0." : before + key;
    text.replace("'. ", "' "); // 2 ft. 6
    if (text.endsWith("''")) { // inches: only a fraction can follow
        // A second ' after 6' turns six feet into six inches: the text becomes "6 ", ready for a
        // fraction.
        text = text.chopped(2).trimmed();
        text += fits(text + ' ') ? " " : "";
    }
    static const QRegularExpression thousands("^\\d{1,3} \\d{3}$"); // 1 250 mm
    // Up to "1 25" the text is read as a whole with a numerator; the third digit after the blank
    // makes it 1250.
    if (!isInInches() && thousands.match(text).hasMatch())
        text.remove(' ');
    if (fits(text))
        take(text, false);
}

void KeypadModel::erase()
{
    if (isFraction(_typed))
        take(_typed.chopped(1), false);
    else
        take(plain(typedText().chopped(1).toDouble(), mostDecimals()), false);
}

void KeypadModel::clear()
{
    _isSubtracting = false;
    take("0", false);
}

void KeypadModel::step(double amount)
{
    const double value = typedText().toDouble() + (_isSubtracting ? -amount : amount);
    const QString text = plain(
        _kind == Angle ? geometry::normalizeAngleDegrees(value) : std::max(0.0, value), mostDecimals());
    // If nothing was typed yet, the text stays null, so the next key still replaces the stepped
    // value.
    if (fits(text))
        take(text, _typed.isNull());
}

void KeypadModel::pick(double value, int unitType)
{
    const bool isOtherUnit = unitType >= 0 && unitType != int(units().type());
    // The unit must be set before start, whose signal makes bindings read the text anew.
    if (isOtherUnit)
        _unitType = unitType;
    _value = value;
    start();
    if (isOtherUnit)
        emit unitPicked(unitType); // the owner may answer with the length that he still has
    // Tells the argument rather than _value, which an answer to unitPicked may have set back.
    emit typed(value);
}

void KeypadModel::take(const QString &text, bool isFresh)
{
    const double number = numberOf(text);
    // Both members are set before any signal, so a handler reads the new number together with its
    // text.
    _value = _kind == Length ? units().toInternal(float(number))
        : _kind == Angle     ? geometry::normalizeAngleDegrees(number)
                             : number;
    _typed = isFresh ? QString() : text;
    emit changed();
    emit typed(_value);
}

} // namespace vardel
