#include "commands/photos/MarkUpPhotoCommand.h"
#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"
#include "storage/Photos.h"
#include "ui/PageWindow.h"
#include "ui/photos/PhotosPageModel.h"

#include <QBuffer>
#include <QPainter>

using namespace vardel;

namespace {

// The photos page while the first of two photos is marked up
class MarkingUp : public PageWindow
{
public:
    explicit MarkingUp(QSize size = {1600, 1000})
    {
        const QUuid job = add("Miller kitchen", "A-104");
        for (const char *name : {"Sink", "Window"}) {
            QImage picture(800, 600, QImage::Format_RGB32);
            picture.fill(name[0] == 'S' ? Qt::lightGray : Qt::darkCyan);
            QBuffer file;
            picture.save(&file, "jpg");
            PhotoEntity photo(name);
            photo.description = "15 mm gap on the left";
            EXPECT_TRUE(photos::create(company.store, job, photo, file.data(), file.data()));
        }
        shell.openJob(job.toString());
        open("PhotosPage", size);
        page = ui().item("PhotosPage")->property("page").value<PhotosPageModel *>();
        EXPECT_TRUE(QTest::qWaitFor([this] { return page->isOpen(); }));
        openedJob = page->session();
        EXPECT_TRUE(QCoro::waitFor(page->session()->job->photos.loadPhotos()));
        page->session()->commands.createCommand("MarkUpPhotoCommand");
        command()->selectPhoto(all()[0]);
        emit page->session()->events.commandStarted(command().get());
    }
    const JobPhotos::List &all() { return page->session()->job->photos.all(); }
    std::shared_ptr<MarkUpPhotoCommand> command()
    {
        return std::dynamic_pointer_cast<MarkUpPhotoCommand>(page->session()->commands.current());
    }

    PhotosPageModel *page = nullptr;
};

} // namespace

TEST(MarkUpView, Looks)
{
    MarkingUp open;
    open.ui().item("stripPhoto2");
    QTest::qWait(300);
    open.ui().click("markUpStencil");
    QTest::qWait(300);
    open.window->grabWindow().save("/tmp/ink/view.png");
}
