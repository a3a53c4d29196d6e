#pragma once

#include "session/CommandRow.h"

#include <QObject>
#include <QUuid>
#include <QVariantList>
#include <QtQml/qqmlregistration.h>
#include <memory>

namespace vardel {

class DesignCommand;
class SessionContext;

// An input in the command bar. It works on the running command, whichever of its type that is. It shows what
// is stored and writes only what the user changes.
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
    Q_PROPERTY(int highest READ highest CONSTANT)
    Q_PROPERTY(int index READ index NOTIFY changed) // of the choice
    Q_PROPERTY(bool isVisible READ isVisible NOTIFY changed) // in the present mode
    Q_PROPERTY(bool isNext READ isNext NOTIFY changed) // what the command waits for
    Q_PROPERTY(QVariant value READ value NOTIFY changed) // lengths in centimetres, angles in degrees
    Q_PROPERTY(QString text READ text NOTIFY changed)
    Q_PROPERTY(bool hasFavorites READ hasFavorites CONSTANT)
    Q_PROPERTY(QVariantList favorites READ favorites NOTIFY changed)
public:
    CommandInput(
        const CommandRow &command, const CommandInputRow &row, SessionContext &session, QObject *parent);

    QString name() const { return _row.setting; }
    QString kind() const;
    QString icon() const { return _row.icon; }
    QString caption() const;
    QStringList choices() const;
    int highest() const { return _row.most; }
    bool isVisible() const;
    bool isNext() const;
    int index() const;
    QVariant value() const;
    QString text() const;
    bool hasFavorites() const
    {
        return _row.kind == CommandInputRow::Length || _row.kind == CommandInputRow::Text;
    }
    QVariantList favorites() const;
    // None once another command has taken over and the field is about to go.
    std::shared_ptr<DesignCommand> command() const;

    Q_INVOKABLE void choose(int index);
    Q_INVOKABLE void change(const QVariant &value);
    Q_INVOKABLE void trigger(); // a button, or the drop-in to choose
    Q_INVOKABLE void star(const QVariant &value); // makes it a favourite
    Q_INVOKABLE void unstar(int index);

signals:
    void changed();

private:
    bool isSequence() const; // the prefix stands for the whole of a numbered sequence
    void readDropIn(); // for its name

    const CommandRow &_command;
    const CommandInputRow &_row;
    SessionContext &_session;
    QUuid _dropIn; // the one whose name is known, or on its way
    QString _dropInName;
    std::weak_ptr<const DesignCommand> _named; // for which it was read
};

} // namespace vardel
