#pragma once

#include "ui/designer/PictureList.h"

#include <vector>

namespace vardel {

// Pictures of which the user picks some, mostly in a dialog.
class PicturePicker : public PictureList
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("each kind has its own")
    Q_PROPERTY(QString title MEMBER title CONSTANT)
    Q_PROPERTY(QString message MEMBER message CONSTANT)
    Q_PROPERTY(QString confirmText MEMBER confirmText CONSTANT)
    Q_PROPERTY(int count READ count NOTIFY pickedChanged)
    Q_PROPERTY(int pickedCount READ pickedCount NOTIFY pickedChanged)
    Q_PROPERTY(bool isConfirmed MEMBER isConfirmed NOTIFY pickedChanged)
public:
    int count() const { return rowCount(); }
    int pickedCount() const { return int(_picked.size()); }
    const std::vector<int> &pickedRows() const { return _picked; } // in the order in which they were picked
    Q_INVOKABLE void toggle(int row);
    Q_INVOKABLE void toggleAll(); // clears if any is picked
    Q_INVOKABLE void pickOnly(int row); // none if there is no such row

    QVariant data(const QModelIndex &index, int role) const override;

    QString title, message, confirmText; // of the dialog
    bool isConfirmed = false; // it was not cancelled

signals:
    void pickedChanged();

protected:
    virtual QVariant valueOf(int row, int role) const = 0; // all but Chosen
    void pickRows(std::vector<int> rows);
    std::vector<int> allRows() const;

private:
    std::vector<int> _picked;
};

} // namespace vardel
