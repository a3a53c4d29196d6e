/*
 * Sends jobs and pages through their package files and back, and copies pages between jobs. The
 * reading cases save bytes into the fixture's folder, made either by the real export or by hand
 * with archive(), and then look at the entities or the reason for a refusal. Pages get new ids on
 * reading, so the sequence and the pieces of layouts must be carried over to them. The last cases
 * work on an open job and open it again to see what was really stored.
 */
#include "exchange/Packages.h"

#include "core/JsonText.h"
#include "exchange/ExportedJob.h"
#include "exchange/Exports.h"
#include "exchange/PageCopies.h"
#include "exchange/Zip.h"
#include "model/elements/DropInElement.h"
#include "model/elements/EllipseElement.h"
#include "model/entities/DropinEntity.h"
#include "session/OpenJob.h"
#include "storage/Drawings.h"

#include <QCoroTask>
#include <QTest>
#include <QtEndian>
#include <nlohmann/json.hpp>

using namespace vardel;

namespace {

// Writes the entries in the order given, which matters to readers that go by position. The number
// after the dot in an entry's name tells what it holds: 400 is a job and 401 a page in these
// cases.
QByteArray archive(std::initializer_list<std::pair<const char *, QByteArray>> entries)
{
    ZipWriter zip(ZipWriter::Speed::Fast);
    for (const auto &[name, content] : entries)
        zip.add(name, content);
    return zip.finish();
}

// A piece knows its page only by this id, so a layout is intact after reading only if the id was
// exchanged along with the page's own.
LayoutEntity::Shape pieceOf(QUuid page)
{
    auto piece = std::make_shared<SlabShapeElement>();
    piece->jobDrawingUuid = page;
    piece->finishedOutline = rectangle(0, 0, 10, 10);
    piece->unfinishedOutline = rectangle(0, 0, 10, 10);
    piece->finalizeGeometry();
    return piece;
}

using Packages = Exporter;

} // namespace

TEST_F(Packages, AJobComesBackWithItsPagesInOrderAndItsPiecesOnThem)
{
    LoadedJob job;
    job.job.id = QUuid::createUuid();
    job.job.name = "Smith";
    job.drawings = {page("Kitchen", rectangle(0, 0, 100, 50)), page("Bath", rectangle(0, 0, 60, 50))};
    const QUuid kitchen = job.drawings[0].id, bath = job.drawings[1].id;
    // The sequence runs against the order of the drawings, so a reader that merely keeps the order
    // of the entries would return Kitchen first.
    job.job.drawingSequence = {bath, kitchen};
    LayoutEntity &layout = job.layouts.emplace_back();
    layout.id = QUuid::createUuid();
    auto slab = std::make_shared<SlabElement>();
    slab->shapes = {pieceOf(kitchen), pieceOf(bath)};
    layout.slabs = {slab};
    layout.unassignedSlabShapes = {pieceOf(kitchen)};
    const QString file = saved(jobPackage(exported(job)).content, "a.trovic");
    // The job is the first entry, ahead of its pages and layouts.
    EXPECT_TRUE(ZipReader(file).read(0).contains(R"("name":"Smith")"));

    QStringList progress;
    const auto read = readJobFile(file, [&](const QString &message, int current, int total) {
        progress << QString("%1 %2/%3").arg(message).arg(current).arg(total);
    });
    ASSERT_TRUE(read) << read.message.toStdString();
    EXPECT_EQ(progress.size(), 5);
    EXPECT_EQ(progress.last(), "Importing drawings 5/5");
    EXPECT_EQ(read->job.name, "Smith");
    ASSERT_EQ(read->drawings.size(), 2u);
    EXPECT_EQ(read->drawings[0].name, "Bath");
    EXPECT_EQ(read->drawings[1].elements.size(), 4u);
    const QList<QUuid> ids{read->drawings[0].id, read->drawings[1].id};
    EXPECT_EQ(read->job.drawingSequence, ids);
    ASSERT_EQ(read->layouts.size(), 1u);
    const LayoutEntity &copy = read->layouts[0];
    // The first piece lay on Kitchen, which is now the second page, hence ids[1]. The piece of
    // Bath belongs to ids[0] in the same way.
    EXPECT_EQ(copy.slabs[0]->shapes[0]->jobDrawingUuid, ids[1]);
    EXPECT_EQ(copy.slabs[0]->shapes[1]->jobDrawingUuid, ids[0]);
    EXPECT_EQ(copy.unassignedSlabShapes[0]->jobDrawingUuid, ids[1]);
    // No id of the file may survive, or reading it where the job still exists would give two
    // entities one id.
    const QSet<QUuid> old{job.job.id, kitchen, bath, layout.id};
    for (const QUuid id : {read->job.id, ids[0], ids[1], copy.id})
        EXPECT_FALSE(id.isNull() || old.contains(id));
    EXPECT_FALSE(read->drawings[0].attributes().contains("\"id\"")) << "the id is no attribute";
}

TEST_F(Packages, PagesWithoutIdsTakeThoseOfTheJobsOrder)
{
    // The entries hold no ids, so the first page takes a1 and the second a2 from the sequence.
    // Those only settle the order, since both are then replaced by new ones. Folders in the
    // entries' names make no difference, and the entry of type 501 is no page.
    const QByteArray a = "00000000-0000-0000-0000-0000000000a1", b = "00000000-0000-0000-0000-0000000000a2";
    const auto read = readJobFile(saved(
        archive(
            {{"1.400", "{\"name\":\"Smith\",\"documentSequence\":[\"" + a + "\",\"" + b + "\"]}"},
             {"in/a folder/2.401", R"({"name":"Kitchen"})"},
             {"../../3.401", R"({"name":"Bath"})"},
             {"4.501", "a photo"}}),
        "a.trovic"));
    ASSERT_TRUE(read) << read.message.toStdString();
    EXPECT_EQ(read->drawings[0].name, "Kitchen");
    EXPECT_EQ(read->job.drawingSequence, (QList<QUuid>{read->drawings[0].id, read->drawings[1].id}));
    EXPECT_NE(read->drawings[0].id, QUuid(a));
}

TEST_F(Packages, OldFilesAreSingleTexts)
{
    // The sequence sits in a text that is JSON itself, with braces around the id. It names only
    // a2, so Bath comes first and Kitchen, which it leaves out, follows. The three documents give
    // two pages and one layout.
    const auto job = readJobFile(saved(
        R"({"fileVersion":"2.0.0.0","name":"Smith","jobStatusId":3,"createdAt":"2019-05-01T10:00:00Z",
            "informationJson":"{\"documentSequence\":[\"{00000000-0000-0000-0000-0000000000a2}\"]}",
            "documents":[
                {"uuid":"00000000-0000-0000-0000-0000000000a1","drawingEntity":{"name":"Kitchen"}},
                {"uuid":"00000000-0000-0000-0000-0000000000a2","jobDocument":{"name":"Bath"}},
                {"name":"without a page"}]})",
        "a.trovic"));
    ASSERT_TRUE(job) << job.message.toStdString();
    EXPECT_EQ(job->job.jobStatusId, 3);
    ASSERT_EQ(job->drawings.size(), 2u);
    EXPECT_EQ(job->drawings[0].name, "Bath");
    EXPECT_EQ(job->layouts.size(), 1u);

    // The outer name wins over the one inside the drawing, and the line marked as deleted is
    // dropped, which leaves one of two elements. A page read alone has no id yet and brings no
    // edge styles here.
    const auto page = readPageFile(saved(
        R"({"name":"Kitchen","drawingEntity":{"name":"?","elements":[
            {"type":"Line","start":{"x":0,"y":0},"end":{"x":9,"y":0}},
            {"type":"Line","isDeleted":true,"start":{"x":0,"y":0},"end":{"x":9,"y":0}}]}})",
        "a.trovip"));
    ASSERT_TRUE(page) << page.message.toStdString();
    EXPECT_EQ(page->page.name, "Kitchen");
    EXPECT_EQ(page->page.elements.size(), 1u);
    EXPECT_TRUE(page->page.id.isNull());
    EXPECT_FALSE(page->edgeStyles);
}

TEST_F(Packages, OldFilesMayNameTheirPagesByAnyText)
{
    // 17 and 3 are no UUIDs, yet they must still link the sequence to the pages. Were they parsed
    // as UUIDs, both would become null and could not be told apart. No page counts as missing once
    // both names are matched.
    const QByteArray pages
        = R"({"uuid":"17","drawingEntity":{"name":"Kitchen"}},{"uuid":"3","drawingEntity":{"name":"Bath"}})";
    const auto job = readJobFile(saved(
        R"({"fileVersion":"2.0.0.0","informationJson":"{\"documentSequence\":[\"17\",\"3\"]}","documents":[)"
            + pages + "]}",
        "a.kvdc"));
    ASSERT_TRUE(job) << job.message.toStdString();
    ASSERT_EQ(job->drawings.size(), 2u);
    EXPECT_EQ(job->drawings[0].name, "Kitchen");
    EXPECT_EQ(job->missingPages, 0);
    EXPECT_TRUE(readPageFile(saved(R"({"uuid":"17","drawingEntity":{}})", "a.kvd")));
}

TEST_F(Packages, WhatCannotBeReadIsRefusedWithAReason)
{
    // The second entry unpacks to 5000 + 2 = 5002 bytes, a size distinctive enough to be found in
    // the raw archive below.
    const QByteArray good
        = archive({{"1.400", R"({"name":"Smith"})"}, {"2.401", QByteArray(5000, ' ') + "{}"}});
    QByteArray garbled = good;
    // A local header of 30 bytes and the name 1.400 fill the first 35 bytes, so with no extra
    // field these nine fall into the content of the first entry.
    garbled.replace(40, 9, "\xff\xff\xff\xff\xff\xff\xff\xff\xff");
    QByteArray lying = good; // about the size of its second entry
    // 5002 is 0x138A, stored with its low byte first. It stands once in the entry's local header
    // and once in the central directory, and both are changed to 9 so that they agree with each
    // other but not with the content.
    const auto size = QByteArray("\x8a\x13\0\0", 4);
    ASSERT_EQ(lying.count(size), 2);
    lying.replace(size, QByteArray("\x09\0\0\0", 4));
    ZipWriter many(ZipWriter::Speed::Fast);
    for (int i = 0; i < 20'001; ++i)
        many.add(QString::number(i) + ".400", "{}");
    // An empty reason fits any message, so those cases ask only for a refusal. The limits hold for
    // unpacked content, however small it packs: 20 million spaces, a text of 2,100,000 letters and
    // a name of 100,001 are each too large. Unknown element types and values of an unexpected kind
    // are put down to a newer version, while broken JSON counts as damage.
    const std::pair<QByteArray, const char *> cases[]
        = {{good.left(good.size() - 30), ""},
           {garbled, "it is damaged"},
           {lying, ""},
           {many.finish(), "it is too large"},
           {archive({{"1.400", "{}"}, {"2.401", QByteArray(20'000'000, ' ') + "{}"}}), "it is too large"},
           {archive(
                {{"1.400", "{}"},
                 {"2.401",
                  R"({"elements":[{"type":"Text","start":{"x":1,"y":1},"text":")" + QByteArray(2'100'000, 'W')
                      + R"("}]})"}}),
            "it is too large"},
           {archive({{"1.400", R"({"name":")" + QByteArray(100'001, 'W') + R"("})"}}), "it is too large"},
           {R"({"fileVersion":"2.0.0.0","documents":[{"drawingEntity":{"name":")" + QByteArray(100'001, 'W')
                + R"("}}]})",
            "it is too large"},
           {archive({{"1.401", "{}"}}), "it contains no job"},
           {archive({{"1.400", QByteArray(200'000, '[')}}), "nested too deeply"},
           {archive({{"1.400", R"({"jobStatusId":"?"})"}}), "newer version"},
           {archive({{"1.400", "{}"}, {"2.401", R"({"elements":[{"type":"Nothing"}]})"}}), "newer version"},
           {archive({{"1.400", "[]"}}), "it is damaged"},
           {archive({{"1.400", R"({"name":)"}}), "it is damaged"},
           {R"({"fileVersion":"1.0.0.0"})", "Old file format not supported!"},
           {"", "it contains no job"}};
    for (const auto &[content, reason] : cases) {
        const auto read = readJobFile(saved(content, "a.trovic"));
        EXPECT_FALSE(read) << reason;
        EXPECT_TRUE(read.message.startsWith("a.trovic couldn't be read: ")) << read.message.toStdString();
        EXPECT_TRUE(read.message.contains(reason)) << read.message.toStdString();
    }
    // A file of one page needs exactly one: none is refused just like two, for which the reason
    // says so.
    EXPECT_FALSE(readPageFile(saved(archive({{"1.301", "{}"}}), "a.trovip")));
    const auto several = readPageFile(saved(archive({{"1.401", "{}"}, {"2.401", "{}"}}), "a.trovip"));
    EXPECT_TRUE(several.message.contains("it contains several pages")) << several.message.toStdString();
    EXPECT_FALSE(readPageFile("/no/such/file"));
}

TEST_F(Packages, DamagedOnesAreCalledSo)
{
    const QByteArray good = archive({{"1.400", "{}"}});
    const QStringList known{"it is damaged", "it contains no job", "it is too large"};
    int damaged = 0;
    // Every byte is changed in three ways: its lowest bit, its fourth bit, and all bits at once.
    // Some changes hit fields that don't affect reading, so success is allowed, but a failure must
    // give one of the known reasons.
    for (qsizetype i = 0; i < good.size(); ++i)
        for (const char change : {'\x01', '\x08', '\xff'}) {
            QByteArray changed = good;
            changed[i] = char(changed[i] ^ change);
            const auto read = readJobFile(saved(changed, "a.trovic"));
            // Cuts off the file's name and the fixed words up to the first colon, which leaves the
            // bare reason.
            const QString reason = read ? QString() : read.message.section(": ", 1);
            EXPECT_TRUE(read || known.contains(reason)) << reason.toStdString();
            damaged += reason == known[0];
        }
    // Three archives are tried for each byte, so more than a third of them must be recognised as
    // damaged.
    EXPECT_GT(damaged, good.size());
}

TEST_F(Packages, AFailedWriteLeavesTheOldFile)
{
    LoadedJob job;
    job.drawings = {page("Kitchen", {}), page("Bath", {})};
    const ExportJob exportJob = exported(job);
    const Export &collection = *findExport("saveJobCollection");
    const QString old = saved(QByteArray(100'000, 'x'), "a.trovic");
    // Neither target can be written: the first treats a file as a folder, the second is a folder
    // itself. Both attempts must fail without touching the old file, which keeps its 100,000 bytes
    // until a write succeeds.
    EXPECT_FALSE(saveExport(collection, exportJob, {}, old + "/below a file"));
    QDir(folder.path()).mkdir("busy");
    EXPECT_FALSE(saveExport(collection, exportJob, {}, folder.filePath("busy")));
    EXPECT_EQ(QFileInfo(old).size(), 100'000);
    EXPECT_TRUE(saveExport(collection, exportJob, {}, old));
    EXPECT_TRUE(readJobFile(old)) << "nothing of the longer file is left";
}

TEST(PageToDropIn, TakesWhatIsLiveAndOpensGroups)
{
    // One of the group's four lines is deleted, so it yields three elements when opened. With the
    // circle that makes the four expected below, because the single line on the page is deleted
    // too.
    auto group = std::make_shared<DropInElement>();
    *group->elements() = rectangle(10, 10, 30, 20);
    (*group->elements())[3]->isDeleted = true;
    group->finalizeDropInCreation();
    auto circle = std::make_shared<EllipseElement>();
    circle->setOrigin({100, 100});
    circle->setWidth(10);
    circle->setHeight(10);
    circle->edgeStyle = 7;
    circle->finalizeGeometry();
    DrawingEntity drawing = page("Kitchen", {group, circle, line({0, 0}, {5, 0})});
    drawing.elements.back()->isDeleted = true;
    drawing.sequenceIndex = 2;

    const DropinEntity dropIn = pageToDropIn(drawing);
    EXPECT_EQ(dropIn.name, "Kitchen (P2)");
    const ElementList &elements = *dropIn.dropInElement->elements();
    ASSERT_EQ(elements.size(), 4u);
    EXPECT_EQ(elements[0]->edgeStyle, 4);
    EXPECT_EQ(elements[3]->type(), ElementType::Ellipse);
    EXPECT_EQ(elements[3]->edgeStyle, 7);
    EXPECT_EQ(dropIn.dropInElement->boundingBox().top, 0) << "it stands on the page's origin";
}

TEST(PagesOfOtherJobs, ComeInBehindTheOpenOnes)
{
    for (const bool isMove : {false, true}) {
        OpenJob open;
        const auto target = open.session;
        // The open job has a blank page already, so the one that comes in is the second and is
        // shown as P2.
        target->job->createBlankDrawing();
        JobEntity other;
        other.name = "Other";
        other.jobStatusId = 1;
        other.edgeStyleSetId = open.company.stylesId;
        ASSERT_TRUE(jobs::create(open.company.store, other));
        DrawingEntity kitchen = page("Kitchen", rectangle(0, 0, 100, 50));
        // Without an id of its own the page gets one when it is created, and the list of pages to
        // copy reads it from here afterwards.
        kitchen.id = {};
        ASSERT_TRUE(drawings::create(open.company.store, other, kitchen));

        // Starts as a failure, so the check below can't pass unless the copy has really answered.
        Response<DrawingList> copied(RequestResult::Unavailable);
        const QList<QUuid> pages{kitchen.id};
        const QHash<int, int> styles{{kitchen.elements[0]->edgeStyle, 9}};
        // The coroutine uses the captures of this lambda while it runs, so the lambda is kept in a
        // variable that outlives the wait.
        const auto copy = [&]() -> QCoro::Task<> {
            copied = co_await copyPagesToJob(target, other.id, pages, isMove, styles);
        };
        QCoro::waitFor(copy());
        ASSERT_TRUE(copied) << copied.message.toStdString();
        ASSERT_EQ(target->job->drawings().size(), 2u);
        // The answer holds the very object the open job shows, not a second copy of the page.
        EXPECT_EQ(copied->front(), target->job->drawings()[1]);
        EXPECT_EQ(target->job->drawings()[1]->entity.displayName(), "Kitchen (P2)");
        // A move takes the page out of the other job, while a copy leaves it there.
        EXPECT_EQ(drawings::queryCount(open.company.store, other.id).value, isMove ? 0 : 1);
        // Opened again from storage, since the pages in memory would look right even if nothing
        // had been written.
        open.reopen();
        EXPECT_EQ(open.job().drawings().size(), 2u);
        const ElementList &elements = open.job().drawings()[1]->entity.elements;
        ASSERT_EQ(elements.size(), 4u);
        EXPECT_EQ(elements[0]->edgeStyle, 9) << "its style has another number here";
    }
}

TEST(PagesOfOtherJobs, ThatComeInLateChangeNothingOfAJobOpenedAnew)
{
    OpenJob open;
    const Store &store = open.company.store;
    JobEntity other;
    other.name = "Other";
    other.jobStatusId = 1;
    other.edgeStyleSetId = open.company.stylesId;
    ASSERT_TRUE(jobs::create(store, other));
    DrawingEntity kitchen = page("Kitchen", rectangle(0, 0, 100, 50));
    ASSERT_TRUE(drawings::create(store, other, kitchen));

    const auto left = open.session;
    // Both ways of adding pages start while this session is attached, one from another job and one
    // with a page already in memory. They are awaited only after the job was opened anew, so they
    // finish behind its back.
    const auto copied = copyPagesToJob(left, other.id, {kitchen.id}, false);
    std::vector<DrawingEntity> fromFile;
    fromFile.push_back(page("Island", rectangle(0, 0, 100, 50)));
    const auto added = addPagesToJob(left, std::move(fromFile));
    left->attach(nullptr);
    open.open();
    // Saved while the pages may still be on their way. If they brought the old session's job along
    // when stored, this name would be overwritten.
    open.job().entity.name = "Renamed";
    ASSERT_TRUE(open.job().save());
    // Runs the event loop until both are done, which a plain loop would never see happen.
    ASSERT_TRUE(QTest::qWaitFor([&] { return copied.isReady() && added.isReady(); }));
    ASSERT_TRUE(QCoro::waitFor(open.job().loadDrawings()));
    EXPECT_EQ(open.job().drawings().size(), 2u);
    open.reopen();
    EXPECT_EQ(open.job().entity.name, "Renamed");
    EXPECT_EQ(open.job().drawings().size(), 2u);
}
