/*
 * Puts the layouts of one open job through storage, deletion, numbering and summing up. The
 * fixture holds an OpenLayout, which stores a job and opens it in a session, so the tests change
 * the layout's entity directly and then call the function that works out its numbers or marks.
 * Where storage matters, reopen closes the session and loads the job again, which shows what
 * really reached the database. Saving runs on after save returns, hence the waits before a test
 * breaks or repairs the database.
 */
#include "session/LayoutContext.h"

#include "session/LayoutSequence.h"
#include "session/OpenLayout.h"

using namespace vardel;

namespace {

class LayoutContextTest : public testing::Test
{
protected:
    // Slabs with these numbers, in this order; 0 stands for a deleted one.
    void setSequence(const std::vector<int> &numbers)
    {
        // Cleared first, so that the position of a number in the list is also the index of its
        // slab, on which place relies.
        open.slabs().clear();
        for (const int number : numbers) {
            open.slabs().push_back(std::make_shared<SlabElement>());
            open.slabs().back()->slabSequence = number;
            // -1 gives a slab that is not deleted but has no place in the order yet.
            open.slabs().back()->isDeleted = number == 0;
            open.slabs().back()->productUuid = "grey";
        }
    }
    // Makes a piece of 100 by 60 that lies on no slab; place puts it on one. Without arguments it
    // belongs to no seamed top and to no page.
    LayoutEntity::Shape piece(const QString &seamed = {}, QUuid drawing = {}) const
    {
        const auto shape = std::make_shared<SlabShapeElement>();
        shape->finishedOutline = shape->unfinishedOutline = rectangle(0, 0, 100, 60);
        shape->splitSeamedShapeUuid = seamed;
        shape->jobDrawingUuid = drawing;
        shape->completeShapeSetup(*open.job().edgeStyleSet);
        return shape;
    }
    // Takes the index of the slab in the list, not its slabSequence.
    void place(std::size_t slab, const LayoutEntity::Shape &shape) const
    {
        // Taken off all slabs first, so that placing a piece again moves it and it never lies on
        // two slabs at once.
        for (const auto &other : open.slabs())
            other->unassignShapeFromSlab(shape);
        open.slabs()[slab]->assignShapeToSlab(shape);
    }

    // googletest makes a new fixture for each test, so slabs and pieces of one test are not met by
    // the next.
    OpenLayout open;
};

// As damage leaves it: the corners of such a piece fall together, and nothing can be drawn of it.
TEST_F(LayoutContextTest, ALayoutWithAPieceOutOfReachCountsAsUnreadable)
{
    // Near 1e9 neighbouring floats lie 64 apart, which is more than the whole height of 60.
    for (const float width : {100.f, 1e9f}) {
        LayoutEntity layout;
        layout.unassignedSlabShapes = {piece()};
        layout.unassignedSlabShapes[0]->unfinishedOutline = rectangle(0, 0, width, 60);
        // The callback agrees to any id, so the two rounds differ in the width alone.
        completeLayout(layout, *open.job().edgeStyleSet, [](QUuid) { return true; });
        EXPECT_EQ(layout.isReadable(), width == 100) << width;
    }
}

TEST_F(LayoutContextTest, AJobBeginsWithOneLayoutThatIsStoredWithItsFirstChange)
{
    EXPECT_EQ(open.layout().entity.name, "Layout 1");
    // Nothing was saved before this, and the id is still null afterwards: opening and closing a
    // job do not store its first layout.
    open.reopen();
    EXPECT_TRUE(open.layout().entity.id.isNull());

    // Of these two saves the first has no change to store. Together they must leave one layout,
    // not two.
    open.layout().save();
    open.layout().entity.description = "Island first";
    open.layout().save();
    open.reopen();
    EXPECT_EQ(open.job().layouts().list().size(), 1u);
    EXPECT_EQ(open.layout().entity.description, "Island first");

    LayoutEntity second;
    second.name = "Cheaper";
    const auto added = open.job().layouts().addLayout(std::move(second));
    added->save();
    const auto first = open.job().layouts().active();
    open.job().layouts().layoutActivate(added);
    ASSERT_TRUE(QCoro::waitFor(open.job().layouts().deleteLayout(first)));
    // The deleted layout is still held here. Saving it must not bring it back, so one layout is
    // found after reopening.
    first->save(); // a late command
    open.reopen();
    EXPECT_EQ(open.job().layouts().list().size(), 1u);
    EXPECT_EQ(open.layout().entity.name, "Cheaper");
}

TEST_F(LayoutContextTest, InPlaceOfADeletedLayoutTheFirstOneIsShown)
{
    JobLayouts &layouts = open.job().layouts();
    layouts.active()->save();
    const auto first = layouts.active(), second = layouts.addLayout({});
    // The layouts have to be stored before the trigger exists, or their own writes could run into
    // it.
    ASSERT_TRUE(open.job().waitUntilSaved());
    // Aborts an update that gives status another value than 1. The deletion fails on it, while an
    // ordinary save still passes.
    ASSERT_TRUE(open.company.db.execute("create trigger full before update on entity when new.status <> 1 "
                                        "begin select raise(abort, 'full'); end"));
    // Not awaited yet: the change and the save below fall between the start of the deletion and
    // its failure. The layout must then stay active, with that later change stored.
    auto deleting = layouts.deleteLayout(first);
    first->entity.description = "Island first";
    first->save();
    EXPECT_FALSE(QCoro::waitFor(std::move(deleting)));
    EXPECT_EQ(open.designer.popups.size(), 1);
    EXPECT_EQ(layouts.active(), first);
    ASSERT_TRUE(open.job().waitUntilSaved());
    EXPECT_TRUE(open.company.attributes(first->entity.id).contains("Island first"));
    ASSERT_TRUE(open.company.db.execute("drop trigger full"));
    ASSERT_TRUE(QCoro::waitFor(layouts.deleteLayout(first)));
    EXPECT_EQ(layouts.active(), second);
    // Deleting the last layout leaves a new "Layout 1" in its place, so the list does not become
    // empty.
    ASSERT_TRUE(QCoro::waitFor(layouts.deleteLayout(second)));
    ASSERT_EQ(layouts.list().size(), 1u);
    EXPECT_EQ(layouts.active(), layouts.list().front());
    EXPECT_EQ(layouts.active()->entity.name, "Layout 1");
}

TEST_F(LayoutContextTest, ALayoutThatCannotBeReadIsKeptAndNamed)
{
    // Both texts are valid JSON, so it is their content that is refused: a slab type that is
    // unknown, and an outline of a single line, which encloses nothing.
    const QByteArray strange[]
        = {R"({"slabs":[{"type":"Hologram"}]})",
           R"({"slabs":[{"type":"Slab","shapes":[{"type":"SlabShape","unfinishedOutline":[
               {"type":"Line","start":{"x":0,"y":0},"end":{"x":10,"y":0}}]}]}]})"};
    QList<QUuid> ids;
    for (const QByteArray &text : strange) {
        ids << QUuid::createUuid();
        open.company.insert(402, ids.last(), {open.company.companyId, open.company.workId, open.id}, text);
    }
    open.reopen();
    // Two unreadable layouts and two activations must still give one message.
    open.job().activate();
    open.job().activate(); // on the next tab
    EXPECT_EQ(open.designer.popups.size(), 1);
    EXPECT_EQ(open.layout().entity.name, "Layout 1");
    // Storing the readable layout beside them must leave the strange texts as they were, byte for
    // byte.
    open.layout().save();
    open.reopen();
    EXPECT_EQ(open.job().layouts().unreadable(), 2);
    for (int i = 0; i < ids.size(); ++i)
        EXPECT_EQ(open.company.attributes(ids[i]), strange[i]);
}

TEST_F(LayoutContextTest, WhatCannotBeStoredIsSaidAndStoredOnLeaving)
{
    // The first round fails on a layout that was never stored, the second on one that the first
    // round stored in the end.
    for (const char *name : {"before its first change", "later"}) {
        open.designer.popups.clear();
        // With its table renamed, whatever the session writes to entity fails until the name is
        // given back.
        ASSERT_TRUE(open.company.db.execute("alter table entity rename to elsewhere"));
        open.layout().entity.description = name;
        open.layout().save();
        ASSERT_TRUE(QTest::qWaitFor([&] { return open.designer.popups.size() == 1; })) << name;
        // close refuses while something is unsaved and keeps the session, so the close within
        // reopen can store it once the table is back.
        EXPECT_FALSE(open.session->close());
        ASSERT_TRUE(open.company.db.execute("alter table elsewhere rename to entity"));
        open.reopen();
        EXPECT_EQ(open.layout().entity.description, name);
    }
}

TEST_F(LayoutContextTest, SlabsAreNumberedInTheirOrder)
{
    const struct {
        std::vector<int> numbers;
        std::string expected;
    } cases[] = {
        {{2, 3, 4}, "1: 0, 2: 0, 3: 0"},
        {{3, 1, 2}, "1: 0, 2: 0, 3: 0"},
        {{2, 1, -1}, "1: 0, 2: 0, 3: 0"},
        {{1, 0, 2}, "1: 0, 2: 0"},
    };
    for (const auto &[numbers, expected] : cases) {
        setSequence(numbers);
        // print shows numbers and counts of pieces, not which slab is which. For {2, 1, -1}
        // sorting by number would print the same text, so the first slab itself is compared.
        const auto first = open.slabs()[0];
        updateSlabSequence(open.layout().entity);
        EXPECT_EQ(open.print(), expected);
        const bool hasNewSlab = numbers.back() == -1;
        EXPECT_TRUE(!hasNewSlab || open.slabs()[0] == first) << "then the order shown counts";
    }
}

TEST_F(LayoutContextTest, PiecesAreNumberedByPage)
{
    const QUuid a = open.addPage({})->entity.id, b = open.addPage({})->entity.id;
    setSequence({1, 2});
    const std::vector<LayoutEntity::Shape> pieces
        = {piece({}, a), piece({}, b), piece({}, QUuid::createUuid()), piece({}, a),
           piece({}, QUuid::createUuid())};
    // i / 3 puts the first three pieces on slab 0 and the other two on slab 1. Page a has pieces
    // on both, numbered 1/2 and 2/2, so counting runs across slabs.
    for (std::size_t i = 0; i < pieces.size(); ++i)
        place(i / 3, pieces[i]);
    open.layout().processLayoutChange(LayoutChange::CreateLayout);
    std::string numbers;
    for (const auto &piece : pieces)
        numbers += std::to_string(piece->partSequence) + "/" + std::to_string(piece->totalParts) + " ";
    EXPECT_EQ(numbers, "1/2 1/1 1/2 2/2 2/2 ") << "pieces of pages that are gone count together";
}

TEST_F(LayoutContextTest, SeamedTopsThatLieApartAreMarked)
{
    setSequence({1, 2});
    const auto a1 = piece("A"), a2 = piece("A"), b1 = piece("B"), b2 = piece("B");
    // Gives one character for each of a1, a2, b1, b2: "-" for a piece whose top lies together,
    // else the number of its top. Each call also processes a change, so the checks below build on
    // one another.
    const auto marks = [&](LayoutChange change) {
        open.layout().processLayoutChange(change);
        std::string text;
        for (const auto &piece : {a1, a2, b1, b2})
            text += piece->isSeparatedSeamShape ? std::to_string(piece->seamedSplitSequence) : "-";
        return text;
    };
    for (const auto &piece : {a1, a2, b1, b2})
        place(0, piece);
    EXPECT_EQ(marks(LayoutChange::CreateLayout), "----");
    EXPECT_FALSE(open.layout().hasIssues());
    place(1, b2);
    EXPECT_EQ(marks(LayoutChange::ShapeMove), "--11");
    EXPECT_TRUE(open.layout().hasIssues());
    // Top A comes apart after B, which already has number 1, so A gets 2. CreateLayout then
    // numbers afresh, A before B.
    place(1, a1);
    EXPECT_EQ(marks(LayoutChange::ShapeMove), "2211") << "a number that is in use stays";
    EXPECT_EQ(marks(LayoutChange::CreateLayout), "1122");
    // A lies together again and loses its mark. B keeps 2, although 1 is free now.
    place(0, a1);
    EXPECT_EQ(marks(LayoutChange::ShapeMove), "--22");
}

TEST_F(LayoutContextTest, FiguresOfALayout)
{
    LayoutContext &layout = open.layout();
    EXPECT_EQ(layout.summary().totalYield, 0) << "without any slab";
    // A copy of the first product with another id and name, so both have the same size until the
    // width is changed below.
    SlabProduct white = layout.entity.slabProducts[0];
    white.productUuid = "white";
    white.name = "White";
    layout.entity.addSlabProduct(white);
    for (const char *product : {"grey", "white", "grey", "gone", "white"}) {
        // Five slabs of one size; "gone" names a product the layout does not hold. The last slab
        // is deleted below, which leaves four.
        layout.entity.addSlab(SlabElement::createSlabForProduct(white));
        open.slabs().back()->productUuid = product;
    }
    open.slabs().back()->isDeleted = true;
    place(0, piece());
    layout.updateValidation();
    const LayoutSummary &summary = layout.summary();
    EXPECT_EQ(summary.slabCount, 4);
    EXPECT_EQ(summary.shapeCount, 1);
    EXPECT_FLOAT_EQ(summary.totalMaterialArea, 6000);
    // Four slabs of 381 by 190.5 make 290322, of which 6000 is about 2.07 percent; the yield is
    // expected without the fraction.
    EXPECT_FLOAT_EQ(summary.totalYield, 2);
    EXPECT_TRUE(summary.allProductsSameSize);
    const std::vector<std::pair<QString, int>> products = {{"grey", 2}, {"white", 1}, {"gone", 1}};
    EXPECT_EQ(summary.productMap, products);
    // Grey and White take two lines with one break between them, and "gone" adds none.
    EXPECT_EQ(summary.slabUsage.count('\r'), 1) << "a line for each product that is known";

    // Floats near 381 lie about 0.00003 apart, so 0.0002 is not lost in the sum, and even this
    // counts as another size.
    layout.entity.slabProducts[1].width += 0.0002f;
    layout.updateValidation();
    EXPECT_FALSE(layout.summary().allProductsSameSize);
    EXPECT_EQ(layout.entity.slabProducts[0].dimensions, "75\"x150\"");
    // 3 is millimetres, so the width of 381 cm reads 3810. No updateValidation is needed for the
    // text to follow the unit.
    open.settings.general.set("uomMode", 3);
    EXPECT_TRUE(layout.summary().slabUsage.contains("3810")) << layout.summary().slabUsage.toStdString();
}

} // namespace
