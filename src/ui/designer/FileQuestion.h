#pragma once

#include "ui/designer/FolderContents.h"
#include "ui/kit/ListTaps.h"

#include <QAbstractListModel>
#include <QCoro/QCoroTask>
#include <QTimer>
#include <QUrl>
#include <QVariantList>
#include <QtQml/qqmlregistration.h>

namespace vardel {

class Dialogs;

// What the user is asked when he chooses files, the folder that he looks into meanwhile, and what he chose.
class FileQuestion : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(Kind kind MEMBER kind CONSTANT)
    Q_PROPERTY(QString fileKinds READ fileKinds CONSTANT) // those that are listed
    Q_PROPERTY(QVariantList places READ places NOTIFY placesChanged)
    Q_PROPERTY(QString folder READ folder NOTIFY changed)
    Q_PROPERTY(QString folderName READ folderName NOTIFY changed)
    Q_PROPERTY(bool isReading READ isReading NOTIFY changed)
    Q_PROPERTY(QString emptyText READ emptyText NOTIFY changed) // in place of files
    Q_PROPERTY(QString name READ name WRITE setName NOTIFY changed) // of a new file
    Q_PROPERTY(QString error READ error NOTIFY changed) // why nothing can be saved so
    Q_PROPERTY(bool canConfirm READ canConfirm NOTIFY changed)
    Q_PROPERTY(bool hasFiles READ hasFiles NOTIFY changed) // beside folders
    Q_PROPERTY(QStringList files MEMBER files NOTIFY answered)
public:
    enum Kind { OpenFile, OpenFiles, SaveFile, Folder };
    Q_ENUM(Kind)
    enum Role { Name = Qt::UserRole, Icon, Picture, Changed, IsFolder, IsPicked };

    // The suffixes are those of the files offered; a suggested name is one for a new file. For a folder,
    // whole names stand in their place: those of the files that it is to get.
    FileQuestion(
        Kind kind, const QStringList &suffixes, const QString &suggestion, QObject *page,
        const QString &folder = {}); // none: that of documents

    QString fileKinds() const;
    QVariantList places() const;
    const QString &folder() const { return _shown.path; }
    QString folderName() const;
    bool isReading() const { return _isReading; }
    QString emptyText() const;
    const QString &name() const { return _name; }
    void setName(const QString &name);
    const QString &error() const { return _error; }
    bool canConfirm() const;
    bool hasFiles() const;

    Q_INVOKABLE void open(const QString &folder); // empty: that of the user's documents
    Q_INVOKABLE void goUp();
    Q_INVOKABLE void activate(int row, QPointF at); // opens a folder, picks a file; at: the tap in the list
    Q_INVOKABLE void toggleAll(); // picks all files, or none when some are picked
    Q_INVOKABLE void confirm(); // answers, or says what is in the way
    Q_INVOKABLE void replace(); // old files of the same names
    Q_INVOKABLE void choose(const QList<QUrl> &files); // none: the user changed his mind

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

    const Kind kind;
    QStringList files;

signals:
    void changed();
    void placesChanged();
    void replaceWanted(const QStringList &names); // files of these names are there
    void answered();

private:
    void findPlaces();
    QStringList newFiles() const;
    void save();
    void finish(const QStringList &chosen);

    const QStringList _suffixes, _forFolder;
    FilePlaces _places;
    QTimer _placesTimer; // sticks come and go
    FolderContents _shown;
    QString _wanted; // the folder asked for last
    bool _isReading = false;
    ListTaps _taps;
    std::vector<bool> _isPicked;
    QString _name, _error;
    bool _isAnswered = false;
};

// Empty: the user changed his mind, or another dialog is open. The first question begins in the folder given,
// or in that of documents, those after it where files were chosen last. The asker is a model in the open
// dialog, over which he is asked; else none.
QCoro::Task<QStringList> askForFiles(
    Dialogs &dialogs, FileQuestion::Kind kind, QStringList suffixes, QString suggestion = {},
    QString folder = {}, const QObject *asker = nullptr);

} // namespace vardel
