#include "ui/templating/OpenPage.h"

#include "core/TextOf.h"
#include "hardware/pelmar/PelmarMockDevice.h"
#include "model/elements/LineElement.h"
#include "session/DesignCommand.h"
#include "storage/LoadedJob.h"

using namespace vardel;

namespace {

class StrictHead : public Device
{
public:
    void connectDevice() override
    {
        _phase = Phase::Connected;
        emit connected();
    }
    void disconnectDevice() override { endConnection(); }
    void measure() override
    {
        refuses ? notify("FailedMeasurementTitle", "Pelmar_LowQuality", NotificationPopupType::Error)
                : pullTrigger();
    }
    void pullTrigger() { report({0, 0, 1, {10, 10, 0}}); }
    bool refuses = false;
};

std::string running(const OpenPage &open)
{
    const auto command = open.page->session()->commands.current();
    return command ? command->type().toStdString() : "none";
}

std::size_t lines(const OpenPage &open)
{
    const auto &elements = open.page->session()->job->drawing()->entity.elements;
    return std::ranges::count_if(elements, [](const ElementPtr &element) { return !element->isDeleted; });
}

QStringList toasts(const OpenPage &open)
{
    QStringList titles;
    for (int row = 0; row < open.page->toasts()->rowCount(); ++row)
        titles
            << open.page->toasts()->index(row).data(open.page->toasts()->roleNames().key("title")).toString();
    return titles;
}

void connectLaser(OpenPage &open)
{
    open.ui().click("menuLaser");
    open.ui().click("laser0");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->laser()->isConnected(); }));
}

void insertLevelledPage(OpenPage &open)
{
    open.ui().click("menuInsert");
    open.ui().click("insertLevelledPage");
    ASSERT_TRUE(open.ui().item("commandCancel"));
}

// By the laser button, or by the trigger of the head itself
void measure(OpenPage &open, bool byButton = true)
{
    const auto &page = open.page->session()->job->drawing()->entity;
    const auto before = page.rawMeasurements.size();
    if (byButton)
        open.ui().click("capture");
    else
        open.page->laser()->device()->measure();
    ASSERT_TRUE(QTest::qWaitFor([&] { return page.rawMeasurements.size() > before; }));
}

} // namespace

TEST(TemplatingPage, MeasuresALineAndUndoesIt)
{
    OpenPage open;
    auto ui = open.ui();
    EXPECT_FALSE(ui.has("insertLevelledPage"));
    connectLaser(open);
    insertLevelledPage(open);
    EXPECT_EQ(running(open), "CaptureLineCommand");
    EXPECT_EQ(open.page->toolGroup(), "capture");

    measure(open);
    measure(open, false);
    EXPECT_EQ(lines(open), 1);
    ui.click("undo");
    EXPECT_EQ(lines(open), 0);
    ui.click("redo");
    EXPECT_EQ(lines(open), 1);
    ui.key(Qt::Key_Z, Qt::ControlModifier);
    EXPECT_EQ(lines(open), 0);
    ui.key(Qt::Key_Y, Qt::ControlModifier);
    EXPECT_EQ(lines(open), 1);

    ui.click("home");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.shell.page() == "home"; }));
    const auto stored = jobs::load(open.company.store, open.page->session()->job->entity.id);
    ASSERT_TRUE(stored);
    EXPECT_EQ(stored->drawings.back().elements.size(), 1);
    EXPECT_EQ(stored->drawings.back().capturedPoints.size(), 2) << "the point of the line not finished went";
}

TEST(TemplatingPage, TapsBesideToolsMeasureNothing)
{
    OpenPage open;
    auto ui = open.ui();
    connectLaser(open);
    insertLevelledPage(open);
    const auto &readings = open.page->session()->job->drawing()->entity.rawMeasurements;
    const QPoint canvas = Ui::centre(ui.item("canvas"));
    for (const char *opener : {"pageSelector", "edgeStyle", "menuView", "captureLineMode"}) {
        ui.tap(opener);
        ui.tap(canvas); // closes what was opened
        QTest::qWait(50);
        EXPECT_EQ(readings.size(), 0) << opener;
    }
    const QPoint chip = ui.item("panLock")->mapToScene({}).toPoint();
    ui.tap(chip + QPoint(-4, 20));
    QTest::qWait(50);
    EXPECT_EQ(readings.size(), 0) << "between two chips";
    ui.tap(canvas);
    EXPECT_TRUE(QTest::qWaitFor([&] { return readings.size() == 1; }));
}

TEST(TemplatingPage, KeysReachTheCommandOnlyIfTheyWerePressedOnThePage)
{
    OpenPage open;
    auto ui = open.ui();
    connectLaser(open);
    insertLevelledPage(open);

    ui.click("menuView");
    ui.item("viewBestFit");
    EXPECT_TRUE(ui.has("viewAngles")) << "a setting";
    ui.key(Qt::Key_Escape);
    ASSERT_TRUE(ui.waitGone("viewBestFit"));
    EXPECT_EQ(running(open), "CaptureLineCommand") << "the key closed the menu";

    QTest::keyPress(open.window.get(), Qt::Key_Space);
    EXPECT_TRUE(open.page->isPanning());
    open.page->session()->designer().uxUpdate(UxDesignerUpdateType::Selection); // as each move of the mouse
    EXPECT_EQ(ui.item("canvas")->cursor().shape(), Qt::OpenHandCursor);
    QTest::keyRelease(open.window.get(), Qt::Key_Space);
    EXPECT_FALSE(open.page->isPanning());

    ui.key(Qt::Key_Escape);
    EXPECT_EQ(running(open), "none");
    EXPECT_TRUE(ui.waitGone("commandCancel"));
}

TEST(TemplatingPage, SaysThatTheLaserWasUnpluggedAndKeepsTheWork)
{
    OpenPage open;
    connectLaser(open);
    insertLevelledPage(open);
    measure(open);
    measure(open);
    emit open.page->laser()->device()->notification({"No point measured", "Hold it still"});
    EXPECT_TRUE(QTest::qWaitFor([&] { return !toasts(open).isEmpty(); }));
    measure(open); // the next line has begun
    EXPECT_TRUE(toasts(open).isEmpty()) << "done";
    static_cast<PelmarMockDevice *>(open.page->laser()->device())->unplug();
    ASSERT_TRUE(QTest::qWaitFor([&] { return running(open) == "none"; }));
    EXPECT_EQ(toasts(open), QStringList(textOf("LaserDisconnectedTitle")));
    EXPECT_EQ(lines(open), 2);

    connectLaser(open); // who looks at the walls goes on tapping the page
    measure(open);
    EXPECT_EQ(lines(open), 3) << "from the last end";

    const auto measureAfter = [&open](const std::function<void()> &change) { // while the laser is away
        static_cast<PelmarMockDevice *>(open.page->laser()->device())->unplug();
        ASSERT_TRUE(QTest::qWaitFor([&] { return running(open) == "none"; }));
        change();
        connectLaser(open);
        measure(open);
    };
    open.ui().click("newLine");
    measure(open);
    measureAfter([] { });
    EXPECT_EQ(lines(open), 4) << "from its first point";
    measureAfter([&] { open.page->undoRedo()->undo(); });
    EXPECT_EQ(lines(open), 4) << "from where undo led";
    measureAfter([&] { open.page->show(open.page->session()->job->createSelfLeveledDrawing()); });
    EXPECT_EQ(lines(open), 0) << "on another page";
}

TEST(TemplatingPage, AnErrorGoesOnceItsToolHasDoneWell)
{
    OpenPage open;
    Designer &page = open.page->session()->designer();
    page.popup(UxDesignerPopupType::Error, "Move laser", "The points differ");
    page.popup(UxDesignerPopupType::Error, "Fillet", "Too short");
    page.popup(UxDesignerPopupType::Success, "Move laser", "Done");
    EXPECT_EQ(toasts(open), QStringList({"Fillet", "Move laser"}));
}

TEST(TemplatingPage, AGreyLaserTileTellsWhatIsMissing)
{
    OpenPage open;
    auto ui = open.ui();
    const auto tapped = [&] {
        ui.nextFrame();
        open.page->toasts()->clear();
        ui.tap(Ui::centre(ui.item("capture", 10)));
        const auto *told = open.page->toasts();
        return told->index(0).data(told->roleNames().key("synopsis")).toString();
    };
    EXPECT_EQ(tapped(), textOf("Laser_ChooseFirst"));
    connectLaser(open);
    ui.click("menuInsert");
    ui.click("insertBlankPage");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->hasPage(); }));
    EXPECT_EQ(tapped(), textOf("Laser_PageByHand"));
}

TEST(TemplatingPage, AsksToPrepareALaserThatNeedsIt)
{
    OpenPage open;
    auto ui = open.ui();
    for (const char *answer : {"cancel", "confirm"}) {
        ui.click("menuLaser");
        ui.click("laser2");
        ui.click(answer);
        ASSERT_TRUE(ui.waitGone("cancel"));
    }
    EXPECT_TRUE(open.page->laser()->isConnected());
}

TEST(TemplatingPage, WhyALaserDoesNotConnectIsToldAfterAnOpenDialog)
{
    OpenPage open;
    auto ui = open.ui();
    open.settings.general.set("hardwareDeviceNotConnectedWarningEnabled", true);
    open.shell.dialogs.open("AboutDialog");
    ASSERT_TRUE(ui.item("cancel"));
    emit open.hardware.devices().front()->connectFailure();
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.page->laser()->hasFailed(); }));
    ui.click("cancel");
    ui.click("confirm"); // that of the hints: there was none before
    EXPECT_TRUE(QTest::qWaitFor([&] { return !open.page->laser()->hasFailed(); }));
    EXPECT_TRUE(ui.waitGone("confirm"));
}

TEST(TemplatingPage, NamesTheConnectedLaser)
{
    OpenPage open;
    auto ui = open.ui();
    const auto rename = [&](const QString &name) {
        ui.click("menuLaser");
        ui.click("laserRename");
        ui.item("laserName"); // the old name is selected
        name.isEmpty() ? ui.key(Qt::Key_Delete) : ui.type(name);
        ui.click("confirm");
        EXPECT_TRUE(ui.waitGone("laserName"));
        return ui.item("laserState")->property("text").toString().toStdString();
    };
    connectLaser(open);
    EXPECT_EQ(rename("Truck 2"), "Truck 2");
    EXPECT_EQ(rename({}), "Pelmar (Kitchen Sample)");
    EXPECT_TRUE(open.page->laser()->takenNames().isEmpty());
}

TEST(TemplatingPage, EveryActionHasATextAndAKnownCommand)
{
    OpenPage open;
    for (const auto *action : open.page->findChildren<PageAction *>()) {
        EXPECT_FALSE(action->text().contains('_')) << action->text().toStdString();
        EXPECT_FALSE(action->icon().isEmpty() && !action->objectName().startsWith("view"))
            << action->objectName().toStdString();
    }
}

TEST(TemplatingPage, CalibratesALaserPage)
{
    OpenPage open;
    auto ui = open.ui();
    const auto measured
        = [&](int count) { return QTest::qWaitFor([&] { return open.page->laserPoints() == count; }); };
    connectLaser(open);
    ui.click("menuInsert");
    ui.click("insertLaserPage");
    EXPECT_EQ(running(open), "CaptureProjectionCommand");
    ui.click("laserPoint1"); // anywhere on the panel
    ASSERT_TRUE(measured(1));
    ui.click("capture"); // the laser tile measures, too
    ASSERT_TRUE(measured(2));
    open.page->session()->commands.createCommand("CaptureReferencePointCommand", true); // the panel stays
    ui.click("laserMeasure");
    EXPECT_TRUE(QTest::qWaitFor([&] { return running(open) == "CaptureLineCommand"; }));
    EXPECT_TRUE(ui.waitGone("laserPanel"));

    const DrawingEntity &page = open.page->drawing()->entity;
    for (std::size_t readings = page.rawMeasurements.size(); readings < 10;) {
        ui.tap(Ui::centre(ui.item("canvas")));
        ASSERT_TRUE(QTest::qWaitFor([&] { return page.rawMeasurements.size() > readings; }));
        readings = page.rawMeasurements.size();
    }
    QStringList lengths;
    for (const ElementPtr &line : page.elements)
        lengths << open.page->session()->units().formatWithUnit(line->length());
    EXPECT_EQ(lengths.join(' ').toStdString(), R"(69 1/2" 53 7/8" 25" 78 7/8" 94 1/2" 25")");

    ui.click("captureReposition");
    EXPECT_EQ(running(open), "CaptureRepositionLaserCommand");
    measure(open);
    EXPECT_EQ(open.page->laserPanel(), TemplatingPageModel::BeforeMove);
    EXPECT_EQ(open.page->laserPoints(), 1) << "it does not begin a line";
    ui.click("captureReposition");
    EXPECT_EQ(open.page->laserPoints(), 1) << "nor all over again";
}

// Its three points can't be had again, and without them all that is measured next lands in a wrong place.
TEST(TemplatingPage, AMovedLaserIsNotForgottenByAWrongTap)
{
    OpenPage open;
    auto ui = open.ui();
    connectLaser(open);
    ui.click("menuInsert");
    ui.click("insertLevelledPage");
    ui.click("captureReposition");
    for (int point = 1; point <= 3; ++point) {
        ui.click("laserMeasure");
        ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->laserPoints() == point; }));
    }
    ASSERT_EQ(open.page->laserPanel(), TemplatingPageModel::Move);
    const auto pages = open.page->session()->job->drawings().size();
    for (const char *wrong : {"erase", "quickAction0", "home", "tab2", "commandCancel"}) {
        ui.click(wrong);
        ASSERT_TRUE(ui.item("secondary")) << wrong;
        ui.click("secondary"); // no
        ASSERT_TRUE(ui.waitGone("secondary")) << wrong;
        EXPECT_EQ(open.page->laserPoints(), 3) << wrong;
    }
    ui.click("menuInsert");
    ui.click("insertBlankPage");
    ui.click("confirm");
    EXPECT_TRUE(QTest::qWaitFor([&] { return running(open) == "none"; }));
    EXPECT_EQ(open.page->session()->job->drawings().size(), pages);
}

TEST(TemplatingPage, ACalibrationWaitsForTheLaser)
{
    OpenPage open;
    auto &job = *open.page->session()->job;
    open.page->show(job.createCalibratedDrawing());
    open.page->show(job.createBlankDrawing());
    connectLaser(open);
    EXPECT_EQ(running(open), "none");
    EXPECT_EQ(open.page->laserPanel(), TemplatingPageModel::NoPanel);
    const auto showPage
        = [&](int page) { open.page->showPage(job.drawings()[std::size_t(page)]->entity.id.toString()); };
    for (const int page : {0, 1, 0}) // it can be left before the first point
        showPage(page);
    EXPECT_EQ(running(open), "CaptureProjectionCommand");
    measure(open);

    static_cast<PelmarMockDevice *>(open.page->laser()->device())->unplug();
    ASSERT_TRUE(QTest::qWaitFor([&] { return !open.page->laser()->isConnected(); }));
    open.ui().click("laserMeasure"); // now lists the lasers
    open.ui().click("laser0");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->laser()->isConnected(); }));
    EXPECT_EQ(running(open), "CaptureProjectionCommand");
    EXPECT_EQ(open.page->laserPoints(), 1);
    open.page->toasts()->clear();
    showPage(1);
    EXPECT_EQ(toasts(open), QStringList(textOf("CaptureProjectionCommand")));
    EXPECT_EQ(open.page->pageName(), "Page 1");
}

TEST(TemplatingPage, WithoutALaserOneDrawsByHand)
{
    OpenPage open;
    auto ui = open.ui();
    open.page->show(open.page->session()->job->createCalibratedDrawing());
    open.page->session()->commands.createCommand("DrawRectangleCommand", true);
    ui.click("drawByHand");
    EXPECT_TRUE(ui.waitGone("laserPanel"));
    EXPECT_EQ(running(open), "DrawRectangleCommand");
    connectLaser(open);
    EXPECT_EQ(running(open), "DrawRectangleCommand") << "the page wants no laser any more";
}

TEST(TemplatingPage, CapturesGoOnOnlyWhereTheyCanMeasure)
{
    OpenPage open;
    auto ui = open.ui();
    connectLaser(open);
    insertLevelledPage(open);
    insertLevelledPage(open);
    measure(open);
    open.page->measure();
    open.page->showPage(open.page->session()->job->drawings().front()->entity.id.toString());
    EXPECT_EQ(running(open), "CaptureLineCommand");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !toasts(open).isEmpty(); }));
    EXPECT_TRUE(open.page->drawing()->entity.rawMeasurements.empty()) << "the shot was for the other page";
    open.page->toasts()->clear();
    measure(open);
    ui.click("pageSelector");
    ui.click("addBlankPage");
    EXPECT_EQ(running(open), "none") << "a page drawn by hand";
    EXPECT_EQ(open.page->pageName(), "Page 3");
    EXPECT_TRUE(toasts(open).isEmpty());
}

TEST(TemplatingPage, AShotLostToAnotherToolIsToldOf)
{
    OpenPage open;
    auto *head = new StrictHead;
    open.hardware.addDevice(head);
    open.hardware.connectTo(head);
    open.page->show(open.page->session()->job->createSelfLeveledDrawing());
    auto &commands = open.page->session()->commands;
    const auto isToldAfter = [&](bool byButton, bool isRefused) {
        commands.createCommand("CaptureLineCommand", true);
        open.page->toasts()->clear();
        head->refuses = isRefused;
        if (byButton)
            open.page->measure();
        if (isRefused)
            QTest::qWait(10);
        commands.createCommand("EraseElementCommand", true);
        if (!byButton || isRefused)
            head->pullTrigger();
        QTest::qWait(10);
        return !toasts(open).isEmpty();
    };
    EXPECT_TRUE(isToldAfter(true, false));
    EXPECT_FALSE(isToldAfter(false, false)) << "by the head's own trigger";
    EXPECT_FALSE(isToldAfter(true, true)) << "by the trigger, after one that the head refused";
}

TEST(TemplatingPage, SaysWhyAJobDoesNotOpenAndGoesHome)
{
    OpenPage open;
    open.shell.session.reset();
    open.shell.openJob(QUuid::createUuid().toString());
    open.page->open();
    open.ui().click("confirm");
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.shell.page() == "home"; }));
}

TEST(TemplatingPage, SaysHowToBeginWhereNothingIsYet)
{
    OpenPage open;
    auto ui = open.ui();
    const auto notice = [&open] { return open.page->notice(); };
    ASSERT_TRUE(ui.item("emptyPage"));
    EXPECT_EQ(notice(), textOf("Page_NoneHelp"));
    EXPECT_FALSE(open.page->action("draw")->property("enabled").toBool()) << "there is nothing to draw on";
    ui.click("pageSelector");
    ui.click("addBlankPage");
    ASSERT_TRUE(QTest::qWaitFor([&] { return notice() == textOf("Page_EmptyHelp"); }));
    ui.click("draw");
    EXPECT_EQ(running(open), "DrawLineCommand");
    EXPECT_TRUE(ui.item("emptyPage")) << "the rectangle is still to be found";
    ui.click("drawRectangle");
    EXPECT_TRUE(ui.waitGone("emptyPage"));
    open.page->running()->onPagePointClicked({0, 0});
    open.page->cancelCommand();
    EXPECT_EQ(notice(), "");
}

TEST(TemplatingPage, DoesNotLeaveUnsavedWorkUnasked)
{
    OpenPage open;
    auto ui = open.ui();
    connectLaser(open);
    insertLevelledPage(open);
    open.company.db.close();
    measure(open);
    measure(open);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !open.page->isSaved(); }));
    ui.click("home");
    ui.click("cancel");
    ASSERT_TRUE(ui.waitGone("cancel"));
    EXPECT_EQ(open.shell.page(), "templating");

    ASSERT_TRUE(open.company.db.open());
    ui.click("home"); // which tries again by itself
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.shell.page() == "home"; }));
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.page->isSaved(); }));
}
