#include "ui/designer/FileQuestion.h"

#include "core/TextOf.h"
#include "ui/designer/DesignerPageModel.h"

#include <QDir>
#include <QPointer>
#include <QStandardPaths>

namespace vardel {

QString documentsFolder()
{
    const QString documents = QStandardPaths::writableLocation(QStandardPaths::DocumentsLocation);
    return QDir(documents).exists() ? documents : QDir::homePath();
}

namespace {

// Qt's own dialog gives a name that was typed as a bare path, in which ? and # belong to the name.
QString localPath(const QUrl &file)
{
    if (!file.scheme().isEmpty())
        return file.toLocalFile();
    QString path = file.path(QUrl::FullyDecoded);
    if (file.hasQuery())
        path += '?' + file.query(QUrl::FullyDecoded);
    if (file.hasFragment())
        path += '#' + file.fragment(QUrl::FullyDecoded);
    return path;
}

} // namespace

FileQuestion::FileQuestion(Kind kind, const QStringList &suffixes, const QString &name, QObject *page)
    : QObject(page)
    , kind(kind)
    , suffix(suffixes.value(0))
{
    for (const QString &ending : suffixes)
        filters << textOf("FileType_" + ending) + " (*." + ending + ')';
    if (suffixes.size() > 1)
        filters.prepend(textOf("FileType_All") + " (*." + suffixes.join(" *.") + ')');
    const QString documents = documentsFolder();
    folder = QUrl::fromLocalFile(documents);
    if (!name.isEmpty())
        suggestion = QUrl::fromLocalFile(documents + '/' + name);
}

void FileQuestion::choose(const QList<QUrl> &chosen)
{
    if (std::exchange(_isAnswered, true))
        return; // dialogs that are closed from here say that they were cancelled
    for (const QUrl &file : chosen)
        if (const QString path = localPath(file); !path.isEmpty())
            files << path;
    emit answered();
}

QCoro::Task<QStringList> askForFiles(
    DesignerPageModel &page, FileQuestion::Kind kind, QStringList suffixes, QString suggestion)
{
    const QPointer question(new FileQuestion(kind, suffixes, suggestion, &page));
    co_await page.showDialog("FileQuestionDialog", *question);
    if (!question)
        co_return QStringList();
    question->deleteLater();
    co_return question->files;
}

} // namespace vardel
