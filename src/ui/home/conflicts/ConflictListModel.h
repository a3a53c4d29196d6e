#pragma once

#include "storage/Conflicts.h"

#include <QAbstractListModel>
#include <QtQml/qqmlregistration.h>
#include <array>

namespace vardel {

enum class EntityConflictType { Job, Drawing, Layout, Note, Attachment };

// One thing that has two versions, and which of them the user wants.
struct EntityConflict {
    QUuid id;
    EntityConflictType type{};
    QString displayName;
    int pageNumber = 0; // of a drawing
    bool isDeletion = false; // one version is that it was deleted
    Resolution resolution = Resolution::None;

    bool canKeepBoth() const
    {
        return !isDeletion && (type == EntityConflictType::Drawing || type == EntityConflictType::Layout);
    }
};

// The local version of the job, which the comparisons need.
struct ConflictedJob {
    JobEntity entity;
    QHash<QUuid, QString> pageNames;
};

// The conflicts of a job below a header for each type, which folds them away.
class ConflictListModel : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("The dialog has one")
    Q_PROPERTY(int total READ total NOTIFY changed)
    Q_PROPERTY(int openCount READ openCount NOTIFY changed) // without a decision
    Q_PROPERTY(int currentRow READ currentRow NOTIFY changed) // -1: none or folded away
    Q_PROPERTY(Choice resolution READ resolution NOTIFY changed) // of the current one
    Q_PROPERTY(bool canKeepBoth READ canKeepBoth NOTIFY currentChanged)
    Q_PROPERTY(QString consequence READ consequence NOTIFY changed) // of the decision, if it is not plain
public:
    enum Choice {
        Open = int(Resolution::None),
        KeepLocal = int(Resolution::KeepLocal),
        KeepCloud = int(Resolution::KeepCloud),
        KeepBoth = int(Resolution::KeepBoth)
    };
    Q_ENUM(Choice)

    using QAbstractListModel::QAbstractListModel;

    void reset(std::vector<EntityConflict> conflicts); // the first of them becomes the current one
    void remove(const QList<QUuid> &ids);
    const std::vector<EntityConflict> &conflicts() const { return _conflicts; }
    const EntityConflict *current() const; // null: none

    Q_INVOKABLE void activate(int row); // a header folds, a conflict becomes the current one
    Q_INVOKABLE void choose(Choice choice); // for the current one
    Q_INVOKABLE void chooseAll(Choice choice);

    int total() const { return int(_conflicts.size()); }
    int openCount() const;
    int currentRow() const;
    Choice resolution() const;
    bool canKeepBoth() const;
    QString consequence() const;

    int rowCount(const QModelIndex &parent = {}) const override;
    QVariant data(const QModelIndex &index, int role) const override;
    QHash<int, QByteArray> roleNames() const override;

signals:
    void changed();
    void currentChanged(); // another conflict is the current one

private:
    struct Row {
        EntityConflictType type;
        int conflict = -1; // -1: the header
    };
    void rebuild();
    void toggle(int header);
    void tellAll();

    std::vector<EntityConflict> _conflicts; // by type
    std::vector<Row> _rows;
    std::array<bool, int(EntityConflictType::Attachment) + 1> _isFolded{};
    QUuid _current;
};

} // namespace vardel
