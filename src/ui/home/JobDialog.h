#pragma once

#include <QObject>
#include <QUuid>
#include <QVariantMap>
#include <QtQml/qqmlregistration.h>
#include <memory>

namespace vardel {

class HeldJob;
class JobEntity;
struct Services;

// What is told of a job when it is made or edited. Nothing is stored before the user confirms.
class JobDialog : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(JobDialogModel)
    QML_UNCREATABLE("Pages have one")
    Q_PROPERTY(QVariantMap job MEMBER _job NOTIFY opened) // what the fields begin with
    Q_PROPERTY(bool isNew READ isNew NOTIFY opened)
    Q_PROPERTY(QString companyName READ companyName NOTIFY opened)
    // Choices, as maps of id and name
    Q_PROPERTY(QVariantList statuses READ statuses NOTIFY opened)
    Q_PROPERTY(QVariantList locations READ locations NOTIFY opened)
    Q_PROPERTY(QVariantList edgeStyleSets READ edgeStyleSets NOTIFY opened)
    Q_PROPERTY(bool isSaving MEMBER _isSaving NOTIFY stateChanged)
    Q_PROPERTY(QString error MEMBER _error NOTIFY stateChanged) // why it was not stored
public:
    explicit JobDialog(Services &services);

    void create(int number = 1); // of the new job in the company
    Q_INVOKABLE void edit(const QString &id);
    // The same keys as in `job`; a choice that is missing stays as it was.
    Q_INVOKABLE void save(const QVariantMap &values);
    Q_INVOKABLE void leave() { _held.reset(); } // the dialog is closed

    bool isNew() const { return !_job.contains("id"); }
    QString companyName() const;
    QVariantList statuses() const;
    QVariantList locations() const;
    QVariantList edgeStyleSets() const;

signals:
    void opened();
    void stateChanged();
    void closed(); // it is stored
    void created(const QUuid &id, const QString &name);
    void changed();
    void notOpened(const QString &reason);

private:
    void open(const JobEntity &job);
    QUuid locationOf(const JobEntity &job) const;
    void setState(bool isSaving, const QString &error);

    Services &_services;
    QVariantMap _job;
    std::shared_ptr<const HeldJob>
        _held; // so that saving replaces nothing that came from the cloud meanwhile
    bool _isSaving = false;
    QString _error;
};

} // namespace vardel
