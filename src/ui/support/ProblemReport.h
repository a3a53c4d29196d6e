#pragma once

#include "ui/support/AttachedFiles.h"

#include <QCoro/QCoroTask>
#include <QVariantMap>

namespace vardel {

class Shell;

// What the user tells support of a problem. It is kept until the cloud has it, with the logs, the settings,
// the open job and what he attaches.
class ProblemReport : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    // What the user chooses from, by their texts; the first ones are empty
    Q_PROPERTY(QStringList types READ types CONSTANT)
    Q_PROPERTY(QStringList severities READ severities CONSTANT)
    Q_PROPERTY(QStringList workarounds READ workarounds CONSTANT)
    Q_PROPERTY(QStringList frequencies READ frequencies CONSTANT)
    Q_PROPERTY(vardel::AttachedFiles *files READ files CONSTANT)
    Q_PROPERTY(bool isSending MEMBER _isSending NOTIFY changed)
    Q_PROPERTY(QString error MEMBER _error NOTIFY changed) // why there is no report yet
public:
    explicit ProblemReport(QObject *parent = nullptr);

    QStringList types() const;
    QStringList severities() const;
    QStringList workarounds() const;
    QStringList frequencies() const;
    AttachedFiles *files() { return &_files; }

    // Keys: summary, type, severity, workaround and frequency as places in their lists, steps, actual,
    // expected
    Q_INVOKABLE void send(const QVariantMap &values);

signals:
    void changed();
    void sent(); // or will be, as soon as there is a cloud

private:
    QCoro::Task<> store(QVariantMap values);

    Shell &_shell;
    AttachedFiles _files;
    bool _isSending = false;
    QString _error;
};

} // namespace vardel
