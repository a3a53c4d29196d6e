/*
 * Collects the paths of files to send along. Dialog choices and URLs handed over by QML both pass
 * through add, the one place where the list grows. names keeps the order of the paths, so a
 * position in it is what remove expects.
 */
#include "ui/support/AttachedFiles.h"

#include "session/Worker.h"
#include "ui/Shell.h"
#include "ui/designer/FileQuestion.h"

#include <QFileInfo>
#include <QPointer>

namespace vardel {

QStringList AttachedFiles::names() const
{
    QStringList names;
    for (const QString &path : _paths)
        names << QFileInfo(path).fileName();
    return names;
}

void AttachedFiles::show()
{
    start("show attached files", [this] {
        return Shell::instance()->dialogs.showInner("AttachFilesDialog", *this, *this);
    });
}

void AttachedFiles::add(const QList<QUrl> &files)
{
    QStringList others;
    for (const QUrl &file : files) {
        // toLocalFile is empty for a URL such as one with https; then the whole URL is reported
        // instead of a path. A path already in the list is passed over without a report.
        const QString path = file.toLocalFile();
        if (!QFileInfo(path).isFile())
            others << (path.isEmpty() ? file.toString() : path);
        else if (!_paths.contains(path))
            _paths << path;
    }
    // One signal names everything left out, a line each; the good files of the same call have been
    // added.
    if (!others.isEmpty())
        emit leftOut(others.join('\n'));
    emit changed();
}

void AttachedFiles::choose()
{
    start("attach files", [this]() -> QCoro::Task<> {
        const QPointer self(this);
        const QStringList all{"*"};
        const QString none;
        Dialogs &dialogs = Shell::instance()->dialogs;
        const QStringList chosen
            = co_await askForFiles(dialogs, FileQuestion::OpenFiles, all, none, none, this);
        QList<QUrl> files;
        for (const QString &path : chosen)
            files << QUrl::fromLocalFile(path);
        // This object can be destroyed while the dialog is open.
        if (self)
            add(files);
    });
}

void AttachedFiles::remove(int index)
{
    _paths.removeAt(index);
    emit changed();
}

} // namespace vardel
