/*
 * Draws, types and taps on the photo canvas and checks the marks that come of it, both in the open
 * photo and in the store. Most tests choose a tool with use, send input through the window, and
 * then read marks, or stored after the job is saved. Others compare pictures of the window, where
 * marks must keep their place and look. Positions are given on the canvas and turned into window
 * positions by inWindow.
 */
#include "model/entities/AssetEntity.h"
#include "session/PageWriter.h"
#include "storage/Entities.h"
#include "support/Pen.h"
#include "ui/photos/MarkUpPlaces.h"
#include "ui/photos/MarkUpWindow.h"

#include <QProcess>
#include <semaphore>

using namespace vardel;

namespace {

class MarkUpCanvasTest : public testing::Test
{
protected:
    // The live list of the open photo, not a copy: a test may also put marks into it.
    std::vector<MarkUp> &marks(int photo = 0) { return open.photo(photo)->entity.markUps; }
    // The kinds in the order they were drawn. In the tests 1 is ink, 8 a polygon, 16 an ellipse,
    // 32 a text, 64 an arrow and 128 a stencil.
    QList<int> types(int photo = 0)
    {
        QList<int> list;
        for (const MarkUp &mark : marks(photo))
            list << int(mark.type());
        return list;
    }
    // Reads the photo afresh from the store, after waiting for the save; without the wait the last
    // marks might not be there yet.
    std::vector<MarkUp> stored(int photo = 0)
    {
        EXPECT_TRUE(open.photo(photo)->job.waitUntilSaved());
        return photos::get(open.company().store, open.photo(photo)->entity.id)->markUps;
    }
    void tap(QPointF at) { open.ui().click(open.inWindow(at)); }
    // Waits for the canvas to settle, so that the picture does not catch it half way.
    QImage look()
    {
        EXPECT_TRUE(open.settle());
        return open.window->grabWindow();
    }

    MarkUpWindow open;
};

// Step 40 is a full turn, so the line ends exactly where it began.
QPolygonF loop(QPointF center, double width, double height)
{
    QPolygonF line;
    for (int i = 0; i <= 40; ++i)
        line << center + QPointF(width / 2 * std::cos(i * M_PI / 20), height / 2 * std::sin(i * M_PI / 20));
    return line;
}

const QPolygonF kWave{{100, 400}, {150, 380}, {200, 420}, {250, 380}, {300, 420}};

} // namespace

TEST_F(MarkUpCanvasTest, EachToolLeavesItsMarkAndItIsStored)
{
    open.use(PhotoMarkUpMode::Pen);
    // A closed loop by the pen becomes an ellipse, while the open wave after it stays ink.
    open.draw(loop({300, 200}, 200, 100));
    open.draw(kWave);
    open.use(PhotoMarkUpMode::Arrow);
    open.draw({{100, 100}, {200, 100}});
    open.use(PhotoMarkUpMode::Text);
    tap({500, 300});
    open.ui().type("15 mm");
    // Changing the tool ends the text that was being typed, and it is kept.
    open.use(PhotoMarkUpMode::Stencil);
    open.command()->setSetting("markupStencilWidth", 80);
    tap({600, 400});
    open.use(PhotoMarkUpMode::None);
    // With no tool chosen the wave leaves nothing: five marks are expected, not six.
    open.draw(kWave);

    const std::vector<MarkUp> all = stored();
    EXPECT_EQ(types(), QList<int>({16, 1, 64, 32, 128}));
    ASSERT_EQ(all.size(), 5u);
    EXPECT_NEAR(std::get<MarkUpEllipse>(all[0].shape).width, 200, 2);
    EXPECT_EQ(std::get<MarkUpTextBox>(all[3].shape).text, "15 mm");
    const auto stencil = std::get<MarkUpSvgImage>(all[4].shape);
    EXPECT_TRUE(stencil.content.contains("<svg")) << "the picture itself, not its name";
    EXPECT_EQ(QSize(stencil.width, stencil.height), QSize(80, 500));

    open.use(PhotoMarkUpMode::Erase);
    // The wave passes through (225, 400) here, so the tap is 5 beside it.
    tap({225, 395});
    EXPECT_EQ(types(), QList<int>({16, 64, 32, 128}));
    // The stencil, the text, the arrow and the ellipse, in this order. The last is hit on its left
    // edge, at 300 - 200 / 2.
    for (const QPointF at : {QPointF(650, 500), {520, 308}, {150, 100}, {200, 200}})
        tap(at);
    EXPECT_TRUE(stored().empty());
}

TEST_F(MarkUpCanvasTest, AnArrowHasItsHeadAtItsEnd)
{
    EXPECT_EQ(open.canvas->size(), QSizeF(933, 700));
    open.use(PhotoMarkUpMode::Arrow);
    // The head stands at 45 degrees. A shaft of 100 gets sides of 50, so they begin 50 / sqrt(2) =
    // 35.355 back, at 164.645. A shaft of 300 gets 60, not 150: 400 - 42.426 = 357.574.
    const struct {
        float to;
        Point left, right;
    } cases[] = {
        {200, {164.645f, 64.645f}, {164.645f, 135.355f}}, {400, {357.574f, 57.574f}, {357.574f, 142.426f}}};
    for (const auto &[to, left, right] : cases) {
        open.draw({{100, 100}, {to, 100}});
        const auto lines = std::get<MarkUpPath>(marks().back().shape).lines;
        // The shaft comes first, then the two sides of the head, which start at their outer ends.
        ASSERT_EQ(lines.size(), 3u);
        EXPECT_TRUE(lines[1].startPoint.closeTo(left, 0.001)) << lines[1].startPoint.toString().toStdString();
        EXPECT_TRUE(lines[2].startPoint.closeTo(right, 0.001))
            << lines[2].startPoint.toString().toStdString();
    }
}

// A store that is busy loses none of them, and each is as it was drawn.
TEST_F(MarkUpCanvasTest, OneMarkDoesNotWaitForTheOther)
{
    // Begins at 0, so the task in the store waits until release, and both arrows are drawn before
    // anything can be saved.
    std::binary_semaphore isFree(0);
    const auto busy = storeInTurn([&isFree] {
        isFree.acquire();
        return Response<>();
    });
    open.use(PhotoMarkUpMode::Arrow);
    open.draw({{100, 100}, {200, 100}});
    open.draw({{100, 300}, {200, 300}});
    isFree.release();
    const std::vector<MarkUp> all = stored();
    ASSERT_EQ(all.size(), 2u);
    EXPECT_TRUE(std::get<MarkUpPath>(all[0].shape).lines[0].endPoint.equals({200, 100}));
    EXPECT_TRUE(std::get<MarkUpPath>(all[1].shape).lines[0].endPoint.equals({200, 300}));
}

TEST_F(MarkUpCanvasTest, NothingJumpsWhenThePenIsLifted)
{
    // Otherwise the loops might turn into shapes on release, and the picture would rightly change.
    open.command()->setSetting("markupShapeDetection", false);
    open.command()->setSetting("markupHighlightColor", QColor(Qt::red));
    for (const auto tool : {PhotoMarkUpMode::Pen, PhotoMarkUpMode::Highlight, PhotoMarkUpMode::Arrow}) {
        open.use(tool);
        open.press({100, 100});
        // First a loop 150 wide and 60 high, then one 60 wide and 150 high, in a single stroke.
        for (const double width : {150, 60}) // which crosses the first
            for (const QPointF at : loop({200, 200}, width, 210 - width)) {
                open.moveTo(at);
                open.window->grabWindow(); // it is painted bit by bit
            }
        const QImage before = look();
        // The second loop ended here, at 200 + 60 / 2, so lifting adds no way that would change
        // the picture.
        open.release({230, 200});
        const QImage after = look();
        // The largest difference in any colour channel of any pixel, so that one wrong pixel is
        // enough to fail.
        int most = 0;
        for (int y = 0; y < before.height(); ++y)
            for (int x = 0; x < before.width(); ++x) {
                const QRgb a = before.pixel(x, y), b = after.pixel(x, y);
                most = std::max(
                    {most, std::abs(qRed(a) - qRed(b)), std::abs(qGreen(a) - qGreen(b)),
                     std::abs(qBlue(a) - qBlue(b))});
            }
        EXPECT_LE(most, 3) << int(tool); // what layers round away
    }
}

// Where half a pixel may be left over. The scale is read when the program starts.
TEST(MarkUpCanvas, NothingJumpsOnAScaledScreen)
{
    QProcess self;
    QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
    environment.insert("QT_SCALE_FACTOR", "1.5");
    self.setProcessEnvironment(environment);
    // Runs this same program again with only the test above. The filter does not match this test,
    // so it does not start itself over and over.
    self.start(QCoreApplication::applicationFilePath(), {"--gtest_filter=*.NothingJumpsWhenThePenIsLifted"});
    EXPECT_TRUE(self.waitForFinished(60000));
    EXPECT_EQ(self.exitCode(), 0) << self.readAllStandardOutput().toStdString();
}

TEST_F(MarkUpCanvasTest, MarksKeepTheirPlaceOnThePhoto)
{
    open.use(PhotoMarkUpMode::Pen);
    open.command()->setSetting("markupPenSize", 12);
    // Down the middle of a canvas 933 wide. At a width of 500 it is found at 466 * 500 / 933,
    // about 250.
    open.draw({{466, 100}, {466, 600}});
    open.window->resize(500, 600);
    ASSERT_TRUE(QTest::qWaitFor([this] { return open.canvas->width() == 500; }));
    EXPECT_EQ(open.canvas->height(), 375);
    EXPECT_EQ(look().pixelColor(open.inWindow({250, 187})), QColor(Qt::black));
    // Drawn on the small canvas: back at 933 this line lies at 100 * 933 / 500, about 187.
    open.draw({{100, 100}, {100, 300}});
    open.show(1);
    // The other photo shows its own grey here, as the marks belong to the first.
    EXPECT_EQ(look().pixelColor(open.inWindow({250, 187})), QColor(Qt::lightGray));
    open.window->resize(1000, 700);
    ASSERT_TRUE(QTest::qWaitFor([this] { return open.canvas->width() == 933; }));
    open.show(0);
    for (const QPointF at : {QPointF(466, 350), {187, 350}})
        EXPECT_EQ(look().pixelColor(open.inWindow(at)), QColor(Qt::black));
}

TEST_F(MarkUpCanvasTest, ATextIsKeptHoweverOneLeavesIt)
{
    open.use(PhotoMarkUpMode::Text);
    tap({100, 100});
    tap({100, 200}); // the first stays empty
    open.ui().type("outlet");
    open.show(1);
    // One text, not two: the one left empty is dropped.
    EXPECT_EQ(types(0), QList<int>({32}));
    EXPECT_EQ(types(1), QList<int>());
    tap({100, 100});
    open.ui().type("window");
    // Cancelling the command keeps what was typed, and it reaches the store too.
    open.open.session->commands.cancelCommand(); // as on the way to another page
    EXPECT_EQ(std::get<MarkUpTextBox>(stored(1).at(0).shape).text, "window");
}

// The photo goes back to its place when the text that was typed above the keyboard ends.
TEST_F(MarkUpCanvasTest, TheTapThatEndsATextBeginsTheNextOneWhereItIsMeant)
{
    open.canvas->parentItem()->setProperty("clear", 400); // of an on-screen keyboard
    open.use(PhotoMarkUpMode::Text);
    tap({100, 650});
    open.ui().type("gap");
    // The text at 650 would lie below the 400 that are clear, so the photo has moved up.
    ASSERT_LT(open.canvas->y(), -200);
    open.ui().tap(open.inWindow({300, 500})); // no finger lies still
    open.ui().type("outlet");
    open.canvas->finishText();
    EXPECT_EQ(open.canvas->y(), 0);
    ASSERT_EQ(types(), QList<int>({32, 32}));
    // Ending the first text moves the photo back by more than 200. The second one must begin where
    // the finger was on the photo before that.
    EXPECT_EQ(std::get<MarkUpTextBox>(marks()[1].shape).position, (Point{300, 500}));
}

TEST_F(MarkUpCanvasTest, TextsAndStencilsStayOnThePhoto)
{
    const QSizeF photo = open.canvas->size();
    open.use(PhotoMarkUpMode::Text);
    // Only 20 from the right edge and 5 from the lower one, where the text has no room without
    // being moved or broken.
    tap({photo.width() - 20, photo.height() - 5});
    open.ui().type("The wall is out of level");
    open.use(PhotoMarkUpMode::Stencil);
    tap({photo.width() - 100, 50});
    // Now 2000 by 500, far wider than the photo. It has to shrink on both sides alike to keep its
    // 4 to 1.
    open.command()->setSetting("markupStencilWidth", 2000);
    tap({300, 300});

    const std::vector<MarkUp> all = stored();
    ASSERT_EQ(all.size(), 3u);
    for (const MarkUp &mark : all)
        EXPECT_TRUE(QRectF({}, photo).contains(boxOf(mark, photo))) << int(mark.type());
    const auto large = std::get<MarkUpSvgImage>(all[2].shape);
    EXPECT_NEAR(double(large.width) / large.height, 4, 0.1) << "in its shape";
}

TEST_F(MarkUpCanvasTest, AStencilHidesNoPhotoUnlessOneWantsItSo)
{
    open.window->resize(400, 300);
    ASSERT_TRUE(QTest::qWaitFor([this] { return open.canvas->size() == QSizeF(400, 300); }));
    open.use(PhotoMarkUpMode::Stencil);
    tap({100, 50});
    // At its usual size the stencil is held to half the height of the photo, 300 / 2 = 150. The
    // setting itself stays at 500, as the next check shows.
    EXPECT_EQ(boxOf(marks().at(0), {400, 300}), QRectF(100, 50, 150, 150));
    EXPECT_EQ(open.command()->getSetting<int>("markupStencilWidth"), 500);
    // Once a size was chosen, only the photo limits it: 500 by 300 shrinks by 0.8 to 400 by 240,
    // and moves left to 0 to fit.
    open.command()->setSetting("markupStencilHeight", 300);
    tap({100, 50});
    EXPECT_EQ(boxOf(marks().at(1), {400, 300}), QRectF(0, 50, 400, 240));
}

TEST_F(MarkUpCanvasTest, StrokesThatFormARectangleBecomeOne)
{
    open.use(PhotoMarkUpMode::Pen);
    open.draw(kWave);
    // The ends of the sides miss each other by a few pixels, as they do by hand.
    open.draw({{100, 100}, {250, 102}, {400, 100}});
    open.draw({{402, 103}, {398, 200}, {400, 298}});
    open.draw({{98, 300}, {250, 301}, {396, 300}}); // the other way round
    // Three sides are not enough, so all of it is still ink.
    EXPECT_EQ(types(), QList<int>({1, 1, 1, 1}));
    open.draw({{100, 297}, {101, 200}, {99, 103}});
    // The four sides are replaced by one polygon, and the wave drawn before them is left alone.
    EXPECT_EQ(types(), QList<int>({1, 8}));
    EXPECT_EQ(std::get<MarkUpPolygon>(marks()[1].shape).points.size(), 4u);
}

TEST_F(MarkUpCanvasTest, TheEraserReachesThirtyAndTakesInkFirst)
{
    // The first two numbers are the canvas size a mark was made on, which is how it can be shown
    // on another.
    const auto text = [](Point at) { return MarkUp{933, 700, 20, Qt::red, MarkUpTextBox{{}, at, "Outlet"}}; };
    const MarkUp ink{933, 700, 4, Qt::red, InkStroke{MarkUpType::Pen, 1, {{{100, 200}}, {{500, 200}}}, {}}};
    // Its line at 200 appears at 400 on the canvas of the test, so the tap at 429 is 29 away.
    const MarkUp half{466.5, 350, 4, Qt::red, std::get<InkStroke>(ink.shape)}; // shown twice as large
    // The middle is at 300 + 200 / 2 = 400 and the ring 100 around it. A tap at 320 is 20 inside
    // the ring, one at 400 is too far from it.
    const MarkUp ring{933, 700, 4, Qt::red, MarkUpEllipse{{}, 200, 200, {0, 0, 300, 300, 0}}};
    const MarkUp arrow{933, 700, 4, Qt::red, MarkUpPath{{}, {{{100, 210}, {500, 210}}}}};
    const MarkUp stencil{933, 700, 0, Qt::white, MarkUpSvgImage{{}, {200, 200}, "<svg/>", 300, 300}};
    // Reach ends just short of 30: 29.9 from the ink erases it, 30 does not. Ink in reach goes
    // before a text under the tap, but not before an arrow that was hit itself. erased is the
    // index in marks.
    const struct {
        const char *what;
        std::vector<MarkUp> marks;
        QPointF tap;
        int erased; // -1: none
    } cases[] = {
        {"ink in reach", {ink}, {300, 229.9}, 0},
        {"ink out of reach", {ink}, {300, 230}, -1},
        {"ink on a larger canvas", {half}, {600, 429}, 0},
        {"ink before a text that was hit", {text({290, 210}), ink}, {300, 215}, 1},
        {"an arrow that was hit before ink", {ink, arrow}, {300, 210}, 1},
        {"the ring of an ellipse", {ring}, {400, 320}, 0},
        {"the middle of an ellipse", {ring}, {400, 400}, -1},
        {"a text in a stencil", {stencil, text({300, 300})}, {305, 305}, 1},
        {"the stencil beside it", {stencil, text({300, 300})}, {450, 450}, 0},
    };
    open.use(PhotoMarkUpMode::Erase);
    for (const auto &[what, before, at, erased] : cases) {
        SCOPED_TRACE(what);
        marks() = before;
        open.canvas->press(MarkUpCanvas::Finger, at, 1);
        open.canvas->release(MarkUpCanvas::Finger);
        std::vector<MarkUp> expected = before;
        if (erased >= 0)
            expected.erase(expected.begin() + erased);
        // The whole list is compared, so the marks that stay must be unchanged and in the same
        // order.
        EXPECT_EQ(marks(), expected);
    }
}

TEST_F(MarkUpCanvasTest, PenFingerAndMouseDrawButNotTheHandBesideThePen)
{
    open.use(PhotoMarkUpMode::Pen);
    const auto drawWithFinger = [this] {
        // Static, because the lambda is called twice and one device is enough for both.
        static QPointingDevice *touch = QTest::createTouchDevice();
        QTest::touchEvent(open.window.get(), touch).press(0, open.inWindow({100, 100}), open.window.get());
        for (const QPointF at : kWave)
            QTest::touchEvent(open.window.get(), touch).move(0, open.inWindow(at), open.window.get());
        QTest::touchEvent(open.window.get(), touch)
            .release(0, open.inWindow(kWave.last()), open.window.get());
    };
    drawWithFinger();
    open.draw(kWave);
    EXPECT_EQ(types(), QList<int>({1, 1}));

    Pen pen(open.window.get()), eraser(open.window.get(), QPointingDevice::PointerType::Eraser);
    // Leaves the pen down, so that the caller decides whether it is lifted.
    const auto drawWith = [this](Pen &pen, const QPolygonF &line) {
        pen.press(open.inWindow(line.first()), 0.25);
        open.ui().tap(open.inWindow({500, 600})); // the hand moves
        for (const QPointF at : line)
            pen.move(open.inWindow(at), 0.75);
    };
    open.ui().press(open.inWindow({500, 500}), 1); // by the hand, which comes first
    drawWith(pen, kWave);
    pen.lift();
    open.ui().lift(1);
    ASSERT_EQ(types(), QList<int>({1, 1, 1}));
    const auto points = std::get<InkStroke>(marks().back().shape).inkPoints;
    // The press and five moves give only five points, as the first move goes to where the pen
    // already is. So point 0 has the pressure of the press and point 1 that of a move.
    ASSERT_EQ(points.size(), std::size_t(kWave.size()));
    EXPECT_EQ(points[0].pressure, 0.25f);
    EXPECT_EQ(points[1].pressure, 0.75f);

    drawWithFinger();
    EXPECT_EQ(types(), QList<int>({1, 1, 1})) << "a hand lies beside the pen";
    // The tool is still the pen, but the other end of it erases. The way ends at a point that all
    // three waves share, so one stroke takes them all.
    drawWith(eraser, {{400, 500}, kWave.last()});
    eraser.lift();
    EXPECT_EQ(types(), QList<int>());

    drawWith(pen, kWave); // and out of reach: nobody tells that it was lifted
    // Draws again at each try, as the mouse counts for nothing while the pen is thought to be
    // down. Two marks are expected: room for the stroke of the pen and a single one by mouse.
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.draw(kWave), types() == QList<int>({1, 1}); }));
}

TEST_F(MarkUpCanvasTest, APhotoThatIsNotHereSaysSoAndTakesNoInk)
{
    const StoredCompany &company = open.company();
    // A photo that has a record under the job but no file.
    open.open.company.insert(
        405, QUuid::createUuid(), {company.companyId, company.workId, open.open.id}, R"({"name":"Far"})");
    ASSERT_TRUE(QCoro::waitFor(open.open.job().photos.loadPhotos()));
    const auto &all = open.open.job().photos.all();
    const auto far = std::ranges::find(all, "Far", [](const auto &photo) { return photo->entity.name; });
    ASSERT_NE(far, all.end());
    open.canvas->setPhoto(*far);
    open.ui().item("photoMissing");
    open.use(PhotoMarkUpMode::Pen);
    open.draw(kWave);
    EXPECT_TRUE((*far)->entity.markUps.empty());
    open.show(0);
    EXPECT_FALSE(open.ui().has("photoMissing"));
    EXPECT_EQ(open.canvas->property("photoSize"), QSize(400, 300));
    const auto originals = entities::list<AssetEntity>(
        company.store, {.parentId = open.photo(1)->entity.id, .types = {EntityType::AssetJpgOriginal}});
    // Only the originals go. The record of the photo stays, so it can still be shown, but its real
    // size is no longer known.
    for (const AssetEntity &file : *originals)
        EXPECT_TRUE(QFile::remove(company.store.files.path(file)));
    open.show(1);
    EXPECT_TRUE(open.canvas->property("photoSize").toSize().isEmpty()) << "that of a thumbnail says nothing";
}
