#include "ui/support/AttachedFiles.h"

#include "ui/designer/FileQuestion.h"

#include <QFileInfo>

namespace vardel {

QStringList AttachedFiles::names() const
{
    QStringList names;
    for (const QString &path : _paths)
        names << QFileInfo(path).fileName();
    return names;
}

void AttachedFiles::add(const QList<QUrl> &files)
{
    QStringList others;
    for (const QUrl &file : files) {
        const QString path = localPath(file);
        if (!QFileInfo(path).isFile())
            others << (path.isEmpty() ? file.toString() : path);
        else if (!_paths.contains(path))
            _paths << path;
    }
    if (!others.isEmpty())
        emit leftOut(others.join('\n'));
    emit changed();
}

void AttachedFiles::remove(int index)
{
    _paths.removeAt(index);
    emit changed();
}

} // namespace vardel
