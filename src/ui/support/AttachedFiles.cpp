#include "ui/support/AttachedFiles.h"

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
        const QString path = file.toLocalFile();
        if (!QFileInfo(path).isFile())
            others << (path.isEmpty() ? file.toString() : path);
        else if (!_paths.contains(path))
            _paths << path;
    }
    if (!others.isEmpty())
        emit leftOut(others.join('\n'));
    emit changed();
}

FileQuestion *AttachedFiles::askForFiles()
{
    auto *question = new FileQuestion(FileQuestion::OpenFiles, {"*"}, {}, this);
    connect(question, &FileQuestion::answered, this, [this, question] {
        QList<QUrl> files;
        for (const QString &path : question->files)
            files << QUrl::fromLocalFile(path);
        add(files);
    });
    return question;
}

void AttachedFiles::remove(int index)
{
    _paths.removeAt(index);
    emit changed();
}

} // namespace vardel
