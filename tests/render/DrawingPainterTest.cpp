/*
 * Paints display lists into small images and checks the pixels, above all where texts go and when
 * they are left out. Many checks paint a list with and without one entry: equal images mean that
 * the entry was dropped, and an equal part means that it kept clear of that part. Page coordinates
 * are centimetres with y upwards while image rows count downwards, so a page height y is row 200 -
 * y in painted and row 400 - 2y in picture. Rectangles for comparison are given in pixels, labels
 * and lines in page coordinates.
 */
#include "render/DrawingPainter.h"
#include "core/Colors.h"
#include "core/Geometry.h"
#include "core/Units.h"
#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "model/elements/AnnotationLineMeasurementElement.h"
#include "model/elements/ArcElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/ReferenceNoteElement.h"
#include "model/elements/TextElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "render/AdornmentDisplay.h"
#include "render/DrawingDisplay.h"
#include "render/DrawingLook.h"
#include "render/Glyphs.h"
#include "render/TextMeasure.h"

#include <QImage>
#include <QPainter>
#include <array>
#include <gtest/gtest.h>
#include <numbers>

using namespace vardel;

namespace {

QImage painted(const DisplayList &list) // a pixel to the centimetre
{
    QImage image(300, 200, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::white);
    QPainter painter(&image);
    // The negative scale with the offset of 200 turns y over: a line at page height 112 is painted
    // on row 88.
    paint(painter, list, DrawingLook(EdgeStyleSetEntity::builtIn(), false), {1, 0, 0, -1, 0, 200});
    return image;
}

} // namespace

TEST(DrawingPainter, PutsElementsWhereTheyBelong)
{
    constexpr int kEasedAndPolished = 4;
    LineElement line({10, 10}, {90, 10});
    // At 45 degrees the arc is 30 * 0.707 = 21.2 from its centre both ways, which is page point
    // (71.2, 71.2) and pixel (71, 28). The opposite point of the full circle would be pixel (28,
    // 71).
    ArcElement arc({50, 50}, 30, 0, float(std::numbers::pi / 2)); // upper right quarter
    line.edgeStyle = arc.edgeStyle = kEasedAndPolished;
    LineElement deleted({10, 90}, {90, 90});
    deleted.isDeleted = true;

    DisplayList list;
    for (const Element *element :
         {static_cast<Element *>(&line), static_cast<Element *>(&arc), static_cast<Element *>(&deleted)})
        addElement(list, *element, DrawingStyle::Normal);
    const DrawingLook look(EdgeStyleSetEntity::builtIn(), false);
    QImage image(100, 100, QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::white);
    QPainter painter(&image);
    paint(painter, list, look, QTransform(1, 0, 0, -1, 0, 100));
    painter.end();

    const QRgb green = QColor("#009E00").rgb(); // readable on white
    EXPECT_EQ(image.pixel(50, 90), green);
    EXPECT_EQ(image.pixel(71, 28), green) << "the middle of the arc";
    EXPECT_EQ(image.pixel(28, 71), qRgb(255, 255, 255)) << "the other side of the circle";
    EXPECT_EQ(image.pixel(50, 10), qRgb(255, 255, 255)) << "deleted";
}

TEST(DrawingPainter, EdgesShowOnTheStoneOfBothThemes)
{
    for (const bool isDark : {false, true}) {
        const DrawingLook look(EdgeStyleSetEntity::builtIn(), isDark);
        // Goes through all built-in styles, so a new style or another stone colour has to keep
        // this contrast in both themes.
        for (const EdgeStyle &style : EdgeStyleSetEntity::builtIn().styles())
            EXPECT_GT(contrast(look.pen(style.styleId, DrawingStyle::Normal).color(), look.stone), 3.4)
                << style.name.toStdString();
    }
}

TEST(DrawingPainter, TextsGrowWithThePage)
{
    TextElement text;
    text.text = "HHH";
    text.setTextFontSize(10);
    text.setStart({10, 40});
    text.setWidthHeight(30, 20); // its middle is at (25, 30)
    DisplayList list;
    addElement(list, text, DrawingStyle::Normal);
    const auto inkWidth = [&](double zoom) {
        QImage image(400, 400, QImage::Format_ARGB32_Premultiplied);
        image.fill(Qt::white);
        QPainter painter(&image);
        const DrawingLook look(EdgeStyleSetEntity::builtIn(), false);
        paint(painter, list, look, QTransform(zoom, 0, 0, -zoom, 0, 400));
        // Scans the pixel row through the middle of the box, where the crossbars of the H letters
        // lie. Without any ink, left stays 400 and right 0, and both the check of the middle and
        // those of the width fail.
        int left = 400, right = 0;
        for (int x = 0; x < 400; ++x)
            if (image.pixel(x, int(400 - 30 * zoom)) != qRgb(255, 255, 255))
                left = std::min(left, x), right = x;
        EXPECT_NEAR((left + right) / 2, 25 * zoom, 2);
        return right - left;
    };
    EXPECT_GT(inkWidth(2), 20);
    // Three times the zoom must give three times the width, with 6 pixels allowed for rounding and
    // smoothing.
    EXPECT_NEAR(inkWidth(6), 3 * inkWidth(2), 6);
}

TEST(DrawingPainter, MeasuresGiveWayWhereThereIsNoRoom)
{
    const DisplayList::Label length{.at = {150, 100}, .text = "250 cm", .span = 250};
    DisplayList one, two, tiny, named;
    one.labels = {length};
    two.labels = {length, length};
    EXPECT_NE(painted(one), painted({}));
    // The second label finds its place taken and is dropped, leaving the image of one label.
    EXPECT_EQ(painted(two), painted(one)) << "a text on top of another";

    // At one pixel to the centimetre the measured line is 5 pixels long, too short for a text.
    tiny.labels = {{.at = {150, 100}, .text = "5 cm", .span = 5, .aside = {150, 110}}};
    EXPECT_EQ(painted(tiny), painted({})) << "its line is a mere dot at this zoom";

    DisplayList other, crowded;
    // The label prefers the side on which its aside point lies, here upwards. The line at page
    // height 112 is row 88 and runs through that place, so the text has to go to the other side
    // and leave rows 76 to 97 untouched.
    other.lines = crowded.lines = {{{100, 112}, {200, 112}, 4}};
    crowded.labels = {{.at = {150, 100}, .text = "30 cm", .span = 30, .aside = {150, 110}}};
    const QRect above(100, 76, 100, 22);
    EXPECT_NE(painted(crowded), painted(other));
    EXPECT_EQ(painted(crowded).copy(above), painted(other).copy(above)) << "it goes where no line passes";
    // This short line lies on row 96, close above the label's own line. The text may not leap over
    // it to the free space beyond, because it would then seem to belong to that line.
    other.lines = crowded.lines = {{{140, 104}, {160, 104}, 4}};
    EXPECT_NE(painted(crowded), painted(other));
    EXPECT_EQ(painted(crowded).copy(above), painted(other).copy(above)) << "nor behind another edge";
    other.lines = crowded.lines = {};
    other.extents = crowded.extents = {{{100, 112}, {200, 112}, "", DisplayList::Extent::Pinned}};
    EXPECT_EQ(painted(crowded).copy(above), painted(other).copy(above)) << "nor a pinned length";

    DisplayList top, small; // of a piece whose sides are new
    top.labels = small.labels = {{.at = {150, 100}, .text = "30 cm", .tag = DisplayList::Tag::RunningLength}};
    small.labels.push_back(
        {.at = {130, 80},
         .text = "20 cm",
         .angle = float(std::numbers::pi / 2),
         .tag = DisplayList::Tag::RunningLength});
    // The anchor of the upright length is pixel (130, 120), which lies inside this part. Its text
    // must still appear, but outside this part, so that it does not crowd the space below the
    // length of the top.
    const QRect belowTop(120, 112, 60, 28);
    EXPECT_NE(painted(small), painted(top));
    EXPECT_EQ(painted(small).copy(belowTop), painted(top).copy(belowTop));

    DisplayList splash = top; // whose long sides are new, too
    // The same length 10 cm further down belongs to the opposite side, and the image must not
    // change by it.
    splash.labels.push_back({.at = {150, 90}, .text = "30 cm", .tag = DisplayList::Tag::RunningLength});
    EXPECT_EQ(painted(splash), painted(top)) << "it has one length";

    DisplayList center, lengthByCenter; // of an edge
    lengthByCenter.labels = {length};
    // The first number is the marker whose surroundings are checked, the second is another marker
    // on the same edge. The pairs put markers left of the middle, right of it, and on it with and
    // without a second one to the right. The length must find a place in all four cases.
    for (const auto &[x, other] : {std::pair(125, 125), {175, 175}, {150, 195}, {150, 150}}) {
        center.markers.clear();
        for (const int each : {x, other})
            center.markers.push_back(
                {{float(each), 100}, DisplayList::Mark::Reference, DrawingStyle::Normal, {}});
        lengthByCenter.markers = center.markers;
        // A square of 25 pixels around the marker, from x - 12 to x + 12 and from row 88 to 112,
        // in which the length may change nothing.
        const QRect cross(x - 12, 88, 25, 25);
        EXPECT_NE(painted(lengthByCenter), painted(center)) << x << ' ' << other;
        EXPECT_EQ(painted(lengthByCenter).copy(cross), painted(center).copy(cross)) << x;
    }
    // Both markers now stay at 150, as the last pass left them. The lines lie on rows 100 and 98,
    // and the text must be shown without touching rows 94 to 101.
    center.lines = lengthByCenter.lines = {{{50, 100}, {250, 100}, 4}, {{50, 102}, {250, 102}, 4}};
    lengthByCenter.labels[0].aside = {150, 99};
    const QRect onLines(0, 94, 300, 8);
    EXPECT_NE(painted(lengthByCenter), painted(center));
    EXPECT_EQ(painted(lengthByCenter).copy(onLines), painted(center).copy(onLines)) << "none strikes it out";

    DisplayList point, radiusByPoint;
    point.markers = radiusByPoint.markers
        = {{{70, 100}, DisplayList::Mark::Capturing, DrawingStyle::Normal, "A"}};
    // The arc is at x 150 and its centre at x 50, which fits the radius of 100. The marker at x 70
    // stands near the centre, so the text can still be placed towards the arc.
    radiusByPoint.labels
        = {{.at = {150, 100}, .text = "R 100 cm", .tag = DisplayList::Tag::Note, .aside = {50, 100}}};
    EXPECT_NE(painted(radiusByPoint), painted(point)) << "nearer to its arc there is room";

    DisplayList leg, radiusInLeg; // too narrow for the text
    // The line is on row 116, 16 pixels below the label's anchor and on the way to its aside
    // point. As the text does not fit before it, rows from 104 down must stay as they were and the
    // text goes up instead.
    leg.lines = radiusInLeg.lines = {{{50, 84}, {250, 84}, 4}};
    radiusInLeg.labels
        = {{.at = {150, 100}, .text = "R 5 cm", .tag = DisplayList::Tag::Note, .aside = {150, 60}}};
    const QRect inLeg(0, 104, 300, 96);
    EXPECT_NE(painted(radiusInLeg), painted(leg));
    EXPECT_EQ(painted(radiusInLeg).copy(inLeg), painted(leg).copy(inLeg)) << "across its other side";
    // A second line on row 88 now closes the way up as well, and the radius is left out
    // altogether.
    leg.lines.push_back({{50, 112}, {250, 112}, 4});
    leg.labels = {{.at = {150, 84}, .text = "250 cm", .span = 250}};
    radiusInLeg.lines = leg.lines;
    // The length is put in front so that it comes before the radius, as the sole label does in the
    // other list.
    radiusInLeg.labels.insert(radiusInLeg.labels.begin(), leg.labels[0]);
    EXPECT_EQ(painted(radiusInLeg), painted(leg)) << "nor across a line outside";

    named.labels
        = {length,
           {.at = {150, 100},
            .text = "EP",
            .tag = DisplayList::Tag::EdgeName,
            .span = 250,
            .aside = {150, 90},
            .edgeStyle = 4}};
    const QImage before = painted(one), after = painted(named);
    EXPECT_NE(after, before);
    DisplayList farAway = named;
    // The image is painted at zoom 1, below the 1.1 from which this name may show, so just the
    // length remains.
    farAway.labels.back().fromZoom = 1.1f;
    EXPECT_EQ(painted(farAway), before);
    // The name shares its anchor with the length but has to stand clear of it: columns 115 to 184
    // and rows 89 to 110 stay the same.
    const QRect onLine(115, 89, 70, 22); // where the length stands
    EXPECT_EQ(after.copy(onLine), before.copy(onLine));

    DisplayList bow, namedBow; // its chord would run through the name
    // The top of the arc is at page height -800 + 900 = 100. Its ends lie 900 * (1 - cos 0.15),
    // about 10, lower, so the chord would be near row 110, right where the name is expected. Room
    // has to be judged by the arc itself.
    bow.arcs = namedBow.arcs = {{{150, -800}, 900, float(std::numbers::pi / 2) - 0.15f, 0.3f, 4}};
    namedBow.labels = {named.labels.back()};
    const QRect belowBow(140, 107, 20, 6);
    EXPECT_NE(painted(namedBow).copy(belowBow), painted(bow).copy(belowBow));

    DisplayList strip, namedStrip; // too narrow for names
    // The edges are 10 cm apart, on rows 100 and 110, and the name prefers the side towards the
    // second one. It finds no room between them and must not jump beyond the second, so rows from
    // 105 down stay unchanged.
    strip.lines = namedStrip.lines = {{{20, 100}, {280, 100}, 4}, {{20, 90}, {280, 90}, 1}};
    namedStrip.labels = {named.labels.back()};
    const QRect beyond(0, 105, 300, 95);
    EXPECT_NE(painted(namedStrip), painted(strip));
    EXPECT_EQ(painted(namedStrip).copy(beyond), painted(strip).copy(beyond)) << "beside the other edge";
    // The slab ends at page height 101, one above the edge, so the place outside is now barred too
    // and the name is dropped.
    strip.captions = namedStrip.captions = {{.box = Rect(Point{0, 0}, Point{300, 101}), .text = "Slab 1"}};
    EXPECT_EQ(painted(namedStrip), painted(strip)) << "not outside its slab";

    DisplayList corner, sink, cornerBySink;
    corner.corners = cornerBySink.corners = {{{50, 50}, {150, 50}, {50, 150}, "90°"}};
    // This line crosses the space between the legs of the corner. Equal images show that the whole
    // angle goes, not just its figure.
    sink.lines = cornerBySink.lines = {{{85, 70}, {85, 150}, 4}};
    EXPECT_NE(painted(corner), painted({}));
    EXPECT_EQ(painted(cornerBySink), painted(sink)) << "a line would cross the text";

    DisplayList slab, slabs;
    slab.captions = {{DisplayList::Caption::Above, {{20, 40}, {200, 100}}, "Slab 1"}};
    slabs.captions = slab.captions;
    // The second slab starts at page height 110, 10 above the first, which is too little for the
    // name. Its own caption is empty, so nothing at all is painted.
    slabs.captions.push_back({DisplayList::Caption::Above, {{20, 110}, {200, 170}}, ""});
    EXPECT_NE(painted(slab), painted({}));
    EXPECT_EQ(painted(slabs), painted({})) << "its name would cover the slab above";
}

namespace {

// Of 2 pixels to the centimetre, on the ground that pages have
QImage picture(const std::function<void(DisplayList &)> &fill)
{
    const DrawingLook look(EdgeStyleSetEntity::builtIn(), false);
    QImage image(600, 400, QImage::Format_ARGB32_Premultiplied);
    image.fill(look.ground);
    QPainter painter(&image);
    DisplayList list;
    fill(list);
    paint(painter, list, look, QTransform(2, 0, 0, -2, 0, 400));
    return image;
}

// Paints a single element, with inches at hand for those that write out their own measures.
QImage picture(const Element &element, DrawingStyle style = DrawingStyle::Normal)
{
    const Units inches(UnitType::Inches, 3);
    return picture([&](DisplayList &list) { addElement(list, element, style, &inches); });
}

bool isEmpty(const QImage &image, const QRect &part)
{
    QImage empty = image.copy(part);
    // Takes the top right pixel as the colour of the ground, so a test that uses this must not
    // paint there.
    empty.fill(image.pixelColor(599, 0));
    return image.copy(part) == empty;
}

} // namespace

TEST(DrawingPainter, ANarrowStripTellsItsLengthOnce)
{
    std::vector<DisplayList::Line> lines;
    // Holds lines by reference, so that filling them further down affects the later calls. The
    // prefix :: is needed to reach the function of the same name.
    const auto painted = [&lines](const std::vector<DisplayList::Label> &lengths) {
        DisplayList list;
        list.labels = lengths, list.lines = lines;
        return ::painted(list);
    };
    // A positive value for outside puts the aside point above the side, a negative one below it,
    // which tells on which side the piece does not lie.
    const auto side = [](float y, float outside, const char *text = "250 cm") {
        return DisplayList::Label{.at = {150, y}, .text = text, .span = 250, .aside = {150, y + outside}};
    };
    const QImage once = painted({side(120, 5)});
    // Sides 30 apart that face away from each other and have equal texts bound one strip, so a
    // single length will do. At 60 apart, or with different texts, both are told.
    EXPECT_EQ(painted({side(120, 5), side(90, -5)}), once);
    EXPECT_NE(painted({side(120, 5), side(60, -5)}), once) << "a countertop is wider";
    EXPECT_NE(painted({side(120, 5), side(90, -5, "249 cm")}), once) << "the sides differ";
    // Here the sides face each other, so the space between them is a gap between two pieces and
    // each needs its own length.
    EXPECT_NE(painted({side(120, -5), side(90, 5)}), painted({side(120, -5)})) << "those of two pieces";

    lines = {{{25, 108}, {275, 108}, 4}, {{25, 126}, {275, 126}, 4}};
    // The text of the wall at height 92 takes the room below the side at 108. The side at 126 must
    // then tell the length, so one may be skipped as a repetition only if the other has really
    // been placed.
    const DisplayList::Label wall = side(92, 0);
    EXPECT_NE(painted({wall, side(108, -5), side(126, 5)}), painted({wall, side(108, -5)}))
        << "the first side had no room";
}

TEST(DrawingPainter, LengthsOfTwoPiecesNeverReadAsOne)
{
    const double width = glyphs("30 cm", 13, QFont::DemiBold).size.width() + 5; // with the way to its edge
    const auto isBetween = [width](double space, bool hasRoomWithin) { // the length of the second piece
        // The space between the two edges holds both texts next to each other plus the given
        // space. With 9 to spare they read as two lengths; with 2 they would run together, and the
        // second moves to the other side of its edge.
        const float left = 50, right = float(left + 2 * width + space);
        const auto upright = [](float x, float outside) {
            return DisplayList::Label{
                .at = {x, 100},
                .text = "30 cm",
                .angle = float(std::numbers::pi / 2),
                .span = 30,
                .aside = {x + outside, 100}};
        };
        DisplayList one, two;
        one.lines = {{{left, 85}, {left, 115}, 4}, {{right, 85}, {right, 115}, 4}};
        if (!hasRoomWithin)
            one.lines.push_back({{right + 20, 85}, {right + 20, 115}, 4});
        one.labels = {upright(left, 1)};
        two = one;
        two.labels.push_back(upright(right, -1));
        const QRect before(int(left), 80, int(right - left) - 2, 40), within(int(right) + 3, 80, 60, 40);
        const QImage first = painted(one), both = painted(two);
        const bool isBefore = both.copy(before) != first.copy(before);
        // The two flags must differ: the second length changes one of the two parts, not both and
        // not neither.
        EXPECT_NE(isBefore, both.copy(within) != first.copy(within)) << "it stands at one place";
        return isBefore;
    };
    EXPECT_TRUE(isBetween(9, true));
    EXPECT_FALSE(isBetween(2, true));
    EXPECT_TRUE(isBetween(2, false)) << "better than none";
}

TEST(DrawingPainter, ASmallCutoutNamesItsEdgesOnce)
{
    const auto painted = [](float height, std::size_t names) {
        const std::array<Point, 4> corners{{{100, 50}, {170, 50}, {170, 50 + height}, {100, 50 + height}}};
        DisplayList list;
        for (std::size_t i = 0; i < 4; ++i) {
            const Point from = corners[i], to = corners[(i + 1) % 4];
            list.lines.push_back({from, to, 4});
            // Names the edges 0 and 2, the level ones, as far as names allows. Both prefer the
            // middle of the cutout, so at a height of 54 they come close together and one
            // suffices, while 90 has room for two.
            if (i % 2 == 0 && i / 2 < names)
                list.labels.push_back(
                    {.at = geometry::midPoint(from, to),
                     .text = "CO",
                     .tag = DisplayList::Tag::EdgeName,
                     .span = 70,
                     .aside = {135, 50 + height / 2},
                     .edgeStyle = 4});
        }
        return ::painted(list);
    };
    EXPECT_NE(painted(54, 1), painted(54, 0));
    EXPECT_EQ(painted(54, 2), painted(54, 1));
    EXPECT_NE(painted(90, 2), painted(90, 1)) << "there is room for both";
}

TEST(DrawingPainter, TextsStayAsTheyWereTurned)
{
    TextElement text;
    // T looks different upside down, which H would not, so a text that is wrongly set upright
    // again is noticed.
    text.text = "TTT";
    text.setTextFontSize(10);
    text.setStart({100, 100});
    text.setWidthHeight(40, 20);
    const QImage upright = picture(text);
    text.rotate(text.origin(), std::numbers::pi);
    text.finalizeGeometry();
    const QRect place(200, 200, 80, 40); // its box
    // Mirroring both ways equals half a turn, which is what the rotated text should look like.
    const QImage turned = picture(text).copy(place), expected = upright.copy(place).mirrored(true, true);
    EXPECT_NE(turned, upright.copy(place));
    int different = 0;
    for (int x = 0; x < place.width(); ++x)
        for (int y = 0; y < place.height(); ++y)
            different += std::abs(qGray(turned.pixel(x, y)) - qGray(expected.pixel(x, y))) > 128;
    EXPECT_LT(different, 20) << "smoothing at the rims";
}

TEST(DrawingPainter, EachLineOfATextStandsBelowTheOneBefore)
{
    TextElement text;
    text.text = "HHH\r\nHHH";
    text.setTextFontSize(20);
    text.setStart({50, 150});
    text.measure(&measureText);
    const QImage drawn = picture(text);
    // At two pixels to the centimetre, half the height of the two lines comes to as many pixels as
    // the full height has centimetres.
    const int width = int(2 * text.width), line = int(text.height); // pixels
    EXPECT_FALSE(isEmpty(drawn, {100, 100, width, line}));
    EXPECT_FALSE(isEmpty(drawn, {100, 100 + line, width, line}));
    // No ink to the right or below shows that the carriage return is neither drawn nor counted as
    // another line break.
    EXPECT_TRUE(isEmpty(drawn, {100 + width, 0, 100, 400}));
    EXPECT_TRUE(isEmpty(drawn, {0, 100 + 2 * line, 600, 100}));
}

TEST(DrawingPainter, PinnedMeasuresHaveFiguresAndEnds)
{
    AnnotationLineMeasurementElement length;
    length.setStart({50, 100});
    length.setEnd({250, 100});
    length.finalizeGeometry();
    const QImage long_ = picture(length);
    EXPECT_FALSE(isEmpty(long_, {98, 194, 4, 3})) << "the tick at its end";
    EXPECT_TRUE(isEmpty(long_, {150, 190, 40, 6})) << "only the line";
    EXPECT_FALSE(isEmpty(long_, {280, 190, 40, 6})) << "the figure";
    // The ends are now at pixels 100 and 120, which leaves no space for a figure between them, so
    // it is looked for from 124 on.
    length.setEnd({60, 100});
    length.finalizeGeometry();
    EXPECT_FALSE(isEmpty(picture(length), {124, 190, 40, 20})) << "no room between the ends: behind them";
    const QImage narrowPage
        = picture([](DisplayList &list) { list.extents = {{{50, 100}, {60, 100}, "10 cm"}}; });
    EXPECT_FALSE(isEmpty(narrowPage, {124, 152, 40, 20})) << "its overall size, too";

    AnnotationAngleMeasurementElement angle;
    angle.setOrigin({100, 50});
    angle.setRadius(60);
    angle.setStart({160, 50});
    angle.setEnd({100, 110});
    angle.calculateAngles();
    angle.finalizeGeometry();
    // The origin is pixel (200, 300), and half way along the right angle the arc is 60 * 0.707 =
    // 42.4 cm, or 85 pixels, from it both ways.
    const QPoint middle(200 + 85, 300 - 85); // of the arc
    EXPECT_FALSE(isEmpty(picture(angle), QRect(middle - QPoint(12, 12), QSize(24, 24))));
}

TEST(DrawingPainter, WhatIsForReferenceIsFaintAndSaysSo)
{
    ReferenceNoteElement note;
    note.elements()->push_back(std::make_shared<LineElement>(Point(20, 20), Point(280, 180)));
    note.elements()->front()->edgeStyle = 4;
    note.finalizeGeometry();
    const QImage image = picture(note);
    EXPECT_GT(image.pixelColor(100, 340).lightness(), 180) << "its line";
    EXPECT_FALSE(isEmpty(image, {240, 180, 30, 40})) << "its name";
}

TEST(DrawingPainter, RoundThingsTellBothSizes)
{
    DrawingEntity page;
    page.elements = {std::make_shared<EllipseElement>(Point(150, 100), 0.f, 80.f, 50.f)};
    page.finalizeForRendering();
    for (const auto &[width, sizes] : {std::pair(80.f, 2u), std::pair(2.f, 1u)}) {
        // Changes the ellipse that the page holds, so its arcs must be made anew from the new
        // width before the geometry is finalized.
        auto &ellipse = static_cast<EllipseElement &>(*page.elements[0]);
        ellipse.setWidth(width);
        ellipse.createArcElements();
        ellipse.finalizeGeometry();
        DisplayList list;
        addSizes(list, page, Units(UnitType::Centimeters, 1), {});
        ASSERT_EQ(list.extents.size(), sizes);
        // The height comes first in both passes, so it is the width of 2 that gets no extent of
        // its own.
        EXPECT_EQ(list.extents[0].text, "50.0 cm");
    }
    const QImage image
        = picture([&](DisplayList &list) { addSizes(list, page, Units(UnitType::Centimeters, 1), {}); });
    // Just sizes are painted, not the ellipse, so ink at column 300, its middle, must come from
    // the line of its height.
    EXPECT_FALSE(isEmpty(image, {297, 160, 6, 10}));
}

TEST(DrawingPainter, CirclesTellTheirRadiusOnceAndClearOfTheirLine)
{
    const QRect inside(288, 188, 24, 24);
    for (const auto &[radius, isInside] : {std::pair(10.f, false), std::pair(60.f, true)}) {
        const auto circle = std::make_shared<EllipseElement>(Point(150, 100), 0.f, 2 * radius, 2 * radius);
        circle->createArcElements();
        DrawingEntity page;
        page.elements = {circle};
        page.finalizeForRendering();
        const QImage image = picture([&](DisplayList &list) {
            addSizes(list, page, Units(UnitType::Centimeters, 1), {.dimensions = false, .radius = true});
            EXPECT_EQ(list.labels.size(), 1u) << "it has four arcs";
        });
        // A radius of 10 cm is 20 pixels, too little for the text, so the middle stays free and
        // the text stands left of the circle. With 60 cm the same text falls within the circle,
        // and the line of the radius reaches its middle.
        EXPECT_EQ(isEmpty(image, inside), !isInside);
        EXPECT_FALSE(isEmpty(image, {220, 205, 60, 25}));
    }
}

TEST(DrawingPainter, SizesOfAHoleLeaveTheNextOneInSight)
{
    DrawingEntity page;
    for (const float x : {100.f, 125.f}) {
        const auto hole = std::make_shared<EllipseElement>(Point(x, 100), 0.f, 10.f, 10.f);
        hole->createArcElements();
        page.elements.push_back(hole);
    }
    page.finalizeForRendering();
    const auto paint = [&](bool hasSizes) {
        return picture([&](DisplayList &list) {
            addElements(list, page.elements, nullptr);
            if (hasSizes)
                addSizes(list, page, Units(UnitType::Centimeters, 1), {.radius = true});
        });
    };
    const QImage plain = paint(false), measured = paint(true);
    EXPECT_FALSE(isEmpty(measured, {130, 190, 50, 20})) << "that of the first stands before it";
    // The holes end at pixel 210 and begin again at 240, so the gap is too narrow for a text; the
    // size of the first goes to its left.
    const QRect between(212, 185, 26, 30);
    EXPECT_EQ(measured.copy(between), plain.copy(between));
}
