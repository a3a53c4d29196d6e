#pragma once

#include "ui/dropins/DropInList.h"

#include <QList>

namespace vardel {

// Saves a drop-in in one of the company's folders, under a name that the user gives. Folders that were made
// for it go again when the user changes his mind.
class SaveDropIn : public DropInList
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(QString name MEMBER name NOTIFY changed)
    Q_PROPERTY(QString folderName MEMBER folderName NOTIFY changed) // of a new one
    Q_PROPERTY(QString cancelText MEMBER cancelText CONSTANT) // empty: the usual one
    Q_PROPERTY(QString error MEMBER _error NOTIFY changed) // why it is not saved
    Q_PROPERTY(QString folderError MEMBER _folderError NOTIFY changed)
    Q_PROPERTY(bool canSave READ canSave NOTIFY changed)
    Q_PROPERTY(bool canAddFolder READ canAddFolder NOTIFY changed)
    Q_PROPERTY(bool isBusy MEMBER _isBusy NOTIFY changed)
public:
    SaveDropIn(const Store &store, const AppSettings &settings, Toasts &toasts, DropinEntity dropIn);

    QString name, folderName, cancelText;
    const std::shared_ptr<const DropinEntity> dropIn;
    QUuid savedId() const { return _savedId; } // null: not saved

    bool canSave() const;
    bool canAddFolder() const;
    Q_INVOKABLE void addFolder(); // and opens it
    Q_INVOKABLE void save(bool replaces = false); // replaces: the one of that name in the folder
    Q_INVOKABLE void discard(); // the new folders

signals:
    void folderAdded();
    void replaceWanted(); // to be confirmed
    void saved();

private:
    void choose(std::shared_ptr<const DropinEntity> dropIn) override; // gives its name
    const DropInRow *findRow(const QString &name, bool isFolder) const;
    void setBusy(bool isBusy);

    QList<QUuid> _newFolders;
    QString _error, _folderError;
    QUuid _savedId;
    bool _isBusy = false;
};

} // namespace vardel
