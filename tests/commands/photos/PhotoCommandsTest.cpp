/*
 * Drives the photo commands of a job through a designer that answers at once in place of a real
 * camera. A test starts commands by name. The capture command asks the designer for a photo and
 * gets one back, and a sound tells that it is done. The tests then read which command runs, what
 * the job holds and what reached the store. Marks on a photo are steps in the undo history of the
 * shown page.
 */
#include "commands/photos/CapturePhotoCommand.h"
#include "commands/photos/DeletePhotosCommand.h"
#include "commands/photos/MarkUpPhotoCommand.h"
#include "commands/photos/PhotosCommand.h"
#include "session/OpenJob.h"
#include "session/PhotoContext.h"
#include "storage/Photos.h"

#include <QTest>

using namespace vardel;

namespace {

// The page with its camera: while the dialog is open, one photo is taken.
class Camera final : public Designer
{
public:
    explicit Camera(OpenJob &open)
        : _open(open)
    {
    }
    void popup(UxDesignerPopupType, const QString &title, const QString &, const QString &) override
    {
        popups << title;
    }
    void play(UxDesignerAudioType sound) override { sounds << sound; }
    QCoro::Task<bool> photos(PhotoAction action) override
    {
        // The photo goes to the command that is running when the designer is asked, so a test has
        // to start the capture through the session.
        const auto command
            = std::dynamic_pointer_cast<CapturePhotoCommand>(_open.session->commands.current());
        if (action == PhotoAction::Capture)
            command->onCapturePhotoFeedToStreamsCompleted("large", "small", page);
        co_return true;
    }

    QUuid page;
    QStringList popups;
    QList<UxDesignerAudioType> sounds;

private:
    OpenJob &_open;
};

class PhotoCommandsTest : public testing::Test
{
protected:
    PhotoCommandsTest()
    {
        open.job().createBlankDrawing();
        open.job().showDrawing(open.job().drawings().front());
        open.session->attach(&camera);
    }
    // Null when the command that was started is not a C.
    template <class C> std::shared_ptr<C> start(const char *type)
    {
        return std::dynamic_pointer_cast<C>(open.start(type));
    }
    // Returns once a further sound was played, which happens for a photo that was taken as well as
    // for one that failed. The count is read before the start, because the sound may already come
    // during it. Without a page the photo belongs to none.
    void takePhoto(QUuid page = {})
    {
        const auto sounds = camera.sounds.size();
        camera.page = page;
        open.start("CapturePhotoCommand");
        EXPECT_TRUE(QTest::qWaitFor([&] { return camera.sounds.size() > sounds; }));
    }
    QString running() { return open.session->commands.current()->type(); }
    const JobPhotos::List &photos() { return open.job().photos.all(); }

    // Stands before the camera, which keeps a reference to it.
    OpenJob open;
    Camera camera{open};
};

TEST_F(PhotoCommandsTest, PhotosAreNumberedAndBelongToAPage)
{
    const QUuid page = open.page().entity.id;
    takePhoto(page), takePhoto();
    EXPECT_EQ(running(), "PhotosCommand") << "the dialog was closed";
    ASSERT_EQ(photos().size(), 2u);
    EXPECT_EQ(photos()[0]->entity.name, "Photo 1");
    EXPECT_EQ(photos()[0]->entity.assignedDrawingName, "Page 1");
    EXPECT_EQ(photos()[1]->entity.name, "Photo 2");
    EXPECT_EQ(camera.sounds.last(), UxDesignerAudioType::PhotoTaken);

    // From here on each insert of an entity fails, so the next photo cannot be saved: the list
    // stays at two, and the one popup is that of the failure.
    ASSERT_TRUE(open.company.db.execute("create trigger full before insert on entity "
                                        "begin select raise(abort, 'disk full'); end"));
    takePhoto();
    EXPECT_EQ(photos().size(), 2u);
    EXPECT_EQ(camera.sounds.last(), UxDesignerAudioType::InvalidCapture);
    EXPECT_EQ(camera.popups.size(), 1);
}

// The first round leaves the photo in place, so the markup command comes back. In the second the
// photo is gone before the command is carried out, and with none left the photos command runs
// instead.
TEST_F(PhotoCommandsTest, DeletingReturnsToWhatRanWhilePhotosAreLeft)
{
    takePhoto();
    for (const char *expected : {"MarkUpPhotoCommand", "PhotosCommand"}) {
        start<MarkUpPhotoCommand>("MarkUpPhotoCommand");
        const auto remove = start<DeletePhotosCommand>("DeletePhotosCommand");
        remove->selectPhotos(photos());
        // An empty selection does not replace the one before it.
        remove->selectPhotos({});
        EXPECT_EQ(remove->selectedPhotos().size(), 1u);
        if (expected == QString("PhotosCommand")) {
            ASSERT_TRUE(QCoro::waitFor(open.job().photos.deletePhoto(photos().front())));
        }
        remove->executeCommand(false);
        EXPECT_EQ(running(), expected);
    }
}

TEST_F(PhotoCommandsTest, DeletingLeavesThePhotoThatIsMarkedUpAndTheTool)
{
    takePhoto(), takePhoto();
    const auto second = photos()[1];
    // The round that deletes has to come last, since the photo does not come back. After it the
    // markup falls to the first photo, the one that is left.
    for (const bool isDeleted : {false, true}) {
        const auto before = start<MarkUpPhotoCommand>("MarkUpPhotoCommand");
        before->selectPhoto(second);
        before->setSetting("markupMode", PhotoMarkUpMode::Arrow);
        const auto deletion = start<DeletePhotosCommand>("DeletePhotosCommand");
        if (isDeleted) {
            ASSERT_TRUE(QCoro::waitFor(open.job().photos.deletePhoto(second)));
        }
        deletion->executeCommand(false);
        // Looked up anew, because the command that returns need not be the object that was
        // started; the arrow must be set on it all the same.
        const auto after = std::dynamic_pointer_cast<MarkUpPhotoCommand>(open.session->commands.current());
        ASSERT_TRUE(after);
        EXPECT_EQ(after->photoContext(), isDeleted ? photos()[0] : second);
        EXPECT_EQ(after->name(), "Arrow");
        start<PhotosCommand>("PhotosCommand");
    }
}

TEST_F(PhotoCommandsTest, EachMarkIsOneStepBackAndStored)
{
    takePhoto(), takePhoto();
    const auto photo = photos()[1];
    // Reads the marks from the store after saving has ended, so a mark that is only in memory does
    // not pass.
    const auto stored = [&] {
        EXPECT_TRUE(open.job().waitUntilSaved());
        return photos::get(open.company.store, photo->entity.id)->markUps;
    };
    // The markup takes the first of the selected photos, here the second one of the job.
    start<PhotosCommand>("PhotosCommand")->selectedPhotos = {photo, photos()[0]};
    const auto current
        = [&] { return std::dynamic_pointer_cast<MarkUpPhotoCommand>(open.session->commands.current()); };
    ASSERT_EQ(start<MarkUpPhotoCommand>("MarkUpPhotoCommand")->photoContext(), photo);
    EXPECT_EQ(current()->getSetting<PhotoMarkUpMode>("markupMode"), PhotoMarkUpMode::None);
    current()->setSetting("markupMode", PhotoMarkUpMode::Arrow);
    current()->setSetting("markupArrowSize", 9);

    const MarkUp first{100, 100, 4, Qt::red, MarkUpPath{{}, {{{1, 2}, {3, 4}}}}};
    const MarkUp second{100, 100, 4, Qt::red, InkStroke{MarkUpType::Pen, 1, {{{1, 2}, 1, 0, 0, 5}}, {}}};
    // The first mark is added twice on purpose: equal marks are kept apart, and undo must take
    // away the last one, not its twin at the front.
    for (const MarkUp &mark : {first, second, first})
        current()->addSerializableMarkUp(mark);
    EXPECT_EQ(current()->getSetting<int>("markupArrowSize"), 9) << "the tool stays as it is";
    EXPECT_EQ(stored(), std::vector<MarkUp>({first, second, first}));

    int told = 0;
    // Only bounds the life of the connection: it is destroyed before the counter that the lambda
    // writes to.
    const QObject page;
    QObject::connect(
        &open.session->events, &SessionEvents::drawingUndoRedoHistoryChanged, &page, [&] { ++told; });
    // Three marks become two, then one, and the redo makes them two again. That is three changes
    // of the history, as counted below.
    open.page().undoRedo.undo();
    EXPECT_EQ(stored(), std::vector<MarkUp>({first, second}));
    open.page().undoRedo.undo();
    open.page().undoRedo.redo();
    EXPECT_EQ(told, 3) << "the buttons of the page follow";
    EXPECT_EQ(stored(), std::vector<MarkUp>({first, second}));
    // The marks vanish without a step of their own. Undo and redo of a mark that is no longer
    // there must neither fail nor bring it back. Two steps are still open after that, and the last
    // two undos use them up.
    photo->entity.markUps.clear(); // erased
    open.page().undoRedo.undo();
    open.page().undoRedo.redo();
    EXPECT_TRUE(photo->entity.markUps.empty());
    open.page().undoRedo.undo();
    open.page().undoRedo.undo();
    EXPECT_FALSE(open.page().undoRedo.canUndo()) << "taking photos is no step";
}

} // namespace
