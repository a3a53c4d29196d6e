#pragma once

#include "model/entities/JobEntity.h"
#include "ui/home/JobDialog.h"
#include "ui/home/JobFilters.h"
#include "ui/home/JobListModel.h"
#include "ui/home/conflicts/ConflictDialog.h"
#include "ui/kit/Toasts.h"

#include <QCoroTask>
#include <QTimer>
#include <QVariantList>
#include <optional>

namespace vardel {

class Shell;
struct Services;

// The page between signing in and a job: the jobs of the active company, new ones and the way into them.
class HomePage : public QObject
{
    Q_OBJECT
    QML_NAMED_ELEMENT(HomePageModel)
    Q_PROPERTY(vardel::JobListModel *jobs READ jobs CONSTANT)
    Q_PROPERTY(vardel::JobFilters *filters READ filters CONSTANT)
    Q_PROPERTY(vardel::JobDialog *dialog READ dialog CONSTANT)
    Q_PROPERTY(vardel::ConflictDialog *conflicts READ conflicts CONSTANT)
    Q_PROPERTY(vardel::Toasts *toasts READ toasts CONSTANT)
    Q_PROPERTY(bool canTemplate READ canTemplate NOTIFY companyChanged)
    Q_PROPERTY(bool canExport READ canExport NOTIFY companyChanged)
    // What may be done with the job whose menu is open: "edit", "duplicate", "delete"
    Q_PROPERTY(QStringList rights MEMBER _rights NOTIFY rightsChanged)
    Q_PROPERTY(QVariantList companies READ companies NOTIFY companyChanged) // maps of id and name
    Q_PROPERTY(int companyIndex READ companyIndex NOTIFY companyChanged) // the active one, or -1
    Q_PROPERTY(bool isFree MEMBER _isFree NOTIFY freeChanged) // shown, without a dialog or menu over it
public:
    explicit HomePage(QObject *parent = nullptr);

    JobListModel *jobs() { return &_jobs; }
    JobFilters *filters() { return &_filters; }
    JobDialog *dialog() { return &_dialog; }
    ConflictDialog *conflicts() { return &_conflicts; }
    Toasts *toasts() { return &_toasts; }
    bool canTemplate() const;
    bool canExport() const;
    QVariantList companies() const;
    int companyIndex() const;

    Q_INVOKABLE void chooseCompany(int index);
    Q_INVOKABLE void createJob(const QString &from); // "Show": the bar, "File": the menu
    Q_INVOKABLE void synchronizeAll();
    Q_INVOKABLE void synchronizeFromMenu(const QString &entry); // "All", "Jobs" or "DropIns"
    Q_INVOKABLE void openJob(const QString &id);

    Q_INVOKABLE void askRights(const QString &id); // of a job
    Q_INVOKABLE void deleteJob(const QString &id); // after a question
    Q_INVOKABLE void exportJob(const QString &id);
    Q_INVOKABLE void editFilters();
    Q_INVOKABLE void showAllJobs();
    Q_INVOKABLE void showMyJobs();

    Q_INVOKABLE void importJobs();
    Q_INVOKABLE void importDropIn();

    // They have come by copying or importing. Where search or filter hides them, the user is told.
    void showNewJobs(std::vector<JobEntity> jobs);

signals:
    void companyChanged();
    void freeChanged();
    void rightsChanged();

private:
    static constexpr const char *kUpdate = "UpdateDialog", *kWelcome = "WelcomeMessage";

    bool isShown() const;
    void arrive();
    bool refresh(); // true when another company is shown now
    void reload();
    void synchronize();
    void onCloudChanged();
    void prepareJob(QUuid id, const QString &name); // then enters it
    void enterJob(QUuid id, const QString &name);
    bool mayImportJobs(); // else the user is told
    void importOpenedFiles();
    void importFiles(const QStringList &files);
    QCoro::Task<> importWaitingFiles();
    void goOn();
    QCoro::Task<> greet(QString dialog);

    Shell &_shell;
    Services &_services;
    JobListModel _jobs;
    JobFilters _filters;
    JobDialog _dialog;
    ConflictDialog _conflicts;
    Toasts _toasts;
    QTimer _autoSync{this};
    QUuid _companyId; // whose jobs are listed
    QStringList _rights;
    QUuid _rightsOf; // the job whose rights are wanted
    bool _isHere = false;
    bool _isOpening = false; // a job: taps on others do nothing
    bool _isFree = false;
    QStringList _files; // to be imported after those that are
    bool _isImporting = false;
    std::optional<JobEntity> _newJob; // made of such files, to be opened
    QStringList _greetings{kUpdate, kWelcome}; // dialogs that may be due after signing in
    bool _isGreeting = false; // one is open
};

} // namespace vardel
