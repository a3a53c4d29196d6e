#pragma once

#include <QObject>
#include <QtQml/qqmlregistration.h>

namespace vardel {

class Shell;

// What support asks about the program, its user and the computer.
class ProgramFacts : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString version READ version CONSTANT)
    Q_PROPERTY(QString system READ system CONSTANT)
    Q_PROPERTY(QString kernel READ kernel CONSTANT)
    Q_PROPERTY(QString computer READ computer CONSTANT)
    Q_PROPERTY(QString computerModel READ computerModel CONSTANT)
    Q_PROPERTY(QString installationId READ id CONSTANT)
    Q_PROPERTY(bool canSyncJobs READ canSyncJobs CONSTANT)
    Q_PROPERTY(bool canStartRemoteSupport READ canStartRemoteSupport CONSTANT)
    Q_PROPERTY(QString error MEMBER _error NOTIFY failed) // why it did not start
    Q_PROPERTY(int jobCount MEMBER _jobCount NOTIFY counted) // -1 until they are counted
    // With changes that the cloud lacks, of all companies on this device; -1 as well
    Q_PROPERTY(int unsentJobs MEMBER _unsentJobs NOTIFY counted)
public:
    explicit ProgramFacts(QObject *parent = nullptr);

    static QString version();
    static QString system();
    static QString kernel();
    static QString computer();
    static QString computerModel();
    static QString id();
    bool canSyncJobs() const;
    bool canStartRemoteSupport() const;
    Q_INVOKABLE void startRemoteSupport();

signals:
    void counted();
    void failed();

private:
    void count();

    Shell &_shell;
    int _jobCount = -1, _unsentJobs = -1;
    QString _error;
};

} // namespace vardel
