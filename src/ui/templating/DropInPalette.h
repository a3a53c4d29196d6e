#pragma once

#include "storage/Response.h"

#include <QAbstractListModel>
#include <QImage>
#include <QUuid>
#include <QtQml/qqmlregistration.h>
#include <memory>
#include <vector>

namespace vardel {

class DropinEntity;
class SessionContext;
class Toasts;

// A folder, or a drop-in in one.
struct DropInRow {
    QUuid id;
    QString name, note;
    std::shared_ptr<const DropinEntity> dropIn = {}; // null: a folder
};

// The stored drop-ins in their folders, from which the user picks one. Folder, search and choice stay for the
// next time.
class DropInPalette : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
    Q_PROPERTY(QString folder READ folder NOTIFY changed) // empty at the top and in search results
    Q_PROPERTY(QString searchText MEMBER _searchText NOTIFY changed)
    Q_PROPERTY(int count READ count NOTIFY changed)
    Q_PROPERTY(QString chosenName READ chosenName NOTIFY changed) // empty: none
    Q_PROPERTY(QString chosenSize READ chosenSize NOTIFY changed)
    Q_PROPERTY(QImage picture MEMBER _picture NOTIFY changed) // of the chosen one
public:
    enum Role { Name = Qt::UserRole, Note, IsFolder, IsFavorite, IsChosen };

    DropInPalette(std::shared_ptr<SessionContext> session, Toasts &toasts);

    void open(); // reads again what it shows
    QUuid accepted() const { return _accepted; } // since it was opened; null: none

    QString folder() const;
    int count() const { return int(_rows.size()); }
    QString chosenName() const;
    QString chosenSize() const;

    Q_INVOKABLE void activate(int row); // opens a folder, chooses a drop-in
    Q_INVOKABLE void goUp();
    Q_INVOKABLE void search(const QString &text);
    Q_INVOKABLE void star(int row); // or no longer
    Q_INVOKABLE void rename(int row, const QString &name);
    Q_INVOKABLE void remove(int row);
    Q_INVOKABLE void accept();

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

signals:
    void changed();

private:
    using Rows = std::vector<DropInRow>;
    void reload(bool choosesFirst = false);
    void install(Rows rows);
    void choose(std::shared_ptr<const DropinEntity> dropIn); // null: none
    void paint();
    void store(const DropinEntity &changed);
    void tellFailure(const QString &name, const ResponseState &failure);

    const std::shared_ptr<SessionContext> _session;
    Toasts &_toasts;
    std::vector<DropInRow> _path; // the folders opened, from the top
    Rows _rows;
    QString _searchText;
    std::shared_ptr<const DropinEntity> _chosen;
    QImage _picture;
    QUuid _accepted;
    int _reads = 0; // the last one counts
};

} // namespace vardel
