/*
 * Tests the camera from the feed up to the dialog in which photos are taken. Feed runs a
 * CameraFeed on made-up cameras, whose failures are listed beforehand, and notes the status and
 * the name it ends with. The settings outlive each run, so a second run shows what the first one
 * remembered. The page test uses a folder of pictures as its camera and removes the folder to pull
 * the camera out.
 */
#include "ui/photos/PhotosWindow.h"

#include "session/DesignCommand.h"
#include "ui/photos/CameraFeed.h"
#include "ui/photos/FolderCamera.h"
#include "ui/photos/PhotoCapture.h"

#include <QVideoFrame>

using namespace vardel;
using namespace std::chrono_literals;

namespace {

VideoEncoding format(quint32 width, quint32 height)
{
    VideoEncoding format;
    format.width = width;
    format.height = height;
    format.frameRateNumerator = 30;
    format.frameRateDenominator = 1;
    return format;
}

// A camera that fails as the test says, else shows a picture.
class FailingCamera : public CameraSource
{
public:
    explicit FailingCamera(std::vector<Failure> &failures)
        : _failures(failures)
    {
    }
    // Each start uses up one failure from the front of the list; the first start that finds it
    // empty shows a picture.
    void start(const VideoEncoding &, QVideoSink &picture) override
    {
        if (!_failures.empty()) {
            emit failed(_failures.front(), 7, "as wanted");
            _failures.erase(_failures.begin());
            return;
        }
        picture.setVideoFrame(QVideoFrame(QVideoFrameFormat({4, 4}, QVideoFrameFormat::Format_BGRX8888)));
    }
    void shoot() override { }

private:
    // A reference to the list of the test, so that a camera opened anew goes on with the next
    // failure instead of beginning again.
    std::vector<Failure> &_failures;
};

struct Feed {
    std::vector<CameraAndResolutions> cameras{
        {"front", "Front", {format(640, 480)}},
        {"back", "Back", {format(1920, 1080), format(1280, 720), format(640, 480)}, true}};
    std::vector<CameraSource::Failure> failures;
    AppSettings settings;
    QVideoSink picture;

    // Makes a new feed each time and returns once it neither loads nor reduces the resolution.
    // Whatever is left in failures is there for the next run.
    CameraFeed::Status run()
    {
        CameraAccess access;
        access.list = [this] { return cameras; };
        access.open = [this](const QString &) { return std::make_unique<FailingCamera>(failures); };
        // Keeps the wait for a busy camera short.
        access.releaseTime = 1ms;
        CameraFeed feed(settings.photo, access);
        feed.setPicture(&picture);
        EXPECT_TRUE(QTest::qWaitFor([&] {
            return feed.status() != CameraFeed::Loading && feed.status() != CameraFeed::ReducingResolution;
        }));
        name = feed.cameraName() + " " + feed.resolution();
        return feed.status();
    }
    QString name;
};

} // namespace

TEST(FolderCamera, OutlivesItsPicture)
{
    const QTemporaryDir folder;
    QImage shot(40, 30, QImage::Format_RGB32);
    shot.fill(Qt::green);
    ASSERT_TRUE(shot.save(folder.filePath("1.jpg")));
    FolderCamera camera(folder.path());
    auto picture = std::make_unique<QVideoSink>();
    camera.start({}, *picture);
    // The camera is still running when its sink goes, and must be able to take a photo all the
    // same.
    picture.reset();
    QImage taken;
    QObject::connect(&camera, &CameraSource::taken, [&](const QImage &image) { taken = image; });
    // Asks for a shot at each try, so it does not matter if the first ones bring nothing. Only the
    // size is compared, since JPEG does not keep colours exactly.
    EXPECT_TRUE(QTest::qWaitFor([&] {
        camera.shoot();
        return taken.size() == shot.size();
    }));
}

TEST(CameraFeed, RemembersCameraAndSize)
{
    Feed feed;
    EXPECT_EQ(feed.run(), CameraFeed::Previewing);
    EXPECT_EQ(feed.name, "Back 1280x720");
    feed.settings.photo.set("DefaultCameraId", QString("front"));
    EXPECT_EQ(feed.run(), CameraFeed::Previewing);
    EXPECT_EQ(feed.name, "Front 640x480");
    // No camera has this id, so the feed falls back to the first in the list and remembers that
    // one.
    feed.settings.photo.set("DefaultCameraId", QString("sold"));
    feed.run();
    EXPECT_EQ(feed.settings.photo.get<QString>("DefaultCameraId"), "front") << "the first one";
    feed.cameras.clear();
    EXPECT_EQ(feed.run(), CameraFeed::NoCameraFound);
}

TEST(CameraFeed, SaysWhatIsWrong)
{
    using enum CameraSource::Failure;
    // One Busy is followed by a second start that finds the list empty and succeeds; two use up
    // that second try as well. OutOfMemory moves on from 1280x720 to 640x480, and when that fails
    // too there is no smaller size left to try.
    const struct {
        std::vector<CameraSource::Failure> failures;
        CameraFeed::Status status;
        QString name;
    } cases[]
        = {{{Busy}, CameraFeed::Previewing, "Back 1280x720"}, // let go meanwhile
           {{Busy, Busy}, CameraFeed::InUse, "Back 1280x720"},
           {{Removed}, CameraFeed::Disconnected, "Back 1280x720"},
           {{Unknown}, CameraFeed::Disconnected, "Back 1280x720"},
           {{OutOfMemory}, CameraFeed::Previewing, "Back 640x480"},
           {{OutOfMemory, OutOfMemory}, CameraFeed::NoCameraFound, "Back 640x480"}};
    for (const auto &[failures, status, name] : cases) {
        Feed feed;
        feed.failures = failures;
        EXPECT_EQ(feed.run(), status) << failures.size() << int(failures[0]);
        EXPECT_EQ(feed.name, name);
    }
}

TEST(PhotosPage, TakesPhotosOfAPageUntilTheCameraIsPulledOut)
{
    QTemporaryDir folder;
    for (const char *name : {"1.jpg", "2.jpg"}) {
        QImage picture(640, 480, QImage::Format_RGB32);
        picture.fill(name[0] == '1' ? Qt::red : Qt::blue);
        ASSERT_TRUE(picture.save(folder.filePath(name)));
    }
    // Set before the window opens, and removed at the end because it holds for the whole process.
    qputenv("VARDEL_SIM_CAMERA", folder.path().toUtf8());
    PhotosWindow open({{"Photo 1", "Kitchen"}, {"Photo 2"}});
    Ui ui = open.ui();
    ui.click("capturePhotos");
    ASSERT_TRUE(ui.item("takePhoto"));
    ui.click("photoPage");
    ui.clickIn("pagesToPick", "page2"); // Kitchen, behind the job in general
    // The window begins with two photos, so the first two shots make three and four.
    for (const int count : {3, 4}) {
        ui.click("takePhoto");
        ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->photos()->count() == count; }));
    }
    EXPECT_FALSE(open.stored("Photo 3").assignedDrawing.isNull());
    ui.click("takePhoto"); // done at once
    ui.click("confirm");
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->photos()->count() == 5; }));
    ASSERT_TRUE(ui.waitGone("takenPhotos"));
    ASSERT_TRUE(QTest::qWaitFor([&] { return open.page->running()->type() == "PhotosCommand"; }));
    ui.click("capturePhotos");
    ASSERT_TRUE(ui.item("takePhoto"));

    Database &database = open.company.db;
    // Without its table nothing can be stored, so the shot has to fail. The table gets its name
    // back before the test goes on.
    ASSERT_TRUE(database.execute("alter table entity rename to elsewhere"));
    ui.click("takePhoto");
    EXPECT_TRUE(ui.item("shotFailure")) << "toasts lie behind the dialog";
    ASSERT_TRUE(database.execute("alter table elsewhere rename to entity"));

    ASSERT_TRUE(folder.remove());
    ASSERT_TRUE(QTest::qWaitFor([&] { return ui.has("cameraInfo"); }));
    EXPECT_FALSE(ui.has("takePhoto"));
    ui.click("confirm");
    ASSERT_TRUE(ui.waitGone("takenPhotos"));
    EXPECT_EQ(open.selected(), QStringList("Photo 1")) << "as before";
    qunsetenv("VARDEL_SIM_CAMERA");
}
