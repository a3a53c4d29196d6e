/*
 * Checks which of the dropped files the attach dialog keeps, and in what order. The window builds
 * a small scene with the model and its dialog, the test drops real files from the company folder
 * on it, and the model's paths and names tell the result.
 */
#include "ui/support/AttachedFiles.h"

#include "exchange/OutputFile.h"
#include "support/Ui.h"
#include "ui/PageWindow.h"

#include <QDir>
#include <QMimeData>

using namespace vardel;

namespace {

class AttachFilesWindow : public PageWindow
{
public:
    AttachFilesWindow()
    {
        prepareEngine(engine);
        QQmlComponent component(&engine);
        component.setData(
            "import QtQuick; import Vardel.Ui; AppWindow { visible: true; width: 800; height: 600;"
            "AttachedFiles { id: attached; objectName: 'attached' }"
            "AttachFilesDialog { model: attached; visible: true } }",
            {});
        window.reset(qobject_cast<QQuickWindow *>(component.create()));
        EXPECT_TRUE(window) << component.errorString().toStdString();
        files = window->findChild<AttachedFiles *>("attached");
    }
    QString make(const char *name)
    {
        const QString path = company.folder.filePath(name);
        EXPECT_TRUE(writeFile(path, "x"));
        return path;
    }
    // The enter event has to come first, since Qt Quick gives a drop only to an item that has
    // accepted the drag. Both events are handled within sendEvent, so the data may live on the
    // stack.
    void drop(const QStringList &paths)
    {
        QMimeData data;
        QList<QUrl> urls;
        for (const QString &path : paths)
            urls << QUrl::fromLocalFile(path);
        data.setUrls(urls);
        const QPoint at = Ui::centre(ui().item("attachFiles"));
        QDragEnterEvent enter(at, Qt::CopyAction, &data, Qt::LeftButton, {});
        QCoreApplication::sendEvent(window.get(), &enter);
        QDropEvent dropped(at, Qt::CopyAction, &data, Qt::LeftButton, {});
        QCoreApplication::sendEvent(window.get(), &dropped);
    }

    // Belongs to the scene and goes with its window.
    AttachedFiles *files = nullptr;
};

// The two names differ only in case and count as two files. The folder is left out and named in
// the warning, and the second log is dropped without one.
TEST(AttachFiles, EachFileOnceInItsOrderAndNoFolder)
{
    AttachFilesWindow attach;
    ASSERT_TRUE(attach.files && attach.ui().item("attachFiles"));
    const QString log = attach.make("log.txt"), picture = attach.make("Log.txt");
    QString warning;
    QObject::connect(
        &attach.shell, &Shell::warned, [&](const QString &, const QString &names) { warning = names; });
    attach.drop({log, attach.company.folder.path(), picture, log});
    EXPECT_EQ(attach.files->paths(), QStringList({log, picture}));
    EXPECT_EQ(warning, attach.company.folder.path());

    // The buttons are numbered by place, so after detach0 the picture moves up to place 0. A file
    // that was detached can come back, but at the end: the log is first at the start and last when
    // the test ends.
    attach.ui().click("detach1");
    EXPECT_EQ(attach.files->paths(), QStringList({log}));
    attach.drop({picture});
    attach.ui().click("detach0");
    EXPECT_EQ(attach.files->paths(), QStringList({picture}));
    attach.drop({log});
    EXPECT_EQ(attach.files->names(), QStringList({"Log.txt", "log.txt"}));
}

} // namespace
