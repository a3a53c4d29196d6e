/*
 * Drives a length field as a user would, through its on-screen keypad, the keyboard and the star
 * for favourites, then compares the text it shows with the value it holds. The value is in
 * centimetres whatever unit is shown, so 2 reads as "2 cm" or "20 mm". The fixture opens the
 * window and ties the field to a list of favourites that the tests also read and fill directly.
 * That list is stored in the designer settings under its key.
 */
#include "ui/PageWindow.h"

#include "ui/kit/Favorites.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

constexpr int kInches = int(UnitType::Inches), kCentimeters = int(UnitType::Centimeters),
              kMillimeters = int(UnitType::Millimeters);

// A field for a length, alone in its window
class NumberField : public testing::Test, protected PageWindow
{
protected:
    NumberField()
    {
        open("NumberField", {800, 700});
        field = ui().item("NumberField");
        field->setProperty("kind", 1);
        field->setProperty("favorites", QVariant::fromValue(&favorites));
        favorites.setProperty("key", "thickness");
        favorites.setProperty("form", Favorites::OwnUnits);
    }
    std::string text() const { return field->property("text").toString().toStdString(); }
    double value() const { return field->property("value").toDouble(); }
    void openKeypad()
    {
        // Returns void because ASSERT_TRUE can only leave a void function.
        ui().click(Ui::centre(field));
        ASSERT_TRUE(ui().item("keyEnter"));
    }
    void press(std::initializer_list<const char *> keys)
    {
        for (const char *key : keys)
            ui().click(key);
    }
    void closeKeypad()
    {
        ui().key(Qt::Key_Return);
        ASSERT_TRUE(ui().waitGone("keyEnter"));
    }

    Favorites favorites;
    QQuickItem *field;
};

} // namespace

TEST_F(NumberField, KeepsWhatNobodyTyped)
{
    settings.general.set("uomMode", kMillimeters);
    // This is 12.3456 mm, shown rounded as 12.35. Were the text read back on closing, the value
    // would become 1.235.
    field->setProperty("value", 1.23456);
    // The signal is looked up by name, since the field is known here only as a QQuickItem.
    QSignalSpy edits(field, SIGNAL(edited(double)));
    openKeypad();
    closeKeypad();
    EXPECT_EQ(text(), "12.35 mm");
    EXPECT_EQ(value(), 1.23456);
    EXPECT_EQ(edits.count(), 0);
}

TEST_F(NumberField, TakesFeetAndFractionsFromTheKeyboard)
{
    // Feet count twelve inches: 8 ft is 96, and 2´6 is 2 × 12 + 6 = 30. The escape takes exactly
    // four hex digits, so the 6 after it is a character of its own.
    for (const auto &[typed, shown] :
         {std::pair("25-1/2", "25 1/2\""), {"8 ft", "96\""}, {"2\u00b46", "30\""}}) {
        openKeypad();
        for (const QChar letter : QString(typed))
            if (letter == u'\u00b4') // waits for a letter to stand on, and has no text of its own
                QTest::sendKeyEvent(
                    QTest::Click, window.get(), Qt::Key_Dead_Acute, QString(), Qt::NoModifier);
            else
                ui().type(letter);
        closeKeypad();
        EXPECT_EQ(text(), shown) << typed;
    }
}

TEST_F(NumberField, HasAUnitOfItsOwnAndFavoritesInTheirs)
{
    field->setProperty("unitType", kCentimeters);
    field->setProperty("value", 2);
    EXPECT_EQ(text(), "2 cm");
    field->setProperty("unitType", kMillimeters);
    EXPECT_EQ(text(), "20 mm");
    openKeypad();
    // 30 is typed in millimetres, so the value becomes 3. For the count of 2 further down, the
    // second star must neither add a twin nor take the first away.
    press({"key3", "key0", "keypadStar", "keypadStar"});
    field->setProperty("unitType", kInches);
    // 30 mm is 1.181 inches or 18.9 sixteenths, shown as 19/16.
    EXPECT_EQ(text(), "1 3/16\"") << "the length stays, also while the keypad is open";
    closeKeypad();

    QSignalSpy units(field, SIGNAL(unitPicked(int)));
    openKeypad();
    press({"keypadStar"}); // the same length in inches is another favourite
    EXPECT_EQ(favorites.rows().size(), 2);
    // The first favourite was saved in millimetres, so picking it must also switch the field from
    // inches and announce that unit.
    press({"favorite0"});
    EXPECT_TRUE(ui().waitGone("keyEnter"));
    EXPECT_EQ(text(), "30 mm");
    EXPECT_FLOAT_EQ(float(value()), 3);
    ASSERT_EQ(units.count(), 1);
    EXPECT_EQ(units[0][0].toInt(), kMillimeters);
}

TEST_F(NumberField, FavoritesAreStoredInOrder)
{
    favorites.setProperty("form", Favorites::Sizes);
    favorites.addSize(60, 80);
    favorites.addSize(100, 50);
    // A size already there and one with a side of 0 add no row, which leaves two of the four.
    favorites.addSize(60, 80);
    favorites.addSize(0, 10);
    settings.general.set("uomMode", kCentimeters);
    QStringList texts;
    for (const QVariant &row : favorites.rows())
        texts << row.toMap()["text"].toString();
    EXPECT_EQ(texts.join(", ").toStdString(), "50 cm × 100 cm, 80 cm × 60 cm");
    favorites.remove(0);
    EXPECT_EQ(settings.designer.get<QVariantList>("thickness").size(), 1);

    favorites.setProperty("form", Favorites::Lengths);
    // Replaces the sizes under the same key. The -3 is hidden while negatives are off but stays
    // stored, and 2.54005 is close enough to 2.54 to count as the same length.
    settings.designer.set("thickness", QVariantList{-3, 2.54});
    favorites.addLength(2.54005);
    favorites.addLength(-2);
    EXPECT_EQ(favorites.rows().size(), 1) << "a negative one is not shown";
    favorites.setProperty("hasNegative", true);
    favorites.addLength(-2);
    favorites.addLength(0);
    EXPECT_EQ(settings.designer.getArray<float>("thickness"), QList<float>({-3, -2, 2.54f}));
}
