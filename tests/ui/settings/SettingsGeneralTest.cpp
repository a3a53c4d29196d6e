/*
 * Checks on the general settings page how the unit and its number of decimals depend on each
 * other.
 */
#include "ui/PageWindow.h"

#include "core/Units.h"

using namespace vardel;

namespace {

class GeneralPage : public PageWindow
{
public:
    GeneralPage()
    {
        // Stored before the page opens, so the list starts at this unit and the arrow keys count
        // from it.
        settings.general.set("uomMode", int(UnitType::DecimalInches));
        open("SettingsGeneral", {760, 700});
    }
    // Without keys, Return takes the unit that is already chosen.
    void choose(std::initializer_list<Qt::Key> keys) // in the list of units
    {
        ui().click("uomMode");
        for (const Qt::Key key : keys)
            ui().key(key);
        ui().key(Qt::Key_Return);
    }
    std::pair<UnitType, int> shown() const
    {
        return {settings.units().type(), settings.general.get<int>("uoMDecimalPlaces")};
    }
};

} // namespace

// Decimal inches start with 0 decimals and keep them when chosen again, but have 2 when the choice
// comes back from millimeters.
TEST(SettingsGeneral, AnotherUnitBringsItsDecimalsAndTheSameOneKeepsThem)
{
    GeneralPage page;
    page.choose({});
    EXPECT_EQ(page.shown(), std::pair(UnitType::DecimalInches, 0)) << "as it was stored";
    page.choose({Qt::Key_Down});
    EXPECT_EQ(page.shown(), std::pair(UnitType::Centimeters, 1));
    page.choose({Qt::Key_Down});
    EXPECT_EQ(page.shown(), std::pair(UnitType::Millimeters, 0));
    page.choose({Qt::Key_Up, Qt::Key_Up});
    EXPECT_EQ(page.shown(), std::pair(UnitType::DecimalInches, 2));
    page.ui().click("tab3");
    EXPECT_EQ(page.shown(), std::pair(UnitType::DecimalInches, 3));
}
