#pragma once

#include "session/CommandRow.h"

#include <QObject>
#include <QtQml/qqmlregistration.h>
#include <memory>

namespace vardel {

class DesignCommand;
class SessionContext;

// An input in the command bar. It works on the running command, whichever of its type that is.
class CommandInput : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the command bar has them")
    Q_PROPERTY(QString name READ name CONSTANT)
    Q_PROPERTY(QString kind READ kind CONSTANT)
    Q_PROPERTY(QString icon READ icon CONSTANT)
    Q_PROPERTY(QString caption READ caption CONSTANT)
    Q_PROPERTY(QStringList choices READ choices CONSTANT)
    Q_PROPERTY(int index READ index NOTIFY changed)
    Q_PROPERTY(bool isNext READ isNext NOTIFY changed) // what the command waits for
public:
    CommandInput(
        const CommandRow &command, const CommandInputRow &row, SessionContext &session, QObject *parent);

    QString name() const { return _row.setting; }
    QString kind() const { return _row.kind == CommandInputRow::Choice ? "choice" : "button"; }
    QString icon() const { return _row.icon; }
    QString caption() const;
    QStringList choices() const;
    int index() const;
    bool isNext() const;
    Q_INVOKABLE void choose(int index);

signals:
    void changed();

private:
    std::shared_ptr<DesignCommand> command() const;

    const CommandRow &_command;
    const CommandInputRow &_row;
    SessionContext &_session;
};

} // namespace vardel
