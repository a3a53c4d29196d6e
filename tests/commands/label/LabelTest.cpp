/*
 * Drives the measuring and labelling commands by taps, pointer moves and settings on lines and
 * pieces drawn beforehand. Measuring shows its texts in the preview and leaves nothing to undo,
 * whereas labelling adds elements to the page, which are read back through texts() or live().
 * After a refused tap the tests also check what is still chosen, since the next taps build on it.
 * Undo has to set back the command's settings together with the page, such as the current number
 * or the angle.
 */
#include "commands/DrawnPage.h"
#include "commands/label/LabelSequenceTextCommand.h"
#include "core/ExpectPoint.h"
#include "core/TextOf.h"
#include "model/elements/AnnotationAngleMeasurementElement.h"
#include "render/DisplayList.h"

using namespace vardel;

namespace {

// Radians in one degree: 45 * kDegree is about 0.785. The angle of a text is in radians, while
// angle() of an angle label gives degrees.
constexpr float kDegree = 0.017453292f;

class LabelTest : public DrawnPage
{
protected:
    // The pointers refer to the page's own elements and do not keep them alive. Text inside a
    // drop-in is not among them.
    std::vector<const TextElement *> texts() const
    {
        std::vector<const TextElement *> texts;
        for (const ElementPtr &element : live(ElementType::Text))
            texts.push_back(as<TextElement>(element));
        return texts;
    }
    // The label must be the one length on the page, so a test has to undo it before it checks the
    // next. The assertion ends this method, not the test that called it.
    void expectLengthLabel(Point start, Point end) const
    {
        const ElementList labels = live(ElementType::AnnotationLineMeasurement);
        ASSERT_EQ(labels.size(), 1u);
        EXPECT_TRUE(labels[0]->start().closeTo(start, 0.01)) << labels[0]->start().toString().toStdString();
        EXPECT_TRUE(labels[0]->end().closeTo(end, 0.01)) << labels[0]->end().toString().toStdString();
    }
};

} // namespace

TEST_F(LabelTest, MeasuresShowLengthsAndChangeNothing)
{
    draw({0, 0}, {100, 0});
    // Runs against the first line, as the direction must not matter for being parallel. The next
    // two lean by 9 and 11 degrees, one on either side of the limit.
    draw({100, 50}, {0, 50});
    draw({0, -60}, {100, -60 + 100 * std::tan(9 * kDegree)});
    draw({0, -200}, {100, -200 + 100 * std::tan(11 * kDegree)});

    start("MeasureSingleLineCommand");
    command().onPointerMove({50, 49}, {});
    EXPECT_EQ(shownTexts(), QStringList{length(100)});

    start("MeasurePointToPointCommand");
    tap({{0, 0}, {0, 0}});
    EXPECT_TRUE(isRefused());
    // The first point outlasts the refusal, so a single tap completes the measure from (0, 0).
    tap({{0, 50}});
    EXPECT_EQ(shownTexts(), QStringList{length(50)});
    tap({{100, 0}}); // begins anew
    EXPECT_EQ(shownTexts(), QStringList());

    start("MeasureParallelLinesCommand");
    tap({{50, 0}, {50, 50}});
    EXPECT_EQ(shownTexts(), QStringList(3, length(50)));
    tap({{50, 0}, {50, -190}});
    EXPECT_TRUE(isRefused());
    // The line at 9 degrees lies at about -52.1 here. One tap is enough because the first line is
    // still chosen after the refusal.
    tap({{50, -52}});
    EXPECT_EQ(shownTexts().size(), 3);
    EXPECT_FALSE(isRefused());
    EXPECT_FALSE(page().undoRedo.canUndo());
}

TEST_F(LabelTest, LengthsLieBesideWhatTheyMeasure)
{
    // The cases have to use these constants: each.type == edge below compares addresses, not the
    // text.
    const char *const points
        = "LabelPointToPointMeasurementCommand",
        *const edge = "LabelEdgeMeasurementCommand", *const line = "LabelSegmentMeasurementCommand";
    // Without a fixed offset the last tap gives the distance, taken to the nearest point of the
    // span: from (130, -40) that is the end (100, 0), so 50 and not 40. With a fixed one it gives
    // the side, at 5.08 unless set otherwise. In placementMode one tap stands for both line and
    // side. An edge spans its two parts, 0 to 100, a segment just the tapped one, 0 to 40.
    struct {
        const char *type;
        QVariantMap settings;
        std::initializer_list<Point> taps;
        Point start, end;
    } const cases[]
        = {{points, {}, {{0, 0}, {100, 0}, {50, -30}}, {0, -30}, {100, -30}},
           {points, {}, {{0, 0}, {100, 0}, {130, -40}}, {0, -50}, {100, -50}},
           {points, {{"offsetMode", true}}, {{100, 0}, {0, 0}, {50, -30}}, {0, -5.08f}, {100, -5.08f}},
           {points, {{"offset", 0.f}}, {{0, 0}, {100, 0}, {50, -30}}, {0, 0}, {100, 0}},
           {edge, {}, {{20, 0}, {50, -30}}, {0, -30}, {100, -30}}, // drawn in two parts
           {edge, {{"placementMode", true}}, {{20, -1}}, {0, -5.08f}, {100, -5.08f}},
           {line, {}, {{20, 0}, {20, -30}}, {0, -30}, {40, -30}},
           {line, {{"placementMode", true}}, {{20, -1}}, {0, -5.08f}, {40, -5.08f}}};
    drawPiece({{0, 0}, {40, 0}, {100, 0}, {100, 60}, {0, 60}});
    for (const auto &each : cases) {
        SCOPED_TRACE(std::string(each.type) + " " + std::to_string(&each - cases));
        start(each.type, each.settings);
        EXPECT_EQ(command().getSetting<bool>("edgeMode"), each.type == edge);
        EXPECT_EQ(command().maxSteps(), int(each.taps.size()));
        tap(each.taps);
        expectLengthLabel(each.start, each.end);
        tap(each.taps);
        EXPECT_TRUE(isRefused()) << "twice the same";
        EXPECT_TRUE(command().selectedElements().isEmpty());
        EXPECT_TRUE(undo());
        EXPECT_TRUE(live(ElementType::AnnotationLineMeasurement).empty());
    }
    start(edge, {{"placementMode", true}, {"offset", 0.f}});
    // Right on the line, so the tap points to neither side.
    tap({{20, 0}});
    EXPECT_TRUE(isRefused());
    EXPECT_TRUE(command().selectedElements().isEmpty());
    EXPECT_EQ(command().hintText(), textOf("LabelMeasurement_HintApart")) << "the one tap chooses the side";
    command().setSetting("placementMode", false);
    EXPECT_EQ(command().hintText(), textOf("LabelEdgeMeasurementCommand_Hint"));

    // The two commands differ by this setting, and changing it is enough to get the type of the
    // other.
    command().setSetting("edgeMode", false);
    EXPECT_EQ(command().type(), line);
    command().setSetting("edgeMode", true);
    EXPECT_EQ(command().type(), edge);
}

TEST_F(LabelTest, AnglesAreInsideOrOutsideTheCorner)
{
    const Point far{50, 100 * std::sin(60 * kDegree)}, inside{40, 20}, outside{-20, -10};
    draw({0, 0}, {100, 0});
    // Starts about 0.1 away from (0, 0), and the two lines must still be taken to meet there.
    draw({0.05f, 0.087f}, far); // as measured: it does not quite touch
    draw({100, 0}, {200, 10}); // nearly straight on
    const auto angles = [this] {
        QStringList angles;
        for (const ElementPtr &each : live(ElementType::AnnotationAngleMeasurement))
            angles << QString::number(std::round(as<AnnotationAngleMeasurementElement>(each)->angle()));
        return angles.join(' ');
    };
    start("LabelAngleCommand");
    // The second line turns off by 10 in 100, less than 6 degrees. The first stays chosen, which
    // is why the next two taps are the slanted line and the place.
    tap({{50, 0}, {150, 5}});
    EXPECT_TRUE(isRefused()) << "makes no corner";
    EXPECT_EQ(command().selectedElements().size(), 1);
    tap({{25, 43}, inside});
    EXPECT_EQ(angles(), "60");
    tap({{25, 43}, {50, 0}, inside});
    EXPECT_TRUE(isRefused());
    // The last tap decides between 60 and 360 - 60. Each of the two can be labelled once,
    // whichever line is tapped first.
    tap({{25, 43}, {50, 0}, outside});
    EXPECT_EQ(angles(), "60 300");
    tap({{50, 0}, {25, 43}, outside});
    EXPECT_TRUE(isRefused());
    EXPECT_EQ(angles(), "60 300");

    draw({300, 0}, {400, 0});
    draw({350, -50}, {350, 50}); // crosses it: the taps say which of the four corners is meant
    tap({{390, 0}, {350, -40}, {370, -20}});
    EXPECT_EQ(angles(), "60 300 90");
    const auto *last = as<AnnotationAngleMeasurementElement>(page().entity.elements.back());
    // The arc's ends lie 5.08 from the crossing at (350, 0), on the upper and the right arm, which
    // are the halves that were tapped.
    EXPECT_TRUE(last->start().closeTo({350, -5.08f}, 0.01));
    EXPECT_TRUE(last->end().closeTo({355.08f, 0}, 0.01));
}

TEST_F(LabelTest, ATextIsPlacedChangedAndDragged)
{
    start("LabelTextCommand");
    tap({{10, 10}});
    EXPECT_TRUE(isRefused()) << "no text";
    command().setSetting("text", QString("Sink"));
    tap({{10, 10}, {10, 10.5f}});
    ASSERT_EQ(texts().size(), 2u);
    EXPECT_TRUE(undo());
    // Refers to the same element through everything below, as changes, undo and redo alter it and
    // do not replace it.
    const TextElement &text = *texts().at(0);
    const Point middle = text.origin();

    tap({middle});
    ASSERT_TRUE(command().isPointerInteractionEnabled());
    // Both values make one step: further down a single undo leads from 45 back to 0.
    for (const float degrees : {4.f, 45.f}) // typed in one go
        command().setSetting("angle", degrees * kDegree);
    EXPECT_NEAR(text.angle, 45 * kDegree, 0.001);
    EXPECT_TRUE(text.origin().closeTo(middle, 0.01));
    command().setSetting("text", QString("Cooktop"));
    EXPECT_EQ(text.text, "Cooktop");
    // Takes back the wording alone and leaves the angle for the next undo.
    EXPECT_TRUE(undo());
    EXPECT_EQ(command().getSetting<QString>("text"), "Sink");
    EXPECT_TRUE(undo());
    EXPECT_EQ(text.angle, 0);
    EXPECT_EQ(command().getSetting<float>("angle"), 0);
    EXPECT_TRUE(redo());

    // Presses and moves by `way`, then hands back the pressed command and the starting point, so
    // that the caller can send up or cancel to the very command that got the press.
    const auto drag = [&](float way) {
        const auto dragging = command().shared_from_this();
        const Point from = text.origin();
        dragging->onPointerDown(from, nullptr);
        dragging->onPointerMove(from.moved(way, 0), {});
        EXPECT_TRUE(text.origin().equals(from)) << "only a copy follows the pointer";
        return std::pair(dragging, from);
    };
    drag(30).first->onPointerCancel();
    EXPECT_TRUE(text.origin().closeTo(middle, 0.01));
    // A way of 0.9 is too short to count as a drag; 30 is enough.
    const auto [tooShort, there] = drag(0.9f);
    tooShort->onPointerUp(there.moved(0.9f, 0), {});
    EXPECT_TRUE(text.origin().closeTo(middle, 0.01));
    // From here on `command` is the one being dragged with and hides the method of that name.
    const auto [command, from] = drag(30);
    EXPECT_EQ(shownTexts(), QStringList{"Sink"});
    command->onPointerUp(from.moved(30, 0), {});
    EXPECT_TRUE(text.origin().closeTo(middle.moved(30, 0), 0.01));
    EXPECT_TRUE(undo());
    EXPECT_TRUE(text.origin().closeTo(middle, 0.01));
}

TEST_F(LabelTest, ATextOfAnOldPageGetsItsSizeBack)
{
    // Written with the font size 0, and undo has to bring back that 0 rather than some size that
    // would look right.
    const auto text = write("Sink", {0, 0}, 0);
    start("LabelTextCommand");
    tap({text->origin()});
    command().setSetting("fontSize", 10.f);
    EXPECT_EQ(text->textFontSize(), 10);
    EXPECT_TRUE(undo());
    EXPECT_EQ(text->textFontSize(), 0);
}

TEST_F(LabelTest, PiecesAreNumberedWhereTheNumberFits)
{
    drawPiece({{0, 0}, {100, 0}, {100, 60}, {0, 60}});
    const float lean = 100 * std::tan(10 * kDegree); // a strip at 100 degrees
    drawPiece({{200, 0}, {212, 0}, {212 - lean, 100}, {200 - lean, 100}});
    // The prefix looks like a placeholder of QString::arg but must come out as typed. Filled in by
    // one arg() with another to follow, its %2 would be replaced.
    start("LabelSequenceTextCommand", {{"prefix", QString("%2")}, {"total", 2}});
    // The first tap is outside both pieces and uses up no number.
    tap({{-30, 30}, {50, 30}, {206 - lean / 2, 50}});
    ASSERT_EQ(texts().size(), 2u);
    EXPECT_EQ(texts()[0]->text, "%2 1/2");
    EXPECT_EQ(texts()[0]->angle, 0);
    EXPECT_TRUE(texts()[0]->origin().closeTo({50, 30}, 0.01));
    // The strip runs at 100 degrees; turned by 180 that is -80, which keeps the text from standing
    // on its head.
    EXPECT_NEAR(texts()[1]->angle, -80 * kDegree, 0.01);
    command().onPointerMove({52, 30}, {});
    EXPECT_EQ(shownTexts(), QStringList()) << "two numbers in one place";
    command().onPointerMove({50, 10}, {});
    EXPECT_EQ(shownTexts(), QStringList{"%2 3/2"});

    tap({{50, 10}});
    EXPECT_TRUE(isRefused()) << "all numbers are given";
    // Gives the number back too, from 3 to 2. The refused tap that follows must not use it up, and
    // redo leads to 3 again.
    EXPECT_TRUE(undo());
    EXPECT_EQ(command().getSetting<int>("current"), 2);
    tap({{2, 2}});
    EXPECT_TRUE(isRefused()) << "no room";
    EXPECT_EQ(command().getSetting<int>("current"), 2);
    EXPECT_TRUE(redo());
    EXPECT_EQ(command().getSetting<int>("current"), 3);
}

TEST_F(LabelTest, TheNextNumberDoesNotShowOnTopOfTheLast)
{
    drawPiece({{0, 0}, {100, 0}, {100, 60}, {0, 60}});
    start("LabelSequenceTextCommand", {{"total", 3}});
    // Starts with an empty list on each call, so the count belongs to this pointer position alone.
    const auto shownAt = [this](Point point) {
        command().onPointerMove(point, {});
        DisplayList list;
        command().preview(list);
        return list.labels.size();
    };
    tap({{50, 30}});
    EXPECT_EQ(shownAt({50, 30}), 0u);
    EXPECT_EQ(shownAt({50, 10}), 1u);
}

TEST_F(LabelTest, ANumberCanStandAlongAnEdge)
{
    // Asks for an element where the command would take another kind of input, to reach what it
    // does with a tapped edge.
    struct AlongEdges : LabelSequenceTextCommand {
        AlongEdges(SessionContext &session, const CommandRow &row)
            : LabelSequenceTextCommand(session, row)
        {
            _requiredCommandInput = DesignCommandInputTypes::Element;
        }
    };
    drawPiece({{0, 0}, {100, 0}, {100, 60}, {0, 60}});
    start("LabelSequenceTextCommand");
    // A copy, since the command it comes from is replaced in the first round of the loop.
    const CommandRow row = command().row();
    // The text stands its own height inside the edge, for the tap at (100, 30) at x = 100 -
    // height. Opposite sides share an angle, although the outline runs along them in opposite
    // directions.
    struct {
        Point tap, inward;
        float angle;
    } const cases[]
        = {{{50, 0}, {0, 1}, 0}, {{50, 60}, {0, -1}, 0}, {{100, 30}, {-1, 0}, 90}, {{0, 30}, {1, 0}, 90}};
    for (const auto &[at, inward, angle] : cases) {
        open.session->commands.createCommandAndActivate(std::make_shared<AlongEdges>(*open.session, row));
        tap({at});
        ASSERT_FALSE(texts().empty());
        const TextElement &text = *texts().back();
        EXPECT_NEAR(text.angle, angle * kDegree, 0.001);
        EXPECT_TRUE(text.origin().closeTo(at.moved(inward.x * text.height, inward.y * text.height), 0.01))
            << text.toString().toStdString();
    }
}

TEST_F(LabelTest, NamesOfEdgeStylesAreRemoved)
{
    // A copy of the built-in styles in which Ogee gets a short name of its own, so the command has
    // to go by the job's set to find "Og".
    const auto set = std::make_shared<EdgeStyleSetEntity>(EdgeStyleSetEntity::builtIn());
    std::vector<EdgeStyle> styles = set->styles();
    std::ranges::find(styles, QString("Ogee"), &EdgeStyle::name)->shortName = "Og";
    set->setStyles(styles);
    open.job().edgeStyleSet = set;
    write("Og", {30, 0});
    write("EP", {0, 0});
    // Spaces around a short name do not save it, while the full name in the next line stays.
    write(" mtr ", {10, 0});
    write("Mitered", {20, 0});
    const auto sink = std::make_shared<DropInElement>();
    const auto inner = std::make_shared<TextElement>();
    inner->setStart({50, 0});
    inner->text = "X";
    // Text within a drop-in goes as well. texts() does not list it, so its own flag is checked.
    sink->elements()->push_back(inner);
    sink->elements()->push_back(std::make_shared<LineElement>(Point{50, 10}, Point{60, 10}));
    add(sink);

    open.start("LabelRemoveEdgeStyleCommand");
    ASSERT_EQ(texts().size(), 1u);
    EXPECT_EQ(texts()[0]->text, "Mitered");
    EXPECT_TRUE(inner->isDeleted);
    EXPECT_EQ(command().type(), "LabelTextCommand");
    // All removals are one step, those on the page and the one inside the sink.
    EXPECT_TRUE(undo());
    EXPECT_EQ(texts().size(), 4u);
    EXPECT_FALSE(inner->isDeleted);
}
