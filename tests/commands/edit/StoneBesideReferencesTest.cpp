/*
 * Draws a stone outline plus reference lines for walls and cabinets in the style "Default", then
 * taps where the two lie close together and checks which of them a command takes. A test adds its
 * outlines first, starts a command, adjusts settings and taps; the result is read back as the box
 * or count of a style, or from an element by its index. y grows towards the back, so the bottom of
 * a box is the side at the wall.
 */
#include "EditedPage.h"
#include "adornments/Adornments.h"
#include "model/elements/Lists.h"

using namespace vardel;

namespace {

// A top whose back is a wall. What was measured around it lies beside the stone or right on its sides.
class StoneBesideReferencesTest : public EditedPage
{
protected:
    // The name must be in the job's set, as the lookup's result is used directly.
    int styleOf(const char *name) const { return open.job().edgeStyleSet->findByName(name)->styleId; }
    void addTop(const Points &corners, const char *front = "Eased And Polished")
    {
        // The modulo closes the outline: with four corners the last side runs from corner 3 back
        // to corner 0. Side i starts at corner i, and the indices into the page's elements further
        // down rest on that.
        for (std::size_t i = 0; i < corners.size(); ++i)
            add(std::make_shared<LineElement>(corners[i], corners[(i + 1) % corners.size()]),
                i == 0 ? front : "Unfinished");
    }
    // Goes round like addTop, so after a top with four sides the first side of the reference is
    // element 4.
    void addReference(const Points &corners)
    {
        for (std::size_t i = 0; i < corners.size(); ++i)
            add(std::make_shared<LineElement>(corners[i], corners[(i + 1) % corners.size()]), "Default");
    }
    Rect boxOf(const char *style) const // of all in this style
    {
        ElementList found;
        for (const ElementPtr &element : open.page().entity.elements)
            if (element->edgeStyle == styleOf(style))
                found.push_back(element);
        return boundingBoxOf(found);
    }
    int countOf(const char *style) const
    {
        return int(std::ranges::count(open.page().entity.elements, styleOf(style), &Element::edgeStyle));
    }
    // Taps the left side at y = 30, then a point 20 further out for the direction, and leaves no
    // copy behind. `left` must be where the side stands now and is moved along with it, so calls
    // can follow each other: from 0, steps of 2.54 and 1 lead to -2.54 and -3.54. The tests then
    // tap the back and this side to join them again.
    void moveLeftSide(float by, float &left)
    {
        start("OffsetElementCommand", "offset", by);
        command()->setSetting("duplicateMode", false);
        tap({{left, 30}, {left - 20, 30}});
        left -= by;
    }
};

TEST_F(StoneBesideReferencesTest, ATaperThatIsDrawnOnFollowsItsWall)
{
    const struct {
        const char *type, *setting;
    } tools[]
        = {{"FilletSharpCommand", nullptr},
           {"FilletRadiusCommand", "radius"},
           {"FilletChamferCommand", "offset"},
           {"DrawExtendTrimCommand", nullptr}};
    for (const auto &[type, setting] : tools) {
        SCOPED_TRACE(type);
        // Each tool gets a drawing of its own, free of the sides that were moved for the one
        // before.
        open.job().showDrawing(open.job().createBlankDrawing());
        addTop({{0, 0}, {200, 0}, {200, 60}, {100, 59.5f}, {0, 60}}, "Unfinished");
        addReference({{0, 0}, {100, 0}, {100, 60}, {0, 60}}); // a cabinet
        start("DrawScribeLineCommand", "taperLength", 5.08f);
        // At x = 60 the back between (100, 59.5) and (0, 60) lies at 59.7, so the tap is right on
        // it.
        tap({{60, 59.7f}});
        command()->done();
        wait();
        float left = 0;
        for (const float overhang : {2.54f, 1.f, 15.f}) { // changed again, then a longer run
            moveLeftSide(overhang, left);
            start(type, setting, 0.5f);
            // left + overhang is where the side stood before this move, so the first tap lands 2
            // inside the old corner: at x = 2, then -0.54, then -1.54.
            tap({{left + overhang + 2, 59.9f}, {left, 30}});
            EXPECT_EQ(told(), "");
            const Rect stone = boxOf("Unfinished");
            EXPECT_NEAR(stone.left, left, 0.01);
            // The measured slope of 0.5 in 100, simply carried on, would end at 60.013 after the
            // first move and at 60.09 after the last, both past this limit.
            EXPECT_LE(stone.bottom, 60.01) << "it would reach into the wall at " << left;
        }
    }
}

// Its parts are as short as a taper, and the back of the cabinet below leads along beside them.
TEST_F(StoneBesideReferencesTest, AWallMeasuredInShortPartsIsDrawnOnInItsOwnDirection)
{
    addTop({{0, 0}, {200, 0}, {200, 60}, {100, 60}, {12, 60.4f}, {0, 60}});
    addReference({{0, 0}, {60, 0}, {60, 59.5f}, {0, 59.5f}});
    float left = 0;
    moveLeftSide(6, left);
    start("FilletSharpCommand");
    tap({{20, 60.4f}, {left, 30}});
    // Element 4 is the part from (12, 60.4) to (0, 60). Its y drops by 0.4 over 12, so 6 further
    // on it is at 59.8; led along the cabinet's back it would end at 60.
    EXPECT_NEAR(open.page().entity.elements[4]->end().y, 59.8, 0.01);
}

TEST_F(StoneBesideReferencesTest, ASideGoesOnInItsSteepTaper)
{
    for (const bool isMeasuredBackward : {false, true}) {
        SCOPED_TRACE(isMeasuredBackward);
        open.job().showDrawing(open.job().createBlankDrawing());
        Points corners{{0, 0}, {200, 0}, {200, 60}, {100, 58.8f}, {0, 60}};
        // Turns the direction of the lines round and makes a back part the first side. With all
        // sides unfinished this changes no style.
        if (isMeasuredBackward)
            std::reverse(corners.begin(), corners.end());
        addTop(corners, "Unfinished");
        start("DrawScribeLineCommand", "taperLength", 5.08f);
        tap({{60, 59.3f}});
        command()->done();
        wait();
        float left = 0;
        moveLeftSide(2.54f, left);
        // Moving the left side opened two corners. Back and front are both joined to it again, and
        // the outline must then count as one stone.
        start("FilletSharpCommand");
        tap({{60, 58.8f}, {left, 30}});
        start("FilletSharpCommand");
        tap({{60, 0}, {left, 30}});
        EXPECT_EQ(stoneOf(*open.page().adornments, *open.job().edgeStyleSet).size(), 1);
        EXPECT_LE(boxOf("Unfinished").bottom, 60.1);

        open.designer.fingerWidthOnPage = 2;
        start("DrawBacksplashCommand", "offset", 5);
        open.settings.designerTemplate.set("edgeStyleId", styleOf("Backsplash"));
        tap({{60, 58.8f}});
        const Rect splash = boxOf("Backsplash");
        // The 200 of the top and the 2.54 of the move: the splash covers the whole back, though
        // the tap is on one part of it.
        EXPECT_NEAR(splash.width(), 202.54, 0.01);
        EXPECT_GT(splash.top, 60) << "it would lie on the top";
    }
}

TEST_F(StoneBesideReferencesTest, WhatIsNoTaperIsNoPartOfTheSideBeforeIt)
{
    // In both cases the last 20 of the back leave the long side: by 6 towards the front, or by 5
    // along with a wall of the same slope that lies 0.2 behind.
    const struct {
        const char *what;
        float end; // of the line after the long side
        Points reference;
    } cases[]
        = {{"a flat corner above a cabinet's front", 54, {{0, 54}, {200, 54}, {200, 10}, {0, 10}}},
           {"a side that bends with its wall",
            65,
            {{0, 60.2f}, {180, 60.2f}, {200, 65.2f}, {200, 90}, {0, 90}}}};
    for (const auto &[what, end, reference] : cases) {
        SCOPED_TRACE(what);
        open.job().showDrawing(open.job().createBlankDrawing());
        addTop({{0, 0}, {200, 0}, {200, end}, {180, 60}, {0, 60}});
        addReference(reference);
        start("DrawBacksplashCommand");
        open.settings.designerTemplate.set("edgeStyleId", styleOf("Backsplash"));
        tap({{90, 60}});
        EXPECT_NEAR(boxOf("Backsplash").width(), 180, 0.01);
        start("FilletSharpCommand");
        tap({{90, 60}, {200, 30}});
        // Element 3 is the long side, which began at (180, 60). It is itself drawn on by 20 to the
        // right side; the short line at its end is not taken for its continuation.
        EXPECT_TRUE(samePoint(open.page().entity.elements[3]->start(), {200, 60}));
    }
}

TEST_F(StoneBesideReferencesTest, WhereAWallTurnsAwayItsLastPartLeadsToTheCorner)
{
    addTop({{0, 0}, {200, 0}, {200, 60}, {20, 60}, {0, 60.5f}});
    // The wall's last part has the slope of the stone's, 0.5 in 20, and lies 0.2 behind it. At (0,
    // 60.7) the outline turns off towards (0, 90).
    addReference({{0, 60.7f}, {20, 60.2f}, {200, 60.2f}, {200, 90}, {0, 90}}); // as measured
    float left = 0;
    moveLeftSide(4, left);
    start("FilletSharpCommand");
    tap({{10, 60.25f}, {left, 30}});
    // Going on by 4 at 0.5 in 20 adds 0.1 to the 60.5.
    EXPECT_TRUE(samePoint(open.page().entity.elements[3]->end(), {-4, 60.6f}));
}

TEST_F(StoneBesideReferencesTest, WhatLiesOnOrBesideASideForReferenceIsNotMeant)
{
    const Points range{{200, 0}, {276, 0}, {276, 60}, {200, 60}},
        cabinet{{0, 0}, {200, 0}, {200, 60}, {0, 60}};
    // The cabinet's lines lie exactly on the stone's, so distance cannot tell them apart, and the
    // order in which they were added must not decide either.
    for (const bool isDrawnLater : {false, true}) {
        SCOPED_TRACE(isDrawnLater ? "drawn later" : "drawn before");
        open.job().showDrawing(open.job().createBlankDrawing());
        const auto addReferences = [&] {
            addReference(range);
            addReference(cabinet);
        };
        if (!isDrawnLater)
            addReferences();
        addTop({{0, 0}, {200, 0}, {200, 60}, {0, 60}});
        if (isDrawnLater)
            addReferences();
        const Rect references = boxOf("Default");

        start("DrawBacksplashCommand", "height", 10);
        open.settings.designerTemplate.set("edgeStyleId", styleOf("Backsplash"));
        tap({{150, 60.2f}});
        // 200 is the top alone; with the range beside it the splash would be 276 wide.
        EXPECT_NEAR(boxOf("Backsplash").width(), 200, 0.01);

        start("EdgeStyleReviseCommand");
        open.settings.designerTemplate.set("edgeStyleId", styleOf("Mitered"));
        tap({{150, 0}, {150, 0}}); // the second time it has the style
        EXPECT_NEAR(boxOf("Mitered").width(), 200, 0.01);
        // A count of 2 would mean that the second tap had passed the style on to the cabinet's
        // line underneath.
        EXPECT_EQ(countOf("Mitered"), 1);

        start("OffsetEdgeCommand", "offset", 2.54f);
        command()->setSetting("duplicateMode", false);
        tap({{150, 0.1f}, {150, -20}});
        EXPECT_NEAR(boxOf("Mitered").top, -2.54, 0.01);

        const Rect after = boxOf("Default");
        EXPECT_TRUE(samePoint(after.topLeft(), references.topLeft()));
        EXPECT_TRUE(samePoint(after.bottomRight(), references.bottomRight()));
    }
}

TEST_F(StoneBesideReferencesTest, WhereTwoTopsTouchTheSideThatLacksTheStyleGetsIt)
{
    for (const bool isFirst : {true, false}) { // of its sides
        SCOPED_TRACE(isFirst);
        open.job().showDrawing(open.job().createBlankDrawing());
        addTop({{0, 0}, {100, 0}, {100, 60}, {0, 60}});
        addReference({{0, 0}, {100, 0}, {100, 60}, {0, 60}}); // its cabinet
        addReference({{0, 0}, {100, 0}, {100, -60}, {0, -60}}); // a top that nobody has styled yet
        open.settings.designerTemplate.set("edgeStyleId", styleOf("Eased And Polished"));
        start("EdgeStyleReviseCommand");
        if (!isFirst)
            tap({{100, -30}, {50, -60}, {0, -30}});
        // Counted after the other three sides have taken the style, so a rise is due to the tap on
        // the shared line. The top's own front there has the style from the start and cannot add
        // to it.
        const int before = countOf("Eased And Polished");
        tap({{50, 0}});
        EXPECT_GT(countOf("Eased And Polished"), before);
    }
}

TEST_F(StoneBesideReferencesTest, WhoZoomsInMeansTheLineForReferenceThatWasTapped)
{
    addTop({{0, 0}, {200, 0}, {200, 60}, {0, 60}});
    addReference({{1, 1}, {199, 1}, {199, 59}, {1, 59}});
    open.designer.fingerWidthOnPage = 0.8;
    start("FilletRadiusCommand", "radius", 3);
    // With a finger 0.8 wide the first tap is 0.1 from the reference but 1.1 from the stone's
    // front.
    tap({{150, 1.1f}, {199, 30}});
    EXPECT_EQ(told(), "");
    EXPECT_EQ(countOf("Default"), 5) << "with the round corner";
    start("OffsetElementCommand", "offset", 5);
    command()->setSetting("duplicateMode", false);
    tap({{1.1f, 30}, {20, 30}});
    // Element 7 is the left side of the reference; it stood at x = 1 and moved in by 5.
    EXPECT_NEAR(open.page().entity.elements[7]->start().x, 6, 0.01);
}

TEST_F(StoneBesideReferencesTest, TwoPartsOfOneSideMakeNoCorner)
{
    addTop({{0, 0}, {200, 0}, {200, 60}, {100, 60}, {0, 60}});
    // Crosses the back at x = 40, right where the first tap goes: after 30 of its 60 it has
    // covered half of the 3 from 58.5 to 61.5.
    add(std::make_shared<LineElement>(Point(10, 58.5f), Point(70, 61.5f)), "Default"); // another wall
    start("FilletSharpCommand");
    tap({{40, 60.2f}, {160, 60}});
    EXPECT_NE(told(), "");
    EXPECT_NEAR(boxOf("Unfinished").width(), 200, 0.01);
}

TEST_F(StoneBesideReferencesTest, TheOldWallBehindAScribedEdgeIsNotMeant)
{
    addTop({{0, 0}, {200, 0}, {200, 60}, {100, 58.8f}, {0, 60}});
    start("DrawScribeLineCommand", "taperLength", 5.08f);
    tap({{60, 59.3f}});
    command()->done();
    wait();
    // On the old wall, which lies at 59.76 here. Scribing leaves it on the page in the style
    // "Default", so boxOf can watch it without an addReference.
    const Point wall{20, 59.8f};
    for (const char *type : {"OffsetElementCommand", "OffsetEdgeCommand"}) {
        start(type, "offset", 1);
        command()->setSetting("duplicateMode", false);
        tap({wall, {40, 20}});
        EXPECT_NEAR(boxOf("Default").bottom, 60, 0.01) << type;
        // Lets the second command start from the same page as the first.
        EXPECT_TRUE(undo());
        wait();
    }
    float left = 0;
    moveLeftSide(2, left);
    start("FilletSharpCommand");
    tap({wall, {left, 30}});
    // Had the old line been drawn on in place of the stone, its box would begin at -2.
    EXPECT_NEAR(boxOf("Default").left, 0, 0.01);
    EXPECT_LT(boxOf("Unfinished").bottom, 60.1);
}

} // namespace
