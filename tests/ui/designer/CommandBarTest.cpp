/*
 * Runs the command bar in a real window over a probe command whose inputs cover lengths, angles,
 * toggles, sizes and texts. The tests tap and type in the window, then compare what the bar shows
 * with what the probe has stored. open() makes the session, the model and the window in this
 * order, as each is handed to the next, and the window has to go before the model.
 */
#include "ui/designer/CommandBarModel.h"

#include "core/Geometry.h"
#include "model/elements/LineElement.h"
#include "session/DrawingContext.h"
#include "session/JobContext.h"
#include "session/SessionContext.h"
#include "session/TemplatingCommand.h"
#include "storage/LoadedJob.h"
#include "ui/PageWindow.h"

using namespace vardel;

namespace {

// A command with nothing but settings, whose rows give the values that each test starts from.
// Lengths are in centimetres: 64.77 is 25 1/2 inches, and the favourites 2.54 and 25.4 are 1 and
// 10 inches.
class Probe : public TemplatingCommand
{
public:
    using TemplatingCommand::TemplatingCommand;
    static std::span<const SettingRow> settingRows()
    {
        static const SettingRow rows[] = {{"lineMode", 0},
                                          {"length", 64.77f},
                                          {"lengthImperialFavorites", QVariantList{2.54f, 25.4f}},
                                          {"angle", 0.f},
                                          {"snappingMode", true},
                                          {"fontSize", 7.f},
                                          {"text", "Dishwasher"},
                                          {"prefix", ""},
                                          {"current", 3},
                                          {"total", 10}};
        return rows;
    }
};

// The mask at the end has one bit for each value of lineMode, the lowest for 0. So 0b011 shows the
// length in modes 0 and 1, 0b001 the angle in mode 0, and 0b101 the toggle in modes 0 and 2.
constexpr CommandInputRow kInputs[]
    = {{CommandInputRow::Choice, "lineMode", 3},
       {CommandInputRow::Length, "length", 0, "", "lineMode", 0b011},
       {CommandInputRow::Angle, "angle", 0, "", "lineMode", 0b001},
       {CommandInputRow::Toggle, "snappingMode", 0, "", "lineMode", 0b101},
       {CommandInputRow::FontSize, "fontSize", 100},
       {CommandInputRow::Text, "text"},
       {CommandInputRow::Text, "prefix"}};
constexpr CommandRow kCommands[] = {commandRow<Probe>("Probe", CommandGroup::Draw, "line", kInputs)};

// The command bar while the probe runs.
class CommandBar : public PageWindow, public testing::Test
{
protected:
    // The base class owns the window and is destroyed after the members below, so leaving it to
    // the destructor would be too late.
    void TearDown() override { window.reset(); } // before the model that it shows
    void open(int width = 1500)
    {
        auto job = SessionContext::loadJob(company.store, add("Kitchen"));
        ASSERT_TRUE(job) << job.message.toStdString();
        // kCommands takes the place of the program's own table, so that "Probe" can be created by
        // name.
        session = SessionContext::open({company.store, settings, userSettings, kCommands}, std::move(*job));
        session->job->showDrawing(session->job->createBlankDrawing());
        model.setSession(session);
        probe = session->commands.createCommand("Probe", true);
        model.update();

        prepareEngine(engine);
        QQmlComponent component(&engine);
        component.setData(
            "import QtQuick; import Vardel.Ui; AppWindow { id: window; required property CommandBarModel "
            "model; "
            "visible: true; CommandBar { width: window.width; command: window.model; low: false } }",
            {});
        // The model is a required property, without which the component cannot be created.
        window.reset(qobject_cast<QQuickWindow *>(component.createWithInitialProperties(
            {{"model", QVariant::fromValue(&model)}, {"width", width}, {"height", 800}})));
        ASSERT_TRUE(window) << component.errorString().toStdString();
        shell.dialogs.setWindow(window.get());
        window->requestActivate();
        ASSERT_TRUE(QTest::qWaitForWindowActive(window.get(), kPatience));
    }
    void press(const char *keys)
    {
        // Each character is part of the name of a key: "12" taps key1 and then key2.
        for (const char key : QByteArray(keys))
            ui().tap(QString("key") + key);
    }
    float stored(const char *setting) { return probe->getSetting<float>(setting); }
    QString text(const char *name) { return ui().item(name)->property("text").toString(); }

    // Members are destroyed from the last to the first: the model lets go before the probe, and
    // the probe before the session.
    std::shared_ptr<SessionContext> session;
    std::shared_ptr<DesignCommand> probe;
    CommandBarModel model;
};

} // namespace

TEST_F(CommandBar, LengthsAreTypedAndKept)
{
    open();
    EXPECT_EQ(text("length"), "25 1/2\"");
    // On a busy machine the first tap may come before the window's first frame.
    for (int i = 0; i < 3 && !ui().has("keyEnter"); ++i) {
        ui().tap("length");
        ui().item("keyEnter", 5000);
    }
    ASSERT_TRUE(ui().has("keyEnter"));
    EXPECT_EQ(stored("length"), 64.77f) << "showing a length does not store it";
    press("120.25");
    ui().tap("step1/4"); // a key over it would take the tap
    // 120.25 and the quarter step give 120.5 inches, which times 2.54 is 306.07 centimetres.
    EXPECT_NEAR(stored("length"), 306.07, 1e-3);
    ui().tap("keypadStar");
    ui().tap("keyEnter");
    ASSERT_TRUE(ui().waitGone("keyEnter"));
    EXPECT_EQ(text("length"), "120 1/2\"");

    ui().tap("length");
    EXPECT_EQ(text("favorite2"), "120 1/2\"");
    // With 1 inch removed, 10 inches move up to favorite0, and two favourites are left of the
    // three.
    ui().tap("removeFavorite0");
    ui().tap("favorite0");
    ASSERT_TRUE(ui().waitGone("keyEnter"));
    EXPECT_EQ(text("length"), "10\"");
    EXPECT_EQ(probe->getFloatFavorites("length").size(), 2);

    // By keys: one takes a favourite, and types digits the next time
    ui().tap("length");
    ui().item("keyEnter");
    for (const Qt::Key key : {Qt::Key_Left, Qt::Key_Down, Qt::Key_Space})
        ui().key(key);
    ASSERT_TRUE(ui().waitGone("keyEnter"));
    EXPECT_EQ(text("length"), "120 1/2\"");
    ui().tap("length");
    ui().item("keyEnter");
    // A digit typed replaces the length shown instead of adding to it, so 7 gives 7 inches.
    ui().type("7");
    ui().key(Qt::Key_Return);
    ASSERT_TRUE(ui().waitGone("keyEnter"));
    EXPECT_EQ(text("length"), "7\"");

    // 7 inches are 17.78 centimetres, shown here as 18.
    settings.general.set("uomMode", int(UnitType::Centimeters));
    EXPECT_EQ(text("length"), "18 cm");
}

TEST_F(CommandBar, TabLeadsToTheNextNumber)
{
    open();
    ui().click("length");
    ui().type("25.5");
    ui().key(Qt::Key_Tab);
    ui().type("120");
    // Going back and forth without typing must not change either number.
    ui().key(Qt::Key_Backtab);
    ui().key(Qt::Key_Tab);
    EXPECT_EQ(text("length"), "25 1/2\"");
    EXPECT_EQ(text("angle"), "120\u00b0");
    for (const char *next : {"angleTurn", "snappingMode", "fontSize"}) {
        ui().key(Qt::Key_Tab);
        EXPECT_EQ(window->activeFocusItem()->objectName(), next);
    }
    ui().type("20 1/2");
    ui().key(Qt::Key_Return);
    EXPECT_EQ(text("fontSize"), "20.5");
}

TEST_F(CommandBar, InputsFollowModeAndCommand)
{
    open();
    ui().click("lineMode");
    ui().click("lineMode2"); // two points
    // Mode 2 has no bit in the masks of length and angle, while the toggle stays.
    ASSERT_TRUE(ui().waitGone("length"));
    EXPECT_FALSE(ui().has("angle"));
    ui().tap("snappingMode");
    EXPECT_FALSE(probe->getSetting<bool>("snappingMode"));
    probe->setSetting("snappingMode", true);
    EXPECT_TRUE(ui().item("snappingMode")->property("checked").toBool()) << "the command changed it";

    // Mode 0 brings back the angle, whose bit is set for this mode alone.
    probe->setSetting("lineMode", 0);
    ui().tap("angleTurn");
    EXPECT_NEAR(stored("angle"), geometry::degreesToRadians(45), 1e-6);
    ui().tap("angle");
    press("370"); // a full turn and ten degrees
    EXPECT_NEAR(stored("angle"), geometry::degreesToRadians(10), 1e-6);
    EXPECT_TRUE(ui().has("dial"));
    window->resize(640, 1024); // upright
    EXPECT_LT(ui().settled("keyEnter").x(), 640) << "the dial gives way to the keys";
    ui().key(Qt::Key_Escape);
    EXPECT_TRUE(ui().waitGone("keyEnter"));
    EXPECT_EQ(text("angle"), "10°");
}

TEST_F(CommandBar, TextsAndTheirSizes)
{
    open();
    ui().click("fontSize");
    ui().click("fontSize3"); // a size near it shows as this one, too
    EXPECT_EQ(stored("fontSize"), 7.5f);
    ui().click("fontSize");
    ui().click("fontSize4");
    EXPECT_EQ(stored("fontSize"), 10);
    ui().click("fontSize");
    ui().click("fontSize0"); // any other
    // 105 is above the 100 in the row of kInputs, so the stored size stays at 10.
    press("105"); // more than there is
    EXPECT_FALSE(ui().has("favorites")) << "lengths have some";
    EXPECT_EQ(stored("fontSize"), 10);
    ui().click("keyClear");
    press("20.3");
    ui().key(Qt::Key_Return);
    ASSERT_TRUE(ui().waitGone("keyEnter"));
    EXPECT_EQ(text("fontSize"), "20.3");

    ui().click("text");
    ASSERT_TRUE(ui().item("labelText"));
    ui().type("Sink 10");
    ui().click("starText");
    // Two characters go from "Sink 10", and the 9 makes it "Sink 9"; the text starred last comes
    // first among the favourites.
    ui().key(Qt::Key_Backspace);
    ui().key(Qt::Key_Backspace);
    ui().type("9");
    ui().click("starText");
    ui().key(Qt::Key_Return);
    ASSERT_TRUE(ui().waitGone("labelText"));
    EXPECT_EQ(text("text"), "Sink 9");
    EXPECT_EQ(probe->getFavorites<QString>("text"), (QList<QString>{"Sink 9", "Sink 10"}));
    ui().click("text");
    ASSERT_TRUE(ui().item("labelText"));
    ui().type("Stove");
    ui().key(Qt::Key_Escape);
    ASSERT_TRUE(ui().waitGone("labelText"));
    EXPECT_EQ(text("text"), "Stove") << "only the button takes it back";

    ui().click("text");
    ASSERT_TRUE(ui().item("labelText"));
    model.setSession(nullptr); // the inputs of a command go, and what one types for them
    EXPECT_TRUE(ui().waitGone("labelText"));
}

// Pages of one name are numbered together.
TEST_F(CommandBar, NumberedLabelsCountThePieces)
{
    open();
    Designer designer;
    session->attach(&designer);
    JobContext &job = *session->job;
    // Draws each piece as a closed rectangle of 100 by 60, with starts 200 apart, so that a gap of
    // 100 keeps neighbours from counting as one.
    const auto addPage = [&](const char *name, int pieces) {
        const auto page = job.createBlankDrawing();
        page->entity.name = name;
        for (int i = 0; i < pieces; ++i) {
            const float x = 200.f * i;
            const Point corners[] = {{x, 0}, {x + 100, 0}, {x + 100, 60}, {x, 60}};
            for (int k = 0; k < 4; ++k) {
                const auto side = std::make_shared<LineElement>(corners[k], corners[(k + 1) % 4]);
                side->edgeStyle = job.edgeStyleSet->getUnfinishedStyle().styleId;
                page->entity.addElement(side);
            }
        }
        page->entity.finalizeForRendering();
        page->save();
        return page;
    };
    addPage("Island", 1);
    addPage("Kitchen", 2);
    // The two pages named Kitchen have 2 and 3 pieces, which makes the total 5; Island does not
    // count.
    job.showDrawing(addPage("Kitchen", 3));
    probe = session->commands.createCommand("Probe", true);
    EXPECT_EQ(text("prefix"), "3 of 10");

    ui().click("prefix");
    EXPECT_EQ(text("sequencePrefix"), "Kitchen");
    ui().click("sequenceCurrent");
    ui().type("x");
    ui().key(Qt::Key_Return);
    EXPECT_TRUE(ui().has("sequencePrefix")) << "that is no number";
    ui().click("countPieces");
    ASSERT_TRUE(QTest::qWaitFor([this] { return text("sequenceTotal") == "5"; }));
    ui().click("confirm");
    ASSERT_TRUE(ui().waitGone("sequencePrefix"));
    EXPECT_EQ(text("prefix"), "Kitchen 1 of 5");
    // The designer is local and ends with this test, while the session lives on in the fixture and
    // must not keep a pointer to it.
    session->attach(nullptr);
}
