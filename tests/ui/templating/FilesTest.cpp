/*
 * Takes drawings and jobs out to files and back in again, through the menus, the dialog for files
 * and the toasts that report the result. The fixture builds a job with one rectangular page; run
 * opens a menu, answers the dialog and waits for the end of the work, after which takeToasts
 * collects what the user was told. Some tests use the dialog as a user would, with typed names,
 * keys and taps, while others give it the files directly by choose. The tests of FileQuestion at
 * the end need no page: they make the object alone and check its errors, places and threads.
 */
#include "ui/templating/OpenPage.h"

#include "core/TextOf.h"
#include "exchange/OutputFile.h"
#include "model/elements/LineElement.h"
#include "model/entities/JobDetailsEntity.h"
#include "session/LayoutContext.h"
#include "storage/JobDetails.h"
#include "storage/LoadedJob.h"
#include "ui/designer/FileQuestion.h"
#include "ui/designer/UnstoredRecords.h"

#include <QDir>
#include <QFile>
#include <QGuiApplication>
#include <QTemporaryDir>

using namespace vardel;

namespace {

// A job with one page and a folder for its files
class Files : public testing::Test
{
protected:
    Files()
    {
        DrawingEntity &page = job().createBlankDrawing()->entity;
        page.name = "Bar";
        // A rectangle of 120 by 60. The modulo joins the last corner to the first, so the page has
        // one closed piece of four lines, a count that later tests rely on.
        const Point corners[] = {{0, 0}, {120, 0}, {120, 60}, {0, 60}};
        for (int i = 0; i < 4; ++i) {
            const auto side = std::make_shared<LineElement>(corners[i], corners[(i + 1) % 4]);
            side->edgeStyle = 4; // a finished one
            page.addElement(side);
        }
        job().showDrawing(job().drawings().front());
        job().drawings().front()->save();
    }

    JobContext &job() { return *open.page->session()->job; }
    QString path(const QString &name) { return open.company.folder.filePath(name); }

    // Answers the dialog for files and waits until all is done; tells the file that was suggested.
    QString run(const char *menu, const char *action, const QStringList &files)
    {
        open.ui().click(menu);
        open.ui().click(action);
        // The dialog comes up some time after the click. If it never does, the test fails here and
        // gets an empty name instead of using a null pointer.
        FileQuestion *question = open.waitForFileQuestion();
        EXPECT_TRUE(question) << action;
        if (!question)
            return {};
        const QString suggested = question->name();
        QList<QUrl> urls;
        for (const QString &file : files)
            urls << QUrl::fromLocalFile(file);
        // An empty list of files closes the dialog without a choice, as if it were cancelled.
        question->choose(urls);
        // The dialog closes before the work is over, so its absence is not enough. The wait also
        // covers the override cursor, which stays while files are written or read.
        EXPECT_TRUE(
            QTest::qWaitFor([&] { return !open.fileQuestion() && !QGuiApplication::overrideCursor(); }));
        return suggested;
    }

    QStringList takeToasts()
    {
        // Each toast adds two texts, the title and then the synopsis, so entry 0 is the first
        // title and entry 1 its text. Clearing them lets the next call tell only what came since.
        Toasts &toasts = *open.page->toasts();
        QStringList texts;
        for (int row = 0; row < toasts.rowCount(); ++row)
            for (const char *role : {"title", "synopsis"})
                texts << toasts.index(row).data(toasts.roleNames().key(role)).toString();
        toasts.clear();
        return texts;
    }

    OpenPage open;
};

} // namespace

// A field that has the keyboard brings the one on the screen, which hides half of a dialog.
TEST_F(Files, AFingerGetsTheKeyboardWithItsTapOnTheName)
{
    Ui ui = open.ui();
    const auto selected = [&] {
        return ui.item("fileName")
            ->property("input")
            .value<QObject *>()
            ->property("selectedText")
            .toString()
            .toStdString();
    };
    ui.tap("menuFile");
    ui.tap("savePageDxf");
    ASSERT_TRUE(ui.item("fileName"));
    EXPECT_FALSE(ui.item("fileName")->hasActiveFocus());
    ui.tap("fileName");
    EXPECT_TRUE(ui.item("fileName")->hasActiveFocus());
    EXPECT_TRUE(QTest::qWaitFor([&] { return selected() == "Job_A-104_Bar(P1)"; })) << "ready to be replaced";
    ui.tap("fileName");
    EXPECT_EQ(selected(), "") << "the second tap wants a place in it";
    ui.tap("cancel");
    ASSERT_TRUE(ui.waitGone("fileName"));

    QTest::mouseMove(open.window.get(), {10, 10}); // a mouse has a keyboard beside it
    QTest::mouseMove(open.window.get(), {30, 30});
    // With the mouse the field must get the focus on its own, without a click on it, and its text
    // is selected at once.
    QTest::mouseClick(open.window.get(), Qt::LeftButton, {}, Ui::centre(ui.item("menuFile")));
    QTest::mouseClick(open.window.get(), Qt::LeftButton, {}, Ui::centre(ui.item("savePageDxf")));
    ASSERT_TRUE(ui.item("fileName"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return ui.item("fileName")->hasActiveFocus(); }));
    EXPECT_EQ(selected(), "Job_A-104_Bar(P1)");
}

TEST_F(Files, LeaveThroughTheFileMenuAndTheUserIsToldHowItWent)
{
    // Each case holds the action, the suggested file name and the title of the toast. Exports of a
    // page add its name and number to that of the job, exports of the job do not.
    const std::tuple<const char *, const char *, const char *> cases[]
        = {{"savePageDxf", "Job_A-104_Bar(P1).dxf", "Dxf Export"},
           {"savePagePdf", "Job_A-104_Bar(P1).pdf", "Pdf Export"},
           {"savePageJpg", "Job_A-104_Bar(P1).jpg", "Jpeg Export"},
           {"savePageExchange", "Job_A-104_Bar(P1).trovip", "Drawing Export"},
           {"saveJobPdf", "Job_A-104.pdf", "Pdf Export"},
           {"saveJobZip", "Job_A-104.zip", "Zip Export"},
           {"saveJobCollection", "Job_A-104.trovic", "Job Export"}};
    for (const auto &[action, suggested, title] : cases) {
        const QString file = path(suggested);
        EXPECT_EQ(run("menuFile", action, {file}), suggested);
        // The whole list is compared, so a second toast would fail as well.
        EXPECT_EQ(takeToasts(), QStringList({title, "Finished exporting.\r\n" + file})) << action;
        EXPECT_GT(QFileInfo(file).size(), 100) << action;
    }
    run("menuFile", "savePageDxf", {});
    EXPECT_TRUE(takeToasts().isEmpty()) << "the user changed his mind";
    // The folder does not exist, so the writing fails. The toast must say so and name the path.
    run("menuFile", "savePageDxf", {"/nowhere/a.dxf"});
    const QStringList failed = takeToasts();
    EXPECT_EQ(failed.value(0), "Not saved");
    EXPECT_TRUE(failed.value(1).contains("/nowhere/a.dxf")) << failed.join('\n').toStdString();
}

TEST_F(Files, NeedTheRightToShareThem)
{
    UserState &user = const_cast<UserState &>(*open.services.store.user); // as if signed in with fewer rights
    // Only the right to share PDF files is granted. The access is replaced in the user that the
    // services already hold.
    user.access = Access(open.company.db, user.company, {{int(FeatureType::SharePdf), "e"}}, {});
    open.settings.designer.set("autoBestFitMode", true); // any change looks anew
    QStringList offered;
    for (const QObject *action : open.page->actions("menuFile"))
        if (const QString name = action->objectName();
            name.startsWith("save") && action->property("enabled").toBool())
            offered << name;
    // The DXF, the PDF of the job and both exchange formats are no longer offered. The names come
    // in the order of the menu.
    EXPECT_EQ(offered.join(' ').toStdString(), "savePagePdf savePageJpg saveManifest saveJobZip");
}

// When this disk is full, a file on a stick saves the day.
TEST_F(Files, HoldWhatCouldNotBeStored)
{
    // Refuses updates of this one type of row and still lets other writes pass, so the page that
    // was stored by the fixture cannot be stored again.
    ASSERT_TRUE(open.company.db.execute("create trigger full before update on entity when new.type_id = 401 "
                                        "begin select raise(abort, 'the disk is full'); end"));
    job().drawing()->entity.addElement(std::make_shared<LineElement>(Point(0, 100), Point(50, 100)));
    job().drawing()->save();
    // The export has to begin after the failed write was noticed, since this is the state under
    // test.
    ASSERT_TRUE(QTest::qWaitFor([&] { return !open.page->isSaved(); }));
    run("menuFile", "savePageDxf", {path("page.dxf")});
    QFile saved(path("page.dxf"));
    ASSERT_TRUE(saved.open(QFile::ReadOnly | QFile::Text));
    // Four sides and the line added above make five, so the file has what the database lacks.
    // Reading as text turns each line end into "\n", which the search depends on.
    EXPECT_EQ(saved.readAll().count("\nLINE\n"), 5);

    // Now new rows are refused too, so the layouts below exist in memory only.
    ASSERT_TRUE(open.company.db.execute(
        "create trigger fuller before insert on entity begin select raise(abort, 'the disk is full'); end"));
    std::vector<std::shared_ptr<LayoutContext>> layouts;
    for (int i = 0; i < 2; ++i) {
        layouts.push_back(job().layouts().addLayout({}));
        layouts.back()->save();
    }
    // Runs the coroutine to its end here, since the records must be complete before they are put
    // into the loaded job.
    const UnstoredRecords unstored = QCoro::waitFor(unstoredRecords(open.page->session()));
    LoadedJob loaded;
    unstored.putInto(loaded);
    ASSERT_EQ(loaded.layouts.size(), 2u);
    // The layout added last comes first: entry 0 is layouts[1].
    EXPECT_EQ(loaded.layouts[0].id, layouts[1]->entity.id) << "the newest first: labels are of that";
    EXPECT_NE(layouts[0]->entity.id, layouts[1]->entity.id) << "each is exported for itself";
    for (const char *name : {"full", "fuller"})
        ASSERT_TRUE(open.company.db.execute(QString("drop trigger ") + name));
}

// Through the dialog itself, with names that are anything but plain
TEST_F(Files, AreChosenInTheirFolders)
{
    Ui ui = open.ui();
    const auto look = [&](const QString &folder) -> FileQuestion * {
        FileQuestion *question = open.waitForFileQuestion();
        question->open(folder);
        EXPECT_TRUE(QTest::qWaitFor([&] { return question->folder() == folder && !question->isReading(); }));
        return question;
    };
    const auto isClosed = [&] { return QTest::qWaitFor([&] { return !open.fileQuestion(); }); };
    // A "#" begins a fragment in a URL and "%" begins an escape. A path that is turned into a URL
    // carelessly would be cut or changed at these characters, and the file would land elsewhere.
    const QString top = open.company.folder.path() + "/files", unit = top + "/Unit #302, 100% Küche";
    ASSERT_TRUE(QDir().mkpath(unit));

    ui.click("menuFile");
    ui.click("savePageDxf");
    look(top);
    ui.click("file0"); // the folder
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.fileQuestion()->folder() == unit; }));
    const auto saveAs = [&](const char *name) {
        // Empties the field first, or the typed name could be added to the suggested one.
        ui.item("fileName")->setProperty("text", "");
        ui.click("fileName");
        ui.type(name);
        ui.click("confirm");
    };
    // "Sink" gets the suffix and becomes "Sink.dxf", the name of this folder. The dialog must stay
    // open and say so, so that another name can be given after it.
    ASSERT_TRUE(QDir(unit).mkdir("Sink.dxf"));
    saveAs("Sink");
    EXPECT_TRUE(QTest::qWaitFor([&] { return ui.shows("fileName", textOf("Files_IsFolder")); }));
    ASSERT_TRUE(QDir(unit).rmdir("Sink.dxf"));
    saveAs("Bar #1, 50%");
    ASSERT_TRUE(isClosed());
    const QString saved = unit + "/Bar #1, 50%.dxf";
    ASSERT_TRUE(QTest::qWaitFor([&] { return QFile::exists(saved); }));

    // An old file is replaced only if the user wants it.
    ASSERT_TRUE(writeFile(saved, "old"));
    ASSERT_TRUE(writeFile(unit + "/notes.txt", "of another kind"));
    // The first round refuses and must leave the old file alone, the second agrees and replaces
    // it.
    for (const char *answer : {"cancel", "confirm"}) {
        ui.click("menuFile");
        ui.click("savePageDxf");
        FileQuestion *question = look(unit);
        // Only the DXF is listed; the text file beside it is of a kind that was not asked for.
        ASSERT_EQ(question->rowCount(), 1);
        QSignalSpy asked(question, &FileQuestion::replaceWanted);
        ui.click("file0");
        ui.click("confirm");
        // The signal may have come during the click or may come later; waiting alone would miss
        // one that has already been counted.
        ASSERT_TRUE(asked.count() == 1 || asked.wait(kPatience));
        const auto *asking = open.window->findChild<QObject *>("replaceFile");
        EXPECT_TRUE(asking && asking->property("message").toString().contains("“Bar #1, 50%.dxf”"));
        // Still the three bytes of "old": nothing is written while the question is open.
        EXPECT_EQ(QFileInfo(saved).size(), 3);
        ui.click(answer);
        if (!qstrcmp(answer, "cancel")) {
            EXPECT_TRUE(open.fileQuestion()) << "another name can be given";
            question->choose({});
        }
        ASSERT_TRUE(isClosed());
    }
    // More than 100 bytes can only be the drawing, as "old" has three.
    EXPECT_TRUE(QTest::qWaitFor([&] { return QFileInfo(saved).size() > 100; }));

    ASSERT_TRUE(QFile::copy(saved, unit + "/Bar #2.dxf") && QDir(unit).mkdir("A folder"));
    ui.click("menuInsert");
    ui.click("insertFromDxf");
    const FileQuestion *question = look(unit);
    // The folder is row 0, so this picks "Bar #1, 50%.dxf". With something picked, the first click
    // on "selectAll" clears the choice and the second takes both files.
    ui.click("file1");
    ui.click("selectAll"); // rather none
    EXPECT_FALSE(question->canConfirm());
    ui.click("selectAll");
    ui.click("confirm");
    ASSERT_TRUE(isClosed());
    ui.click("confirm"); // what its layers become
    // The page of the job and one for each of the two files make three. The folder was not taken
    // in by "selectAll".
    EXPECT_TRUE(QTest::qWaitFor([&] { return job().drawings().size() == 3; }));
    EXPECT_EQ(job().drawings().back()->entity.name, "Bar #2");
}

TEST_F(Files, AreAskedForWhereOthersWereChosenLast)
{
    const QByteArray home = qgetenv("HOME");
    // Puts the variable back even when an assertion leaves the test early; the tests after this
    // one run in the same process.
    const auto goHome = qScopeGuard([&] { qputenv("HOME", home); });
    qputenv("HOME", path("home").toUtf8()); // with Documents, without Downloads
    const QString stick = path("stick"), documents = path("home/Documents"), pictures = path("home/Pictures");
    ASSERT_TRUE(QDir().mkpath(stick) && QDir().mkpath(documents) && QFile::link("/nowhere", pictures));
    QStringList offered;
    for (const FilePlace &place : findFilePlaces())
        if (place.icon == "folder")
            offered << place.path;
    // Downloads does not exist and is left out. Pictures is a link to nowhere and is offered all
    // the same, so it was not followed.
    EXPECT_EQ(offered, QStringList({documents, pictures})) << "links may lead to shares out of reach";
    const auto asked = [&] {
        FileQuestion *question = open.waitForFileQuestion();
        EXPECT_TRUE(QTest::qWaitFor([&] { return !question->isReading(); }));
        return question;
    };
    const auto begin = [&](const char *menu, const char *action) {
        open.ui().click(menu);
        open.ui().click(action);
        return asked();
    };
    const auto look = [&](FileQuestion *question, const QString &folder) {
        question->open(folder);
        EXPECT_TRUE(QTest::qWaitFor([&] { return question->folder() == folder; }));
    };
    const auto end = [&](FileQuestion *question) {
        question->choose({});
        EXPECT_TRUE(QTest::qWaitFor([&] { return !open.fileQuestion(); }));
    };
    FileQuestion *question = begin("menuFile", "savePageDxf");
    EXPECT_EQ(question->folder(), documents);
    look(question, stick);
    open.ui().click("confirm");
    // The count of three is the saved file with the entries "." and "..".
    ASSERT_TRUE(QTest::qWaitFor([&] { return !open.fileQuestion() && QDir(stick).count() == 3; }));

    question = begin("menuInsert", "insertFromDxf");
    EXPECT_EQ(question->folder(), stick);
    // Looking around in a folder and then leaving without a file must not make it the remembered
    // one, so the next question starts at the stick again.
    look(question, open.company.folder.path());
    end(question); // without a file
    question = begin("menuFile", "savePagePdf");
    EXPECT_EQ(question->folder(), stick);
    end(question);
    const auto import = open.page->session()->designer().photos(PhotoAction::Import);
    question = asked();
    // Photos do not share the remembered folder of the drawings, else the stick would come up
    // here.
    EXPECT_EQ(question->folder(), documents) << "photos lie elsewhere, but not here";
    end(question);
    ASSERT_TRUE(QDir(stick).removeRecursively()); // unplugged
    question = begin("menuFile", "savePagePdf");
    // The remembered folder is gone, so the question falls back to Documents and does not show an
    // error.
    EXPECT_EQ(question->folder(), documents);
    end(question);
}

TEST_F(Files, AreFoundByKeysAmongMany)
{
    const QString top = path("jobs"), folder = top + "/many";
    ASSERT_TRUE(QDir().mkpath(folder));
    // Eighty names from 10 to 89, all of two digits, so their order by name is that of their
    // numbers.
    for (int i = 10; i < 90; ++i)
        ASSERT_TRUE(writeFile(folder + QString("/%1.dxf").arg(i), ""));
    Ui ui = open.ui();
    ui.click("menuInsert");
    ui.click("insertFromDxf");
    FileQuestion *question = open.waitForFileQuestion();
    ASSERT_TRUE(question);
    question->open(top);
    ASSERT_TRUE(QTest::qWaitFor([&] { return question->folder() == top && question->rowCount() == 1; }));

    const auto focused = [&] { return open.window->activeFocusItem()->objectName(); };
    // The limit keeps the loop from going round forever if the row cannot be reached by Tab.
    for (int i = 0; i < 50 && focused() != "file0"; ++i)
        ui.key(Qt::Key_Tab);
    ui.key(Qt::Key_Return); // into the folder
    ASSERT_TRUE(QTest::qWaitFor([&] { return question->rowCount() == 80; }));
    // Sixty steps down from row 0 lead to row 60, far below what was in sight at first. The list
    // has to scroll along, which the check of the rectangles proves.
    for (int i = 0; i < 60; ++i)
        ui.key(Qt::Key_Down);
    EXPECT_EQ(focused(), "file60");
    const auto *row = ui.item("file60"), *list = ui.item("files");
    EXPECT_TRUE(row->property("ringed").toBool());
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return list->boundingRect().contains(row->mapRectToItem(list, row->boundingRect())); }));
    ui.key(Qt::Key_Space);
    EXPECT_TRUE(question->canConfirm());
    // Tab leaves the list and does not go on to row 61; Backtab comes back into it, and the choice
    // made by Space is kept.
    ui.key(Qt::Key_Tab);
    EXPECT_FALSE(focused().startsWith("file")) << "the list is one stop";
    ui.key(Qt::Key_Backtab);
    ui.key(Qt::Key_Return);
    EXPECT_TRUE(QTest::qWaitFor([&] { return !open.fileQuestion(); })) << "it opens what was chosen";
    // The chosen file is empty, and this answers the dialog that follows its reading.
    ui.click("confirm");
}

TEST(FileQuestion, SaysWhatIsInTheWay)
{
    QTemporaryDir folder;
    ASSERT_TRUE(QDir(folder.path()).mkdir("a.pdf"));
    // No page or window is needed: the question is used as a plain object with its suffix and
    // suggested name.
    FileQuestion question(FileQuestion::SaveFile, {"pdf"}, "x.pdf", nullptr);
    question.open(folder.path());
    ASSERT_TRUE(QTest::qWaitFor([&] { return question.folder() == folder.path(); }));
    // "a" becomes "a.pdf", which is a folder, and "one/two" is a path and not one name. Both must
    // give an error and leave the files empty.
    for (const char *name : {"a", "one/two"}) {
        question.setName(name);
        question.confirm();
        EXPECT_TRUE(QTest::qWaitFor([&] { return !question.error().isEmpty(); })) << name;
        EXPECT_TRUE(question.files.isEmpty());
    }
    // A folder that does not exist must explain the empty list and allow no answer.
    question.open(folder.filePath("gone"));
    EXPECT_TRUE(QTest::qWaitFor([&] { return !question.emptyText().isEmpty() && !question.canConfirm(); }));
}

// A network share out of reach keeps its readers: they must not be workers, without which no job opens.
TEST(FileQuestion, LooksAroundWithoutWorkers)
{
    QTemporaryDir folder;
    QSemaphore end;
    const int count = workers().maxThreadCount();
    // As many tasks as the pool has threads, each held by the semaphore, so the pool is full.
    // Whatever the question gave to it would wait in line, and the checks below would run out of
    // time.
    for (int i = 0; i < count; ++i)
        workers().start([&end] { end.acquire(); });
    FileQuestion question(FileQuestion::SaveFile, {"pdf"}, "x.pdf", nullptr, folder.path());
    EXPECT_TRUE(QTest::qWaitFor([&] { return question.canConfirm() && !question.places().isEmpty(); }));
    question.confirm();
    EXPECT_TRUE(QTest::qWaitFor([&] { return !question.files.isEmpty(); }));
    // One permit for each task lets them all end. They refer to the semaphore on this stack, so
    // the test must wait for them before it returns.
    end.release(count);
    workers().waitForDone();
}

TEST(FileQuestion, OffersSharesAndPhonesThatTheFileManagerHasOpened)
{
    QTemporaryDir runtime;
    const QByteArray before = qgetenv("XDG_RUNTIME_DIR");
    const auto restore = qScopeGuard([&] { qputenv("XDG_RUNTIME_DIR", before); });
    qputenv("XDG_RUNTIME_DIR", runtime.path().toUtf8());
    // GVfs keeps its mounts in this folder below the runtime directory. Plain folders with such
    // names stand in for them, so no share or phone is needed.
    const QDir opened(runtime.filePath("gvfs"));
    const auto isOffered = [&](const QString &folder, const QString &name) {
        const FilePlaces places = findFilePlaces();
        // Compares the whole place: name, path and icon must all fit.
        return std::ranges::find(places, FilePlace{name, opened.filePath(folder), "devices"}) != places.end();
    };
    // The name comes from the folder's own: the share if there is one, with "%20" read as a space,
    // otherwise the host. The port and the user are left out.
    const std::pair<QString, QString> cases[]
        = {{"smb-share:port=4455,server=office,share=shop%20jobs", "shop jobs"},
           {"mtp:host=Pixel_7", "Pixel_7"},
           {"sftp:host=nas.local,user=bob", "nas.local"}};
    for (const auto &[folder, name] : cases) {
        ASSERT_TRUE(opened.mkpath(folder));
        EXPECT_TRUE(isOffered(folder, name)) << name.toStdString();
        const FileQuestion question(FileQuestion::OpenFile, {"*"}, {}, nullptr, opened.filePath(folder));
        EXPECT_TRUE(QTest::qWaitFor([&] { return question.folderName() == name; })) << "above the list";
    }
    // Leads nowhere, yet it must be offered under its name, so the name cannot depend on what lies
    // behind the link.
    ASSERT_TRUE(QFile::link("/nowhere", opened.filePath("dav:host=far")));
    EXPECT_TRUE(isOffered("dav:host=far", "far")) << "one out of reach keeps whoever looks at it";
}

TEST_F(Files, ComeInAsPagesBehindTheOthers)
{
    // The suffix decides the export: "dxf", then a last "c" for the whole job, otherwise one page.
    // All three are made while the job has a single page, which the counts below build on.
    for (const char *name : {"part_1.trovip", "part.dxf", "all.trovic"})
        run("menuFile",
            QString(name).endsWith("dxf")     ? "savePageDxf"
                : QString(name).endsWith("c") ? "saveJobCollection"
                                              : "savePageExchange",
            {path(name)});
    ASSERT_TRUE(writeFile(path("broken.dxf"), "no drawing"));
    takeToasts();

    const auto hasPages = [&](std::size_t count) {
        return QTest::qWaitFor([&] { return job().drawings().size() == count; });
    };
    run("menuInsert", "insertFromDxf", {path("part.dxf"), path("broken.dxf")});
    // One unreadable file is reported by name and does not keep the readable one from coming in.
    EXPECT_TRUE(open.ui().item("importErrors")->property("text").toString().contains("broken.dxf"));
    open.ui().click("confirm");
    ASSERT_TRUE(hasPages(2));
    EXPECT_TRUE(QTest::qWaitFor([&] { return job().drawing() == job().drawings()[1]; })) << "it is shown";
    EXPECT_EQ(job().drawing()->entity.name, "part");
    EXPECT_EQ(job().drawing()->entity.elements.size(), 4u);

    run("menuInsert", "insertFromFile", {path("part_1.trovip")});
    EXPECT_TRUE(hasPages(3));
    open.ui().click("menuFile");
    open.ui().click("savePageDxf");
    ASSERT_TRUE(open.ui().item("fileName"));
    // The text file is refused at once by a question, while the collection waits for the dialog
    // below to close.
    open.shell.openFiles({path("all.trovic"), path("notes.txt")}); // by the desktop, while a dialog is open
    ASSERT_TRUE(open.ui().item("question")) << "above that one";
    EXPECT_EQ(open.ui().item("question")->property("text"), "notes.txt");
    open.ui().click("confirm");
    ASSERT_TRUE(open.ui().waitGone("question"));
    // Closes the dialog for files, and only then does the collection ask which of its pages to
    // take.
    open.ui().click("cancel");
    ASSERT_TRUE(open.ui().item("pickPages"));
    open.shell.openFiles({path("part.dxf")}); // waits until the dialog has closed
    EXPECT_TRUE(open.shell.hasFiles());
    EXPECT_EQ(job().drawings().size(), 3u);
    open.ui().click("confirm");
    ASSERT_TRUE(open.ui().item("uses0"));
    open.ui().click("confirm");
    // Three pages, one from the collection and one from the DXF that was waiting make five.
    EXPECT_TRUE(hasPages(5));
    for (const auto &page : job().drawings())
        EXPECT_EQ(page->entity.elements.size(), 4u) << page->entity.name.toStdString();
}

// Which pages they are made of is asked first.
TEST_F(Files, ManifestsAndShopSheetsAreMadeOfThePickedPages)
{
    // Takes the place of the page's designer and answers with a fixed list, so no dialog for pages
    // comes up and each step can choose its own.
    class Picker : public Designer
    {
    public:
        QCoro::Task<DrawingList> selectDrawings(DrawingSelectArgs) override { co_return DrawingList(picked); }
        DrawingList picked;
    } picker;
    Designer &page = open.page->session()->designer();
    // A second page without a line, and so without a closed piece.
    const auto empty = job().createBlankDrawing();
    open.page->session()->attach(&picker);
    picker.picked = {job().drawings().front()};
    // The suggested name comes from the job, although the file is saved under another one.
    EXPECT_EQ(run("menuFile", "saveManifest", {path("m.pdf")}), "Job_A-104_manifest.pdf");
    EXPECT_TRUE(QFile::exists(path("m.pdf")));
    takeToasts();

    // Waits for the toast and then makes sure that no dialog for files came up: a refusal must
    // come before the user looks for a folder.
    const auto refusal = [&](const char *menu, const char *action) { // before a file is chosen
        open.ui().click(menu);
        open.ui().click(action);
        EXPECT_TRUE(QTest::qWaitFor([&] { return open.page->toasts()->rowCount() > 0; })) << action;
        EXPECT_FALSE(open.fileQuestion()) << action;
        return takeToasts();
    };
    picker.picked = {empty};
    EXPECT_EQ(
        refusal("menuFile", "saveManifest"), QStringList({"Not saved", "The pages have no closed pieces."}));
    // The pages alone are not enough: the job has no details yet, and these are what a shop sheet
    // lists.
    picker.picked = job().drawings();
    EXPECT_EQ(
        refusal("menuPrint", "saveShopSheet"),
        QStringList(
            {"Not saved", "Shop sheets need a material, a cutout or a tearout. Add one in Job details."}));
    JobDetailsEntity details;
    details.categories = {{"Material", {Category()}}};
    ASSERT_TRUE(jobDetails::create(open.company.store, job().entity, details));
    // The job refers to its details by id, so both rows have to be stored and linked before the
    // export.
    job().entity.jobDetailsId = details.id;
    job().save();
    // A folder is chosen here and not a file, as each page gets its own sheet. The one without a
    // name is called by its number, "Page2".
    run("menuPrint", "saveShopSheet", {open.company.folder.path()});
    EXPECT_EQ(takeToasts().value(0), "Exported Shop Sheet");
    const QStringList sheets{"ShopSheet_Bar(P1).pdf", "ShopSheet_Page2.pdf"};
    for (const QString &name : sheets)
        EXPECT_TRUE(QFile::exists(path(name))) << name.toStdString();

    // Those of another job may have the same names.
    ASSERT_TRUE(writeFile(path(sheets[0]), "old") && writeFile(path(sheets[1]), "old"));
    open.ui().click("menuPrint");
    open.ui().click("saveShopSheet");
    FileQuestion *question = open.waitForFileQuestion();
    question->open(open.company.folder.path());
    ASSERT_TRUE(QTest::qWaitFor(
        [&] { return question->folder() == open.company.folder.path() && !question->isReading(); }));
    // One spy serves both rounds, since the dialog stays open after "cancel". Taking the signal
    // out brings the count back to zero, so the next round can wait for one again.
    QSignalSpy asked(question, &FileQuestion::replaceWanted);
    for (const char *answer : {"cancel", "confirm"}) {
        open.ui().click("confirm");
        ASSERT_TRUE(QTest::qWaitFor([&] { return asked.count() == 1; }));
        // Both files are named in a single question.
        EXPECT_EQ(asked.takeFirst()[0].toStringList(), sheets);
        EXPECT_EQ(QFileInfo(path(sheets[0])).size(), 3);
        // The question may be deleted or only hidden once it is answered. The guarded pointer
        // turns null in the first case, so the wait below can accept either.
        const QPointer asking(open.window->findChild<QObject *>("replaceFile"));
        open.ui().click(answer);
        ASSERT_TRUE(QTest::qWaitFor([&] { return !asking || !asking->property("visible").toBool(); }));
    }
    EXPECT_TRUE(QTest::qWaitFor([&] { return QFileInfo(path(sheets[1])).size() > 100; }));
    EXPECT_GT(QFileInfo(path(sheets[0])).size(), 100);
    // The picker lives on this stack and the session outlives it, so the page's own designer must
    // be attached again before the test ends.
    open.page->session()->attach(&page);
}
