#pragma once

#include "storage/JobSummary.h"
#include "storage/Response.h"
#include "ui/Dialogs.h"

#include <QDateTime>
#include <QObject>
#include <QTimer>
#include <QUuid>
#include <QVariantMap>
#include <QtQml/qqmlregistration.h>
#include <memory>

class QJSEngine;
class QQmlEngine;

namespace vardel {

struct ExportOptions;
class PhotoSync;
struct Services;
class SessionContext;
struct UserState;

// What every page knows of the program around it, and the way from page to page. There is one, made before
// the first window.
class Shell : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    // "start", "home", "templating", "nesting" or "photos"
    Q_PROPERTY(QString page READ page NOTIFY pageChanged)
    Q_PROPERTY(QString jobId READ jobId NOTIFY pageChanged) // of the open job
    Q_PROPERTY(bool isDark READ isDark NOTIFY themeChanged)
    Q_PROPERTY(QString userName READ userName NOTIFY userChanged)
    Q_PROPERTY(QString companyName READ companyName NOTIFY userChanged)
    Q_PROPERTY(bool canSync READ canSync NOTIFY userChanged) // the jobs
    Q_PROPERTY(QString cloudName MEMBER cloudName CONSTANT) // which one the program talks to
    Q_PROPERTY(bool isCloudConnected READ isCloudConnected NOTIFY cloudChanged)
    Q_PROPERTY(QDateTime lastSync READ lastSync NOTIFY syncChanged) // of the company's jobs; invalid: never
    Q_PROPERTY(bool isSyncing READ isSyncing NOTIFY syncChanged)
    Q_PROPERTY(bool isSyncingPhotos READ isSyncingPhotos NOTIFY syncChanged)
    Q_PROPERTY(double syncProgress READ syncProgress NOTIFY syncChanged) // 0 to 1

public:
    explicit Shell(Services &services);
    ~Shell() override;
    static Shell *instance(); // null while there is none
    static Shell *create(QQmlEngine *, QJSEngine *); // hands it to QML

    QString cloudName;
    QString remoteSupport; // the program that lets support see this screen; empty: none
    QVariantMap supportEmails; // where they are not the usual ones
    QString labelText; // in the code on labels; empty: the usual one
    Services &services; // its store is replaced whole when user or company change: copy it for a worker
    Dialogs dialogs{nullptr};
    JobFilter listedJobs; // by search and filter of the job list: without any, older ones are fetched
    // Of the open job. The designer that opened it leaves it here for the next one.
    std::shared_ptr<SessionContext> session;
    const std::unique_ptr<PhotoSync> photoSync;

    QString page() const { return _page; }
    QString jobId() const { return _jobId; }
    bool isDark() const;
    QString userName() const;
    QString companyName() const;
    bool canSync() const;
    ExportOptions exportOptions() const;
    Q_INVOKABLE QString supportEmail(const QString &about) const; // "Training", "Service" or "Tech"
    QString fileForCloud; // that has to name the cloud; empty: it is known
    bool checkConfigured(); // tells the user when it isn't known
    bool isCloudConnected() const { return _isCloudConnected; }
    QString whyNotSynced(const Response<> &failure) const; // in words for the user
    QDateTime lastSync() const { return _lastSync; }
    bool isSyncing() const { return _isSyncing; }
    bool isSyncingPhotos() const;
    double syncProgress() const { return _syncProgress; }

    void showStart();
    Q_INVOKABLE void showHome();
    Q_INVOKABLE void openJob(const QString &id);
    void showDesigner(const QString &page); // the open job in another one
    // With the open job stored: the home page sends it before the program ends, unless the user works on.
    void sendAndQuit();
    bool isQuitting() const { return _quitting.isActive(); }
    // The window wants to close. Not yet while a dialog holds what is not stored: the user is asked. Nor
    // while a job is open: its designer stores it, asks if need be, and quits.
    Q_INVOKABLE bool mayClose();

    void setUser(std::shared_ptr<const UserState> user); // null: nobody is signed in
    void setCloudConnected(bool isConnected);
    void setLastSync(const QDateTime &time);
    void setSyncing(bool isSyncing, double progress = 0);

    // Opens a dialog of the program itself over any page: "SettingsDialog", "HelpDialog" ... The page is that
    // of the dialog.
    Q_INVOKABLE void showDialog(const QString &type, const QString &page = {});

    // Files that the user opened with the program and that no page has imported yet: pages, jobs and DXF
    // drawings. Of other kinds he is told, once there is a page that shows it.
    void openFiles(const QStringList &files);
    bool hasFiles() const { return !_files.isEmpty(); }
    QStringList takeFiles() { return std::exchange(_files, {}); }
    void tellUnknownFiles();

signals:
    void pageChanged();
    void themeChanged();
    void userChanged(); // user, company or rights
    void cloudChanged();
    void syncChanged();
    void jobsChanged(); // a synchronisation of the jobs has ended
    void noticesChanged(); // the system's record was fetched anew, with the notices to users
    void filesOpened(); // takeFiles() has some
    void warned(const QString &title, const QString &message, bool stays = false); // for the page's toasts
    void informed(const QString &title, const QString &message); // for those of a designer
    void leaving(); // the open job is to be closed, then the program
    void closing(); // the window closes
    void suspending(); // the computer goes to sleep: store what is open, now
    void resuming();
    void enteringBackground(); // the window is minimised
    void leavingBackground();

    // What pages ask of the program. QML calls these like functions.
    void sync();
    void syncDropins();
    void sendEvents();
    void resync();
    void resetData(); // from the home page, where no job is open
    void activateCompany(const QUuid &id);
    void signOut();
    void quit();
    void screenNeeded(bool isNeeded); // it must not turn dark, though nobody touches anything

private:
    void show(const QString &page, const QString &jobId = {});
    QCoro::Task<> askToClose();

    QString _page = "start", _jobId;
    QStringList _files, _unknownFiles;
    QDateTime _lastSync;
    QTimer _quitting; // runs while the job is sent that was open when the window was closed
    bool _isStartedAgain = false; // since then: the user works on
    double _syncProgress = 0;
    bool _isCloudConnected = false, _isSyncing = false;
};

} // namespace vardel
