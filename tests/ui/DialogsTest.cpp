/*
 * Opens dialogs and questions over a shown home window and checks what ends them: a button, a key,
 * the next question, or the end of an object they depend on. Where an answer matters, a coroutine
 * awaits it and writes it to an optional of the test, while the test works the window and then
 * polls that optional. The optional must therefore outlive the coroutine, and an empty one means
 * that no answer has come yet.
 */
#include "ui/Dialogs.h"

#include "ui/designer/LaserModel.h"
#include "ui/home/HomeWindow.h"

#include <QQmlIncubationController>

using namespace vardel;

namespace {

class DialogsTest : public testing::Test
{
protected:
    DialogsTest() { home.show(); }
    // Waits up to kPatience for the answer. One that does not come fails the expectation here and
    // also gives false, as an empty optional equals no value.
    template <class T> bool is(const std::optional<T> &answer, T expected)
    {
        EXPECT_TRUE(QTest::qWaitFor([&] { return answer.has_value(); }));
        return answer == expected;
    }
    // Answers go where the caller looks, since coroutines outlive the statement that began them.
    void show(const char *type, std::optional<bool> &answer)
    {
        start("show", [this, type, &answer]() -> QCoro::Task<> { answer = co_await dialogs.show(type); });
    }
    void ask(const char *title, std::optional<PopupResult> &answer, const QObject *asker = nullptr)
    {
        start("ask", [this, title, &answer, asker]() -> QCoro::Task<> {
            // Made inside the coroutine, so that it lives in its frame until the answer comes; a
            // local of ask() would be gone by then.
            const PromptText text(title, "Why?", "Yes", "No");
            answer = co_await dialogs.prompt(text, asker);
        });
    }

    // Must stand before `dialogs`, which is bound to a part of it: members are initialized in this
    // order.
    HomeWindow home;
    Dialogs &dialogs = home.shell.dialogs;
    Ui ui() { return home.ui(); }
};

} // namespace

TEST_F(DialogsTest, OneOpensAtATimeAndOneThatCannotBeMadeIsNotWaitedFor)
{
    std::optional<bool> unknown, help, second;
    show("NoSuchDialog", unknown);
    EXPECT_TRUE(is(unknown, false));
    show("HelpDialog", help);
    // Help is still open, so this one is refused with false. If it were queued instead, `second`
    // would stay empty and is() would fail.
    show("AboutDialog", second);
    EXPECT_TRUE(is(second, false));
    ui().click("support"); // from one to the next
    EXPECT_TRUE(is(help, true));
    ASSERT_TRUE(ui().item("supportTabs"));
    ui().click("cancel");
    EXPECT_TRUE(QTest::qWaitFor([this] { return !dialogs.isOpen(); }));
}

TEST_F(DialogsTest, HelpOpensWhereItWasClosed)
{
    std::optional<bool> first, second;
    show("HelpDialog", first);
    ui().click("tab2");
    QQuickItem *page = ui().item("htmlPage");
    page->forceActiveFocus();
    ui().key(Qt::Key_PageDown);
    const double scrolled = page->property("scrolled").toDouble();
    // Without this, the comparison after reopening could pass with 0 on both sides.
    EXPECT_GT(scrolled, 100);
    ui().click("cancel");
    EXPECT_TRUE(is(first, true));

    show("HelpDialog", second);
    page = ui().item("htmlPage");
    EXPECT_EQ(page->property("name"), "Templating");
    EXPECT_EQ(page->property("scrolled").toDouble(), scrolled);
    ui().click("tab3");
    EXPECT_EQ(page->property("scrolled").toDouble(), 0) << "another page begins at its top";
    ui().click("cancel");
    EXPECT_TRUE(is(second, true));
}

TEST_F(DialogsTest, AQuestionEndsWithTheNextOneAndWithWhoAsked)
{
    std::optional<PopupResult> first, second, third;
    ask("First", first);
    ASSERT_TRUE(ui().item("question"));
    ask("Second", second);
    EXPECT_TRUE(is(first, PopupResult::None));
    ASSERT_TRUE(ui().item("secondary"));
    ui().click("secondary");
    EXPECT_TRUE(is(second, PopupResult::Secondary));

    auto asker = std::make_unique<QObject>();
    ask("Third", third, asker.get());
    ASSERT_TRUE(ui().item("question"));
    // The end of the asker must give None, just as being replaced by another question did above.
    asker.reset();
    EXPECT_TRUE(is(third, PopupResult::None));
    EXPECT_TRUE(ui().waitGone("question"));
}

TEST_F(DialogsTest, AFileThatNobodyKnowsWaitsForTheAnswerToAQuestion)
{
    std::optional<PopupResult> answer;
    ask("Use this reading?", answer);
    ASSERT_TRUE(ui().item("question"));
    QSignalSpy told(&home.shell, &Shell::warned);
    home.shell.openFiles({"notes.txt"}); // by the desktop
    ui().click("confirm");
    EXPECT_TRUE(is(answer, PopupResult::Primary));
    ASSERT_TRUE(QTest::qWaitFor([&] { return !told.isEmpty(); }));
    EXPECT_EQ(told[0][1], "notes.txt");
}

TEST_F(DialogsTest, OneClosesWithWhatItShows)
{
    auto laser = std::make_unique<LaserModel>(home.hardware, home.settings, nullptr);
    dialogs.open("RenameLaserDialog", {{"laser", QVariant::fromValue(laser.get())}}, &home.shell);
    ASSERT_TRUE(ui().item("laserName"));
    laser.reset(); // a part of a page goes before the page does
    EXPECT_TRUE(ui().waitGone("laserName", 1000));
}

TEST_F(DialogsTest, OneThatIsHalfMadeGoesWithWhatItShows)
{
    const QSignalSpy warnings(&home.engine, &QQmlEngine::warnings);
    QQmlIncubationController maker;
    home.engine.setIncubationController(&maker);
    std::atomic<bool> goesOn = false; // one step at a time
    // Each round ends the laser at a later point of the dialog's making: after 1 step, then 6,
    // then 11, until a round has enough steps to finish it. That round is the last.
    for (int steps = 1, isHalfMade = true; isHalfMade; steps += 5) {
        auto laser = std::make_unique<LaserModel>(home.hardware, home.settings, nullptr);
        dialogs.open("ConnectDialog", {{"laser", QVariant::fromValue(laser.get())}});
        ASSERT_TRUE(QTest::qWaitFor([&] { return maker.incubatingObjectCount() > 0; }));
        for (int i = 0; i < steps; ++i)
            maker.incubateWhile(&goesOn);
        // Read before the laser goes, since its end may stop the making and change the count.
        isHalfMade = maker.incubatingObjectCount() > 0;
        laser.reset();
        EXPECT_FALSE(dialogs.isOpen());
        Ui::rest(1);
    }
    EXPECT_EQ(warnings.count(), 0);
}

TEST_F(DialogsTest, AfterAQuestionKeysAreForTheDialogBelow)
{
    std::optional<bool> help;
    show("HelpDialog", help);
    ASSERT_TRUE(ui().item("support"));
    auto asker = std::make_unique<QObject>();
    std::optional<PopupResult> answer;
    ask("Sure?", answer, asker.get());
    ASSERT_TRUE(ui().item("question"));
    ui().key(Qt::Key_Escape);
    EXPECT_TRUE(is(answer, PopupResult::None));
    asker.reset(); // while the question still fades out
    ASSERT_TRUE(ui().waitGone("question"));
    // If the question had taken the keyboard focus with it, this key would not reach the dialog
    // and `help` would stay empty.
    ui().key(Qt::Key_Escape);
    EXPECT_TRUE(is(help, true));
}
