/*
 * Lays out pieces on pages for the saw and checks where they end up. Drawn pages go through
 * make(), which finalizes each, splits it into groups with sawGroups() and passes the groups of
 * all pages together to sawPages(). The tests then compare bounding boxes, element counts and the
 * direction of edges on the resulting pages. The last test stores such pages in an open job and
 * checks that earlier ones are replaced only after the new ones have been saved.
 */
#include "session/sawpages/SawPages.h"

#include "core/Geometry.h"
#include "model/elements/AnnotationLineMeasurementElement.h"
#include "model/elements/TextElement.h"
#include "session/OpenJob.h"
#include "session/sawpages/AddSawPages.h"
#include "session/sawpages/SeparatePieces.h"
#include "shapes/Page.h"

#include <QTest>
#include <gmock/gmock.h>

using namespace vardel;
using namespace vardel::geometry;

namespace {

// Points to the built-in styles without owning them: the shared pointer is made from an empty one,
// so nothing is deleted when it goes.
const std::shared_ptr<const EdgeStyleSetEntity> styles(
    std::shared_ptr<void>(), &EdgeStyleSetEntity::builtIn());

DrawingEntity pageOf(const ElementList &elements)
{
    DrawingEntity page;
    page.elements = elements;
    page.finalizeForRendering();
    return page;
}

// The options are used twice, for the groups of a single page and for the layout of all groups.
// The groups keep the order of the pages, on which the expected positions rely.
std::vector<DrawingEntity> make(const std::vector<ElementList> &pages, const SawPageOptions &options = {})
{
    std::vector<SawGroup> groups;
    for (const ElementList &page : pages)
        for (const SawGroup &group :
             sawGroups(std::make_shared<const DrawingEntity>(pageOf(page)), styles, options, {}))
            groups.push_back(group);
    return sawPages(groups, options);
}

ElementList island()
{
    ElementList page = rectangle(0, 0, 244, 107);
    add(page, rectangle(92, 18, 150, 58, 17));
    return page;
}

ElementList barTop()
{
    return closed({{0, 0}, {213, 0}, {213, -38}, {36, -38}, {36, -96}, {0, -96}});
}

std::shared_ptr<TextElement> textAt(Point at, float angle = 0)
{
    const auto text = std::make_shared<TextElement>();
    text->text = "Sink";
    text->setStart(at);
    text->setWidthHeight(20, 5);
    text->angle = angle;
    text->finalizeGeometry();
    return text;
}

// left, lower and right side and upper side of each element
std::vector<std::array<float, 4>> boxesOf(const DrawingEntity &page)
{
    std::vector<std::array<float, 4>> boxes;
    for (const ElementPtr &element : page.elements) {
        const Rect &box = element->boundingBox();
        boxes.push_back({box.left, box.top, box.right, box.bottom});
    }
    return boxes;
}

} // namespace

TEST(SawPages, OnePageTakesAllPiecesAMetreApart)
{
    const std::vector<DrawingEntity> pages = make({island(), barTop()});
    ASSERT_EQ(pages.size(), 1u);
    EXPECT_TRUE(pages[0].isCNCSawPage);
    EXPECT_EQ(pages[0].displayName(), "CNC Saw Page (P-1)");
    // 244 for the island, 100 between them and 213 for the bar top make 557. The height is that of
    // the taller piece.
    EXPECT_NEAR(pages[0].boundingBox().width(), 557, 0.01);
    EXPECT_NEAR(pages[0].boundingBox().height(), 107, 0.01);
    ASSERT_EQ(pages[0].elements.size(), 2u);
    EXPECT_NEAR(
        pages[0].elements[1]->boundingBox().left - pages[0].elements[0]->boundingBox().right, 100, 0.01);

    // Builds the saw page as if it had been drawn, to show that its outlines are still closed and
    // that the sink of the island is still a cutout.
    const BuildResult built = buildShapesFromDrawing(pages[0], *styles);
    EXPECT_THAT(built.errors, testing::IsEmpty());
    ASSERT_EQ(built.shapes.size(), 2u) << "what is on the page is stone again";
    EXPECT_EQ(built.shapes[0]->unfinishedCutouts.size() + built.shapes[1]->unfinishedCutouts.size(), 1u);
}

TEST(SawPages, RowsAreReadFromTheTopLeft)
{
    const auto square = [](float size) { return rectangle(50, 50, 50 + size, 50 + size); };
    using testing::ElementsAre;
    // Two pieces stand in a row, 100 apart, so the second starts at 30 + 100 = 130. The next row
    // stands lower by 100 and the height of its tallest piece: 0 - 100 - 60 = -160, then -160 -
    // 100 - 70 = -330.
    EXPECT_THAT(
        boxesOf(make({square(30), square(40), square(50), square(60), square(70)}).at(0)),
        ElementsAre(
            std::array{0.f, 0.f, 30.f, 30.f}, std::array{130.f, 0.f, 170.f, 40.f},
            std::array{0.f, -160.f, 50.f, -110.f}, std::array{150.f, -160.f, 210.f, -100.f},
            std::array{0.f, -330.f, 70.f, -260.f}));
    EXPECT_THAT(
        boxesOf(make(std::vector<ElementList>(7, square(30))).at(0)).at(2),
        (std::array{260.f, 0.f, 290.f, 30.f}))
        << "3 in a row";
}

TEST(SawPages, TextsAndDimensionsComeAlongWhenWanted)
{
    // Four sides, a text and a dimension. Pieces that share a page become one element each, with
    // the sides and the text as its parts, and the dimension lies beside it as a second element.
    // On a page of its own a piece is laid out as loose elements: 4 sides, or 5 elements with the
    // text. The dimension adds none there.
    ElementList page = rectangle(10, 10, 110, 60);
    page.push_back(textAt({20, 40}));
    const auto dimension = std::make_shared<AnnotationLineMeasurementElement>();
    dimension->setStart({10, 10});
    dimension->setEnd({110, 10});
    page.push_back(dimension);
    const struct {
        bool texts, dimensions, single;
        std::size_t elements, parts; // of the page, and of the piece on it
    } cases[]
        = {{false, false, false, 1, 4},
           {true, false, false, 1, 5},
           {true, true, false, 2, 5},
           {false, true, true, 4, 0},
           {true, true, true, 5, 0}};
    for (const auto &[texts, dimensions, single, elements, parts] : cases) {
        SCOPED_TRACE(testing::Message() << texts << dimensions << single);
        const auto made = make(
            {page}, {.hasOnePiecePerPage = single, .keepsTexts = texts, .keepsDimensions = dimensions});
        ASSERT_EQ(made.at(0).elements.size(), elements);
        if (!single) {
            EXPECT_EQ(made[0].elements[0]->elements()->size(), parts);
        }
        // The dimension started at the lower left corner (10, 10) of the piece, which is moved to
        // the origin.
        if (elements == 2) {
            EXPECT_TRUE(made[0].elements[1]->start().equals({0, 0})) << "it moves with its piece";
        }
    }
}

TEST(SawPages, TheLongestFinishedEdgeComesToTheTop)
{
    for (int degrees = 0; degrees < 360; degrees += 30) {
        SCOPED_TRACE(degrees);
        ElementList page = rectangle(0, 0, 200, 60, kWall);
        // It is the one side that is not wall, so it has to be turned to the top, at y = 60, from
        // each of the twelve directions.
        page[3]->setEdgeStyle(kEased); // the lower side
        // Drawn upside down, so that it reads upright once the lower side is on top.
        page.push_back(textAt({20, 40}, float(kPi)));
        for (const ElementPtr &element : page) {
            element->rotate({0, 0}, degreesToRadians(degrees));
            element->finalizeGeometry();
        }
        const std::vector<DrawingEntity> made = make({page}, {.hasOnePiecePerPage = true});
        ASSERT_EQ(made.size(), 1u);
        for (const ElementPtr &element : made[0].elements) {
            if (element->edgeStyle == kEased) {
                EXPECT_NEAR(element->start().y, 60, 0.1);
                EXPECT_NEAR(element->end().y, 60, 0.1);
            }
            if (element->type() == ElementType::Text) {
                EXPECT_LT(element->boundingBox().center().y, element->start().y) << "it stands upright";
            }
        }
    }
}

TEST(SawPages, PiecesAreMovedApartAtTheirSeam)
{
    const struct {
        const char *what;
        ElementList page;
        Points seams; // two points each
        std::size_t pieces;
    } cases[]
        = {{"beside each other", rectangle(0, 0, 300, 60), {{100, 0}, {100, 60}}, 2},
           {"a long leg",
            closed({{0, 0}, {0, 60}, {160, 60}, {160, -300}, {100, -300}, {100, 0}}),
            {{100, 0}, {100, 60}},
            2},
           {"a row of three", rectangle(0, 0, 300, 60), {{100, 0}, {100, 60}, {200, 0}, {200, 60}}, 3}};
    for (const auto &[what, outline, seams, count] : cases) {
        SCOPED_TRACE(what);
        ElementList page = outline;
        // Every two points make one seam, so four points cut the row into three pieces.
        for (std::size_t i = 0; i < seams.size(); i += 2) {
            const auto seam = std::make_shared<SeamLineElement>(kSeamEdge);
            seam->elements()->push_back(chain({seams[i], seams[i + 1]}, kSeamEdge)[0]);
            seam->finalizeGeometry();
            page.push_back(seam);
        }
        const DrawingEntity made = make({page}, {.seamDistance = 20}).at(0);
        ASSERT_EQ(made.elements.size(), count);
        std::vector<Rect> boxes;
        for (const ElementPtr &piece : made.elements)
            boxes.push_back(piece->boundingBox());
        // The order in which the pieces come out does not matter here; the gaps are measured from
        // left to right.
        std::ranges::sort(boxes, {}, &Rect::left);
        EXPECT_NEAR(boxes[1].left - boxes[0].right, 20, 0.1);
        if (count == 3) {
            EXPECT_GT(boxes[2].left - boxes[1].right, 10);
        }
        // Without separation the page must stay exactly as wide as it was drawn.
        EXPECT_EQ(
            make({page}, {.separatesSeams = false}).at(0).boundingBox().width(),
            pageOf(page).boundingBox().width());
    }
}

TEST(SawPages, PiecesOnEachOtherAreLaidClear) // else one within another would become a hole
{
    SawPieces pieces;
    // Three equal pieces on one spot, and a narrow one that lies wholly within them.
    for (const ElementList &page :
         {rectangle(0, 0, 100, 50), rectangle(0, 0, 100, 50), rectangle(0, 0, 100, 50),
          rectangle(40, 5, 50, 45)})
        pieces.push_back(build(page, {.isTemplateLayout = true}).shapes.at(0));
    separatePieces(pieces, 10, *styles, {});
    for (const auto &piece : pieces)
        for (const auto &other : pieces)
            EXPECT_TRUE(piece == other || !piece->boundingBox().intersectRect(other->boundingBox()));
}

TEST(SawPages, ReplaceEarlierOnesOnlyWhenTheyAreStored)
{
    OpenJob open;
    const auto names = [&] {
        QStringList names;
        for (const auto &page : open.job().drawings())
            names << page->entity.displayName();
        return names.join(", ").toStdString();
    };
    // Runs the coroutine to its end and returns its result. It writes to isAdded by reference, so
    // the call waits until there is a value.
    const auto addPages = [&](int count, bool replaces) {
        std::optional<bool> isAdded;
        start("add", [&]() -> QCoro::Task<> {
            const std::weak_ptr<SessionContext> session = open.session;
            const std::vector<DrawingEntity> pages
                = make(std::vector<ElementList>(count, island()), {.hasOnePiecePerPage = true});
            isAdded = co_await addSawPages(session, pages, replaces);
        });
        EXPECT_TRUE(QTest::qWaitFor([&] { return isAdded.has_value(); }));
        return isAdded.value_or(false);
    };
    EXPECT_TRUE(addPages(1, true));
    open.job().createDrawingWithName({}, "Island");
    EXPECT_TRUE(addPages(1, false));
    const std::string before = "CNC Saw Page (P1), Island (P2), CNC Saw Page (P3)";
    EXPECT_EQ(names(), before);

    // Makes the database refuse the update that stores the new pages. addSawPages() must then
    // report failure, keep the earlier pages and tell the user in a popup.
    ASSERT_TRUE(open.company.db.execute("create trigger full before update on entity when new.status = 1 and "
                                        "new.attributes like '%\"Line\"%' "
                                        "begin select raise(abort, 'the disk is full'); end"));
    EXPECT_FALSE(addPages(2, true));
    EXPECT_EQ(names(), before);
    EXPECT_THAT(open.designer.popups, testing::Not(testing::IsEmpty()));

    ASSERT_TRUE(open.company.db.execute("drop trigger full"));
    // Now both earlier saw pages go, and the island, which was drawn by hand, moves up to P1.
    EXPECT_TRUE(addPages(2, true));
    EXPECT_EQ(names(), "Island (P1), CNC Saw Page (P2), CNC Saw Page (P3)");
    // Reading the job again shows that the database holds the same pages as the memory did.
    open.reopen();
    EXPECT_EQ(names(), "Island (P1), CNC Saw Page (P2), CNC Saw Page (P3)");
}
