/*
 * Gives a test a small window with the mark-up area over a stored job with two photos. The
 * constructor stores the pictures, loads them into the job and starts the command before it
 * creates the scene, then shows the first photo. From there a test picks a tool, sends mouse
 * events at points of the canvas and waits until the canvas has settled.
 */
#pragma once

#include "commands/photos/MarkUpPhotoCommand.h"
#include "session/OpenJob.h"
#include "session/PhotoContext.h"
#include "session/Worker.h"
#include "storage/Photos.h"
#include "support/Ui.h"
#include "ui/Ui.h"
#include "ui/photos/MarkUpCanvas.h"

#include <QBuffer>
#include <QQmlComponent>
#include <QQmlEngine>

namespace vardel {

// A photo in a window of its own while it is marked up.
class MarkUpWindow
{
public:
    explicit MarkUpWindow(QSize photoSize = {400, 300})
    {
        QImage picture(photoSize, QImage::Format_RGB32);
        picture.fill(Qt::lightGray);
        for (const char *name : {"Sink", "Window"})
            add(name, picture);
        // Adding a photo writes it to the store only. This brings both into the job's list, which
        // photo() and show() index into.
        EXPECT_TRUE(QCoro::waitFor(open.job().photos.loadPhotos()));
        open.start("MarkUpPhotoCommand");

        prepareEngine(engine);
        QQmlComponent component(&engine);
        component.setData(
            "import QtQuick; import Vardel.Ui; Window { id: all; visible: true; width: 1000; height: 700;"
            "  MarkUpArea { anchors.fill: parent } TapGuard { window: all } }",
            {});
        window.reset(qobject_cast<QQuickWindow *>(component.create()));
        // The cast also gives null if the component could not be created. It throws because ASSERT
        // macros return from the function and so cannot be used in a constructor.
        if (!window)
            throw std::runtime_error(component.errorString().toStdString());
        window->requestActivate();
        (void)QTest::qWaitForWindowActive(window.get(), kPatience);
        canvas = qobject_cast<MarkUpCanvas *>(Ui(window.get()).item("markUpCanvas"));
        show(0);
    }
    ~MarkUpWindow()
    {
        // The window goes first, so that no canvas is left showing a photo when the session
        // closes. The wait after that keeps worker threads from outliving the members they may
        // still use.
        window.reset();
        EXPECT_TRUE(open.session->close());
        EXPECT_TRUE(QTest::qWaitFor(
            [this] { return open.session->work.isIdle() && !workers().activeThreadCount(); }));
    }

    void add(const QString &name, const QImage &picture)
    {
        QBuffer file;
        picture.save(&file, "jpg");
        PhotoEntity photo(name);
        // The same JPEG bytes serve for both pictures that a photo is stored with.
        EXPECT_TRUE(photos::create(open.company.store, open.id, photo, file.data(), file.data()));
    }
    const std::shared_ptr<PhotoContext> &photo(int index) { return open.job().photos.all()[index]; }
    void show(int index)
    {
        canvas->setPhoto(photo(index));
        EXPECT_TRUE(settle());
    }
    bool settle()
    {
        // The width is part of the condition because a canvas that has not been laid out yet has
        // no place to draw on, settled or not.
        return QTest::qWaitFor([this] { return canvas->width() > 0 && canvas->isSettled(); });
    }
    std::shared_ptr<MarkUpPhotoCommand> command()
    {
        return std::dynamic_pointer_cast<MarkUpPhotoCommand>(open.session->commands.current());
    }
    void use(PhotoMarkUpMode tool) { command()->setSetting("markupMode", tool); }
    // Tests give points in the canvas's own coordinates; mouse events need those of the window.
    QPoint inWindow(QPointF at) { return canvas->mapToScene(at).toPoint(); }
    Ui ui() { return Ui(window.get()); }
    StoredCompany &company() { return open.company; }

    // With the mouse
    void press(QPointF at) { QTest::mousePress(window.get(), Qt::LeftButton, {}, inWindow(at)); }
    void moveTo(QPointF at) { QTest::mouseMove(window.get(), inWindow(at)); }
    void release(QPointF at) { QTest::mouseRelease(window.get(), Qt::LeftButton, {}, inWindow(at)); }
    void draw(const QPolygonF &line)
    {
        // The line needs at least one point. Three points give a press, three moves and a release,
        // the first move being to where the press was.
        press(line.first());
        for (const QPointF at : line)
            moveTo(at);
        release(line.last());
    }

    // Members are destroyed in reverse order, so the job outlives the engine and the engine
    // outlives the window made with it.
    OpenJob open;
    QQmlEngine engine;
    std::unique_ptr<QQuickWindow> window;
    // Belongs to the scene in the window and dangles once the window is reset.
    MarkUpCanvas *canvas = nullptr;
};

} // namespace vardel
