#pragma once

#include "ui/dropins/DropInList.h"

namespace vardel {

class SessionContext;

// Lets the user pick a stored drop-in. Folder, search and choice stay for the next time.
class DropInPalette : public DropInList
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
    Q_PROPERTY(QString chosenName READ chosenName NOTIFY changed) // empty: none
public:
    DropInPalette(std::shared_ptr<SessionContext> session, Toasts &toasts);

    void open(); // reads again what it shows
    QUuid accepted() const { return _accepted; } // since it was opened; null: none

    QString chosenName() const;
    Q_INVOKABLE void search(const QString &text);
    Q_INVOKABLE void star(int row, QPointF at); // or no longer
    Q_INVOKABLE void rename(const QString &id, const QString &name);
    Q_INVOKABLE void remove(const QString &id, const QString &name);
    Q_INVOKABLE void accept();

private:
    void choose(std::shared_ptr<const DropinEntity> dropIn) override;

    const std::shared_ptr<SessionContext> _session;
    QUuid _accepted;
};

} // namespace vardel
