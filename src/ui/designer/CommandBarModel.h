#pragma once

#include "session/CommandRow.h"
#include "ui/designer/CommandInput.h"

#include <QList>

namespace vardel {

// The running command, as the command bar shows it.
class CommandBarModel : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
    Q_PROPERTY(bool isRunning READ isRunning NOTIFY changed)
    Q_PROPERTY(QString name MEMBER _name NOTIFY changed)
    Q_PROPERTY(QString icon MEMBER _icon NOTIFY changed)
    Q_PROPERTY(QString hint MEMBER _hint NOTIFY changed)
    Q_PROPERTY(QString longestHint MEMBER _longestHint NOTIFY changed) // of all that this command gives
    Q_PROPERTY(QString steps MEMBER _steps NOTIFY changed) // "Step 1 of 2"; empty when there is one
    Q_PROPERTY(bool canBeDone MEMBER _canBeDone NOTIFY changed)
    Q_PROPERTY(QString end READ end NOTIFY changed) // the button that ends it; empty: it has none
    Q_PROPERTY(QList<QObject *> inputs READ inputs NOTIFY inputsChanged)
public:
    using QObject::QObject;

    void setSession(const std::shared_ptr<SessionContext> &session);
    void update(); // after a command started and after each hint

    bool isRunning() const { return _isRunning; }
    QList<QObject *> inputs() const { return _inputs; }
    QString end() const;
    Q_INVOKABLE void done();
    Q_INVOKABLE void cancel(); // unless it rests on its page

signals:
    void changed();
    void inputsChanged();

private:
    void showInputsOf(const CommandRow *row);
    void refreshInputs();

    std::shared_ptr<SessionContext> _session;
    const CommandRow *_row = nullptr; // whose inputs are shown
    QString _name, _icon, _hint, _longestHint, _steps;
    QList<QObject *> _inputs;
    bool _isRunning = false, _canBeDone = false;
    CommandEnd _end = CommandEnd::Cancel;
};

} // namespace vardel
