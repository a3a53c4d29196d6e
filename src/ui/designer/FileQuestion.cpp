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
        if (file.isLocalFile())
            files << file.toLocalFile();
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
