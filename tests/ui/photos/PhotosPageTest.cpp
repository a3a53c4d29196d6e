/*
 * Uses the photos page as a person would, with mouse, keys and touch, and compares what it lists
 * and selects with what is in the store. Each test opens a window with photos given by name and,
 * where needed, the page they lie on; tiles are then clicked by their position at that moment, so
 * "page1" can mean another photo after a rename or a deletion. Loading, importing and storing go
 * on after an input returns, so many results are waited for instead of read at once.
 */
#include "ui/photos/PhotosWindow.h"

#include "cloud/AssetTransfer.h"
#include "commands/photos/MarkUpPhotoCommand.h"
#include "core/TextOf.h"
#include "model/entities/MarkUp.h"
#include "session/DesignCommand.h"
#include "storage/Entities.h"
#include "support/ScreenKeyboard.h"
#include "support/ScreenReader.h"

using namespace vardel;

TEST(PhotosPage, ListsPhotosInEachOrder)
{
    // "b 9" and "b 10" tell number order from character order, which would put "b 10" first. The
    // photo "c" has no page and so counts as General.
    PhotosWindow open({{"b 10", "Kitchen"}, {"a", "Sill"}, {"b 9", "Kitchen"}, {"c"}});
    auto &settings = open.settings.photo;
    const struct {
        SortPhotosBy order;
        bool isGrouped;
        QStringList names;
    } cases[] = {
        {SortPhotosBy::Ascending, false, {"a", "b 9", "b 10", "c"}},
        {SortPhotosBy::Descending, false, {"c", "b 10", "b 9", "a"}},
        {SortPhotosBy::DateCreatedAscending, false, {"b 10", "a", "b 9", "c"}},
        {SortPhotosBy::LastModifiedDescending, false, {"c", "b 9", "a", "b 10"}},
        {SortPhotosBy::Ascending, true, {"c", "b 9", "b 10", "a"}}, // General, Kitchen, Sill
        {SortPhotosBy::Descending, true, {"a", "b 9", "b 10", "c"}}, // only the pages turn
        {SortPhotosBy::DateCreatedDescending, true, {"c", "b 9", "b 10", "a"}},
    };
    open.page->photos()->choose(1); // b 9 stays selected
    ASSERT_EQ(open.selected(), QStringList("b 9"));
    // Only the settings change here, so the page has to sort itself anew. The selection has to
    // stay with the photo and not with its position, which differs between the cases.
    for (const auto &[order, isGrouped, names] : cases) {
        settings.set("SortPhotosBy", order);
        settings.set("GroupPhotosBy", int(isGrouped));
        EXPECT_EQ(open.shown(), names) << int(order) << isGrouped;
        EXPECT_EQ(open.selected(), QStringList("b 9"));
    }
    // The last case left grouping on and the newest first. Without groups the order of creation
    // shows, turned round: c, b 9, a, b 10.
    open.ui().click("groupPhotos");
    open.ui().click("groupPhotos0");
    EXPECT_EQ(open.shown(), QStringList({"c", "b 9", "a", "b 10"}));
}

// What was typed is stored by itself, whatever one does next.
TEST(PhotosPage, TextsAreStoredWithTheirPhoto)
{
    PhotosWindow open({{"a"}, {"b", "Kitchen"}});
    Ui ui = open.ui();
    ui.click("photoName");
    ui.key(Qt::Key_A, Qt::ControlModifier);
    ui.type("Sink");
    ui.click("photoNotes");
    ui.type("15 mm gap");
    ui.click("page1"); // b: Sink comes last now
    EXPECT_EQ(open.selected(), QStringList("b"));
    EXPECT_EQ(open.stored("Sink").description, "15 mm gap");

    ui.click("photoNotes");
    ui.type("Half a no");
    // Leaving the page in the middle of a word has to store the text just as going to another
    // photo does.
    ui.click("home");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.shell.page() == "home"; }));
    EXPECT_EQ(open.stored("b").description, "Half a no");
}

TEST(PhotosPage, NotesStayAsTheyAreWhileTheirPhotoIsMarkedUp)
{
    const ScreenReader keyboard;
    PhotosWindow open({{"a"}});
    Ui ui = open.ui();
    ui.click("photoNotes");
    ui.type("15 mm gap");
    ui.click("markUp");
    ASSERT_TRUE(ui.waitGone("photoNotes"));
    EXPECT_EQ(keyboard.focused, QAccessible::Pane) << "an on-screen keyboard goes";
    // Undo now belongs to the mark-up. If it still reached the notes, the text typed before would
    // be missing from the store at the end.
    ui.key(Qt::Key_Z, Qt::ControlModifier);
    ui.key(Qt::Key_Escape);
    ASSERT_TRUE(ui.item("photoNotes"));
    EXPECT_EQ(open.stored("a").description, "15 mm gap");
}

TEST(PhotosPage, TextsAreStoredAsSoonAsOnePauses)
{
    PhotosWindow open({{"a"}});
    Ui ui = open.ui();
    // Reads from the store, so text that is merely on screen does not count. It looks at the first
    // photo only, which is enough for a job with one.
    const auto isStored = [&](const QString &name, const QString &notes) {
        waitForStoredPages();
        const PhotoEntity photo = photos::query(open.company.store, open.job)->front();
        return photo.name == name && photo.description == notes;
    };
    // The first argument is the word still being composed, the second the text that is final.
    // compose("gap", {}) leaves the word open, and compose({}, "gap") commits it.
    const auto compose = [&](const QString &word, const QString &text) {
        QInputMethodEvent event(word, {});
        event.setCommitString(text);
        QCoreApplication::sendEvent(open.window->activeFocusItem(), &event);
    };
    constexpr int kPause = 1200;
    ui.click("photoNotes");
    ui.type("Big ");
    compose("gap", {});
    QTest::qWait(kPause);
    // Not even the finished "Big " may be stored while a word is being composed, so the
    // description is still expected to be empty.
    EXPECT_TRUE(isStored("a", ""));
    compose({}, "gap");
    EXPECT_TRUE(QTest::qWaitFor([&] { return isStored("a", "Big gap"); }));

    ui.click("photoName");
    // Empties the name "a". If the old name came back during the pause, typing "b" would not give
    // the plain "b" expected below.
    ui.key(Qt::Key_Backspace);
    QTest::qWait(kPause);
    EXPECT_EQ(open.page->properties()->name(), "") << "another name follows";
    ui.type("b");
    EXPECT_TRUE(QTest::qWaitFor([&] { return isStored("b", "Big gap"); }));
}

TEST(PhotosPage, WhatOthersChangedShowsAtOnceUnlessOneTypes)
{
    PhotosWindow open({{"a"}});
    Ui ui = open.ui();
    // Plays a change made elsewhere: the stored photo with other notes, along with the revision it
    // replaces. The revision is cleared and the notes are set before row() is called, so that the
    // row carries both.
    const auto take = [&](const QString &notes) {
        PhotoEntity theirs = open.stored("a");
        const QUuid before = std::exchange(theirs.localRevision, QUuid());
        theirs.description = notes;
        ChangedPhoto changed{theirs.id, theirs, {{theirs.row(), before}}};
        open.shell.session->job->photos.takeOver(changed);
    };
    // The field has the focus but nothing has been typed, so "Wide gap" still has to appear in it;
    // the typed text is then added to that. From the first key on the field belongs to the typist,
    // and "No gap" must not replace it.
    ui.click("photoNotes");
    take("Wide gap");
    ui.key(Qt::Key_End);
    ui.type(", 15 mm");
    take("No gap");
    ui.click("photoName");
    EXPECT_EQ(open.stored("a").description, "Wide gap, 15 mm");
}

TEST(PhotosPage, SeveralPhotosKeepWhatOneDoesNotChange)
{
    PhotosWindow open({{"a", "Kitchen"}, {"b"}, {"c"}});
    // Watches from the start, so that a QML warning from any change of selection below fails the
    // test at its end.
    const QSignalSpy warnings(&open.engine, &QQmlEngine::warnings);
    Ui ui = open.ui();
    ui.click("severalPhotos");
    ui.click("page2"); // with a, which was selected
    EXPECT_EQ(open.selected(), QStringList({"a", "b"}));
    ui.click("photoNotes");
    ui.type("Old top");
    ui.click("severalPhotos");
    EXPECT_EQ(open.selected(), QStringList("a")) << "one is left";
    const PhotoEntity a = open.stored("a"), b = open.stored("b");
    EXPECT_EQ(a.description, "Old top");
    EXPECT_EQ(b.description, "Old top");
    // Only a was put on a page. Writing notes for both must not carry a's page over to b.
    EXPECT_FALSE(a.assignedDrawing.isNull());
    EXPECT_TRUE(b.assignedDrawing.isNull());
    EXPECT_EQ(open.stored("c").description, "");

    // A name that is emptied stays, notes go.
    ui.click("photoName");
    ui.key(Qt::Key_A, Qt::ControlModifier);
    ui.key(Qt::Key_Delete);
    ui.click("photoNotes");
    ui.key(Qt::Key_A, Qt::ControlModifier);
    ui.key(Qt::Key_Delete);
    ui.click("page2");
    // Asking for "a" also relies on the emptied name not having been stored.
    EXPECT_EQ(open.stored("a").description, "");

    ui.click("severalPhotos");
    ui.click("photoNotes");
    ui.type("1");
    // The first call selects all three photos, and the second, finding all selected, clears the
    // selection.
    open.page->selectAll();
    open.page->selectAll(); // none: the notes lose the keyboard
    EXPECT_TRUE(open.selected().isEmpty());
    EXPECT_EQ(warnings.count(), 0);
}

TEST(PhotosPage, SeveralPhotosGetOneName)
{
    PhotosWindow open({{"a"}, {"b"}, {"c"}});
    Ui ui = open.ui();
    ui.click("severalPhotos");
    ui.click("page2"); // with a, which was selected
    ui.click("photoName");
    // The field is not emptied first, yet both photos have to end up as plain "z", with nothing
    // left of "a" or "b".
    ui.type("z"); // moves them behind c
    ui.click("photoNotes");
    EXPECT_EQ(open.shown(), QStringList({"c", "z", "z"}));
}

TEST(PhotosPage, PhotosOfADeletedPageLieUnderGeneral)
{
    PhotosWindow open({{"a", "Kitchen"}, {"b"}});
    // Held by reference, since this one object has to follow each change of the selection below.
    const PhotoPageChoice &page = *open.page->properties()->page();
    open.page->selectAll();
    EXPECT_EQ(page.name(), textOf("PhotoPropertiesMultiplePages"));
    // Changes the photo in memory only, giving it the id of a drawing that does not exist.
    for (const auto &photo : open.page->photos()->picked())
        if (photo->entity.name == "a")
            photo->entity.assignedDrawing = QUuid::createUuid(); // gone
    // Everything is selected already, so the first call clears the selection and the second
    // selects all again. That makes the page work out the name anew from the changed photo.
    open.page->selectAll();
    open.page->selectAll();
    EXPECT_EQ(page.name(), textOf("AssignToDrawing_General"));
}

TEST(PhotosPage, AfterADeletionOneGoesOnWithThePhotoThatOneHad)
{
    PhotosWindow open({{"a"}, {"b"}, {"c"}});
    Ui ui = open.ui();
    // One confirmation accepts the picked tile and the next answers the question that follows it.
    // The wait for "PhotosCommand" makes sure the deletion is over before the next one starts. A
    // failed ASSERT leaves only this lambda, not the test.
    const auto remove = [&](const char *tile) {
        ui.click("deletePhotos");
        ui.clickIn("pickPages", tile);
        ui.click("confirm");
        ASSERT_TRUE(ui.waitGone("pickPages"));
        ui.click("confirm");
        ASSERT_TRUE(ui.waitGone("confirm"));
        ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->running()->type() == "PhotosCommand"; }));
    };
    // Selects b. Deleting a leaves b selected although it moves to the first place; deleting b
    // itself then leaves c, the first of those that remain.
    open.page->photos()->choose(1);
    remove("page1");
    EXPECT_EQ(open.selected(), QStringList("b"));
    remove("page1");
    EXPECT_EQ(open.selected(), QStringList("c")) << "else with the first";
}

TEST(PhotosPage, AJobWithoutPhotosSaysWhatComesNext)
{
    PhotosWindow open({});
    Ui ui = open.ui();
    EXPECT_TRUE(ui.item("noPhotos"));
    const auto isOn
        = [&](const char *name) { return static_cast<PageAction *>(open.page->action(name))->isEnabled(); };
    EXPECT_TRUE(isOn("importPhotos") && isOn("capturePhotos"));
    EXPECT_FALSE(isOn("markUp") || isOn("deletePhotos"));
    EXPECT_FALSE(open.page->canSync());
    // There is no other command to go back from, so Escape must not end this one.
    ui.key(Qt::Key_Escape);
    EXPECT_EQ(open.page->running()->type(), "PhotosCommand");

    ui.click("importPhotos");
    ASSERT_TRUE(open.waitForFileQuestion());
    const auto isInUse
        = [&](const char *name) { return static_cast<PageAction *>(open.page->action(name))->isChecked(); };
    EXPECT_TRUE(isInUse("importPhotos"));
    EXPECT_FALSE(isInUse("markUp"));
    // Sorting belongs to the browsing command and is gone while the file question is open. It
    // comes back once Escape ends the import.
    EXPECT_FALSE(ui.has("sortPhotos"));
    ui.key(Qt::Key_Escape);
    EXPECT_TRUE(ui.item("sortPhotos"));
}

TEST(PhotosPage, TheLatestChangeComesFirst)
{
    PhotosWindow open({{"a"}, {"b"}, {"c"}});
    open.settings.photo.set("SortPhotosBy", SortPhotosBy::LastModifiedDescending);
    ASSERT_EQ(open.shown(), QStringList({"c", "b", "a"}));
    Ui ui = open.ui();
    ui.click("page3");
    ui.click("photoNotes");
    ui.type("Gap");
    // The second tile is b at this moment. Leaving a stores its notes and makes it the latest,
    // which gives a, c, b instead of c, b, a.
    ui.click("page2");
    EXPECT_EQ(open.shown(), QStringList({"a", "c", "b"}));
}

TEST(PhotosPage, AnImportGoesOnWhenOneLeavesThePage)
{
    PhotosWindow open({});
    const QString file = open.company.folder.filePath("site.jpg");
    QImage picture(2000, 1500, QImage::Format_RGB32);
    picture.fill(Qt::red);
    ASSERT_TRUE(picture.save(file));
    open.ui().click("importPhotos");
    FileQuestion *question = open.waitForFileQuestion();
    ASSERT_TRUE(question);
    // The same file five times has to give five photos; nothing may merge them.
    question->choose(QList<QUrl>(5, QUrl::fromLocalFile(file)));
    // Waits for the first photo only, so that the window can go while others are still on their
    // way. The shell and its session stay and have to finish the import.
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->hasPhotos(); }));
    open.window.reset();
    EXPECT_TRUE(QTest::qWaitFor([&] { return photos::query(open.company.store, open.job)->size() == 5; }));
}

TEST(PhotosPage, OneMarksUpThePhotoChosenWhileOthersComeInAndCancelsTheRest)
{
    PhotosWindow open({{"a"}, {"b"}});
    Ui ui = open.ui();
    const QString file = open.company.folder.filePath("site.jpg");
    ASSERT_TRUE(QImage(2000, 1500, QImage::Format_RGB32).save(file));
    const JobPhotos &photos = open.shell.session->job->photos;
    // Returns as soon as one new photo is in, so the caller acts while the rest are still coming.
    const auto import = [&](int count) {
        ui.click("importPhotos");
        FileQuestion *question = open.waitForFileQuestion();
        ASSERT_TRUE(question);
        question->choose(QList<QUrl>(count, QUrl::fromLocalFile(file)));
        const auto before = photos.all().size();
        ASSERT_TRUE(QTest::qWaitFor([&] { return photos.all().size() > before; }));
    };
    import(5);
    // Chooses b in the middle of the import. The mark-up has to open b and keep it however many
    // photos join the list.
    open.page->photos()->choose(1);
    ui.click("markUp");
    ASSERT_TRUE(QTest::qWaitFor([&] { return !photos.imports.running; }));
    EXPECT_EQ(photos.all().size(), 7u);
    const auto command = std::dynamic_pointer_cast<MarkUpPhotoCommand>(open.page->running());
    ASSERT_TRUE(command && command->photoContext());
    EXPECT_EQ(command->photoContext()->entity.name, "b");

    import(50);
    // With 7 photos there and 50 more asked for, a completed import would give 57. What came in
    // before the cancelling stays and the rest does not, so the number has to lie between the two.
    open.page->cancelCommand();
    ASSERT_TRUE(QTest::qWaitFor([&] { return !photos.imports.running; }));
    EXPECT_GT(photos.all().size(), 7u);
    EXPECT_LT(photos.all().size(), 57u);
}

TEST(PhotosPage, PicturesAppearOnceTheirFilesHaveCome)
{
    PhotosWindow open({{"a"}});
    const QString folder = open.company.store.files.folder();
    const auto photo = open.page->photos()->picked().front();
    // Counts as missing only if both the large picture and the tile are empty and the tile carries
    // a mark that says so.
    const auto isMissing = [&] {
        const QModelIndex tile = open.page->photos()->index(0);
        return open.page->properties()->image().isNull()
            && tile.data(PictureList::Thumbnail).value<QImage>().isNull()
            && !tile.data(PictureList::Marks).toStringList().isEmpty();
    };
    // Moves the files out of reach without losing them. Moving the folder back then stands for
    // their arrival.
    ASSERT_TRUE(QDir().rename(folder, folder + ".away"));
    photo->updateThumbnail();
    photo->updateOriginalImage();
    ASSERT_TRUE(QTest::qWaitFor(isMissing));
    ASSERT_TRUE(QDir().rename(folder + ".away", folder));
    // No update is asked for this time: loading the list has to notice by itself that pictures are
    // missing and fetch them.
    ASSERT_TRUE(QCoro::waitFor(photo->job.photos.loadPhotos()));
    EXPECT_TRUE(QTest::qWaitFor(
        [&] { return !photo->thumbnail.isNull() && !open.page->properties()->image().isNull(); }));

    const Store &store = open.company.store;
    const QUuid id = photo->entity.id;
    ASSERT_TRUE(photos::remove(store, id));
    // Loads once while the photo is removed and again after it is active, so that the list really
    // loses it in between. The last check asks the list and not the photo held here, as the entry
    // that returns may be another object.
    ASSERT_TRUE(QCoro::waitFor(photo->job.photos.loadPhotos()));
    ASSERT_TRUE(entities::setPathStatus(store, id, EntityStatus::Active)); // somebody else has kept it
    ASSERT_TRUE(QCoro::waitFor(photo->job.photos.loadPhotos()));
    EXPECT_TRUE(QTest::qWaitFor([&] { return !photo->job.photos.all().front()->thumbnail.isNull(); }));
}

TEST(PhotosPage, ShowsPhotosWholeWithAllThatIsDrawnOnThem)
{
    PhotosWindow open({{"a"}});
    const auto photo = open.page->photos()->picked().front();
    // Loading has to be over before the pictures are replaced, or a late result could overwrite
    // the green ones.
    ASSERT_TRUE(
        QTest::qWaitFor([&] { return !photo->thumbnail.isNull() && !photo->originalImage.isNull(); }));
    photo->thumbnail = photo->originalImage = QImage(180, 240, QImage::Format_RGB32); // upright
    photo->thumbnail.fill(Qt::green);
    photo->originalImage.fill(Qt::green);
    // The lines lie close to the edges. On a picture 240 high, a tenth of the canvas height of
    // 2400, they fall at 2 and 238, so a view that crops the photo loses them.
    for (const float y : {20.f, 2380.f})
        photo->entity.markUps.push_back({1800, 2400, 1, Qt::blue, MarkUpPath{{}, {{{100, y}, {1700, y}}}}});
    photo->save(true);

    const auto middleOf = [&](const char *place) { // from top to bottom
        const QImage look = open.window->grabWindow();
        const QQuickItem *item = open.ui().item(place);
        const QRect box = item->mapRectToScene(item->boundingRect()).toAlignedRect();
        QStringList colors;
        // Walks down the middle column of the item and notes a colour only when it differs from
        // the last one noted: blue, green, blue becomes "mark photo mark". Blended pixels match
        // neither colour and are skipped.
        for (int y = box.top(); y < box.bottom(); ++y) {
            const QColor color = look.pixelColor(box.center().x(), y);
            // For an empty list value(-1) gives an empty string, so the first colour needs no
            // special case.
            for (const auto &[name, isIt] :
                 {std::pair("photo", color == QColor(Qt::green)), {"mark", color == QColor(Qt::blue)}})
                if (isIt && colors.value(colors.size() - 1) != name)
                    colors << name;
        }
        return colors.join(" ");
    };
    for (const char *place : {"page1", "photoShown"})
        EXPECT_TRUE(QTest::qWaitFor([&] { return middleOf(place).contains("mark photo mark"); })) << place;
}

TEST(PhotosPage, TheJobClosesOnceItsPhotosAreIn)
{
    PhotosWindow open({});
    bool wantsToQuit = false;
    QObject::connect(&open.shell, &Shell::quit, [&] { wantsToQuit = true; });
    const QString file = open.company.folder.filePath("site.jpg"), missing = file + ".jpg";
    ASSERT_TRUE(QImage(2000, 1500, QImage::Format_RGB32).save(file));
    open.ui().click("importPhotos");
    FileQuestion *question = open.waitForFileQuestion();
    ASSERT_TRUE(question);
    QList<QUrl> files(5, QUrl::fromLocalFile(file));
    // The missing file comes before the last good one, so five stored photos also prove that a
    // failure does not stop the import.
    files.insert(4, QUrl::fromLocalFile(missing));
    question->choose(files);
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->hasPhotos(); }));
    // Closing is refused while photos are still coming in, but the wish is kept: quit has to
    // follow by itself once the import is done and the message is confirmed.
    EXPECT_FALSE(open.shell.mayClose());
    open.ui().click("confirm"); // tells what is missing
    ASSERT_TRUE(QTest::qWaitFor([&] { return wantsToQuit; }));
    EXPECT_EQ(photos::query(open.company.store, open.job)->size(), 5);
}

TEST(PhotosPage, OneBrowsesOnAfterStayingForWhatIsNotSaved)
{
    PhotosWindow open({{"a"}});
    Ui ui = open.ui();
    // Makes every update of an entity fail in the database, so the notes cannot be saved when the
    // page is left.
    ASSERT_TRUE(open.company.db.execute(
        "create trigger full before update on entity begin select raise(abort, 'the disk is full'); end"));
    ui.click("photoNotes");
    ui.type("Gap");
    ui.click("home");
    // Cancelling means staying. The question has to go and the page still needs a running command,
    // or nothing on it would work any more.
    ui.click("cancel");
    ASSERT_TRUE(ui.waitGone("question"));
    EXPECT_TRUE(open.page->running());
    // Lets the database take updates again before the window and the job are closed.
    ASSERT_TRUE(open.company.db.execute("drop trigger full"));
}

TEST(PhotosPage, HoldingAPhotoChoosesSeveral)
{
    PhotosWindow open({{"a"}, {"b"}, {"c"}});
    Ui ui = open.ui();
    const auto isSeveral = [&] { return open.settings.photo.get<bool>("MultiSelect"); };
    // The two lengths lie on either side of what counts as holding: 900 is still a tap that
    // selects, 1600 turns on the choice of several.
    ui.hold(ui.settled("page2"), 900);
    EXPECT_EQ(open.selected(), QStringList("b")) << "a slow tap";
    ui.hold(ui.settled("page3"), 1600, {9, 7});
    EXPECT_FALSE(isSeveral()) << "it moved";
    ui.hold(ui.settled("page3"), 1600);
    EXPECT_TRUE(isSeveral());
    // The held photo replaces b as the selection. Further photos are added in the order in which
    // they are chosen, so c stays ahead of a and b.
    EXPECT_EQ(open.selected(), QStringList("c"));
    ui.tap("page1");
    EXPECT_EQ(open.selected(), QStringList({"c", "a"}));
    QTest::mouseClick(open.window.get(), Qt::RightButton, {}, ui.settled("page2"));
    EXPECT_EQ(open.selected(), QStringList({"c", "a", "b"}));
}

TEST(PhotosPage, ThePointerTellsWhatTheMouseDoes)
{
    PhotosWindow open({{"a"}});
    Ui ui = open.ui();
    const auto isOver = [&](const char *item, Qt::CursorShape shape) {
        // The shape is waited for because it may change only after the move has been handled.
        QTest::mouseMove(open.window.get(), ui.settled(item));
        return QTest::qWaitFor([&] { return open.window->cursor().shape() == shape; });
    };
    EXPECT_TRUE(isOver("photoName", Qt::IBeamCursor));
    EXPECT_TRUE(isOver("photoSplitter", Qt::SplitHCursor));
    ui.click("markUp");
    // The canvas can exist before it has a size, and pointing at it would then miss it.
    ASSERT_TRUE(
        QTest::qWaitFor([&] { return ui.item("markUpCanvas") && ui.item("markUpCanvas")->width() > 10; }));
    EXPECT_TRUE(isOver("markUpCanvas", Qt::CrossCursor));
    EXPECT_TRUE(isOver("markUpPen", Qt::ArrowCursor));
}

TEST(PhotosPage, ClumsyHandsLeaveNothingBehind)
{
    PhotosWindow open({{"a"}, {"b"}});
    open.shell.setCloudConnected(true);
    Ui ui = open.ui();
    // The place is kept because the button may be gone by the second tap, which then lands on
    // whatever has taken its place and must not set it off.
    const QPoint markUp = ui.settled("markUp");
    ui.tap(markUp);
    ui.endDoubleTap(markUp);
    ASSERT_TRUE(
        QTest::qWaitFor([&] { return ui.item("markUpCanvas") && ui.item("markUpCanvas")->width() > 10; }));
    // Takes shares of the canvas from 0 to 1, so that the strokes do not depend on how large the
    // photo is shown.
    const auto onPhoto = [&](double x, double y) {
        const QQuickItem *canvas = ui.item("markUpCanvas");
        return canvas->mapToScene({canvas->width() * x, canvas->height() * y}).toPoint();
    };
    const std::vector<MarkUp> &marks = open.page->photos()->picked().front()->entity.markUps;

    ui.tap("markUpPen");
    ui.press(onPhoto(0.1, 0.1));
    ui.drag(onPhoto(0.2, 0.3));
    ui.press(onPhoto(0.8, 0.8), 1); // the other hand
    ui.drag(onPhoto(0.9, 0.5), 1);
    ui.drag(onPhoto(0.3, 0.9));
    ui.lift();
    ui.lift(1);
    ASSERT_EQ(marks.size(), 1u);
    // The first finger stays within 0.3 of the width and the second is at 0.8 and beyond. A point
    // in the right half would mean that the second finger had got into the stroke.
    for (const InkPoint &point : std::get<InkStroke>(marks[0].shape).inkPoints)
        EXPECT_LT(point.position.x, marks[0].canvasWidth / 2);
    ui.press(onPhoto(0.1, 0.1));
    ui.drag(onPhoto(0.2, 0.3));
    // The system takes the touch back before it is lifted, so the stroke begun with it is dropped
    // and the number of marks stays at 1.
    ui.takeTouchBack(); // it was a palm
    EXPECT_EQ(marks.size(), 1u);

    ui.tap("markupPenSize");
    ASSERT_TRUE(ui.item("markupPenSizeSlider"));
    ui.press(onPhoto(0.1, 0.9)); // closes it
    ui.drag(onPhoto(0.4, 0.8));
    ui.lift();
    EXPECT_TRUE(ui.waitGone("markupPenSizeSlider"));
    // The press that closes the flyout uses up the whole movement: the drag that follows must not
    // draw either.
    EXPECT_EQ(marks.size(), 1u);

    ui.tap("markUpText");
    ui.tap(onPhoto(0.5, 0.5));
    ui.type("Gap");
    // Nothing else has ended the text yet, so this signal alone has to turn it into the second
    // mark.
    emit open.shell.suspending(); // the lid is closed
    EXPECT_EQ(marks.size(), 2u);

    const QPoint done = ui.settled("commandCancel");
    QGuiApplication::styleHints()->setMouseDoubleClickInterval(kPatience); // a busy computer taps late
    ui.tap(done);
    ASSERT_TRUE(ui.item("syncPhotos"));
    // The sync button shows up once the mark-up is over, and this tap goes to the point where the
    // done button was. It still belongs to the first tap and must not start a sync.
    ui.tapAgain(done);
    EXPECT_TRUE(open.page->canSync()) << "it has not begun";
}

TEST(PhotosPage, WhatIsTypedStaysAboveAnOnScreenKeyboard)
{
    PhotosWindow open({{"a"}}, {1024, 640});
    Ui ui = open.ui();
    // The height left free above the keyboard, which takes the lower 300 of the window's 640.
    constexpr int kTop = 340;
    const auto isClear = [&](const char *field) {
        return QTest::qWaitFor([&] {
            const QQuickItem *item = ui.item(field);
            return item->mapRectToScene(item->boundingRect()).bottom() <= kTop;
        });
    };
    // The keyboard's place is in screen coordinates, so the position of the window is added.
    const QRectF place(open.window->x(), open.window->y() + kTop, 1024, 300);
    for (const char *field : {"photoName", "photoNotes"}) {
        ui.tap(field);
        // Comes up after the field has been tapped and goes at the end of each round, so the next
        // field starts without it.
        const ScreenKeyboard keyboard(place);
        EXPECT_TRUE(isClear(field)) << field;
    }
    ui.tap("markUp");
    ui.tap("markUpText"); // the tool
    const QQuickItem *photo = ui.item("markUpCanvas");
    ASSERT_TRUE(QTest::qWaitFor([&] { return photo->width() > 10; }));
    // Taps low on the photo, at nine tenths of its height, so that the text box starts far down
    // and has to be moved clear of the keyboard.
    ui.tap(photo->mapToScene({photo->width() / 2, photo->height() * 0.9}).toPoint());
    const ScreenKeyboard keyboard(place);
    // The tool button has the same object name, so the text box is looked for among the children
    // of the canvas.
    const QQuickItem *text = photo->findChild<QQuickItem *>("markUpText");
    ASSERT_TRUE(text && text->isVisible());
    EXPECT_TRUE(QTest::qWaitFor([&] { return text->mapToScene({0, text->height()}).y() <= kTop; }));
}

TEST(PhotosPage, SaysWhyPhotosWereNotSynchronized)
{
    PhotosWindow open({{"a"}});
    Ui ui = open.ui();
    EXPECT_FALSE(open.page->canSync());
    open.shell.setCloudConnected(true);
    ui.click("syncPhotos");
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.page->toasts()->rowCount() == 1; }));
    // Being able to sync again shows that the failed attempt is over and can be repeated.
    EXPECT_TRUE(QTest::qWaitFor([&] { return open.page->canSync(); }));
    const Toasts &toasts = *open.page->toasts();
    // The number of the role is looked up by its name, as data() takes only the number.
    EXPECT_EQ(toasts.index(0).data(toasts.roleNames().key("synopsis")), textOf("Photos_NoCloud"));
}
