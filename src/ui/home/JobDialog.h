#pragma once

#include <QCoroTask>
#include <QObject>
#include <QUuid>
#include <QVariantMap>
#include <QtQml/qqmlregistration.h>
#include <memory>

namespace vardel {

class HeldJob;
class JobEntity;
struct Services;
class SessionContext;

// What is told of a job when it is made, copied or edited. Nothing is stored before the user confirms.
class JobDialog : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(JobDialogModel)
    QML_UNCREATABLE("Pages have one")
    Q_PROPERTY(Purpose purpose MEMBER _purpose NOTIFY opened)
    Q_PROPERTY(QVariantMap job MEMBER _job NOTIFY opened) // what the fields begin with
    // Choices, as maps of id and name
    Q_PROPERTY(QVariantList statuses READ statuses NOTIFY opened)
    Q_PROPERTY(QVariantList locations READ locations NOTIFY opened)
    Q_PROPERTY(QVariantList companies MEMBER _companies NOTIFY opened) // each with its edge styles as "sets"
    Q_PROPERTY(int company READ company NOTIFY opened) // whose edge styles the job has; -1: nobody's
    Q_PROPERTY(bool isSaving MEMBER _isSaving NOTIFY stateChanged)
    Q_PROPERTY(QString error MEMBER _error NOTIFY stateChanged) // why it was not stored
public:
    enum Purpose { Create, Duplicate, Edit, EditOpen };
    Q_ENUM(Purpose)

    explicit JobDialog(Services &services);

    void create(int number = 1); // of the new job in the company
    Q_INVOKABLE void duplicate(const QString &id);
    Q_INVOKABLE void edit(const QString &id);
    void edit(const std::shared_ptr<SessionContext> &session); // its job; the edge styles stay
    // The same keys as in `job`; a choice that is missing stays as it was.
    Q_INVOKABLE void save(const QVariantMap &values);

    QVariantList statuses() const;
    QVariantList locations() const;
    int company() const;

signals:
    void opened();
    void stateChanged();
    void stored(); // the dialog closes
    void closed();
    void created(const vardel::JobEntity &job);
    void duplicated(const vardel::JobEntity &copy, int missingPhotos);
    void changed();
    void notOpened(const QUuid &id, const QString &reason); // null: of a new job

private:
    void read(const QString &id, Purpose purpose);
    QCoro::Task<> show(JobEntity job, Purpose purpose);
    QUuid locationOf(const JobEntity &job) const;
    void setState(bool isSaving, const QString &error);

    Services &_services;
    Purpose _purpose = Create;
    QVariantMap _job;
    QVariantList _companies;
    bool _isOpen = false;
    // So that saving replaces nothing that came from the cloud meanwhile
    std::shared_ptr<const HeldJob> _held;
    std::shared_ptr<SessionContext> _session; // of the open job
    bool _isSaving = false;
    QString _error;
};

} // namespace vardel
