/*
 * Drives an open job through its session and a real database, then closes or reopens the session
 * to see what was stored. Saving, measuring, checking and drawing thumbnails go on in the
 * background, so the tests wait for a coroutine, a signal or an idle task queue before they look
 * at a result. Disk failures are played with SQL on the same database: a trigger that aborts
 * updates, or a table that is renamed for a while.
 */
#include "session/JobContext.h"

#include "OpenJob.h"
#include "adornments/Adornments.h"
#include "model/elements/DropInElement.h"
#include "model/elements/LineElement.h"
#include "model/elements/SeamLineElement.h"
#include "session/LayoutContext.h"
#include "session/PageWriter.h"
#include "session/Worker.h"
#include "storage/Drawings.h"
#include "storage/HeldJob.h"

#include <QCoroTask>
#include <QSemaphore>
#include <QSignalSpy>
#include <QTest>
#include <QTimer>

using namespace vardel;

namespace {

// GoogleTest builds a new fixture for each test, so pages, popups and broken tables do not reach
// the next one.
class JobContextTest : public testing::Test
{
protected:
    // The display name carries the place of a named page, as in "A (P1)", so comparing this list
    // checks names, order and numbering at once.
    QStringList names()
    {
        QStringList names;
        for (const auto &page : open.job().drawings())
            names << page->entity.displayName();
        return names;
    }
    // The result is null if the page could not be stored; WhatCannotBeStoredIsSaid counts on that.
    std::shared_ptr<DrawingContext> addPage(const QString &name)
    {
        return open.job().createDrawingWithName({}, name);
    }

    // Builds a closed outline from four separate lines; `at` is the corner with the smallest x and
    // y.
    static void addPiece(DrawingContext &page, Point at) // 300 x 60
    {
        const Points corners{at, at.moved(0, 60), at.moved(300, 60), at.moved(300, 0)};
        for (size_t i = 0; i < 4; ++i) {
            // The modulo closes the outline: for i = 3 the side runs from the last corner back to
            // corner 0.
            const auto side = std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]);
            side->setEdgeStyle(4);
            page.entity.addElement(side);
        }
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

    EXPECT_EQ(jobs::get(open.company.store, open.id)->drawingSequence.size(), 3);

    // Swapping the indexes 3 and 1 turns the order round. The page without a name of its own is
    // then called after its new place, "Page 1", and A moves from P1 to P3.
    open.job().drawings()[0]->entity.sequenceIndex = 3;
    open.job().drawings()[2]->entity.sequenceIndex = 1;
    open.job().updateJobDrawingSequence();
    open.reopen();
    const QStringList turned{"Page 1", "B (P2)", "A (P3)"};
    EXPECT_EQ(names(), turned);

    // Pages of others, of which the job does not know yet, come in the cloud's order.
    ASSERT_TRUE(open.company.db.execute("update entity set created_at = -rowid where type_id = 401"));
    JobEntity job = *jobs::get(open.company.store, open.id);
    // With an empty sequence the job knows none of its pages, so their order has to come from the
    // records. The negative row ids above make the page added last the oldest one, which gives the
    // turned order again.
    job.drawingSequence.clear();
    ASSERT_TRUE(jobs::update(open.company.store, job));
    // The order is checked twice, in the plain query for names and after reopening the job,
    // because both have to agree.
    const auto pages = drawings::queryNames(open.company.store, job);
    QStringList named;
    for (const DrawingEntity &page : *pages)
        named << page.displayName();
    EXPECT_EQ(named, turned);
    open.reopen();
    EXPECT_EQ(names(), turned);
}

TEST_F(JobContextTest, APageThatCannotBeReadIsKeptAndNamed)
{
    // Valid JSON, but with a type of element that cannot be read.
    const QByteArray strange = R"({"elements":[{"type":"Hologram"}]})";
    const QUuid id = QUuid::createUuid();
    open.company.insert(401, id, {open.company.companyId, open.company.workId, open.id}, strange);
    addPage("A");
    open.reopen();
    // The unreadable page is not listed and takes no number, so A is still P1.
    EXPECT_EQ(names(), QStringList("A (P1)"));
    open.job().activate();
    EXPECT_EQ(open.designer.popups.size(), 1);
    // The sequence is written anew while only A is open. The id of the unreadable page has to stay
    // in it and its content has to stay the same byte for byte, or the page would be lost to a
    // program that can read it.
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
    // One save is begun before the deletion and one after it; neither may bring the page back.
    page->save();
    ASSERT_TRUE(QCoro::waitFor(open.job().deleteDrawing(page)));
    page->save(); // a command that still runs on it
    open.reopen();
    EXPECT_EQ(names(), QStringList("B (P1)"));

    ASSERT_TRUE(QCoro::waitFor(open.job().remove()));
    // The removed job still has its page objects, so late saves can reach both. Neither may write
    // a record again, which the two counts of 0 show.
    open.job().drawings()[0]->save();
    open.job().save();
    EXPECT_TRUE(open.session->close());
    EXPECT_EQ(*jobs::queryCount(open.company.store), 0);
    EXPECT_EQ(*drawings::queryCount(open.company.store, open.id), 0);
}

TEST_F(JobContextTest, APageThatCouldNotBeDeletedKeepsWhatChangedMeanwhile)
{
    const auto page = addPage("A");
    // Only updates that set status 10 are refused. The deletion therefore fails, while the new
    // name, which leaves the status alone, can be stored.
    ASSERT_TRUE(open.company.db.execute("create trigger full before update on entity when new.status = 10 "
                                        "begin select raise(abort, 'full'); end"));
    // A QCoro task starts running when it is called. Keeping it instead of waiting at once lets
    // the rename and the save fall between its start and its end.
    QCoro::Task<bool> deletion = open.job().deleteDrawing(page);
    page->entity.name = "Island";
    page->save();
    EXPECT_FALSE(QCoro::waitFor(std::move(deletion)));
    open.reopen();
    EXPECT_EQ(names(), QStringList("Island (P1)"));
}

TEST_F(JobContextTest, ImportedPagesJoinTheOpenOnes)
{
    const auto page = addPage("A");
    DrawingEntity imported;
    imported.name = "Import";
    const auto seam = std::make_shared<SeamLineElement>(0); // of a version that gave seams no style
    seam->elements()->push_back(std::make_shared<LineElement>(Point{0, 0}, Point{0, 60}));
    seam->finalizeGeometry();
    imported.addElement(seam);
    // The page goes straight into the store, past the open job, which learns of it in
    // loadDrawings().
    ASSERT_TRUE(drawings::create(open.company.store, open.job().entity, imported));
    EXPECT_TRUE(QCoro::waitFor(open.job().loadDrawings()));
    EXPECT_EQ(names(), QStringList({"A (P1)", "Import (P2)"}));
    // Comparing pointers shows that the context of a page already open is kept and not built
    // again.
    EXPECT_EQ(open.job().drawings()[0], page) << "with its undo stack";

    EXPECT_TRUE(open.session->close());
    const auto stored = drawings::get(open.company.store, imported.id);
    // The seam went in with style 0 and no save was called for it here, yet closing the session
    // leaves style 13 in the store.
    EXPECT_EQ(stored->elements.at(0)->edgeStyle, 13);
}

TEST_F(JobContextTest, APageDeletedWhileTheyAreReadStaysAway)
{
    const auto page = addPage("A");
    // waitForDone() blocks this thread, so the coroutine cannot go on with what the workers have
    // read. The deletion thus begins while a result that still contains A is waiting, and that
    // result must not bring A back.
    QCoro::Task<Response<>> reading = open.job().loadDrawings();
    workers().waitForDone(); // all pages are read, and not looked at yet
    ASSERT_TRUE(QCoro::waitFor(open.job().deleteDrawing(page)));
    EXPECT_TRUE(QCoro::waitFor(std::move(reading)));
    EXPECT_EQ(names(), QStringList());
}

TEST_F(JobContextTest, CombinedPagesLieSideBySide)
{
    DrawingEntity source, target;
    const auto line = std::make_shared<LineElement>(Point{10, 5}, Point{60, 55});
    source.addElement(line);
    source.capturedPoints.push_back(std::make_shared<CapturedPointElement>(Point{10, 5}));
    source.finalizeForRendering();
    target.addElement(std::make_shared<LineElement>(Point{0, 0}, Point{100, 80}));
    target.finalizeForRendering();
    // The target ends at x = 100, so with a gap of 10 the source's left end moves from 10 to 110.
    // Upwards the largest y values are aligned: 55 moves to 80, a shift of 25, which takes the
    // other end from 5 to 30.
    JobContext::combineDrawings(source, target, 10, false);
    ASSERT_EQ(target.elements.size(), 2u);
    EXPECT_TRUE(target.elements[1]->start().equals({110, 30}) && target.elements[1]->end().equals({160, 80}));
    // The line is copied under an id of its own, so source and target do not share an element.
    EXPECT_NE(target.elements[1]->uuid, line->uuid);
    EXPECT_TRUE(target.capturedPoints.empty());
    // The last argument decides whether captured points come along; the call with false left them
    // behind.
    JobContext::combineDrawings(source, target, 10, true);
    EXPECT_EQ(target.capturedPoints.size(), 1u);
}

TEST_F(JobContextTest, ACheckNamesTheFaultsOfAPage)
{
    const auto page = open.job().createBlankDrawing();
    addPiece(*page, {0, 0});
    QSignalSpy checked(&open.session->events, &SessionEvents::drawingValidation);
    // Saves and checks the page, waits for the signal and tells whether the check ran to its end.
    // Old signals are cleared first, or the wait would be over before the new check had answered.
    const auto check = [&] {
        checked.clear();
        page->save();
        page->updateValidation();
        EXPECT_TRUE(QTest::qWaitFor([&] { return !checked.isEmpty(); }));
        return page->validation.isFinished;
    };
    EXPECT_TRUE(check());
    EXPECT_EQ(page->validation.shapes.size(), 1u);
    EXPECT_FALSE(open.job().hasTemplateIssue());

    // The line crosses the piece from one long side to the other at x = 150, which makes the
    // page's one fault.
    const auto loose = std::make_shared<LineElement>(Point{150, 0}, Point{150, 60});
    loose->setEdgeStyle(4);
    page->entity.addElement(loose);
    EXPECT_TRUE(check());
    EXPECT_EQ(page->validation.errors.size(), 1u);
    EXPECT_TRUE(open.job().hasTemplateIssue());

    // One that has to stop says so, and does not take the faults back.
    const auto stop = [&] { open.session->work.clear(); };
    // The timer puts the stop off until control is back in the event loop, so the queue is not
    // cleared from within its own signal.
    QObject::connect(&open.session->work, &TaskQueue::progress, [&] { QTimer::singleShot(0, stop); });
    // With the loose line deleted a complete check would find no fault. The 999 further pieces
    // make the check long enough to be stopped halfway, and the earlier fault has to stand because
    // no finished check has refuted it.
    loose->isDeleted = true;
    for (int i = 1; i < 1000; ++i)
        addPiece(*page, {0, 100 * float(i)});
    EXPECT_FALSE(check());
    EXPECT_TRUE(open.job().hasTemplateIssue());

    // A page for reference only does not count towards the job's issues, even with a fault on
    // record.
    page->entity.isReferenceOnly = true;
    EXPECT_FALSE(open.job().hasTemplateIssue());
}

TEST_F(JobContextTest, CopiesOfAPage)
{
    const auto page = open.job().createSelfLeveledDrawing();
    EXPECT_TRUE(page->entity.isSelfLeveled());
    page->entity.addElement(std::make_shared<LineElement>(Point{10, 20}, Point{30, 50}));
    const auto line = [](const std::shared_ptr<DrawingContext> &copy) { return copy->entity.elements.at(0); };
    const auto duplicate = open.job().createDuplicateDrawing(page->entity);
    // This passes if the copy is not self-leveled, or if it is and isNonCalibratedDrawing is set
    // as well.
    EXPECT_FALSE(duplicate->entity.isSelfLeveled() && !duplicate->entity.isNonCalibratedDrawing);
    EXPECT_TRUE(line(duplicate)->isEquivalentTo(*line(page)));
    // Lines run from left to right
    EXPECT_TRUE(line(open.job().createHorizontalMirroredDrawing(page->entity))->start().equals({-30, 50}));
    // Here y changes its sign and the left end stays the start: (10, 20) becomes (10, -20). In the
    // horizontal mirror above x becomes -10 and -30, so the old end is now on the left and becomes
    // the start.
    EXPECT_TRUE(line(open.job().createVerticalMirroredDrawing(page->entity))->start().equals({10, -20}));
    open.reopen();
    // The page itself and its three copies.
    EXPECT_EQ(open.job().drawings().size(), 4u);
}

TEST_F(JobContextTest, WhatCannotBeStoredIsSaid)
{
    QSignalSpy saved(&open.session->events, &SessionEvents::recordSaved);
    const auto page = addPage("A");
    // The good save of A has to be reported before the spy is cleared, or it would be counted
    // among the failed ones below.
    ASSERT_TRUE(saved.wait(kPatience));
    saved.clear();
    // With the table gone under its name, reading and writing entities both fail until it is
    // renamed back.
    ASSERT_TRUE(open.company.db.execute("alter table entity rename to elsewhere"));
    EXPECT_EQ(addPage("B"), nullptr);
    EXPECT_EQ(open.designer.popups.size(), 1);
    for (int i = 0; i < 5; ++i)
        page->save();
    // A close that fails leaves the session usable: the page is saved and the session closed once
    // more at the end.
    EXPECT_FALSE(open.session->close());
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.designer.popups.size() > 1; }));
    for (const QVariantList &save : saved)
        EXPECT_FALSE(save[1].toBool()) << "nothing was stored";
    EXPECT_EQ(names(), QStringList("A (P1)"));

    ASSERT_TRUE(open.company.db.execute("alter table elsewhere rename to entity"));
    page->save();
    EXPECT_TRUE(open.session->close());
}

TEST_F(JobContextTest, TheNextGoodSaveStoresAllThatWaits)
{
    const auto page = addPage("A"), deleted = addPage("B"), other = addPage("C");
    LayoutContext &layout = *open.job().layouts().active();
    // The trigger below stops updates and lets inserts through, so the layout is saved and
    // everything settled before the disk breaks.
    layout.save();
    ASSERT_TRUE(QCoro::waitFor(SessionContext::whenSaved(open.session)));
    const auto breakDisk = [&](bool isFull) {
        ASSERT_TRUE(open.company.db.execute(
            isFull ? "create trigger full before update on entity begin select raise(abort, 'full'); end"
                   : "drop trigger full"));
    };
    // Changes four records: two pages, the layout and the job. The job reports its failure at once
    // as a return value; the others show theirs through whenSaved().
    const auto change = [&] {
        page->entity.name = deleted->entity.name = "Island";
        page->save();
        deleted->save();
        layout.entity.description = "Cheaper";
        layout.save();
        open.job().entity.reference = "A-7";
        EXPECT_FALSE(open.job().save());
    };
    breakDisk(true);
    change();
    EXPECT_FALSE(QCoro::waitFor(SessionContext::whenSaved(open.session)));
    change();
    EXPECT_FALSE(QCoro::waitFor(SessionContext::whenSaved(open.session)));
    // Two rounds of four failing records would make eight notices, but four are expected in all,
    // so that repeated failures do not flood the user.
    EXPECT_EQ(open.designer.popups.size(), 4) << open.designer.popups.join('\n').toStdString();
    EXPECT_FALSE(open.session->isSaved());

    breakDisk(false);
    // Neither call concerns the first page, the layout or the job. A deletion and a save of
    // another page that succeed are enough to store what those three still have waiting.
    ASSERT_TRUE(QCoro::waitFor(open.job().deleteDrawing(deleted)));
    other->save();
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.session->isSaved(); }));
    const Response<LoadedJob> stored = jobs::load(open.company.store, open.id);
    EXPECT_EQ(stored->job.reference, "A-7");
    EXPECT_EQ(stored->layouts.front().description, "Cheaper");
    // A and C are left; B was deleted although its change had never been stored.
    EXPECT_EQ(stored->drawings.size(), 2u);
    EXPECT_EQ(drawings::get(open.company.store, page->entity.id)->name, "Island");
}

TEST_F(JobContextTest, WhatKeepsTheSessionBusyShowsOnThePageThatHasIt)
{
    NotingDesigner next;
    open.session->setBusy(true);
    EXPECT_TRUE(open.designer.isBusy);
    open.session->attach(&next);
    EXPECT_FALSE(open.designer.isBusy);
    EXPECT_TRUE(next.isBusy);
    // Leaving takes the busy state off the page while the session itself is still busy. It also
    // lets go of `next`, which ends with this test, before the session in the fixture does.
    open.session->attach(nullptr); // the way home
    EXPECT_FALSE(next.isBusy);
    open.session->setBusy(false);
}

TEST_F(JobContextTest, AChangedPageIsMeasuredAnew)
{
    const auto page = open.job().createBlankDrawing();
    const auto line = std::make_shared<LineElement>(Point{0, 0}, Point{100, 0});
    page->entity.addElement(line);
    // Measuring begins with a length of 100 and the line is changed before the result is in. The
    // one dimension in the end has to be 150, so a late result for the old geometry must not win.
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
    // Two upright lines only 4 units apart. The second one is wrapped in a drop-in below, to show
    // that contents of drop-ins are drawn too.
    for (const float x : {-100, -96}) {
        const auto line = std::make_shared<LineElement>(Point{x, 0}, Point{x, 50});
        line->edgeStyle = 4;
        page->entity.addElement(line);
    }
    const auto dropIn = std::make_shared<DropInElement>();
    // std::exchange puts the drop-in in the line's place on the page and hands the line over to
    // the drop-in, so it is not there twice.
    dropIn->elements()->push_back(std::exchange(page->entity.elements.back(), dropIn));
    dropIn->finalizeDropInCreation();
    page->entity.addElement(std::make_shared<LineElement>(Point{-100, 50}, Point{100, 50}));
    page->entity.finalizeForRendering();
    page->geometryChanged();
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.session->work.isIdle(); }));
    QImage picture = page->thumbnail;
    ASSERT_EQ(picture.width(), 352);
    // Compares a part of the picture with a transparent image of the same size and format. The
    // picture is captured by reference, so the later calls look at the redrawn one.
    const auto isBlank = [&](QRect part) {
        QImage blank(part.size(), picture.format());
        blank.fill(Qt::transparent);
        return picture.copy(part) == blank;
    };
    EXPECT_FALSE(isBlank({150, 4, 50, 8})) << "the upper line";
    EXPECT_FALSE(isBlank({4, 40, 8, 50})) << "the line on the left";
    // The page is 200 units wide and the picture 352 pixels, so 4 units are at most about 7
    // pixels. Strips 8 pixels wide, side by side, can therefore tell the two lines apart.
    EXPECT_FALSE(isBlank({12, 40, 8, 50})) << "one in a drop-in beside it";
    EXPECT_TRUE(isBlank({20, 20, 330, 80}));
    // Changing the setting has to redraw the thumbnail by itself. Both upright lines have style 4
    // and vanish; the level line was given no style here and stays.
    open.session->settings.designerTemplate.toggleEdgeStyleShowing(4);
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.session->work.isIdle(); }));
    picture = page->thumbnail;
    EXPECT_TRUE(isBlank({4, 40, 16, 50})) << "hidden";
    EXPECT_FALSE(isBlank({150, 4, 50, 8}));

    const auto next = open.job().createBlankDrawing();
    addPiece(*next, {0, 0});
    next->entity.finalizeForRendering();
    const int reference = open.job().edgeStyleSet->getReferenceEdgeStyle().styleId;
    // Style 4 is still hidden at this point. The middle of the piece has to be filled all the
    // same, with hidden edges as with the reference style.
    for (const int style : {4, reference}) {
        for (const ElementPtr &element : next->entity.elements)
            element->edgeStyle = style;
        next->updateThumbnail(); // it was never shown
        ASSERT_TRUE(QTest::qWaitFor([&] { return open.session->work.isIdle(); }));
        EXPECT_EQ(next->thumbnail.pixelColor(176, 40).alpha(), 255) << "a piece of stone, as on the page";
    }
}

TEST_F(JobContextTest, OnlyEdgeStylesThatAreNotStoredAreReplaced)
{
    const QUuid unreadable = QUuid::createUuid(), missing = QUuid::createUuid();
    // The record exists but its JSON breaks off, while the id `missing` has no record at all.
    open.company.insert(301, unreadable, {open.company.companyId}, R"({"styles":)");
    for (const QUuid set : {unreadable, missing}) {
        open.job().entity.edgeStyleSetId = set;
        EXPECT_TRUE(open.job().save());
        open.reopen();
        // An id whose set is stored but unreadable is kept, as replacing it would lose the job's
        // choice. Only the id without a record gives way to the company's set.
        EXPECT_EQ(open.job().entity.edgeStyleSetId, set == missing ? open.company.stylesId : unreadable);
    }
}

TEST_F(JobContextTest, ASynchronisationLeavesTheOpenJobAlone)
{
    // The condition is SQL text that picks out held jobs, so a count of 1 means that the open job
    // is among them.
    const auto isHeld = [this] {
        const QString sql = "select count(*) from entity where id = @Id and " + HeldJob::condition("entity");
        return open.company.db.value(sql, {{"@Id", open.id}})->toInt() == 1;
    };
    EXPECT_TRUE(isHeld());
    open.session.reset();
    EXPECT_FALSE(isHeld());

    // Who goes home does not wait for a slow disk.
    open.open();
    open.session->attach(nullptr);
    QSemaphore isStored;
    // Occupies the store's queue until the semaphore is released. The limit of two seconds keeps a
    // failing test from hanging.
    const auto storing = storeInTurn([&isStored] {
        (void)isStored.tryAcquire(1, 2000);
        return Response<>();
    });
    // Ending the session returns although the queue is blocked. The job has to stay held until the
    // queue has run empty, or a synchronisation could meet a job that is still being written.
    open.session.reset();
    EXPECT_FALSE(storing.isFinished());
    EXPECT_TRUE(isHeld());
    isStored.release();
    waitForStoredPages();
    EXPECT_FALSE(isHeld());
}

TEST_F(JobContextTest, AMemoryOnlyJobIsNeverStored)
{
    LoadedJob loaded;
    loaded.job.name = "Import";
    const auto session = SessionContext::open(
        {open.company.store, open.settings, open.userSettings, open.commands}, std::move(loaded), true);
    // Pages can be made as in any job, but saving is refused, and the one stored job is the
    // fixture's own.
    EXPECT_TRUE(session->job->createBlankDrawing());
    EXPECT_FALSE(session->job->save());
    EXPECT_EQ(*jobs::queryCount(open.company.store), 1);
}

TEST_F(JobContextTest, ANewJobCanBeNestedAtOnce)
{
    const auto session
        = SessionContext::openNewJob({open.company.store, open.settings, open.userSettings, open.commands});
    EXPECT_EQ(session->job->entity.edgeStyleSetId, open.company.stylesId);
    // Nesting needs a layout, so a new job has to come with an active one.
    ASSERT_TRUE(session->job->layouts().active());
    EXPECT_TRUE(session->job->layouts().active()->entity.willManufacturer);
}

TEST_F(JobContextTest, TheStatusDecidesWhatMayBeDone)
{
    EXPECT_TRUE(open.job().canTemplate());
    EXPECT_FALSE(open.job().canNest());
    open.job().updateJobStatus(open.company.store.user->company->getJobStatus(2));
    EXPECT_FALSE(open.job().canTemplate());
    // No save is called here, and the new status still has to be there after reopening.
    open.reopen();
    EXPECT_EQ(open.job().jobStatus().name, "Templated");
}

} // namespace
