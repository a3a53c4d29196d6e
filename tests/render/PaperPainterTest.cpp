/*
 * Draws elements, lengths and names through a PaperPainter onto a white image of 400 by 200 pixels
 * and judges the result mostly by the bounds of its dark pixels. Model y points up and image y
 * down, so a point at y 150 lands in row 50. Within one draw call, lengths and names make way for
 * what was placed before, so the order inside the drawing function matters. The PaperRoom tests
 * ask the record of taken space directly, without an image.
 */
#include "render/PaperPainter.h"

#include "adornments/Adornments.h"
#include "core/Units.h"
#include "model/edges/EdgeStyleLabel.h"
#include "model/elements/ArcElement.h"
#include "model/elements/EllipseElement.h"
#include "model/elements/ReferenceNoteElement.h"
#include "model/elements/TextElement.h"
#include "model/entities/DrawingEntity.h"
#include "model/entities/EdgeStyleSetEntity.h"
#include "render/AdornmentDisplay.h"
#include "render/DrawingDisplay.h"
#include "render/DrawingPainter.h"

#include <QImage>
#include <gtest/gtest.h>
#include <numbers>

using namespace vardel;

namespace {

class Paper
{
public:
    Paper()
        : _image(400, 200, QImage::Format_RGB32)
    {
        _image.fill(Qt::white);
    }

    // The PaperPainter is new for each call, so things that must heed each other belong into the
    // same f. The QPainter ends with the call, before the image is read.
    template <class F> void draw(F f, const EdgeStyleSetEntity &styles = EdgeStyleSetEntity::builtIn())
    {
        QPainter painter(&_image);
        const Units units(UnitType::Centimeters, 1);
        PaperPainter paper(painter, styles, units, {}, QTransform(1, 0, 0, -1, 0, 200), {0, 0, 400, 200});
        f(paper);
    }
    void paint(const Element &element) // as the screen does
    {
        QPainter painter(&_image);
        DisplayList list;
        addElement(list, element, DrawingStyle::Normal);
        // Qualified because the member function of the same name hides the free one.
        vardel::paint(
            painter, list, DrawingLook(EdgeStyleSetEntity::builtIn(), false), {1, 0, 0, -1, 0, 200});
    }
    // Bounds of the pixels darker than a grey of 200, which leaves out the faint rims of smoothed
    // lines. The rect is null if there are none. Its sides are inclusive: rows 5 to 7 give a
    // height of 3.
    QRect ink(const QRect &area = {0, 0, 400, 200}) const
    {
        QRect found;
        for (int y = area.top(); y <= area.bottom(); ++y)
            for (int x = area.left(); x <= area.right(); ++x)
                if (qGray(_image.pixel(x, y)) < 200)
                    found |= QRect(x, y, 1, 1);
        return found;
    }
    QColor at(QPoint point) const { return _image.pixelColor(point); }

private:
    QImage _image;
};

} // namespace

TEST(PaperPainter, FitsABoxIntoTheMiddle)
{
    // The width limits the scale: 842 / 200 = 4.21 is less than 575 / 100 = 5.75. Of this 0.8 is
    // used, which gives 3.368 and leaves a margin.
    const QTransform map = fitOnPaper(Rect(Point{10, 20}, Point{210, 120}), QRectF(0, 0, 842, 575));
    EXPECT_NEAR(map.m11(), 3.368, 1e-6);
    EXPECT_EQ(map.map(QPointF(110, 70)).toPoint(), QPoint(421, 288)); // half of 575, rounded
    EXPECT_LT(map.map(QPointF(110, 120)).y(), map.map(QPointF(110, 20)).y()) << "the page's y points up";
    EXPECT_EQ(fitOnPaper(Rect(Point{5, 5}, Point{5, 5}), QRectF(0, 0, 842, 575)).m11(), 1) << "a point";
}

TEST(PaperPainter, LengthsStandBesideTheirEdgeOnTheSideOfThePoint)
{
    for (const bool above : {true, false}) {
        Paper paper;
        paper.draw([above](PaperPainter &p) {
            // The edge runs from right to left in both cases, so the third point alone picks the
            // side: y 110 is row 90, above the edge in row 100.
            p.drawLengths({{{300, 100}, {100, 100}, {200, above ? 110.f : 90.f}}});
        });
        const QRect ink = paper.ink();
        EXPECT_NEAR(ink.left(), 100, 1);
        EXPECT_NEAR(ink.right(), 300, 1);
        EXPECT_TRUE(above ? ink.bottom() < 98 : ink.top() > 102);
        // The line of the length is thinner than this, so more height in the middle can only come
        // from the text.
        EXPECT_GT(paper.ink({180, 60, 40, 80}).height(), 5) << "the text in the middle";
    }
}

TEST(PaperPainter, LengthsRunAlongNoOtherEdge)
{
    for (const float width : {200.f, 20.f}) { // the text has no room on the short one
        const auto drawLength
            = [width](PaperPainter &p) { p.drawLengths({{{100, 100}, {100 + width, 100}, {110, 110}}}); };
        Paper alone;
        alone.draw(drawLength);
        // Finds the row in which the length's line runs while nothing is in its way. Columns 104
        // to 115 avoid the text, which stands in the middle of the long edge and beyond the end of
        // the short one.
        const int row = alone.ink({104, 0, 12, 200}).center().y();
        // An edge now takes that very row. If the pixel there looks the same with and without the
        // length, the length's line has gone elsewhere.
        const auto edge = std::make_shared<LineElement>(
            Point{100, float(200 - row)}, Point{100 + width, float(200 - row)});
        edge->edgeStyle = 4;
        Paper bare, paper;
        bare.draw([&edge](PaperPainter &p) { p.draw(ElementList{edge}); });
        paper.draw([&](PaperPainter &p) {
            p.draw(ElementList{edge});
            drawLength(p);
        });
        EXPECT_EQ(paper.at({110, row}), bare.at({110, row})) << width;
    }
}

TEST(PaperPainter, LengthsWithoutRoomStandBeyondTheSecondEnd)
{
    Paper paper;
    paper.draw([](PaperPainter &p) { p.drawLengths({{{100, 100}, {110, 100}, {105, 110}}}); });
    EXPECT_GT(paper.ink({112, 60, 100, 80}).width(), 15);
    EXPECT_LT(paper.ink({102, 60, 7, 80}).height(), 3) << "only the line between the ends";
}

TEST(PaperPainter, EdgesWithoutAUsableStyleTakeTheFirstOne)
{
    EdgeStyleSetEntity styles = EdgeStyleSetEntity::builtIn();
    std::vector<EdgeStyle> changed = styles.styles();
    for (EdgeStyle &style : changed) {
        // The color is ARGB, a dark red with 192 in its red channel. The stroke must be
        // continuous, or the pixel looked at in the middle could fall into a gap.
        if (style.styleId == 0)
            style.color = "#FFC00000", style.rendering.stroke.style = "continuous";
        if (style.styleId == 4)
            style.color = "green-ish";
        if (style.styleId == 15)
            style.isActive = false;
    }
    styles.setStyles(changed);
    const auto line = std::make_shared<LineElement>(Point{10, 100}, Point{390, 100});
    // Style 0 is the first one itself, 4 has a color that cannot be parsed, 15 is switched off and
    // 4711 stands for an id that no style has.
    for (const int id : {0, 4, 15, 4711}) {
        line->edgeStyle = id;
        Paper paper;
        paper.draw([&line](PaperPainter &p) { p.draw(ElementList{line}); }, styles);
        const QPoint center = paper.ink().center();
        // The center of a null rect is not above 0, so this stops the test if no line was drawn at
        // all.
        ASSERT_GT(center.x(), 0) << id;
        EXPECT_GT(paper.at(center).red(), paper.at(center).green() + 50) << id;
    }
}

TEST(PaperPainter, FlatArcsMeetTheirCorners)
{
    constexpr float kHalf = 180;
    // The height of the arc over its chord of 360. For 20 the radius is (32400 + 400) / 40 = 820
    // and the center lies at y -790, so the arc rises from y 10 to 30, which is row 190 to 170.
    // For 0.05 the radius is about 324000, where neighboring floats are 1/32 apart and rounding
    // begins to show; 180 gives a half circle.
    for (const float bow : {0.05f, 0.3f, 1.f, 20.f, 180.f}) {
        const float radius = (kHalf * kHalf + bow * bow) / (2 * bow);
        const float quarter = std::numbers::pi_v<float> / 2, angle = std::asin(kHalf / radius);
        const auto arc = std::make_shared<ArcElement>(
            Point{200, 10 + bow - radius}, radius, quarter - angle, quarter + angle);
        arc->edgeStyle = 4;
        Paper paper, screen;
        paper.draw([&arc](PaperPainter &p) { p.draw(ElementList{arc}); });
        screen.paint(*arc);
        // Paper and screen are painted by different code, and both have to reach the corners.
        for (const QRect &ink : {paper.ink(), screen.ink()}) {
            EXPECT_NEAR(ink.left(), 200 - kHalf, 2) << bow;
            EXPECT_NEAR(ink.right(), 200 + kHalf, 2) << bow;
            EXPECT_NEAR(ink.top(), 190 - bow, 2) << bow;
            EXPECT_NEAR(ink.bottom(), 190, 2) << bow;
        }
    }
}

TEST(PaperPainter, DrawsEachLineOfAText)
{
    const auto text = std::make_shared<TextElement>();
    text->text = "Bar\r\ntop";
    text->setTextFontSize(20);
    text->setStart({50, 150});
    text->finalizeGeometry();
    Paper paper;
    paper.draw([&text](PaperPainter &p) { p.draw(ElementList{text}); });
    const QRect ink = paper.ink();
    EXPECT_NEAR(ink.left(), 51, 2);
    EXPECT_GE(ink.top(), 50) << "hangs below its start";
    // At font size 20 this height takes two lines, and the small width below shows that they do
    // not stand side by side.
    EXPECT_GT(ink.height(), 35);
    EXPECT_LT(ink.width(), 50);
}

TEST(PaperPainter, WhatIsForReferenceHidesNoOtherLines)
{
    const auto edge = std::make_shared<LineElement>(Point(100, 150), Point(300, 150));
    edge->edgeStyle = 4;
    // The two walls span a box from (50, 20) to (350, 180), which encloses the edge at y 150. The
    // note is drawn after the edge and must not blank out that box.
    const auto walls = std::make_shared<ReferenceNoteElement>();
    *walls->elements()
        = {std::make_shared<LineElement>(Point(50, 180), Point(350, 180)),
           std::make_shared<LineElement>(Point(50, 180), Point(50, 20))};
    walls->finalizeGeometry();
    Paper paper;
    paper.draw([&](PaperPainter &p) { p.draw(ElementList{edge, walls}); });
    EXPECT_FALSE(paper.ink({150, 45, 100, 10}).isNull());
}

TEST(PaperPainter, HiddenEdgesAreLeftOut)
{
    const auto sink = std::make_shared<EllipseElement>(Point(320, 100), 30);
    sink->createArcElements();
    DrawingEntity page;
    page.elements
        = {std::make_shared<LineElement>(Point(10, 100), Point(100, 100)),
           std::make_shared<ArcElement>(Point(200, 100), 40, 0, 1), sink};
    // Runs before the last line joins the page, so that line keeps a style that shows. It lies at
    // y 20, which is row 180. Had nothing been drawn, the top of the null rect would be 0 and the
    // check would fail as well.
    for (const ElementPtr &element : page.elements)
        element->setEdgeStyle(4);
    page.elements.push_back(std::make_shared<LineElement>(Point(10, 20), Point(390, 20)));
    page.finalizeForRendering();
    const AdornmentAids shown{
        .dimensions = false, .isEdgeStyleShowing = [](int style) { return style != 4; }};
    Paper paper;
    paper.draw([&](PaperPainter &p) { p.drawPage(page, {}, shown); });
    EXPECT_GT(paper.ink().top(), 175);
}

TEST(PaperPainter, NamesKeepClearOfWhatTheUserWrote)
{
    const auto text = std::make_shared<TextElement>();
    text->text = "Cooktop";
    text->setTextFontSize(20);
    text->setStart({160, 115});
    text->finalizeGeometry();
    // Gives the bounds of all ink and of rows 90 to 109, where the user's text stands. The box to
    // be named has its middle at (200, 100), right on that text. A name that gives way makes the
    // whole taller and leaves the strip as it was.
    const auto inkOf = [&text](bool isNamed) {
        Paper paper;
        paper.draw([&](PaperPainter &p) {
            p.draw(ElementList{text});
            if (isNamed)
                p.drawName(Rect(Point{100, 50}, Point{300, 150}), "Island");
        });
        return std::pair(paper.ink(), paper.ink({0, 90, 400, 20}));
    };
    EXPECT_GT(inkOf(true).first.height(), inkOf(false).first.height() + 5);
    EXPECT_EQ(inkOf(true).second, inkOf(false).second);
}

TEST(PaperPainter, NamesOfEdgesStayWithinANarrowPiece)
{
    // The edges lie in rows 100 and 87. Rows 89 to 97 keep clear of their own ink, so what is
    // found there is the name.
    const auto lower = std::make_shared<LineElement>(Point{100, 100}, Point{300, 100});
    const auto upper = std::make_shared<LineElement>(Point{100, 113}, Point{300, 113});
    Paper paper;
    paper.draw([&](PaperPainter &p) {
        p.draw(ElementList{lower, upper});
        EdgeStyleLabel label;
        label.text = "EP";
        label.angle = 0;
        label.start = {200, 109};
        label.baseLineStart = lower->start();
        label.baseLineEnd = lower->end();
        p.draw(label);
    });
    EXPECT_GT(paper.ink({100, 89, 200, 9}).height(), 3) << "between the edges";
    EXPECT_TRUE(paper.ink({0, 0, 400, 85}).isEmpty());
    EXPECT_TRUE(paper.ink({0, 103, 400, 97}).isEmpty());
}

TEST(PaperPainter, NamesOfEdgesStayBesideTheirEdge) // also those that begin near its end
{
    Paper paper;
    paper.draw([&](PaperPainter &p) {
        EdgeStyleLabel label;
        label.text = "EP";
        label.angle = 0;
        label.start = {125, 109};
        label.baseLineStart = {100, 100};
        label.baseLineEnd = {300, 100};
        // Each repetition finds the places of the earlier ones taken and has to move along the
        // edge. It may not slip past the start at x 100, just 25 before the label's own start.
        for (int i = 0; i < 6; ++i)
            p.draw(label);
    });
    EXPECT_GE(paper.ink().left(), 99);
    EXPECT_GT(paper.ink().right(), 160);
}

TEST(PaperRoom, ASlantedTextTakesNoMoreThanItCovers)
{
    constexpr double kSlant = 0.5;
    // A shift of 13 across the slant, one more than the text's height of 12, so a parallel text
    // just fits. An upright box around the first text would measure about 76 by 49 and leave no
    // room for it. With the opposite slant the two texts cross.
    const QPointF middle(100, 100), below(-std::sin(kSlant) * 13, std::cos(kSlant) * 13);
    PaperRoom room({0, 0, 200, 200});
    room.take(PaperBox(middle, {80, 12}, kSlant).corners, PaperRoom::Text);
    EXPECT_FALSE(room.isFree(PaperBox(middle, {4, 4})));
    EXPECT_TRUE(room.isFree(PaperBox(middle + below, {80, 12}, kSlant)));
    EXPECT_FALSE(room.isFree(PaperBox(middle + below, {80, 12}, -kSlant)));
}

TEST(PaperPainter, TheSearchForRoomEnds) // also for a piece of impossible length from a damaged file
{
    Paper paper;
    // A step of ordinary size added to 1e20 is lost in rounding, so a search walking along the
    // piece cannot count on reaching its end.
    paper.draw([](PaperPainter &p) { p.drawName({{0, 100}, {1e20f, 100}}, "Top"); });
    EXPECT_TRUE(paper.ink().isNull());
}

TEST(PaperRoom, ATextFarOutsideTakesNothingBeforeIt)
{
    PaperRoom room({0, 0, 4000, 200});
    room.take(PaperBox({1e6, 100}, {80, 12}).corners, PaperRoom::Text);
    // This box spans 3860 to 3940, well inside the room. The next one reaches 4030, past the end
    // at 4000, and so is not free.
    EXPECT_TRUE(room.isFree(PaperBox({3900, 100}, {80, 12})));
    EXPECT_FALSE(room.isFree(PaperBox({3990, 100}, {80, 12})));
}

TEST(PaperPainter, BothSizesOfAnOvalStayClearOfItsMiddle)
{
    for (const QSizeF size : {QSizeF(80, 66), QSizeF(50, 40)}) { // the second has no room for them
        DrawingEntity page;
        page.isNonCalibratedDrawing = true;
        const auto oval = std::make_shared<EllipseElement>(
            Point{200, 100}, 0.f, float(size.width()), float(size.height()));
        oval->createArcElements();
        page.elements = {oval};
        page.finalizeForRendering();
        Paper paper;
        paper.draw([&](PaperPainter &p) { p.drawPage(page, {}, {}); });
        EXPECT_GT(paper.ink().height(), size.height());
        // Four squares of 3 by 3 pixels around the middle at (200, 100). Columns and rows 198 to
        // 201 between them go unchecked, which leaves space for thin lines that cross there.
        for (const QPoint corner : {QPoint(195, 95), {202, 95}, {195, 102}, {202, 102}})
            EXPECT_TRUE(paper.ink({corner, QSize(3, 3)}).isEmpty()) << corner.x() << " " << corner.y();
    }
}
