#pragma once

#include "storage/Response.h"
#include "storage/Store.h"
#include "ui/kit/ListTaps.h"

#include <QAbstractListModel>
#include <QImage>
#include <QPointer>
#include <QUuid>
#include <QtQml/qqmlregistration.h>
#include <memory>
#include <vector>

namespace vardel {

class AppSettings;
class DropinEntity;
class DropinFolderEntity;
class EdgeStyleSetEntity;
class Toasts;

// A folder, or a drop-in in one.
struct DropInRow {
    QUuid id;
    QString name, note;
    std::shared_ptr<const DropinEntity> dropIn = {}; // null: a folder
    std::shared_ptr<const DropinFolderEntity> folder = {}; // null: none that can take drop-ins
};

// The stored drop-ins in their folders, and a picture of one.
class DropInList : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("base of the models of dialogs")
    Q_PROPERTY(QString folder READ folder NOTIFY changed) // empty at the top and in search results
    Q_PROPERTY(QString searchText MEMBER _searchText NOTIFY changed)
    Q_PROPERTY(int count READ count NOTIFY changed)
    Q_PROPERTY(bool isReading MEMBER _isReading NOTIFY changed)
    Q_PROPERTY(QImage picture MEMBER _picture NOTIFY changed)
    Q_PROPERTY(QString size READ size NOTIFY changed) // of what the picture shows
public:
    enum Role { ItemId = Qt::UserRole, Name, Note, IsFolder, IsFavorite, IsChosen };

    QString folder() const;
    int count() const { return int(_rows.size()); }
    QString size() const;

    Q_INVOKABLE void activate(int row); // opens a folder, chooses a drop-in
    Q_INVOKABLE void tap(int row, QPointF at); // the same, at a place in the list
    Q_INVOKABLE void goUp();
    Q_INVOKABLE int firstChosen() const; // row, or -1

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

signals:
    void changed();

protected:
    enum Purpose { ToUse, ToSave }; // to save: only folders of the company's own, and no favourites
    DropInList(const Store &store, const AppSettings &settings, Toasts &toasts, Purpose purpose);

    virtual void choose(std::shared_ptr<const DropinEntity> dropIn) = 0; // null: none
    void openFolder(const DropInRow &folder); // to use one, the first is chosen at once
    void reload(bool choosesFirst = false);
    void show(std::shared_ptr<const DropinEntity> dropIn); // its picture; null: none
    void tellFailure(const QString &name, const ResponseState &failure);
    bool isShared(const DropinEntity &dropIn) const; // by another company, whose row is not ours to change

    const Store _store;
    std::shared_ptr<const EdgeStyleSetEntity> _styles; // of the picture
    std::vector<DropInRow> _path; // the folders opened, from the top
    std::vector<DropInRow> _rows;
    QList<QUuid> _sharedFavorites;
    std::shared_ptr<const DropinEntity> _shown;
    ListTaps _taps;
    QString _searchText;
    bool _isReading = false;

private:
    void install(std::vector<DropInRow> rows);

    const AppSettings &_settings;
    const QPointer<Toasts> _toasts;
    const Purpose _purpose;
    QImage _picture;
    int _reads = 0; // the last one counts
};

} // namespace vardel
