/*
 * Checks how lengths, areas and angles become text. Lengths go in as centimeters and areas as
 * square centimeters whatever unit is shown, and angles as radians. Fractions by denominator are
 * rounded to it and then reduced.
 */
#include "core/Units.h"

#include <gtest/gtest.h>
#include <numbers>

using namespace vardel;

TEST(Units, FormatAsTheShopReadsThem)
{
    // 2.5146 cm are 0.99 inch, which rounds to a whole 1 with no fraction beside it.
    struct Case {
        UnitType unit;
        float centimeters;
        const char *text;
    } const cases[]
        = {{UnitType::Inches, 6.35f, "2 1/2\""},
           {UnitType::Inches, 0.3175f, "1/8\""},
           {UnitType::Inches, 2.5146f, "1\""},
           {UnitType::Inches, -3.175f, "-1 1/4\""},
           {UnitType::Inches, 0, "0\""},
           {UnitType::Centimeters, 12.345f, "12.35 cm"},
           {UnitType::DecimalInches, 5.08f, "2.00\""},
           {UnitType::Millimeters, 1.234f, "12.34 mm"}};
    for (const Case &c : cases)
        EXPECT_EQ(Units(c.unit).formatWithUnit(c.centimeters), c.text);
    EXPECT_EQ(Units(UnitType::Centimeters).formatAreaWithUnit(10000, 2), "1.00 sq m");
    EXPECT_EQ(Units(UnitType::DecimalInches).formatAreaWithUnit(10000, 2), "10.76 sq ft");
    EXPECT_EQ(Units::fromId(7, 2, 16).type(), UnitType::DecimalInches);
}

TEST(Units, AnglesTellWhatCountsAtTheEndOfAWall)
{
    // 90.49 keeps one decimal with whole millimeters and two with inches. Zeros at the end are
    // dropped, and a negative angle gains a full turn: -90 becomes 270.
    const Units millimeters(UnitType::Millimeters, 0), inches(UnitType::Inches),
        fine(UnitType::Centimeters, 3);
    for (const auto &[units, degrees, text] :
         {std::tuple(millimeters, 90.49, "90.5"), std::tuple(inches, 90.49, "90.49"),
          std::tuple(inches, 89.999, "90"), std::tuple(fine, 89.999, "90"), std::tuple(fine, -90., "270")})
        EXPECT_EQ(units.formatAngle(degrees / 180 * std::numbers::pi), text + QString(QChar(0xB0)));
}

TEST(Units, Fractions)
{
    EXPECT_EQ(toFractionByDenominator(2.99, 16), "3");
    EXPECT_EQ(toFractionByDenominator(0.6, 10), "3/5");
    // What rounds to zero must lose its minus sign too.
    EXPECT_EQ(toFractionByDenominator(-0.01, 16), "0");
    EXPECT_EQ(Fraction::fromDouble(0.333, 0.01).toString(), "1/3");
    EXPECT_EQ(Fraction::fromDouble(2, 0.01).numerator, 2);
    EXPECT_EQ(besideOriginal(31.75f, 16), "12 1/2\" (31.75cm)");
}
