/*
 * Runs the designer's photo actions as a user would: begin starts the coroutine of an action, the
 * test then answers its file question or clicks through its dialogs, and end waits for the answer.
 * Imports are tried with files that are broken, cut off, too wide or no photos at all, and are
 * checked down to the stored pictures. Deleting is checked even when the window closes before it
 * is done.
 */
#include "ui/templating/OpenPage.h"

#include "exchange/OutputFile.h"
#include "model/entities/AssetEntity.h"
#include "session/PhotoContext.h"
#include "session/PhotoPicture.h"
#include "session/Worker.h"
#include "storage/Photos.h"
#include "ui/designer/FileQuestion.h"

#include <QSemaphore>

using namespace vardel;

namespace {

class Photos : public testing::Test
{
protected:
    Photos()
    {
        // Only a.png is transparent, to show what becomes of that in a JPEG.
        for (const char *name : {"b.JPG", "a.png"}) {
            QImage picture(800, 600, QImage::Format_ARGB32);
            picture.fill(name[0] == 'a' ? Qt::transparent : Qt::red);
            EXPECT_TRUE(picture.save(path(name)));
        }
        EXPECT_TRUE(writeFile(path("broken.jpg"), "no picture"));
        QImage wide(70000, 2, QImage::Format_RGB32); // JPEG ends at 65535
        wide.fill(Qt::red);
        EXPECT_TRUE(wide.save(path("wide.png")));
    }
    QString path(const char *name) { return open.company.folder.filePath(name); }
    // The answer is reset first, or end could take that of an earlier action for the new one.
    void begin(PhotoAction action)
    {
        answer.reset();
        start("photos", [this, action]() -> QCoro::Task<> {
            answer = co_await open.page->session()->designer().photos(action);
        });
    }
    // Gives false both when the action answers so and when no answer comes in time; the latter
    // also fails the test.
    bool end()
    {
        EXPECT_TRUE(QTest::qWaitFor([this] { return answer.has_value(); }));
        return answer.value_or(false);
    }
    bool import(const QList<const char *> &names)
    {
        begin(PhotoAction::Import);
        FileQuestion *question = open.waitForFileQuestion();
        EXPECT_TRUE(question);
        QList<QUrl> files;
        for (const char *name : names)
            files << QUrl::fromLocalFile(path(name));
        question->choose(files);
        return end();
    }
    const JobPhotos::List &all() { return open.page->session()->job->photos.all(); }

    OpenPage open;
    std::optional<bool> answer;
};

} // namespace

TEST_F(Photos, ComeFromFilesAndGoWhenTheUserSaysSo)
{
    // The two good files come in although the others are refused, and each of those two leaves a
    // toast.
    EXPECT_FALSE(import({"b.JPG", "broken.jpg", "wide.png", "a.png"})) << "two are missing";
    ASSERT_EQ(all().size(), 2u);
    EXPECT_EQ(open.page->toasts()->rowCount(), 2);
    for (const EntityType kind : {EntityType::AssetJpgOriginal, EntityType::AssetJpgThumbnail}) {
        const bool isSmall = kind == EntityType::AssetJpgThumbnail;
        // The list in the job keeps the order of import, so the second photo is a.png, although
        // the dialog below shows it first.
        const PhotoPicture png = readPhoto(open.company.store, all()[1]->entity.id, {kind}, {4000, 4000});
        // The thumbnail keeps the proportions: both sides are scaled by 0.45, so 800 becomes 360
        // and 600 becomes 270.
        EXPECT_EQ(png.fileSize, isSmall ? QSize(360, 270) : QSize(800, 600));
        EXPECT_EQ(png.image.pixelColor(10, 10), Qt::white) << "JPEG knows no transparency";
    }

    begin(PhotoAction::Delete);
    auto ui = open.ui();
    ui.click("page1");
    ui.click("confirm");
    // The choice and the question after it both have a button called confirm, so the first must be
    // gone before the second click.
    ASSERT_TRUE(ui.waitGone("page1"));
    ui.click("confirm");
    EXPECT_TRUE(end());
    ASSERT_EQ(all().size(), 1u);
    EXPECT_EQ(all().front()->entity.name, "b.JPG") << "they are listed by name";

    begin(PhotoAction::Delete);
    ui.click("selectAll");
    ui.click("cancel");
    EXPECT_FALSE(end());
    EXPECT_EQ(all().size(), 1u);
    EXPECT_TRUE(import({"a.png"}));
}

TEST_F(Photos, WhatIsCutOffComesInWithAWord)
{
    QImage small(8, 8, QImage::Format_RGB32), site(800, 600, QImage::Format_RGB32);
    small.fill(Qt::green);
    site.fill(Qt::red);
    const auto jpegOf = [](const QImage &image) {
        QBuffer jpeg;
        EXPECT_TRUE(image.save(&jpeg, "jpg"));
        return jpeg.data();
    };
    const QByteArray inside = jpegOf(small); // as cameras store it before the picture
    const int size = int(inside.size()) + 2;
    // A JPEG segment has its marker, then its length in two bytes, the higher first, and the
    // length counts these two as well. A small picture of 600 bytes would give 602, written as 2
    // and 90.
    const QByteArray mark = QByteArray("\xff\xe1") + char(size / 256) + char(size % 256);
    // The segment goes behind the two bytes that open a JPEG. It brings the end marker of the
    // small picture into the file, so finding such a marker does not prove that the photo is
    // complete; nor does whole.jpg end with one, because of the text behind it.
    const QByteArray whole = jpegOf(site).insert(2, mark + inside);
    ASSERT_TRUE(writeFile(path("whole.jpg"), whole + "written later"));
    ASSERT_TRUE(writeFile(path("cut.jpg"), whole.left(whole.size() / 2)));
    // A photo that is cut off still counts as imported; the toast is all that tells of it.
    EXPECT_TRUE(import({"whole.jpg", "cut.jpg"}));
    EXPECT_EQ(all().size(), 2u);
    const Toasts &toasts = *open.page->toasts();
    ASSERT_EQ(toasts.rowCount(), 1);
    EXPECT_TRUE(
        toasts.data(toasts.index(0), toasts.roleNames().key("synopsis")).toString().contains("cut.jpg"));
}

// It would show pictures of this computer, and those who share the job would get them.
TEST_F(Photos, ADrawingThatIsCalledLikeAPhotoIsNone)
{
    const QByteArray drawing
        = R"(<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink"
        width="4" height="4"><image xlink:href=")"
        + path("b.JPG").toUtf8() + R"(" width="4" height="4"/></svg>)";
    ASSERT_TRUE(writeFile(path("site.jpg"), drawing));
    EXPECT_FALSE(import({"site.jpg"}));
    EXPECT_TRUE(all().empty());

    // The drawing is now stored directly, past the import and its check, so reading has to refuse
    // it by itself.
    PhotoEntity sent("Site");
    const Store &store = open.company.store;
    ASSERT_TRUE(photos::create(store, open.page->session()->job->entity.id, sent, drawing, drawing));
    const auto shown = readPhoto(store, sent.id, {EntityType::AssetJpgOriginal}, {4000, 4000});
    EXPECT_TRUE(shown.image.isNull());
}

TEST_F(Photos, AreSeenUprightWhereTheyAreChosen)
{
    const QString folder = path("photos");
    ASSERT_TRUE(QDir().mkpath(folder));
    QBuffer photo;
    QImage lying(60, 40, QImage::Format_RGB32);
    lying.fill(Qt::red);
    ASSERT_TRUE(lying.save(&photo, "jpg"));
    const QByteArray mark = QByteArray::fromHex( // to be turned by 90 degrees
        "ffe100224578696600004d4d002a00000008000101120003000000010006000000000000");
    const QByteArray content = photo.data().left(2) + mark + photo.data().mid(2);
    // The name is full of characters with a meaning in URLs: %25 would be read as a percent sign,
    // # begins a fragment and ? a query. Without escaping, the picture would be looked for under
    // another name.
    ASSERT_TRUE(writeFile(folder + "/100%25 #1?.jpg", content));
    ASSERT_TRUE(writeFile(
        folder + "/drawing.jpg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"/>)"));
    begin(PhotoAction::Import);
    FileQuestion *question = open.waitForFileQuestion();
    question->open(folder);
    ASSERT_TRUE(QTest::qWaitFor([&] { return question->folder() == folder && !question->isReading(); }));
    const auto pictureOf = [this](const char *row) {
        const QQuickItem *item = open.ui().item(row);
        return item ? item->findChild<QQuickItem *>("filePicture") : nullptr;
    };
    const auto hasStatus = [&](const char *row, int status) {
        return QTest::qWaitFor(
            [&] { return pictureOf(row) && pictureOf(row)->property("status").toInt() == status; });
    };
    ASSERT_TRUE(hasStatus("file0", 1));
    // The photo is stored 60 wide and 40 high, so once turned it must be higher than wide.
    EXPECT_LT(pictureOf("file0")->implicitWidth(), pictureOf("file0")->implicitHeight());
    EXPECT_TRUE(hasStatus("file1", 3)) << "refused: Qt could end with it";
    // Choosing no file ends the question, and the import answers false.
    question->choose({});
    EXPECT_FALSE(end());
}

TEST_F(Photos, AllThatWereChosenGoAlsoWhenOneLeavesThePage)
{
    ASSERT_TRUE(import({"b.JPG", "a.png"}));
    const auto session = open.page->session();
    begin(PhotoAction::Delete);
    Ui ui = open.ui();
    ui.click("selectAll");
    ui.click("confirm");
    ASSERT_TRUE(ui.item("question"));
    QSemaphore isStored;
    // Holds up what is stored in turn until the semaphore is released, so that the deletion
    // confirmed next is still under way when the window goes.
    storeInTurn([&isStored] {
        isStored.acquire();
        return Response<>();
    });
    ui.click("confirm");
    Designer next;
    session->attach(&next);
    open.window.reset();
    // Released only now, after another designer has taken the session and the window is gone;
    // released earlier, the deletion might be done before either happens.
    isStored.release();
    EXPECT_TRUE(end());
    EXPECT_TRUE(session->job->photos.all().empty());
    open.shell.session.reset();
}
