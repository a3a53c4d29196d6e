/*
 * Taps on a drawn page and runs the replace command to check how edges change their styles. The
 * chosen style lies in the designer template, where the revise command finds it, while the replace
 * command gets its pairs of styles from the designer's dialog. Styles are compared as a row of
 * short names in the order of the elements. Several tests work on two pages, because a replacement
 * for the whole job is undone from the page where it was made.
 */
#include "commands/DrawnPage.h"

using namespace vardel;

namespace {

class EdgeStyleTest : public DrawnPage
{
protected:
    // May also be called while a command runs: the next tap uses the new style.
    void choose(const char *edgeStyle)
    {
        open.settings.designerTemplate.set("edgeStyleId", style(edgeStyle));
    }
    std::string styles(const ElementList &elements) const // by their short names
    {
        QStringList names;
        for (const ElementPtr &element : elements)
            names << open.job().edgeStyleSet->getEdgeStyle(element->edgeStyle)->shortName;
        return names.join(' ').toStdString();
    }
};

} // namespace

TEST_F(EdgeStyleTest, ATapRevisesAnEdgeAndItsLabel)
{
    // The first two sides lie on one straight line, 0 to 40 and 40 to 100, so a tap on the first
    // revises both.
    const ElementList sides = drawPiece({{0, 0}, {40, 0}, {100, 0}, {100, 60}, {0, 60}});
    const auto label = write("EP", {38, 4});
    // Taken before the tap, since the new text is longer and the label must grow around its
    // middle.
    const Point middle = label->mid();
    choose("Mitered");
    start("EdgeStyleReviseCommand");
    tap({{20, 0}});
    EXPECT_EQ(styles(sides), "MTR MTR EP EP EP");
    EXPECT_EQ(label->text, "MTR");
    EXPECT_TRUE(label->mid().closeTo(middle, 0.01));
    // A tap that changes nothing adds no step, so the single undo takes back the first tap.
    tap({{20, 0}}); // has it already
    EXPECT_TRUE(undo());
    EXPECT_EQ(styles(sides), "EP EP EP EP EP");
    EXPECT_EQ(label->text, "EP");

    // Without the edge mode only the tapped side changes, not its straight continuation.
    command().setSetting("edgeMode", false);
    tap({{20, 0}});
    EXPECT_EQ(styles(sides), "MTR EP EP EP EP");
    choose("Drill Hole"); // has no label
    tap({{20, 0}});
    EXPECT_TRUE(label->isDeleted);
}

TEST_F(EdgeStyleTest, BehindAScribedLineTheWallStaysForReference)
{
    // The back is bent by 0.1 at x = 80, so it consists of two sides that are not quite straight.
    drawPiece({{0, 0}, {200, 0}, {200, 60}, {80, 59.9f}, {0, 60}});
    draw({200, 60}, {260, 60}, "Default"); // the cabinet beside the top
    start("DrawScribeLineCommand", {{"taperLength", 5.08f}});
    tap({{40, 59.95f}});
    command().done();
    choose("Mitered");
    start("EdgeStyleReviseCommand");
    tap({{100, 59.9f}});
    // Nine lines: the five sides, the cabinet and three that scribing added. Only the added ones
    // take the chosen style; the two old back sides stay as default lines.
    EXPECT_EQ(styles(live(ElementType::Line)), "EP EP DE DE EP DE MTR MTR MTR");
}

TEST_F(EdgeStyleTest, ASinkGetsNoBacksplash)
{
    const auto sink = std::make_shared<DropInElement>();
    const Point corners[] = {{0, 0}, {50, 0}, {50, 30}, {0, 30}};
    // The remainder closes the outline: the last side runs from corner 3 back to corner 0.
    for (int i = 0; i < 4; ++i)
        sink->elements()->push_back(std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]));
    sink->finalizeDropInCreation();
    add(sink);
    const std::string before = styles(*sink->elements());
    choose("Backsplash");
    start("EdgeStyleReviseCommand");
    tap({{25, 0}});
    EXPECT_TRUE(isRefused());
    EXPECT_EQ(styles(*sink->elements()), before);
}

TEST_F(EdgeStyleTest, UndoOfAReplacementKeepsWhatWasEditedSince)
{
    const auto first = open.job().drawing();
    const ElementList top = drawPiece({{0, 0}, {100, 0}, {100, 60}, {0, 60}});
    open.job().showDrawing(open.job().createBlankDrawing());
    const auto second = open.job().drawing();
    const ElementList island = drawPiece({{0, 0}, {100, 0}, {100, 60}, {0, 60}});
    open.job().showDrawing(first);

    open.start("EdgeStyleReplaceCommand"); // the dialog is dismissed
    EXPECT_EQ(command().type(), "EdgeStyleReviseCommand");
    // Dismissing the dialog leaves no step behind.
    EXPECT_FALSE(page().undoRedo.canUndo());

    const int polished = style("Eased And Polished"), mitered = style("Mitered");
    // The pairs have to be applied in one pass. One after the other, the first would turn EP into
    // MTR and the second would turn all of them back to EP.
    open.designer.edgeStyleChoice = EdgeStyleChoice({{polished, mitered}, {mitered, polished}}, false);
    top[3]->edgeStyle = mitered; // both change places
    open.start("EdgeStyleReplaceCommand");
    EXPECT_EQ(styles(top), "MTR MTR MTR EP");
    EXPECT_EQ(styles(island), "MTR MTR MTR MTR");

    open.job().showDrawing(second);
    // One side is moved and another gets a third style after the replacement. Undo gives the moved
    // side its old style but leaves it at -10, and it passes over the side that is now OG; so does
    // redo.
    island[0]->offset(0, -10);
    island[1]->edgeStyle = style("Ogee");
    open.job().showDrawing(first);
    EXPECT_TRUE(undo());
    EXPECT_EQ(styles(top), "EP EP EP MTR");
    EXPECT_EQ(styles(island), "EP OG EP EP");
    EXPECT_EQ(island[0]->start().y, -10);
    EXPECT_TRUE(redo());
    EXPECT_EQ(styles(island), "MTR OG MTR MTR");
    EXPECT_TRUE(undo());

    open.designer.edgeStyleChoice.isForThisPage = true;
    open.start("EdgeStyleReplaceCommand");
    EXPECT_EQ(styles(top), "MTR MTR MTR EP");
    // The replacement for this page alone leaves the island as the undo left it.
    EXPECT_EQ(styles(island), "EP OG EP EP");
}

// A whole job changes its styles on one page; what another page has undone since must not bring them back.
TEST_F(EdgeStyleTest, UndoOfAMoveLeavesTheStylesOfNow)
{
    const auto first = open.job().drawing();
    open.job().showDrawing(open.job().createBlankDrawing());
    const auto second = open.job().drawing();
    const ElementList island = drawPiece({{0, 0}, {100, 0}, {100, 60}, {0, 60}});
    open.job().showDrawing(first);
    open.designer.edgeStyleChoice = EdgeStyleChoice({{style("Eased And Polished"), style("Mitered")}}, false);
    open.start("EdgeStyleReplaceCommand");

    open.job().showDrawing(second);
    // The side moves by the offset of 5 towards the second tap, not by the 20 between the taps.
    start("OffsetElementCommand", {{"offset", 5.f}, {"duplicateMode", false}});
    tap({{50, 0}, {50, -20}});
    ASSERT_EQ(island[0]->start().y, -5);
    EXPECT_EQ(styles(island), "MTR MTR MTR MTR");
    open.job().showDrawing(first);
    ASSERT_TRUE(undo());
    open.job().showDrawing(second);
    // The move was recorded while the sides were MTR. Its undo (y = 0) and redo (y = -5) may only
    // change the place, so the styles stay EP.
    for (const float y : {0, -5}) {
        ASSERT_TRUE(y == 0 ? undo() : redo());
        EXPECT_EQ(island[0]->start().y, y);
        EXPECT_EQ(styles(island), "EP EP EP EP");
    }
}
