/*
 * Types into a KeypadModel without any window and checks what it keeps, shows and tells. type()
 * turns a string into key presses and returns the text that results, so a case is a string of keys
 * and the text expected. The value is in centimetres whatever the unit, and the tests store it as
 * a float to see that the digits typed come back.
 */
#include "ui/kit/KeypadModel.h"

#include <QLocale>
#include <QVariant>
#include <gtest/gtest.h>

using namespace vardel;

namespace {

// Presses one key for each letter: "<" erases, "C" clears, "+" and "-" step by a half.
std::string type(KeypadModel &keypad, const char *keys)
{
    for (const char key : QByteArray(keys)) {
        // step() gets 0.5 for both signs, so the direction comes from this property alone; it is
        // set anew for each key, or a minus would last.
        keypad.setProperty("isSubtracting", key == '-');
        if (key == '<')
            keypad.erase();
        else if (key == 'C')
            keypad.clear();
        else if (key == '+' || key == '-')
            keypad.step(0.5);
        else
            keypad.press(QString(key));
    }
    return keypad.typedText().toStdString();
}

} // namespace

TEST(Keypad, RefusesWhatIsTooLongOrTooHigh)
{
    struct Case {
        KeypadModel::Kind kind;
        const char *keys, *typed;
        // 0 sets no limit, as the cases without one show.
        double highest = 0;
    };
    for (const auto &[kind, keys, typed, highest] : {
             // A key that does not fit is ignored and the rest stays: after 10 a 5 would make 105,
             // above 100, so 10 is left. Feet count twelve inches, so 8' 6 1/2 is 96 + 6.5 =
             // 102.5. A step down from 0.25 stops at 0, but an angle goes round from 0 to 359.5.
             // Four erasures take " 1/4" off 30 1/4, and the 5 then makes 305.
             Case{KeypadModel::Length, "05", "5"},
             Case{KeypadModel::Length, ".5.5", "0.55"},
             Case{KeypadModel::Length, "1234567", "123456"},
             Case{KeypadModel::Length, "1.123456", "1.12345"},
             Case{KeypadModel::Length, "12.5<", "12"},
             Case{KeypadModel::Length, "7<<3", "3"},
             Case{KeypadModel::Length, "0.50<", "0.5"},
             Case{KeypadModel::Length, "25+", "25.5"},
             Case{KeypadModel::Length, ".25-", "0"},
             Case{KeypadModel::Length, "25C4", "4"},
             Case{KeypadModel::Length, "30 1/4", "30.25"},
             Case{KeypadModel::Length, "3/4", "0.75"},
             Case{KeypadModel::Length, "30  .1//16", "30.0625"},
             Case{KeypadModel::Length, "1/0", "0"},
             Case{KeypadModel::Length, "30 1/4<<<<5", "305"},
             Case{KeypadModel::Length, "2 1/2+", "3"},
             Case{KeypadModel::Length, "2'1", "25"},
             Case{KeypadModel::Length, "8' 6 1/2", "102.5"},
             Case{KeypadModel::Length, "25 1/2''", "25.5"},
             Case{KeypadModel::Length, "25.5 ''", "25.5"},
             Case{KeypadModel::Length, "25''1/2", "25.5"},
             Case{KeypadModel::Length, "2'6''", "30"},
             Case{KeypadModel::Length, "2''1.5", "2"}, // not 21.5
             Case{KeypadModel::Length, "1 '6", "18"},
             Case{KeypadModel::Length, "2 '. 6 .", "30"}, // 2 ft. 6 in.
             Case{KeypadModel::Length, "2 1/2'3", "33"},
             Case{KeypadModel::Length, "25.1/2", "25.5"},
             Case{KeypadModel::Length, "2.5'<<", "2"},
             Case{KeypadModel::Number, "12 1/2", "12.5"},
             Case{KeypadModel::Number, "1 250", "1250"},
             Case{KeypadModel::Number, "12.34", "12.3"},
             Case{KeypadModel::Number, "100", "100", 100},
             Case{KeypadModel::Number, "105", "10", 100},
             Case{KeypadModel::Angle, "1234", "123"},
             Case{KeypadModel::Angle, "12.345", "12.34"},
             Case{KeypadModel::Angle, "22 1/2", "22.5"},
             Case{KeypadModel::Angle, "0-", "359.5"},
         }) {
        KeypadModel keypad;
        keypad.setProperty("kind", int(kind));
        keypad.setProperty("highest", highest);
        keypad.setValue(88); // the first key replaces it
        EXPECT_EQ(type(keypad, keys), typed) << keys;
    }
}

TEST(Keypad, ShowsLengthsAsFractionsAndKeepsTheirDigits)
{
    KeypadModel keypad;
    keypad.setProperty("kind", int(KeypadModel::Length));
    double told = 0;
    QObject::connect(&keypad, &KeypadModel::typed, [&](double value) { told = value; });
    type(keypad, "120.5");
    EXPECT_EQ(keypad.text(), "120 1/2");
    EXPECT_NEAR(told, 306.07, 1e-4);
    type(keypad, "C120 1/2");
    EXPECT_EQ(keypad.text(), "120 1/2");
    EXPECT_NEAR(told, 306.07, 1e-4);
    // 306.07 cm is 120.5 inches, but a float holds it only nearly. start() offers the stored
    // number for editing: the next key replaces it, and the keys after that add to it.
    keypad.setValue(float(told)); // comes back from where it was stored
    keypad.start();
    EXPECT_EQ(keypad.typedText(), "120.5") << "not 120.50001";
    type(keypad, "120.5");
    type(keypad, "3");
    EXPECT_EQ(keypad.typedText(), "120.53") << "typing goes on";

    told = 0;
    // 120.53 inches are 306.1462 cm, or 3061.46 mm. The next key begins a new number here too.
    keypad.setProperty("unitType", int(UnitType::Millimeters));
    EXPECT_EQ(keypad.typedText(), "3061.46") << "another unit leaves the length as it is";
    type(keypad, "25 1/2");
    EXPECT_NEAR(told, 2.55, 1e-4) << "not 2512 mm";
    // The space parts thousands here, as no fraction follows: 1250.5 mm is 125.05 cm.
    type(keypad, "C1 250.5");
    EXPECT_NEAR(told, 125.05, 1e-4) << "thousands may stand apart";
    told = 0;
    // Shown in millimetres the length is rounded to 12.35, but opening it for editing tells
    // nothing and keeps the exact value.
    keypad.setValue(1.23456);
    keypad.start();
    EXPECT_EQ(keypad.typedText(), "12.35");
    EXPECT_EQ(told, 0);
    EXPECT_EQ(keypad.value(), 1.23456);
}

TEST(Keypad, ShowsAgainWhatWasTypedInEveryLanguage)
{
    const QLocale before;
    // German writes a decimal comma, yet the point typed must come back as a point. The default
    // holds for the whole process, so it is put back at the end.
    QLocale::setDefault(QLocale(QLocale::German));
    for (const auto &[unitType, keys, text] : {
             std::tuple(UnitType::Centimeters, "12.5", "12.5 cm"),
             {UnitType::Centimeters, "1234.56", "1234.56 cm"},
             {UnitType::DecimalInches, "120.55", "120.55\""},
             {UnitType::DecimalInches, "0.00001", "0.00001\""},
             {UnitType::Inches, "7.125", "7 1/8\""},
         }) {
        KeypadModel keypad, shown;
        for (KeypadModel *each : {&keypad, &shown}) {
            each->setProperty("kind", int(KeypadModel::Length));
            each->setUnitType(int(unitType));
        }
        type(keypad, keys);
        shown.setValue(float(keypad.value())); // as it is stored
        EXPECT_EQ(shown.typedText(), keys);
        EXPECT_EQ(shown.valueText(), text);
    }
    QLocale::setDefault(before);
}
