/*
 * Plays drawing commands against a blank job by simulated taps and compares what then lies on the
 * page with expected geometry. A test fills a page with lines, starts a command by name with
 * settings, taps, and reads the surviving elements back as compact text or as coordinates. The
 * first two tests are tables, one for taps that draw and one for taps that are refused; the others
 * take up snapping, wall directions, previews, undo and groups. All of them work on one open job
 * per test, so starting a command or a new page changes what the helpers act on next. Lengths are
 * in centimetres, angles in radians.
 */
#include "core/ExpectPoint.h"
#include "core/TextOf.h"
#include "core/Units.h"
#include "model/elements/ArcElement.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/LineElement.h"
#include "model/elements/Lists.h"
#include "model/elements/SeamLineElement.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "render/DisplayList.h"
#include "session/OpenJob.h"

#include <QTest>

using namespace vardel;

namespace {

using Lines = std::vector<std::pair<Point, Point>>;

// Radians in one degree: multiply to pass an angle in, divide to read one back in degrees.
constexpr float kDegree = 0.017453292f;

ElementPtr line(Point start, Point end)
{
    const auto line = std::make_shared<LineElement>(start, end);
    line->finalizeGeometry();
    return line;
}

QString text(double value)
{
    // Rounds to two decimals so that float noise does not reach the expected texts. Adding 0.0
    // turns a negative zero into a plain one: -0.001 rounds to -0, which would otherwise print as
    // "-0".
    return QString::number(std::round(value * 100) / 100 + 0.0);
}

QString text(Point point)
{
    return text(point.x) + "," + text(point.y);
}

// The mark shows the kind: "o" for an ellipse with centre, size and angle, "*" for a reference
// point, ")" between the three points of an arc, "-" between the ends of whatever remains. Start
// comes before end, so the texts also pin the direction in which an element was drawn. A minus
// sign may follow the dash, as in "-10,0--10,20".
QString text(const Element &element)
{
    if (const auto *ellipse = as<EllipseElement>(&element))
        return QString("o%1 %2x%3 %4°")
            .arg(
                text(ellipse->origin()), text(ellipse->width()), text(ellipse->height()),
                text(ellipse->angle() / kDegree));
    if (element.type() == ElementType::ReferencePoint)
        return "*" + text(element.origin());
    if (element.type() == ElementType::Arc)
        return text(element.start()) + ")" + text(element.mid()) + ")" + text(element.end());
    return text(element.start()) + "-" + text(element.end());
}

class DrawCommandsTest : public testing::Test
{
protected:
    // Gives a test that never calls newPage a blank page to tap on.
    DrawCommandsTest() { newPage({}); }

    // Shows a fresh drawing in the same job. References into the earlier page's elements should
    // not be used after this call, so tests take them anew.
    void newPage(const Lines &lines)
    {
        open.job().showDrawing(open.job().createBlankDrawing());
        for (const auto &[start, end] : lines)
            add(line(start, end));
    }
    // Puts the element straight into the entity instead of drawing it with a command, so one undo
    // after a command returns to the page with these elements still on it. The page is told last,
    // once the geometry is final.
    void add(const ElementPtr &element)
    {
        open.page().entity.addElement(element);
        open.page().entity.finalizeForRendering();
        open.page().geometryChanged();
    }
    // Resets to defaults before applying the given values, because a command may be started
    // several times in one test and must not inherit the earlier settings. The map hands them over
    // in key order, not in the order written.
    void start(const char *type, const QVariantMap &settings = {})
    {
        open.start(type);
        command().resetSettingsToDefaults();
        for (auto it = settings.begin(); it != settings.end(); ++it)
            command().setSetting(it.key(), it.value());
    }
    // Waits until the page's edges are computed, since snapping relies on them. A failed ASSERT
    // leaves this helper but not the test: the tap is then not sent, and the test goes on with a
    // failure recorded.
    void tap(Point point)
    {
        ASSERT_TRUE(QTest::qWaitFor([this] { return open.page().isAdorned(); }));
        command().onPagePointClicked(point);
    }
    // Looked up on every call, because start replaces the current command.
    DesignCommand &command() const { return *open.session->commands.current(); }

    // Lists elements in page order, separated by two spaces, and skips those flagged as deleted,
    // which can stay in the list. A group counts as one element here.
    QString shown() const
    {
        QStringList texts;
        for (const ElementPtr &element : open.page().entity.elements)
            if (!element->isDeleted)
                texts << text(*element);
        return texts.join("  ");
    }

    OpenJob open;
};

constexpr Point O{0, 0}, A{100, 0};
const Lines kLine{{O, A}};

} // namespace

// Every case is also undone and redone with one call each, so a command that changes several
// elements, such as a rectangle with its four sides, must record them as a single step.
TEST_F(DrawCommandsTest, DrawWhatTheTapsSay)
{
    const QVariantMap free{{"snappingMode", false}};
    // Takes the first map by value, so the shared maps stay as they are; keys in the second one
    // win.
    const auto with = [](QVariantMap map, const QVariantMap &more) {
        map.insert(more);
        return map;
    };
    const QVariantMap angled{{"lineMode", 0}}, small{{"width", 20.f}, {"height", 10.f}};
    // The slope is 100 long at 30 degrees. On it the default offset of 5.08 gives 4.4,2.54 along
    // the line and -2.54,4.4 square to it. With the upright line a rectangle's width of 20 runs up
    // along the line, not across the page.
    const Lines slope{{O, {86.6025f, 50}}}, up{{O, {0, 100}}}, crossed{{O, A}, {{60, -20}, {60, 30}}};
    const struct {
        const char *command;
        QVariantMap settings;
        Lines given;
        // The last tap often just picks a side. For an arc with chord 8 and radius 5 the centre
        // lies 3 from the chord, so the arc's middle is 5 - 3 = 2 or 5 + 3 = 8 away from it,
        // depending on the mode, and the third tap tells on which side. When trimming, the tapped
        // part is the one that stays.
        Points taps;
        // Defaults show up in these texts: a line without a given length is 25.4 long, so from
        // 10,5 it ends at 35.4,5.
        const char *page;
    } cases[] = {
        {"DrawLineCommand",
         {},
         {{O, A}, {{0, 90}, {100, 90}}},
         {{2, 1}, {98, 88}},
         "0,0-100,0  0,90-100,90  0,0-100,90"},
        {"DrawLineCommand", free, {}, {{10, 5}, {30, 5}}, "10,5-30,5"},
        {"DrawLineCommand", angled, {}, {{10, 5}}, "10,5-35.4,5"},
        {"DrawLineCommand",
         with(free, {{"lineMode", 0}, {"angle", 90 * kDegree}}),
         kLine,
         {{10, 5}},
         "0,0-100,0  10,5-10,30.4"},
        {"DrawLineCommand",
         {{"lineMode", 1}, {"length", 10.f}},
         kLine,
         {{50, 1}, {60, -30}},
         "0,0-100,0  50,0-50,-10"},

        {"DrawArcCommand",
         {{"arcMode", 1}, {"radius", 5.f}},
         {{O, {8, 0}}},
         {O, {8, 0}, {4, 10}},
         "0,0-8,0  8,0)4,2)0,0"},
        {"DrawArcCommand",
         {{"arcMode", 0}, {"radius", 5.f}},
         {{O, {8, 0}}},
         {O, {8, 0}, {4, 10}},
         "0,0-8,0  8,0)4,8)0,0"},
        {"DrawArcCommand",
         {{"arcMode", 0}, {"radius", 5.f}},
         {{O, {8, 0}}},
         {O, {8, 0}, {-3, -1}},
         "0,0-8,0  0,0)4,-8)8,0"},
        {"DrawArcCommand", // also where coordinates are rounded more
         {{"arcMode", 0}, {"radius", 75.f}},
         {{{2900, 2200}, {2990, 2220}}},
         {{2900, 2200}, {2990, 2220}, {2900, 2300}},
         "2900,2200-2990,2220  2990,2220)2915.9,2340.97)2900,2200"},
        {"DrawArcCommand",
         {},
         {{O, {20, 0}}, {{20, 0}, {20, 20}}},
         {O, {20, 0}, {20, 20}},
         "0,0-20,0  20,0-20,20  0,0)20,0)20,20"},

        {"DrawEllipseCommand", {}, {}, {{50, 40}}, "o50,40 25.4x25.4 0°"},
        {"DrawEllipseCommand", {{"width", 0.f}}, {}, {{50, 40}}, "o50,40 25.4x25.4 0°"},
        {"DrawEllipseCommand", with(small, {{"ellipseMode", 0}}), slope, {O}, "0,0-86.6,50  o0,0 20x10 30°"},

        {"DrawRectangleCommand",
         with(free, {{"width", 306.07f}, {"height", 66.04f}}),
         {},
         {O},
         "0,0-306.07,0  0,-66.04-0,0  0,-66.04-306.07,-66.04  306.07,-66.04-306.07,0"},
        {"DrawRectangleCommand",
         small,
         up,
         {O, {-10, 10}},
         "0,0-0,100  -10,0--10,20  0,0--10,0  0,0-0,20  0,20--10,20"},
        {"DrawRectangleCommand",
         small,
         kLine,
         {A, {99, -1}},
         "0,0-100,0  80,0-100,0  80,-10-80,0  80,-10-100,-10  100,-10-100,0"},

        {"DrawReferencePointCommand", {{"offset", 0.f}}, kLine, {{98, 3}}, "0,0-100,0  *100,0"},
        {"DrawReferencePointCommand", {}, kLine, {O, {3, 10}}, "0,0-100,0  *0,5.08"},
        {"DrawReferencePointCommand", {}, slope, {O, {0, 9}}, "0,0-86.6,50  *-2.54,4.4"},
        {"DrawReferencePointCommand", {}, slope, {O, {6, 8}}, "0,0-86.6,50  *4.4,2.54"}, // rather along
        {"DrawReferencePointCommand", {}, kLine, {O, {7, 7}}, "0,0-100,0  *5.08,0"},

        {"DrawSplitLineCommand", {}, kLine, {O}, "0,0-5.08,0  5.08,0-100,0"},
        {"DrawSplitLineCommand", {}, kLine, {A}, "0,0-94.92,0  94.92,0-100,0"},
        {"DrawSplitLineCommand", {}, kLine, {{50, 0}, {20, 30}}, "0,0-44.92,0  44.92,0-100,0"},
        {"DrawSplitLineCommand", {}, kLine, {{50, 0}, {80, -5}}, "0,0-55.08,0  55.08,0-100,0"},
        {"DrawSplitLineCommand", {}, kLine, {{50, 0}, {-200, 9}}, "0,0-44.92,0  44.92,0-100,0"},

        {"DrawExtendTrimCommand",
         {},
         {{O, A}, {{150, -20}, {150, 30}}},
         {{90, 2}, {150, 9}},
         "0,0-150,0  150,-20-150,30"},
        {"DrawExtendTrimCommand", {}, crossed, {{20, 2}, {60, 20}}, "0,0-60,0  60,-20-60,30"},
        {"DrawExtendTrimCommand", {}, crossed, {{90, 2}, {60, 20}}, "60,0-100,0  60,-20-60,30"},

        {"LayoutSetZeroZeroOriginCommand", {}, {{O, {12.5f, -3}}}, {{12, -3}}, "-12.5,3-0,0"},
    };
    for (const auto &[type, settings, given, taps, page] : cases) {
        SCOPED_TRACE(type);
        newPage(given);
        const QString before = shown();
        start(type, settings);
        for (const Point point : taps)
            tap(point);
        // Compared as a std::string, which compares by content with the literal and prints
        // readably on failure.
        EXPECT_EQ(shown().toStdString(), page);
        EXPECT_TRUE(command().selectedElements().isEmpty()) << "the next one begins anew";
        open.page().undoRedo.undo();
        EXPECT_EQ(shown(), before);
        open.page().undoRedo.redo();
        EXPECT_EQ(shown().toStdString(), page);
    }
    // Checked once after all cases, so a popup from any of them fails here; the trace does not
    // tell which.
    EXPECT_TRUE(open.designer.popups.isEmpty()) << open.designer.popups.join(" ").toStdString();
}

// A refused tap must leave the page as it was, explain itself once, and keep the picks made before
// it, so that the user can go on from there.
TEST_F(DrawCommandsTest, SayWhatToDoInsteadAndKeepThePicks)
{
    const Lines parallels{{O, A}, {{0, 90}, {100, 90}}};
    const struct {
        const char *command;
        QVariantMap settings;
        Lines given;
        Points taps;
        // The id of the text, not the text itself.
        const char *reason;
        // How many picks survive the refusal. In the split with offset 49.9 from the middle of a
        // 100 long line the first pick stays, though the second tap would leave a piece of just
        // 0.1.
        int picks;
    } cases[] = {
        {"DrawLineCommand", {}, {}, {O}, "DrawLineCommand_Error3", 0},
        {"DrawLineCommand", {{"lineMode", 0}}, kLine, {{50, 200}}, "DrawLineCommand_Error2", 0},
        {"DrawLineCommand", {{"lineMode", 0}, {"length", 0.f}}, {}, {O}, "Command_Error_InvalidLength", 0},
        {"DrawLineCommand", {}, kLine, {A, A}, "DrawLineCommand_Error", 1},
        {"DrawLineCommand", {{"snappingMode", false}}, {}, {A, A}, "DrawLineCommand_Error", 1},
        {"DrawArcCommand", {{"arcMode", 1}}, {{O, {20, 0}}}, {O, {20, 0}}, "DrawArcCommand_Error3", 1},
        {"DrawArcCommand", {}, kLine, {O, A, {50, 0}}, "DrawArcCommand_Error2", 2},
        {"DrawArcCommand", {}, kLine, {O, O}, "DrawArcCommand_Error", 1},
        {"DrawArcCommand", {}, kLine, {{50, 200}}, "DrawArcCommand_Hint", 0}, // on nothing
        {"DrawEllipseCommand", {{"radius", 0.f}}, {}, {O}, "Command_Error_InvalidRadius", 0},
        {"DrawEllipseCommand",
         {{"ellipseMode", 0}, {"height", 0.f}},
         {},
         {O},
         "Command_Error_InvalidHeight",
         0},
        {"DrawRectangleCommand", {{"width", 0.f}}, {}, {O}, "Command_Error_InvalidWidth", 0},
        {"DrawRectangleCommand", {}, kLine, {O, O}, "Command_Error_SamePoint", 1},
        {"DrawSplitLineCommand", {{"offset", 120.f}}, kLine, {O}, "DrawSplitLineCommand_Error1", 0},
        {"DrawSplitLineCommand", {{"offset", 100.f}}, kLine, {O}, "DrawSplitLineCommand_Error2", 0},
        {"DrawSplitLineCommand", {{"offset", 0.f}}, kLine, {O}, "DrawSplitLineCommand_Error3", 0},
        {"DrawSplitLineCommand",
         {{"offset", 49.9f}},
         kLine,
         {{50, 0}, {9, 9}},
         "DrawSplitLineCommand_Error2",
         1},
        {"DrawExtendTrimCommand", {}, kLine, {{20, 0}, {80, 0}}, "DrawExtendTrimCommand_Error3", 1},
        {"DrawExtendTrimCommand", {}, parallels, {{20, 0}, {20, 90}}, "DrawExtendTrimCommand_Error4", 1},
        {"DrawExtendTrimCommand", // parallel but for the rounding of their ends
         {},
         {{O, {100, 30}}, {{0, 90}, {100, 120.0001f}}},
         {{20, 6}, {20, 96}},
         "DrawExtendTrimCommand_Error4",
         1},
        {"DrawExtendTrimCommand",
         {},
         {{O, {99.999f, 0}}, {{100, -20}, {100, 30}}}, // but for rounding
         {{20, 0}, {100, 20}},
         "DrawExtendTrimCommand_Error5",
         1},
    };
    for (const auto &[type, settings, given, taps, reason, picks] : cases) {
        SCOPED_TRACE(reason);
        newPage(given);
        const QString before = shown();
        start(type, settings);
        // Drops what earlier cases said, so that the comparison below can demand exactly one
        // popup.
        open.designer.popups.clear();
        for (const Point point : taps)
            tap(point);
        // If the lookup merely handed back the id, the next comparison would match an id with
        // itself and prove nothing.
        ASSERT_NE(textOf(reason), reason);
        EXPECT_EQ(open.designer.popups, QStringList(textOf(type) + ": " + textOf(reason)));
        EXPECT_EQ(command().selectedElements().size(), picks);
        EXPECT_EQ(shown(), before);
        // Steps count from one, so no picks means step 1.
        EXPECT_EQ(command().currentStep(), picks + 1);
    }

    // Stands apart from the table because the cases there can describe only lines.
    newPage({});
    const auto circle = std::make_shared<EllipseElement>(O, 10);
    circle->createArcElements();
    add(circle);
    start("DrawExtendTrimCommand");
    tap({3, 3});
    // Looks at the last popup alone, since the list still holds the one from the final table case.
    EXPECT_TRUE(open.designer.popups.last().endsWith(textOf("DrawExtendTrimCommand_Error")));
}

// Beside a corner both its lines are equally far from the tap.
TEST_F(DrawCommandsTest, ATapAtACornerMeansTheSameLineHoweverThePageLies)
{
    for (int degrees = 3; degrees < 90; degrees += 6) {
        // Turns the figure about the origin and then shifts it to uneven coordinates, so that
        // rounding differs from angle to angle.
        const auto turned
            = [degrees](Point point) { return point.rotated(degrees * kDegree).moved(20.3f, 10.1f); };
        newPage({{turned({300, 0}), turned(O)}, {turned({0, 200}), turned(O)}});
        start("DrawSplitLineCommand");
        tap(turned({-2, -3}));
        // The tap at -2,-3 is nearest to the shared end of both lines, about 3.6 away. The first
        // line must keep its full 300 at every angle; if rounding broke the tie, it would
        // sometimes be shortened by the split.
        EXPECT_NEAR(open.page().entity.elements[0]->length(), 300, 0.001) << degrees;
    }
}

TEST_F(DrawCommandsTest, WhereALineGoesOnAsAnArcTheLineGivesTheDirection)
{
    const Lines slope{{O, {80, 60}}};
    QString along;
    for (const bool hasArc : {false, true}) {
        newPage(slope);
        // The arc starts at 74 + 10 * 0.6, 68 - 10 * 0.8, which is the line's end at 80,60, and
        // leaves it in the line's own direction, so the two join smoothly.
        if (hasArc)
            add(std::make_shared<ArcElement>(Point{74, 68}, 10, -0.9272952f, 0.6435011f));
        start("DrawRectangleCommand", {{"width", 20.f}, {"height", 10.f}});
        tap({82, 62});
        tap({60, 60});
        // The four sides were added last; the separator must match the one in shown().
        const QString rectangle = shown().section("  ", -4);
        // The exchange stores this rectangle and returns the one before. The first round therefore
        // compares two empty texts, the second compares the rectangle with the arc against the one
        // without it.
        EXPECT_EQ(std::exchange(along, rectangle), hasArc ? rectangle : "");
    }
}

TEST_F(DrawCommandsTest, ARectangleBegunAtACornerOfAnotherLiesLikeThat)
{
    const Point corners[] = {{0, 0}, {100, 0}, {100, 60}, {0, 60}};
    for (const bool isGroup : {false, true})
        for (const Point corner : corners) {
            newPage(
                {{corners[0], corners[1]},
                 {corners[1], corners[2]},
                 {corners[2], corners[3]},
                 {corners[3], O}});
            // Taken after newPage, as it refers to the list of the page now shown.
            ElementList &page = open.page().entity.elements;
            if (isGroup) {
                // The exchange below moves the four lines into the group and leaves the group as
                // the page's sole element.
                const auto group = std::make_shared<DropInElement>();
                *group->elements() = std::exchange(page, {group});
                group->finalizeDropInCreation();
                // Needed here because the list was changed directly, without add().
                open.page().geometryChanged();
            }
            const std::size_t before = page.size();
            start("DrawRectangleCommand", {{"width", 20.f}, {"height", 10.f}});
            tap(corner);
            // Triples the corner's distance from the middle of the rectangle at 50,30: the corner
            // 100,60 gives a tap at 200,120.
            tap({corner.x * 3 - 100, corner.y * 3 - 60}); // away from it
            // Must stop the test on failure, because the next line steps back four elements from
            // the end.
            ASSERT_EQ(page.size(), before + 4);
            const Rect box = boundingBoxOf(ElementList(page.end() - 4, page.end()));
            // The box fits 20 by 10 only if the new sides are parallel to the old ones; a turned
            // rectangle would need a different box.
            EXPECT_NEAR(box.width(), 20, 0.01) << corner.toString().toStdString();
            EXPECT_NEAR(box.height(), 10, 0.01);
        }
}

// The corner has 91.5 degrees and lies askew on the page. Beside it the wall was measured 2 mm wrong.
TEST_F(DrawCommandsTest, WhatBeginsAtAWallRunsAlongThatWall)
{
    const Point corner{20, 30};
    // Captured by reference in the helpers below, so setting it turns every later point along with
    // the page.
    float askew = 0;
    // The point at a distance from the corner, in a direction measured on the unturned page.
    const auto at = [&](float degrees, float distance) {
        return corner.moved(distance, 0).rotated(corner, (degrees + askew) * kDegree);
    };
    const auto last = [this] { return open.page().entity.elements.back(); };
    // The remainder folds the difference into -45 to 45 degrees, so arrows along, against or
    // square to the wall all count. The limit of 1.6 lets in the other wall too, which is 1.5 off
    // square, but not the page's axes, which are 4 or 5.5 off when the page is unturned.
    const auto areArrowsAlong = [&](float wall) {
        const ElementPtr arrows = command().visualAidInfo()->element;
        const double way = arrows->start().radiansTo(arrows->end()) / kDegree;
        return std::abs(std::remainder(way - wall - askew, 90)) < 1.6;
    };
    for (const auto &[hasMark, turn] : {std::pair(false, 0.f), {true, 0.f}, {true, 35.f}})
        for (const float wall : {4.f, 95.5f}) {
            SCOPED_TRACE(testing::Message() << wall << " degrees, mark: " << hasMark << ", page: " << turn);
            askew = turn;
            // The short piece from the corner runs at 4.4 degrees instead of 4: over 30 cm that is
            // the 2 mm of the wrong measurement.
            const Point joint = at(4.4f, 30);
            newPage({{at(4, 300), joint}, {at(95.5f, 250), corner}, {corner, joint}});
            if (hasMark)
                open.page().entity.capturedPoints = {std::make_shared<CapturedPointElement>(corner)};
            start("DrawReferencePointCommand", {{"offset", 150.f}});
            tap(corner);
            EXPECT_TRUE(areArrowsAlong(wall));
            tap(at(wall + 10, 40));
            // Following the short piece instead of the long wall would miss by 150 * sin(0.4
            // degrees), about 1.05, far beyond the tolerance of 0.1.
            EXPECT_TRUE(samePoint(last()->origin(), at(wall, 150), 0.1f));

            start("DrawReferencePointCommand", {{"offset", 60.f}}); // from that one
            tap(at(wall, 150));
            EXPECT_TRUE(areArrowsAlong(wall));
            tap(at(wall, 200));
            EXPECT_TRUE(samePoint(last()->origin(), at(wall, 210), 0.1f));

            const QVariantMap wide{{"width", 150.f}, {"height", 20.f}},
                high{{"width", 20.f}, {"height", 150.f}};
            // Puts the side of 150 along the wall under test: the width for the first wall, the
            // height for the second.
            start("DrawRectangleCommand", wall < 45 ? wide : high);
            tap(corner);
            EXPECT_TRUE(areArrowsAlong(wall));
            tap(at(70, 40)); // on the turned page up and to the left
            const ElementList &page = open.page().entity.elements;
            EXPECT_TRUE(std::any_of(page.end() - 4, page.end(), [&](const ElementPtr &side) {
                return samePoint(side->end(), at(wall, 150), 0.1f);
            }));
        }
    // Uses the page of the last round, still turned by 35 degrees. The line must stand square to
    // the long wall, 4 + 90 degrees, although it starts where the short piece ends.
    const Point joint = at(4.4f, 30);
    start("DrawLineCommand", {{"lineMode", 1}, {"length", 60.f}});
    tap(joint);
    tap(at(50, 60));
    EXPECT_TRUE(samePoint(last()->end(), joint.moved(60, 0).rotated(joint, (94 + askew) * kDegree), 0.1f));
}

TEST_F(DrawCommandsTest, NeitherADiagonalNorADistantSideTurnsTheWayFromAMark)
{
    for (const Point mark : {Point{40, 0}, Point{0, 40}, Point{100, 90}})
        for (const Point way : {Point{50, 0}, Point{0, 50}, Point{-50, 0}}) {
            newPage({{{40, 0}, {300, 2}}, {{0, 40}, {2, 250}}, {{0, 40}, {40, 0}}});
            open.page().entity.capturedPoints = {std::make_shared<CapturedPointElement>(mark)};
            start("DrawReferencePointCommand", {{"offset", 50.f}});
            tap(mark);
            tap(mark.moved(way.x, way.y));
            const Point placed = open.page().entity.elements.back()->origin();
            // The two marks on walls may follow them: the front rises 2 over 260, which is 0.38
            // after 50. The mark at 100,90 touches no line, so its way must stay true to the page.
            EXPECT_TRUE(samePoint(placed, mark.moved(way.x, way.y), mark.x < 100 ? 0.5f : 1e-4f));
        }
}

TEST_F(DrawCommandsTest, FromACornerThatIsNotSquareThePointLiesOnTheSideAlongWhichOneTaps)
{
    const Lines front{{O, A}, {A, {130, 30}}};
    // The second line leaves A at 45 degrees, so 20 along it leads to 100 + 14.142, 14.142. The
    // tap at 98,50 is closest to square to the first line and gives 100,20.
    for (const Lines &lines : {front, Lines(front.rbegin(), front.rend())}) // either may be hit at the corner
        for (const auto &[at, placed] :
             {std::pair(Point{60, 4}, Point{80, 0}),
              {{120, 17}, {114.142f, 14.142f}},
              {{98, 50}, {100, 20}}}) {
            newPage(lines);
            start("DrawReferencePointCommand", {{"offset", 20.f}});
            tap(A);
            tap(at);
            EXPECT_TRUE(samePoint(open.page().entity.elements.back()->origin(), placed, 0.01f));
        }
}

TEST_F(DrawCommandsTest, BesideAPillarTheWallTellsWhatIsSquare)
{
    const std::pair<Point, Point> cases[] // the pillar's corner, and where 1 m on its side leads
        = {{{0.09f, 5}, {0, 100}}, {{-0.09f, 12}, {0, 100}}, {{1, 12}, {8.3f, 99.66f}}}; // one is slanted
    // The pillar's side is short, so a small lean counts as measuring error: 0.09 over 5 would
    // drift by 1.8 after 1 m, yet the point is expected square to the wall. A lean of 1 over 12 is
    // taken as real and followed, to 8.3,99.66.
    for (const auto &[corner, placed] : cases) {
        newPage({{O, corner}, {O, A}, {corner, {-30, corner.y}}});
        start("DrawReferencePointCommand", {{"offset", 100.f}});
        tap(O);
        tap({0, 40});
        EXPECT_TRUE(samePoint(open.page().entity.elements.back()->origin(), placed, 0.05f)) << corner.x;
    }
}

// The plaster is 6 mm thicker there, and what somebody drew beside it in a group was erased.
TEST_F(DrawCommandsTest, WhatBeginsInACornerWithThickPlasterRunsAlongTheWholeWall)
{
    const Point corner{0, 0.6f}, joint{30, 0};
    const auto group = std::make_shared<DropInElement>();
    *group->elements()
        = {line(corner, {80, 6}), line(corner, joint), line(joint, {300, 0}), line(corner, {0, 200})};
    group->finalizeDropInCreation();
    // Set after the group is finalized; the erased line still sits in the list and must not steer
    // the direction.
    group->elements()->front()->isDeleted = true;
    add(group);
    start("DrawReferencePointCommand", {{"offset", 100.f}});
    tap(corner);
    tap({60, 1});
    // From 0,0.6 toward the far end at 300,0 the height falls by 0.6 * 100 / 300 = 0.2, which
    // leaves 0.4. The short piece to the joint would lead to about -1.4.
    EXPECT_TRUE(samePoint(open.page().entity.elements.back()->origin(), {100, 0.4f}, 0.01f));
}

TEST_F(DrawCommandsTest, AlongAWallThatBendsItsOwnPieceTellsTheWay)
{
    newPage({{O, {40, 0}}, {{40, 0}, {80, 1.5f}}, {{80, 1.5f}, {120, 1.5f}}});
    start("DrawReferencePointCommand", {{"offset", 60.f}});
    tap({40, 0});
    tap({70, 1});
    // The piece from 40,0 rises 1.5 over 40, so 60 further on it has risen 2.25. Aiming at the far
    // end of the whole wall would give about half of that.
    EXPECT_TRUE(samePoint(open.page().entity.elements.back()->origin(), {100, 2.25f}, 0.05f));
}

TEST_F(DrawCommandsTest, AReferencePointLiesAtTheEndOfACenterlineNotInTheMiddleBesideIt)
{
    newPage({{O, A}, {{0, 0.8f}, {96.4f, 0.8f}}}); // a front, and a cabinet below it
    const auto mark = std::make_shared<DropInElement>();
    mark->elements()->push_back(line({51.3f, 60}, {51.3f, 0}));
    mark->finalizeDropInCreation();
    add(mark);
    start("DrawReferencePointCommand", {{"offset", 0.f}});
    // The middles of the front at 50,0 and of the cabinet at 48.2,0.8 are both nearer to this tap
    // than the centerline's end at 51.3,0, and still the end must win.
    tap({49.5f, 0.5f});
    EXPECT_TRUE(samePoint(open.page().entity.elements.back()->origin(), {51.3f, 0}));
}

TEST_F(DrawCommandsTest, ReferencePointsOnBothSidesOfAMiddle)
{
    newPage({{O, A}});
    const float middle = A.x / 2;
    start("DrawReferencePointCommand", {{"offset", 2.f}});
    const struct {
        float at, toward, result;
    } taps[] = {{0, -20, -2}, {0, 20, 2}, {1.2f, 20, 4}}; // the last one beside the second
    // The command is started once and goes on after each point. The third round taps at 51.2,
    // nearer to the new point at 52 than to the middle at 50, so its offset counts from there: 52
    // + 2 = 54.
    for (const auto &[at, toward, result] : taps) {
        tap({middle + at, 0.3f});
        tap({middle + toward, 0});
        EXPECT_TRUE(samePoint(open.page().entity.elements.back()->origin(), {middle + result, 0}));
    }
}

TEST_F(DrawCommandsTest, ADoubleTapDrawsOnce)
{
    // Without snapping a single tap places the whole rectangle, so a second tap on the same spot
    // would draw it again.
    start("DrawRectangleCommand", {{"snappingMode", false}});
    tap(O);
    const QString once = shown();
    tap(O);
    EXPECT_EQ(shown(), once);
    EXPECT_TRUE(open.designer.popups.last().endsWith(textOf("Command_Error_Repeated")));
    // One undo must empty the page, which shows that the refused tap left no step behind.
    open.page().undoRedo.undo();
    EXPECT_EQ(shown(), "");
}

TEST_F(DrawCommandsTest, ThePreviewFollowsThePointerWithItsLength)
{
    start("DrawLineCommand", {{"lineMode", 0}});
    command().onPointerMove({10, 5}, {});
    DisplayList list;
    command().preview(list);
    ASSERT_EQ(list.lines.size(), 1u);
    EXPECT_TRUE(samePoint(list.lines[0].end, {35.4f, 5}));
    ASSERT_EQ(list.labels.size(), 1u);
    EXPECT_EQ(list.labels[0].text, open.session->units().formatWithUnit(25.4f));
    // The preview goes to the display list and must not touch the page.
    EXPECT_EQ(shown(), "");

    command().setSetting("length", 0.f);
    command().onPointerMove({10, 5}, {});
    // Emptied first, so that the lines of the earlier preview cannot be mistaken for new ones.
    list = {};
    command().preview(list);
    EXPECT_TRUE(list.isEmpty()) << "a tap would be refused";
}

TEST_F(DrawCommandsTest, AnotherModeAsksForOtherPicks)
{
    newPage(kLine);
    start("DrawLineCommand");
    tap(O);
    EXPECT_EQ(command().currentStep(), 2);
    // The picks of one mode mean nothing in the other, so switching drops them and returns to the
    // first step.
    command().setSetting("lineMode", 0);
    EXPECT_TRUE(command().selectedElements().isEmpty());
    EXPECT_EQ(command().currentStep(), 1);
    open.page().entity.capturedPoints = {std::make_shared<CapturedPointElement>(Point{20, 50})};
    // Snaps to the captured point at 20,50; the default length then leads to 45.4.
    tap({21, 49});
    EXPECT_EQ(shown(), "0,0-100,0  20,50-45.4,50") << "from a measured point";
    command().setSetting("lineMode", 1);
    tap({50, 0});
    // With the line picked, a free point on the page tells the side, which is what the quadrants
    // aid shows.
    EXPECT_EQ(command().requiredCommandInput(), DesignCommandInputTypes::PagePoint);
    ASSERT_TRUE(command().visualAidInfo());
    EXPECT_EQ(command().visualAidInfo()->type, DesignCommandVisualAidType::TopBottomQuadrants);
    command().undoLastStep();
    EXPECT_EQ(command().hintText(), textOf("DrawLineCommand_Hint3_Perpendicular"));
    EXPECT_FALSE(command().visualAidInfo());
}

TEST_F(DrawCommandsTest, QuickActionsBringBackWhatTheyAreNamedAfter)
{
    start("DrawEllipseCommand", {{"radius", 25.4f}, {"snappingMode", false}});
    const QuickAction circle = command().createQuickAction();
    // The radius of 25.4 cm is shown as 10 inches.
    EXPECT_EQ(circle.name, textOf("QuickActionDrawCircle_IgnoreSnap").arg("10\""));
    // Brings back the defaults, so that the radius and the snapping checked below can come only
    // from the quick action.
    start("DrawEllipseCommand");
    open.session->commands.createQuickAction(circle);
    EXPECT_EQ(command().hintText(), textOf("DrawEllipseCommand_Hint_NoSnap"));
    EXPECT_EQ(command().requiredCommandInput(), DesignCommandInputTypes::PagePoint);
    tap({50, 40});
    EXPECT_EQ(shown(), "o50,40 50.8x50.8 0°");
}

TEST_F(DrawCommandsTest, APickGoesWithTheLineThatItWasOn)
{
    start("DrawLineCommand", {{"snappingMode", false}});
    tap(O);
    tap(A);
    start("DrawSplitLineCommand");
    tap({50, 0});
    // Takes away the line that the pending pick lies on; the next tap must neither split it nor
    // bring it back.
    open.page().undoRedo.undo();
    tap({20, 30});
    EXPECT_EQ(shown(), "");
    EXPECT_TRUE(command().selectedElements().isEmpty());
}

// The edges of the page are computed in the background; the second tap comes before that has ended.
TEST_F(DrawCommandsTest, AQuickTapFindsTheCrossingThatTheLastOneMade)
{
    newPage(kLine);
    start("DrawLineCommand", {{"snappingMode", false}});
    tap({30, -40});
    tap({30, 60});
    command().setSetting("snappingMode", true);
    // Makes sure the taps below really come early. They go straight to the command, because tap()
    // would wait for the edges.
    ASSERT_FALSE(open.page().isAdorned());
    command().onPagePointClicked({30, 0});
    command().onPagePointClicked({100, 1});
    // The early taps take effect once the edges are ready, so the test waits for the third element
    // instead of reading the page at once.
    ASSERT_TRUE(QTest::qWaitFor([this] { return open.page().entity.countElements() == 3; }));
    EXPECT_EQ(shown(), "0,0-100,0  30,-40-30,60  30,0-100,0");
}

TEST_F(DrawCommandsTest, SinksAndSeamsFollowTheirLines)
{
    const auto sink = std::make_shared<DropInElement>();
    // The last line leads back to the first corner, since (3 + 1) % 4 is 0.
    const Point corners[] = {{0, 0}, {60, 0}, {60, 40}, {0, 40}};
    for (int i = 0; i < 4; ++i)
        sink->elements()->push_back(line(corners[i], corners[(i + 1) % 4]));
    sink->finalizeDropInCreation();
    add(sink);
    start("DrawSplitLineCommand");
    tap({60, 0});
    EXPECT_EQ(sink->elements()->size(), 5u);
    EXPECT_EQ(open.page().entity.countElements(), 1) << "the new part belongs to the sink";

    newPage({{{0, 80}, A}});
    const auto seam = std::make_shared<SeamLineElement>(open.job().edgeStyleSet->getSeamEdgeStyle().styleId);
    seam->elements()->push_back(line({20, 0}, {20, 30}));
    seam->finalizeGeometry();
    add(seam);
    start("DrawExtendTrimCommand");
    tap({20, 25});
    tap({30, 56});
    // At x = 20 the slanted line has fallen from 80 by 0.8 * 20 = 16, so the seam must end at 64.
    EXPECT_TRUE(samePoint(seam->end(), {20, 64}, 0.001f));
    open.page().undoRedo.undo();
    EXPECT_TRUE(samePoint(seam->end(), {20, 30}));
}

TEST_F(DrawCommandsTest, AnOvalOffersItsCentreAndTheEndsOfItsAxes)
{
    newPage({});
    const auto oval = std::make_shared<EllipseElement>(Point{50, 40}, 30 * kDegree, 60, 20);
    oval->createArcElements();
    add(oval);
    const QString before = shown();
    start("DrawLineCommand");
    tap({51, 41});
    tap({76, 56});
    // The long axis ends 30 from the centre at 30 degrees: 50 + 25.98, 40 + 15.
    EXPECT_EQ(shown().toStdString(), (before + "  50,40-75.98,55").toStdString());
    start("DrawReferencePointCommand");
    tap({50, 39});
    tap({50, 60});
    EXPECT_EQ(shown().toStdString(), (before + "  50,40-75.98,55  *47.46,44.4").toStdString());
}

TEST_F(DrawCommandsTest, WhatIsMeasuredAfterAnotherOriginLiesOnItsMark)
{
    open.job().showDrawing(open.job().createSelfLeveledDrawing());
    open.start("CaptureLineCommand");
    open.measure({10, 20});
    open.measure({50, 20});
    DrawingEntity &page = open.page().entity;
    const Point3D spot{-10, 20, 0};
    // Maps the same spot through the page's current transformation again and expects it on the
    // first captured point. Rotation, a new origin, undo and redo must therefore change the
    // transformation and the marks alike.
    const auto expectOnMark = [&] {
        EXPECT_TRUE(
            samePoint(page.transformPoint(spot, true), page.capturedPoints.front()->origin(), 0.001f));
    };
    expectOnMark();
    page.rotateElements(30 * kDegree);
    start("LayoutSetZeroZeroOriginCommand");
    tap(page.elements.front()->end());
    EXPECT_TRUE(samePoint(page.elements.front()->end(), O));
    expectOnMark();
    page.rotateElements(50 * kDegree);
    expectOnMark();
    // Turned back by hand, so that undo meets the page as the origin command left it.
    page.rotateElements(-50 * kDegree);
    open.page().undoRedo.undo();
    expectOnMark();
    // Rules out the trivial match in which mark and spot both lie at the origin.
    EXPECT_GT(page.capturedPoints.front()->origin().distance(O), 20);
    open.page().undoRedo.redo();
    expectOnMark();
}
