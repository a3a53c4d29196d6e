/*
 * Takes drawings, job files and page files through the import dialog and checks what ends up in
 * the database. The fixture writes the files into the folder of a test company and hands them to
 * the shell; the tests then answer the questions in their order: first the edge styles, then one
 * step for a file where it is needed. Files from other shops are made with the program's own
 * export, so both directions have to agree on the format. Nearly all waiting goes through asks,
 * hasJobs and waitForJob, because the import goes on while the test runs.
 */
#include "ui/import/ImportAssistant.h"

#include "exchange/ExportJob.h"
#include "exchange/Exports.h"
#include "exchange/OutputFile.h"
#include "exchange/Packages.h"
#include "model/elements/LineElement.h"
#include "storage/Drawings.h"
#include "ui/designer/FileQuestion.h"
#include "ui/home/HomeWindow.h"

using namespace vardel;

namespace {

// The home page of a company with the usual edge styles, and files that others have sent
class Import : public testing::Test
{
protected:
    Import()
    {
        // Removes the edge styles the company came with, so that the built-in set is the only one
        // and no test is asked to choose a set unless it adds another.
        EXPECT_TRUE(home.company.db.execute("delete from entity where type_id = 301"));
        addStyles(EdgeStyleSetEntity::builtIn().attributes());
    }

    void addStyles(const QByteArray &attributes)
    {
        home.company.insert(301, QUuid::createUuid(), {home.company.companyId}, attributes);
        // Signing in again makes a user state that knows the new set. The window has its own
        // pointer to that state, so it must be given the new one as well.
        home.company.signIn();
        home.services.store.user = home.company.store.user;
    }
    QString saved(const QString &name, const QByteArray &content)
    {
        const QString path = home.company.folder.filePath(name);
        EXPECT_TRUE(writeFile(path, content));
        return path;
    }
    QString drawing(const QString &name, const QByteArray &layer = "A")
    {
        // A small DXF file of pairs of code and value: a line from (0, 0) to (1000, 0) on the
        // given layer, then a HATCH on layer A. The line has a length of 1000 without a unit,
        // which the tests on units need; the HATCH is there to be reported as left out.
        return saved(
            name,
            "0\nSECTION\n2\nENTITIES\n0\nLINE\n8\n" + layer
                + "\n10\n0\n20\n0\n11\n1000\n21\n0\n0\nHATCH\n8\nA\n0\nENDSEC\n0\nEOF\n");
    }
    // Of a shop with the styles "Rough" and "Flush polish"; its page has a line of each.
    ExportJob otherShop(const QString &name, int firstId = 21)
    {
        // The styles get firstId and the number after it, so 21 and 22 unless a test wants ids
        // that this shop uses too.
        EdgeStyle rough, polish;
        std::tie(rough.styleId, rough.name, rough.edgeType) = std::tuple(firstId, "Rough", int(kUnfinished));
        std::tie(polish.styleId, polish.name, polish.edgeType)
            = std::tuple(firstId + 1, "Flush polish", int(kFinished));
        auto styles = std::make_shared<EdgeStyleSetEntity>();
        styles->id = QUuid::createUuid();
        styles->setStyles({rough, polish});
        LoadedJob job;
        job.job.name = name;
        // The job names its set and carries it along, so a file made from it brings the names of
        // the styles and not just their numbers.
        job.job.edgeStyleSetId = styles->id;
        job.edgeStyles = styles;
        DrawingEntity &page = job.drawings.emplace_back();
        page.name = name;
        page.id = QUuid::createUuid();
        for (const int style : {firstId, firstId + 1}) {
            // The style number also serves as the height of the line, which keeps the two lines
            // apart.
            auto line = std::make_shared<LineElement>(Point(0, float(style)), Point(50, float(style)));
            line->edgeStyle = style;
            page.elements.push_back(line);
        }
        return ExportJob(std::move(job), home.company.store, ExportOptions(home.settings));
    }
    void open(const QStringList &files)
    {
        // Only the first call shows the window. A test may show it earlier, and later files go to
        // the same one.
        if (!home.window)
            home.show();
        home.shell.openFiles(files);
    }
    bool asks(const QString &part) // a question with these words
    {
        return QTest::qWaitFor([&] {
            // Asks whether there is a question before fetching it, because at many of these tries
            // the dialog has not come yet.
            const QQuickItem *question
                = home.ui().has("importQuestion") ? home.ui().item("importQuestion") : nullptr;
            return question && question->property("text").toString().contains(part);
        });
    }
    bool hasJobs(int count)
    {
        return QTest::qWaitFor([&] { return *jobs::queryCount(home.company.store) == count; });
    }
    std::vector<DrawingEntity> pages(const QString &job)
    {
        const auto all = jobs::summaries(home.company.store);
        const auto found = std::ranges::find(*all, job, &JobSummary::name);
        // An unknown name gives no pages, and stylesOf then gives an empty list, so a comparison
        // with expected styles fails without a crash.
        return found == all->end() ? std::vector<DrawingEntity>()
                                   : *drawings::query(home.company.store, found->id);
    }
    std::vector<int> stylesOf(const QString &job)
    {
        // The order is that of the pages and their elements, so a test can compare with a fixed
        // list such as 21, 22.
        std::vector<int> styles;
        for (const DrawingEntity &page : pages(job))
            for (const ElementPtr &element : page.elements)
                if (!element->isDeleted)
                    styles.push_back(element->edgeStyle);
        return styles;
    }

    HomeWindow home;
};

} // namespace

TEST_F(Import, DrawingsAreReadInTheUnitThatTheUserTells)
{
    // The three lines lie on the layers A, B and NOTES, so leaving out one layer empties exactly
    // one page.
    const QStringList files{drawing("b.dxf"), drawing("a.dxf", "B"), drawing("c.dxf", "NOTES")};
    open(files);
    EXPECT_TRUE(asks("Select an edge style for what will be cut"));
    home.ui().click("uses1"); // leaves out the layer of one
    home.ui().click("confirm");
    ASSERT_TRUE(asks("a.dxf"));
    home.ui().click("unit4");
    // Carries the unit over to the other files, so a single answer serves all three.
    home.ui().click("unitOfOthers");
    home.ui().click("confirm");
    ASSERT_TRUE(home.waitForJob());
    const auto stored = jobs::load(home.company.store, QUuid(home.shell.jobId()));
    ASSERT_EQ(stored->drawings.size(), 3u);
    for (const DrawingEntity &page : stored->drawings) {
        // Page b is stored although its only line was left out. The others have one line each,
        // whose 1000 units must have become a length of 100.
        EXPECT_EQ(page.elements.size(), page.name == "b" ? 0u : 1u) << page.name.toStdString();
        for (const ElementPtr &element : page.elements)
            EXPECT_NEAR(element->length(), 100, 1e-3);
    }
    // The description names the files in the order they were opened, with the one whose page
    // stayed empty.
    EXPECT_EQ(stored->job.description, "Added b.dxf, Added a.dxf, Added c.dxf");
}

TEST_F(Import, CancelledAtAnyStepItLeavesNothing)
{
    const QStringList files{drawing("a.dxf"), saved("smith.trovic", jobPackage(otherShop("Smith")).content)};
    // The number of confirmed steps decides where it is cancelled: 0 at the edge styles, 1 at the
    // question for a.dxf, 2 at the one for smith.trovic.
    for (int steps = 0; steps < 3; ++steps) {
        open(files);
        ASSERT_TRUE(home.ui().item("styleFor0"));
        for (int i = 0; i < steps; ++i)
            home.ui().click("confirm");
        ASSERT_TRUE(steps == 0 || asks(steps == 1 ? "a.dxf" : "smith.trovic"));
        home.ui().click("cancel");
        ASSERT_TRUE(home.ui().waitGone("cancel"));
    }
    // Also after two confirmed steps nothing is stored, so storing has to wait for the last
    // confirmation.
    EXPECT_EQ(*jobs::queryCount(home.company.store), 0);
}

TEST_F(Import, ItsDialogClosesAlsoWhenItWasMadeTooLate)
{
    home.show();
    const auto &store = home.company.store;
    const QString job = saved("smith.kvdc", R"({"fileVersion":"2.0.0.0","name":"Smith","documents":[]})");
    ImportAssistant assistant(store, Units(), store.user->firstOrDefaultEdgeStyleSet(), {job});
    // Runs the import to its end before there is a dialog. This file has no documents, so nothing
    // has to be asked on the way.
    ASSERT_TRUE(QCoro::waitFor(assistant.run(home.shell.dialogs)));
    // The dialog now gets an assistant that has already finished, so it cannot count on being told
    // of the end and must notice it by itself. It holds a bare pointer to the local assistant,
    // which is one more reason to wait until it is gone.
    home.shell.dialogs.open("ImportDialog", {{"model", QVariant::fromValue(&assistant)}});
    EXPECT_TRUE(home.ui().item("importProgress"));
    EXPECT_TRUE(home.ui().waitGone("importProgress"));
}

TEST_F(Import, JobsOfOtherShopsGetTheStylesOfThisOne)
{
    const QByteArray smith = jobPackage(otherShop("Smith")).content;
    // The second package is cut in half and cannot be read. It must be named among the errors
    // without keeping the first from being imported.
    open({saved("smith.trovic", smith), saved("broken.trovic", smith.left(smith.size() / 2))});
    ASSERT_TRUE(asks("smith.trovic"));
    EXPECT_TRUE(home.ui().item("importErrors")->property("text").toString().contains("broken.trovic"));
    EXPECT_FALSE(home.ui().has("uses0")) << "edges stay";
    home.ui().click("confirm");
    ASSERT_TRUE(hasJobs(1));
    // The file came with the styles 21 and 22; each line must now have a style of the built-in
    // set.
    for (const int style : stylesOf("Smith"))
        EXPECT_TRUE(EdgeStyleSetEntity::builtIn().getEdgeStyle(style)) << style;

    // With two sets the user chooses.
    EdgeStyle only;
    // The second set has a single style, so both lines of Jones can only end up with 5.
    only.styleId = 5;
    only.name = "Only";
    EdgeStyleSetEntity small;
    small.name = "Small";
    small.setStyles({only});
    addStyles(small.attributes());
    open({saved("jones.trovic", jobPackage(otherShop("Jones")).content)});
    ASSERT_TRUE(home.ui().item("styleSet"));
    // The ids of the sets are random, so their order is not relied on: the index is 1 if Small
    // comes second and 0 if it comes first, and End or Home picks it.
    const int index = home.services.store.user->activeEdgeStyleSets()[1]->name == "Small";
    home.ui().click("styleSet");
    home.ui().key(index ? Qt::Key_End : Qt::Key_Home);
    home.ui().key(Qt::Key_Return);
    home.ui().click("confirm");
    ASSERT_TRUE(asks("jones.trovic"));
    home.ui().click("back"); // to look at it again
    home.ui().click("confirm");
    // After going back, the first confirm leaves the edge styles again and this one finishes the
    // import.
    home.ui().click("confirm");
    ASSERT_TRUE(hasJobs(2));
    EXPECT_EQ(stylesOf("Jones"), (std::vector{5, 5}));

    // Also for a job that has one of the two: it keeps that unless he takes the other one.
    ExportJob own = otherShop("Own");
    // Gives the job the id of a set known here, the second in the list. The dialog must preselect
    // that one, and the lines then keep 21 and 22 as they are in the file.
    own.job.edgeStyleSetId = home.services.store.user->activeEdgeStyleSets()[1]->id;
    open({saved("own.trovic", jobPackage(own).content)});
    ASSERT_TRUE(home.ui().item("styleSet"));
    EXPECT_EQ(home.ui().item("styleSet")->property("currentIndex"), 1);
    home.ui().click("confirm");
    ASSERT_TRUE(hasJobs(3));
    EXPECT_EQ(stylesOf("Own"), (std::vector{21, 22}));
}

TEST_F(Import, WaitsWhileOneDialogLeadsToTheNext)
{
    home.show();
    home.ui().click("newJob");
    ASSERT_TRUE(home.ui().item("jobName"));
    open({drawing("a.dxf")});
    QTest::qWait(300); // it would ask by now
    // The import may be woken by this signal, but the dialog for the new job is still open. It has
    // to look again each time and go on waiting.
    for (int i = 0; i < 2; ++i)
        emit home.shell.dialogs.changed();
    QTest::qWait(50);
    // Closes the dialog of the new job, and only now may the import ask about the edge styles. The
    // cancel at the end is for the import itself.
    home.ui().click("cancel");
    EXPECT_TRUE(home.ui().item("styleFor0"));
    home.ui().click("cancel");
}

TEST_F(Import, PagesThatAJobFileLacksAreTold)
{
    LoadedJob job;
    job.job.name = "Smith";
    job.drawings.emplace_back().id = QUuid::createUuid();
    ExportJob smith(std::move(job), home.company.store, ExportOptions(home.settings));
    // The sequence names a page that is not among the drawings, so the file promises two pages and
    // holds one. The one it has must still be imported.
    smith.job.drawingSequence << QUuid::createUuid();
    open({saved("smith.trovic", jobPackage(smith).content)});
    ASSERT_TRUE(asks("smith.trovic: 1 page missing from the file"));
    home.ui().click("confirm");
    ASSERT_TRUE(hasJobs(1));
    EXPECT_EQ(pages("Smith").size(), 1u);
}

TEST_F(Import, LayoutsThatStayOutWithTheirEdgeStylesAreTold)
{
    ExportJob smith = otherShop("Smith");
    LayoutEntity layout;
    layout.id = QUuid::createUuid();
    // One empty slab is enough to make a layout that the file carries.
    layout.slabs.push_back(std::make_shared<SlabElement>());
    smith.layouts.push_back(layout);
    open({saved("smith.trovic", jobPackage(smith).content)});
    ASSERT_TRUE(asks("smith.trovic"));
    home.ui().click("confirm");
    // Whether the layout can stay is settled by the edge styles, so this is told only after they
    // are confirmed. The job itself is still stored.
    ASSERT_TRUE(asks("smith.trovic: 1 layout, made for other edge styles"));
    home.ui().click("confirm");
    EXPECT_TRUE(hasJobs(1));
}

TEST_F(Import, StylesOfPagesFromOtherShopsCanBeLeftOut)
{
    const QString unknown = saved("bar.trovip", pagePackage(otherShop("Bar"), 0).content);
    // Equal numbers do not mean equal styles, so this file must bring up the question just as the
    // one with unknown ids does.
    const QString others = saved("den.trovip", pagePackage(otherShop("Den", 1), 0).content); // ids known here
    open({unknown, others});
    for (const char *file : {"bar.trovip", "den.trovip"}) {
        ASSERT_TRUE(asks(file));
        home.ui().click("uses0");
        home.ui().click("confirm");
    }
    ASSERT_TRUE(home.waitForJob());
    const auto stored = jobs::load(home.company.store, QUuid(home.shell.jobId()));
    // Both page files end up in one job, and each page keeps one of its two lines, as the first
    // style was left out.
    ASSERT_EQ(stored->drawings.size(), 2u);
    for (const DrawingEntity &page : stored->drawings)
        EXPECT_EQ(page.countElements(), 1);
}

TEST_F(Import, FilesOfWhichNoneCanBeReadAreTold)
{
    // One file exists but holds no drawing, the other does not exist at all. Both must be named.
    open({saved("a.dxf", "no drawing"), "/gone.trovic"});
    QString told;
    // Collects the message of whatever object in the window has one, as the test does not know
    // which item shows it. Objects without this property add an empty text.
    ASSERT_TRUE(QTest::qWaitFor([&] {
        for (const QObject *object : home.window->findChildren<QObject *>())
            told += object->property("message").toString();
        return !told.isEmpty();
    }));
    for (const char *name : {"a.dxf", "gone.trovic"})
        EXPECT_TRUE(told.contains(name)) << told.toStdString();
    EXPECT_FALSE(home.ui().has("importErrors"));
    home.ui().click("confirm");
}

TEST_F(Import, ADrawingBecomesADropInForThePalette)
{
    // The drop-in needs a folder to go into, which is the entry dropIn0 chosen in the last step.
    home.company.insert(1003, QUuid::createUuid(), {home.company.companyId}, R"({"name":"Library"})");
    home.show();
    home.window->findChild<HomePage *>()->importDropIn();
    FileQuestion *question = home.waitForFileQuestion();
    ASSERT_TRUE(question);
    question->choose({QUrl::fromLocalFile(drawing("sink.dxf"))});
    ASSERT_TRUE(home.ui().item("styleFor0"));
    home.ui().click("confirm");
    home.ui().click("unit5");
    home.ui().click("confirm");
    // The HATCH in the drawing is not taken over, and the user must learn of it before choosing
    // the folder.
    ASSERT_TRUE(asks("sink.dxf: 1 HATCH")) << "what it lacks is told";
    home.ui().click("confirm");
    home.ui().click("dropIn0"); // the folder
    home.ui().click("confirm");
    ASSERT_TRUE(home.ui().waitGone("dropInName"));
    const auto stored = home.company.db.value("select attributes from entity where type_id = 403");
    ASSERT_TRUE(stored);
    // Nobody typed a name, so the word can only come from the name of the file, sink.dxf.
    EXPECT_TRUE(stored->toString().contains("sink"));
}
