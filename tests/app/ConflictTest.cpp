/*
 * Lets the cloud change a page while the program has its own version of it or has the job open,
 * and checks what the user is told and what is stored. The edits go straight to the cloud's
 * records, and the next synchronisation finds them. One test resolves a conflict by keeping both
 * versions; the others count the warnings about newer data and failed synchronisations.
 */
#include "app/Program.h"

#include "core/JsonText.h"
#include "core/TextOf.h"
#include "model/entities/DrawingEntity.h"
#include "storage/Drawings.h"
#include "storage/Jobs.h"

#include <QSemaphore>

namespace vardel {

// A page is changed here and by somebody else; both changes live on as pages that the cloud knows.
TEST_F(Program, KeepsBothVersionsOfAPage)
{
    launch();
    signIn();
    ASSERT_TRUE(isHome());
    const Store store = app->shell().services.store;
    const auto syncAndFind = [&](const QString &row) {
        ui->click("sync");
        return ui->item(row);
    };
    ASSERT_TRUE(syncAndFind("job:Castillo laundry room"));
    ASSERT_TRUE(
        QTest::qWaitFor([&] { return !app->shell().isSyncing(); })); // the next one is a run of its own
    const QUuid jobId = jobs::summaries(store, {.text = "Castillo"})->front().id;
    DrawingEntity page = drawings::query(store, jobId)->front();
    const QString id = page.id.toString(QUuid::WithoutBraces), theirName = page.name;
    page.name = "Mine";
    page.elements.pop_back();
    ASSERT_TRUE(drawings::update(store, page));
    // The local change above is stored but not sent yet, so the next synchronisation meets two
    // changes of one page.
    cloud.edit(id, R"({"description":"Theirs"})");

    ui->click("sync");
    // The row is looked up anew at each poll, as it may be missing for a moment while the list is
    // renewed.
    const auto isMarked = [&] {
        const QQuickItem *row = ui->item("job:Castillo laundry room");
        return row && row->property("isInConflict").toBool();
    };
    ASSERT_TRUE(QTest::qWaitFor(isMarked));
    ui->tap("job:Castillo laundry room");
    ui->tap("chooseKeepBoth");
    ui->tap("confirm");
    ASSERT_TRUE(isOn("templating") && ui->waitGone("conflicts"));
    ui->click("home");
    ASSERT_TRUE(isHome());

    // Names the stored pages whose record in the cloud has the same id and contains the name. A
    // page that is only stored here is left out, so the list is complete only after both versions
    // have been sent.
    const auto pages = [&] {
        QStringList names;
        const auto stored = drawings::query(store, jobId);
        for (const DrawingEntity &page : *stored)
            if (cloud.record(page.id.toString(QUuid::WithoutBraces)).contains(page.name.toUtf8()))
                names << page.name;
        names.sort();
        return names;
    };
    // The cloud's edit touched only the description, so their version still has the old name.
    QStringList both{"Mine", theirName};
    both.sort();
    EXPECT_TRUE(QTest::qWaitFor([&] { return pages() == both; })) << pages().join(", ").toStdString();
}

// Whoever is faster than the synchronisation has the measures of yesterday before him.
TEST_F(Program, WarnsWhoOpenedAJobBeforeItsChangesArrived)
{
    launch();
    signIn();
    ASSERT_TRUE(hasJobs());
    Shell &shell = app->shell();
    ASSERT_TRUE(isIdle());
    const QSignalSpy warnings(&shell, &Shell::warned);
    // The spy outlives both passes: the first has to warn and the second, without a change, must
    // not, so the count is 1 after each.
    for (const bool isChanged : {true, false}) {
        const QUuid jobId = jobs::summaries(shell.services.store, {.text = "Castillo"})->front().id;
        const QUuid page = drawings::query(shell.services.store, jobId)->front().id;
        if (isChanged)
            cloud.edit(page.toString(QUuid::WithoutBraces), R"({"description":"Theirs"})");
        // Holds back the answer to one query until the job is open, which fixes the order that the
        // test is about. The wait ends after kPatience at the latest, and isIdle below lets the
        // work finish before the semaphore goes out of scope.
        QSemaphore opened;
        cloud.disturb(
            {.request = "/query", .times = 1, .meanwhile = [&] { (void)opened.tryAcquire(1, kPatience); }});
        ui->click("sync");
        ui->tap("job:Castillo laundry room");
        EXPECT_TRUE(QTest::qWaitFor([&] { return shell.session != nullptr; }));
        opened.release();
        ASSERT_TRUE(isIdle());
        EXPECT_EQ(warnings.count(), 1);
        ui->click("home");
        ASSERT_TRUE(isHome() && isIdle());
    }
    ASSERT_FALSE(warnings.empty());
    EXPECT_EQ(warnings.front()[0], textOf("Job_Newer"));
}

// Synchronisations go on while a job is open, and each finds the same again.
TEST_F(ProgramWithJob, SaysEachThingOnceWhileAJobIsOpen)
{
    Shell &shell = app->shell();
    const QString page = drawings::query(store(), job.id)->front().id.toString(QUuid::WithoutBraces);
    for (const char *theirs : {R"({"description":"A"})", R"({"description":"B"})"}) {
        shell.openJob(job.id.toString(QUuid::WithoutBraces));
        ASSERT_TRUE(QTest::qWaitFor([&] { return shell.session != nullptr; }));
        cloud.edit(page, theirs);
        // A new spy for each opening: what was told the last time is to be told again once the job
        // is opened anew.
        const QSignalSpy warnings(&shell, &Shell::warned);
        // Zero stands for an undisturbed run. Eight runs give three messages: the newer page at
        // the first, the trouble at the first 500, the refusal at the first 403. The 500 after it
        // is not told again.
        for (const int status : {0, 0, 500, 500, 403, 403, 500, 0}) {
            cloud.calm();
            if (status)
                cloud.disturb({.request = "/query", .status = status});
            emit shell.sync();
            ASSERT_TRUE(isIdle());
        }
        QStringList told;
        for (const QVariantList &warning : warnings)
            told << warning[1].toString();
        EXPECT_EQ(
            told, QStringList({textOf("Job_NewerHelp"), textOf("Sync_Trouble"), textOf("Sync_Forbidden")}));
        // value gives an empty default if there was no warning, so this fails instead of reading
        // past the end.
        EXPECT_TRUE(warnings.value(0).value(2).toBool()) << "is gone when the user comes back from the saw";
        shell.showDesigner("photos");
        // Waits for the other designer to be shown before looking for the message there.
        ASSERT_TRUE(ui->item("syncPhotos"));
        EXPECT_TRUE(ui->item("closeToast")) << "is gone when the user goes on in another designer";
        ui->click("home");
        ASSERT_TRUE(isHome() && isIdle());
    }
}

} // namespace vardel
