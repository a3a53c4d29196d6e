#pragma once

#include <QCoro/QCoroTask>
#include <QObject>
#include <QUrl>
#include <QtQml/qqmlregistration.h>

namespace vardel {

class DesignerPageModel;

QString documentsFolder(); // of the user; his home if he has none

// What the user is asked in the system's dialog for files, and what he chose.
class FileQuestion : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(Kind kind MEMBER kind CONSTANT)
    Q_PROPERTY(QStringList filters MEMBER filters CONSTANT)
    Q_PROPERTY(QString suffix MEMBER suffix CONSTANT) // for a name without one
    Q_PROPERTY(QUrl suggestion MEMBER suggestion CONSTANT) // a new file
    Q_PROPERTY(QUrl folder MEMBER folder CONSTANT) // where to begin
public:
    enum Kind { OpenFile, OpenFiles, SaveFile, Folder };
    Q_ENUM(Kind)

    // The suffixes are those of the files offered; a suggested name is one for a new file.
    FileQuestion(Kind kind, const QStringList &suffixes, const QString &suggestion, QObject *page);

    Q_INVOKABLE void choose(const QList<QUrl> &files); // none: the user changed his mind

    const Kind kind;
    QStringList filters, files;
    QString suffix;
    QUrl folder, suggestion;

signals:
    void answered();

private:
    bool _isAnswered = false;
};

// Empty: the user changed his mind, another dialog is open, or the page has gone.
QCoro::Task<QStringList> askForFiles(
    DesignerPageModel &page, FileQuestion::Kind kind, QStringList suffixes, QString suggestion = {});

} // namespace vardel
