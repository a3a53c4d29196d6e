#pragma once

#include <QAbstractListModel>
#include <QtQml/qqmlregistration.h>
#include <algorithm>
#include <vector>

namespace vardel {

// Things with a picture and a name, of which the user picks some in a dialog.
class Picker : public QAbstractListModel
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(QString title MEMBER title CONSTANT)
    Q_PROPERTY(QString message MEMBER message CONSTANT)
    Q_PROPERTY(QString confirmText MEMBER confirmText CONSTANT)
    Q_PROPERTY(int count READ count CONSTANT)
    Q_PROPERTY(int pickedCount READ pickedCount NOTIFY pickedChanged)
    Q_PROPERTY(bool isConfirmed MEMBER isConfirmed NOTIFY pickedChanged)
public:
    enum Role { Id = Qt::UserRole, Name, Thumbnail, Current, Marks, Picked };
    static QHash<int, QByteArray> roles();

    int count() const { return int(_isPicked.size()); }
    int pickedCount() const { return int(std::ranges::count(_isPicked, true)); }
    Q_INVOKABLE void toggle(int row);
    Q_INVOKABLE void toggleAll(); // clears if any is picked
    Q_INVOKABLE void pickOnly(int row); // none if there is no such row

    int rowCount(const QModelIndex & = {}) const override { return count(); }
    QHash<int, QByteArray> roleNames() const override { return roles(); }

    QString title, message, confirmText; // of the dialog
    bool isConfirmed = false; // it was not cancelled

signals:
    void pickedChanged();

protected:
    Picker(int count, bool arePicked)
        : _isPicked(std::size_t(count), arePicked)
    {
    }
    bool isPicked(int row) const { return _isPicked.at(std::size_t(row)); }
    template <class T> std::vector<T> pickedOf(const std::vector<T> &all) const
    {
        std::vector<T> picked;
        for (std::size_t row = 0; row < all.size(); ++row)
            if (_isPicked[row])
                picked.push_back(all[row]);
        return picked;
    }

private:
    std::vector<bool> _isPicked;
};

} // namespace vardel
