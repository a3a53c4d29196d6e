/*
 * Opens the photos page on a job that already has its photos in the store. The constructor writes
 * the pages and photos first, then opens the job, and goes on once the page model holds as many
 * photos as were given. From then on shown() and selected() read the model in memory, while
 * stored() asks the store.
 */
#pragma once

#include "model/entities/DrawingEntity.h"
#include "session/JobContext.h"
#include "session/PhotoContext.h"
#include "session/SessionContext.h"
#include "storage/Drawings.h"
#include "storage/Photos.h"
#include "ui/PageWindow.h"
#include "ui/photos/PhotosPageModel.h"

#include <QBuffer>

namespace vardel {

// A stored job with photos on the photos page. Each photo may name the page that it belongs to.
class PhotosWindow : public PageWindow
{
public:
    struct Photo {
        QString name, page = {};
    };
    explicit PhotosWindow(const std::vector<Photo> &photos, QSize size = {1600, 1000})
        : job(add("Miller kitchen"))
    {
        QByteArray picture;
        QBuffer file(&picture);
        QImage image(400, 300, QImage::Format_RGB32);
        image.fill(Qt::red);
        EXPECT_TRUE(file.open(QIODevice::WriteOnly) && image.save(&file, "JPG"));
        // Photos that name the same page share it: the lookup puts in a null id for a new name,
        // and that null is the sign that the page must still be made. Two photos with "Plan" thus
        // lead to one addPage.
        QHash<QString, QUuid> pages;
        for (const Photo &each : photos) {
            PhotoEntity photo(each.name);
            if (!each.page.isEmpty()) {
                QUuid &page = pages[each.page];
                if (page.isNull())
                    page = addPage(each.page);
                photo.assignedDrawing = page;
            }
            EXPECT_TRUE(photos::create(company.store, job, photo, picture, picture));
            const qint64 now = QDateTime::currentMSecsSinceEpoch();
            (void)QTest::qWaitFor(
                [now] { return QDateTime::currentMSecsSinceEpoch() > now; }); // each has its own
        }
        shell.openJob(job.toString());
        shell.showDesigner("photos");
        open("PhotosPage", size);
        page = ui().item("PhotosPage")->property("page").value<PhotosPageModel *>();
        // With no photos the count can match before anything is loaded, so an empty page is ready
        // only when its text is there too.
        EXPECT_TRUE(QTest::qWaitFor([&] {
            return page->isOpen() && page->photos()->count() == int(photos.size())
                && (page->hasPhotos() || !page->emptyText().isEmpty());
        }));
        openedJob = shell.session;
    }

    QUuid addPage(const QString &name)
    {
        DrawingEntity drawing;
        drawing.name = name;
        EXPECT_TRUE(drawings::create(company.store, *jobs::get(company.store, job), drawing));
        return drawing.id;
    }
    QStringList shown() const
    {
        QStringList names;
        for (int row = 0; row < page->photos()->count(); ++row)
            names << page->photos()->index(row).data(PictureList::Name).toString();
        return names;
    }
    QStringList selected() const
    {
        QStringList names;
        for (const auto &photo : page->photos()->picked())
            names << photo->entity.name;
        return names;
    }
    // An unknown name fails the test but doesn't end it: the caller gets a default photo and goes
    // on.
    PhotoEntity stored(const QString &name)
    {
        waitForStoredPages();
        const auto all = photos::query(company.store, job);
        for (const PhotoEntity &photo : *all)
            if (photo.name == name)
                return photo;
        ADD_FAILURE() << "no photo " << name.toStdString();
        return PhotoEntity();
    }

    // Set before the constructor's body, as the pages and photos are stored under it.
    const QUuid job;
    PhotosPageModel *page = nullptr;
};

} // namespace vardel
