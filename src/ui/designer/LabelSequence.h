#pragma once

#include "ui/designer/CommandInput.h"

#include <QPointer>

namespace vardel {

class DrawingContext;

// The numbered labels that the running command sets: a prefix, the next number and the total.
class LabelSequence : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool isCounting READ isCounting NOTIFY isCountingChanged)
public:
    using QObject::QObject;

    bool isCounting() const { return !_uncounted.isEmpty(); }
    Q_INVOKABLE void begin(vardel::CommandInput *input); // shows what is stored
    Q_INVOKABLE bool isValid(const QString &current, const QString &total) const;
    Q_INVOKABLE void store(const QString &prefix, const QString &current, const QString &total);
    // One label for each piece on the page shown and on the others of its name
    Q_INVOKABLE void countPieces();

signals:
    void filled(const QString &prefix, int current, int total);
    void counted(const QString &pageName, int total);
    void isCountingChanged();

private:
    void count(DrawingContext *page);
    void end();

    QPointer<CommandInput> _input;
    QMetaObject::Connection _checks;
    QString _pageName;
    QList<QUuid> _uncounted; // pages whose check goes on
    int _total = 0;
};

} // namespace vardel
