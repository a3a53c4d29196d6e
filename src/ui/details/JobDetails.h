#pragma once

#include "ui/details/DetailsForm.h"

namespace vardel {

// What the dialog of the job details shows and changes: the forms of the details and what the job itself has
// beside its pages. Nothing is stored before the user saves.
class JobDetails : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(JobDetailsModel)
    QML_UNCREATABLE("made for one dialog")
    Q_PROPERTY(QString title MEMBER title CONSTANT) // of the job
    Q_PROPERTY(QString name MEMBER _name NOTIFY jobChanged)
    Q_PROPERTY(QString reference MEMBER _reference NOTIFY jobChanged)
    Q_PROPERTY(QString description MEMBER _description NOTIFY jobChanged)
    Q_PROPERTY(QString notes MEMBER _notes NOTIFY jobChanged)
    Q_PROPERTY(vardel::DetailsForm *account READ account CONSTANT)
    Q_PROPERTY(vardel::DetailsForm *info READ info CONSTANT)
    Q_PROPERTY(vardel::DetailsForm *customer READ customer CONSTANT)
    Q_PROPERTY(vardel::DetailsForm *checklist READ checklist CONSTANT)
    Q_PROPERTY(QList<QObject *> entries READ entries CONSTANT) // materials, cutouts and tearouts
    Q_PROPERTY(bool isNamed MEMBER _isNamed NOTIFY checked) // by name or reference, when last checked
    Q_PROPERTY(QList<int> mistakes MEMBER _mistakes NOTIFY checked) // tabs that hold some
    Q_PROPERTY(QString error MEMBER _error NOTIFY checked) // why it was not stored
public:
    // `host` names the open job, which has details
    explicit JobDetails(const DetailsHost &host, const QString &title = {});

    const QString title;
    DetailsForm *account() { return &_account; }
    DetailsForm *info() { return &_info; }
    DetailsForm *customer() { return &_customer; }
    DetailsForm *checklist() { return &_checklist; }
    QList<QObject *> entries() { return {&_materials, &_cutouts, &_tearouts}; }

    Q_INVOKABLE bool isChanged() const; // by the user, since it was stored
    Q_INVOKABLE void checkName();
    Q_INVOKABLE bool check(); // everything
    Q_INVOKABLE bool save(); // also with mistakes
    Q_INVOKABLE void reset(); // all but what the job itself has

signals:
    void jobChanged();
    void checked();

private:
    const DetailsHost _host;
    DetailsForm _account, _info, _customer, _checklist;
    DetailsEntries _materials, _cutouts, _tearouts;
    QString _name, _reference, _description, _notes, _error;
    bool _isNamed = true;
    QList<int> _mistakes;
};

} // namespace vardel
