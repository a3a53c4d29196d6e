#include "session/JobContext.h"

#include "OpenJob.h"
#include "adornments/Adornments.h"
#include "model/elements/LineElement.h"
#include "storage/HeldJob.h"
#include <QTest>

using namespace vardel;

namespace {

class JobContextTest : public testing::Test
{
protected:
    QStringList names()
    {
        QStringList names;
        for (const auto &page : open.job().drawings())
            names << page->entity.displayName();
        return names;
    }
    std::shared_ptr<DrawingContext> addPage(const QString &name)
    {
        return open.job().createDrawingWithName({}, name);
    }

    OpenJob open;
};

TEST_F(JobContextTest, PagesKeepTheirOrder)
{
    const auto a = addPage("A"), b = addPage("B");
    addPage("Page 7"); // a number of its own would soon be wrong
    EXPECT_EQ(names(), QStringList({"A (P1)", "B (P2)", "Page 3"}));
    open.reopen();
    EXPECT_EQ(names(), QStringList({"A (P1)", "B (P2)", "Page 3"}));

    open.job().drawings()[0]->entity.sequenceIndex = 3;
    open.job().drawings()[2]->entity.sequenceIndex = 1;
    open.job().updateJobDrawingSequence();
    open.reopen();
    EXPECT_EQ(names(), QStringList({"Page 1", "B (P2)", "A (P3)"}));
}

TEST_F(JobContextTest, APageThatCannotBeReadIsKeptAndNamed)
{
    const QByteArray strange = R"({"elements":[{"type":"Hologram"}]})";
    const QUuid id = QUuid::createUuid();
    open.company.insert(401, id, {open.company.companyId, open.company.workId, open.id}, strange);
    addPage("A");
    open.reopen();
    EXPECT_EQ(names(), QStringList("A (P1)"));
    open.job().activate();
    EXPECT_EQ(open.designer.popups.size(), 1);
    open.job().updateJobDrawingSequence();
    open.reopen();
    EXPECT_TRUE(open.job().entity.drawingSequence.contains(id));
    EXPECT_EQ(open.company.attributes(id), strange);
}

TEST_F(JobContextTest, ADeletedPageStaysDeleted)
{
    const auto page = addPage("A");
    addPage("B");
    open.job().showDrawing(page);
    page->save();
    ASSERT_TRUE(open.job().deleteDrawing(page));
    page->save(); // a command that still runs on it
    open.reopen();
    EXPECT_EQ(names(), QStringList("B (P1)"));
}

TEST_F(JobContextTest, CopiesOfAPage)
{
    const auto page = open.job().createSelfLeveledDrawing();
    EXPECT_TRUE(page->entity.isSelfLeveled());
    page->entity.addElement(std::make_shared<LineElement>(Point{10, 20}, Point{30, 50}));
    const auto line = [](const std::shared_ptr<DrawingContext> &copy) { return copy->entity.elements.at(0); };
    const auto duplicate = open.job().createDuplicateDrawing(page->entity);
    EXPECT_FALSE(duplicate->entity.isSelfLeveled() && !duplicate->entity.isNonCalibratedDrawing);
    EXPECT_TRUE(line(duplicate)->isEquivalentTo(*line(page)));
    // Lines run from left to right
    EXPECT_TRUE(line(open.job().createHorizontalMirroredDrawing(page->entity))->start().equals({-30, 50}));
    EXPECT_TRUE(line(open.job().createVerticalMirroredDrawing(page->entity))->start().equals({10, -20}));
    open.reopen();
    EXPECT_EQ(open.job().drawings().size(), 4u);
}

TEST_F(JobContextTest, WhatCannotBeStoredIsSaid)
{
    const auto page = addPage("A");
    ASSERT_TRUE(open.company.db.execute("alter table entity rename to elsewhere"));
    EXPECT_EQ(addPage("B"), nullptr);
    EXPECT_EQ(open.designer.popups.size(), 1);
    page->save();
    EXPECT_FALSE(open.session->close());
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.designer.popups.size() == 2; }));
    EXPECT_EQ(names(), QStringList("A (P1)"));

    ASSERT_TRUE(open.company.db.execute("alter table elsewhere rename to entity"));
    page->save();
    EXPECT_TRUE(open.session->close());
}

TEST_F(JobContextTest, AChangedPageIsMeasuredAnew)
{
    const auto page = open.job().createBlankDrawing();
    const auto line = std::make_shared<LineElement>(Point{0, 0}, Point{100, 0});
    page->entity.addElement(line);
    page->geometryChanged();
    line->setEnd({150, 0}); // while the worker measures
    line->finalizeGeometry();
    page->geometryChanged();
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.session->work.isIdle(); }));
    ASSERT_TRUE(page->adornments);
    ASSERT_EQ(page->adornments->dimensions.size(), 1u);
    EXPECT_EQ(page->adornments->dimensions[0].length, 150);
}

TEST_F(JobContextTest, APageGetsAThumbnail)
{
    const auto page = open.job().createBlankDrawing();
    page->updateThumbnail();
    EXPECT_TRUE(open.session->work.isIdle()) << "an empty page has none";
    page->entity.addElement(std::make_shared<LineElement>(Point{-100, 0}, Point{-100, 50}));
    page->entity.addElement(std::make_shared<LineElement>(Point{-100, 50}, Point{100, 50}));
    page->entity.finalizeForRendering();
    page->geometryChanged();
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.session->work.isIdle(); }));
    const QImage picture = page->thumbnail;
    ASSERT_EQ(picture.width(), 352);
    const auto isBlank = [&](QRect part) {
        QImage blank(part.size(), picture.format());
        blank.fill(Qt::transparent);
        return picture.copy(part) == blank;
    };
    EXPECT_FALSE(isBlank({150, 4, 50, 8})) << "the upper line";
    EXPECT_FALSE(isBlank({4, 40, 8, 50})) << "the line on the left";
    EXPECT_TRUE(isBlank({20, 20, 330, 80}));
}

TEST_F(JobContextTest, OnlyEdgeStylesThatAreNotStoredAreReplaced)
{
    const QUuid unreadable = QUuid::createUuid(), missing = QUuid::createUuid();
    open.company.insert(301, unreadable, {open.company.companyId}, R"({"styles":)");
    for (const QUuid set : {unreadable, missing}) {
        open.job().entity.edgeStyleSetId = set;
        EXPECT_TRUE(open.job().save());
        open.reopen();
        EXPECT_EQ(open.job().entity.edgeStyleSetId, set == missing ? open.company.stylesId : unreadable);
    }
}

TEST_F(JobContextTest, ASynchronisationLeavesTheOpenJobAlone)
{
    const auto isHeld = [this] {
        const QString sql = "select count(*) from entity where id = @Id and " + HeldJob::condition("entity");
        return open.company.db.value(sql, {{"@Id", open.id}})->toInt() == 1;
    };
    EXPECT_TRUE(isHeld());
    open.session.reset();
    EXPECT_FALSE(isHeld());
}

TEST_F(JobContextTest, AMemoryOnlyJobIsNeverStored)
{
    LoadedJob loaded;
    loaded.job.name = "Import";
    const auto session = SessionContext::open(
        {open.company.store, open.settings, open.userSettings, open.commands}, std::move(loaded), true);
    EXPECT_TRUE(session->job->createBlankDrawing());
    EXPECT_FALSE(session->job->save());
    EXPECT_EQ(*jobs::queryCount(open.company.store), 1);
}

TEST_F(JobContextTest, TheStatusDecidesWhatMayBeDone)
{
    EXPECT_TRUE(open.job().canTemplate());
    EXPECT_FALSE(open.job().canNest());
    open.job().updateJobStatus(open.company.store.user->company->getJobStatus(2));
    EXPECT_FALSE(open.job().canTemplate());
    open.reopen();
    EXPECT_EQ(open.job().jobStatus().name, "Templated");
}

} // namespace
