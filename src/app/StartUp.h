#pragma once

#include "app/CloudConfiguration.h"
#include "app/platform/Credentials.h"
#include "storage/Database.h"
#include "storage/Response.h"
#include "storage/Store.h"
#include "ui/start/StartPage.h"

#include <QCoroTask>
#include <QDeadlineTimer>
#include <QObject>
#include <QUuid>
#include <memory>

namespace vardel {

class CompanyWork;
class Shell;
struct Services;
struct UserState;

// The road from the first window to the home page: the local database, signing in with the cloud or without
// it, the user's records, the company. Whatever fails is said on the start page, with a way on.
class StartUp : public QObject
{
    Q_OBJECT
public:
    StartUp(
        Shell &shell, StartPage &page, CompanyWork &work, Credentials credentials,
        const CloudConfiguration &configuration);

    void begin();
    void signOut();
    void resetWanted(); // by the user
    void offerReset(int unsent); // the cloud has started anew; edits and files that it does not take

private:
    using User = std::shared_ptr<const UserState>;

    QCoro::Task<> openDatabase();
    QCoro::Task<> signInAutomatically();
    QCoro::Task<> waitForMark();
    QCoro::Task<bool> signIn(QString email, QString password, bool isQuiet);
    QCoro::Task<> enter(User user, bool askCloud);
    QCoro::Task<> resetData(Store store);
    QCoro::Task<> sendPasswordMail(QString email);

    QCoro::Task<> askCloud(StartPage::Problem::Answers more);
    QCoro::Task<> failCompany(QUuid id, User user, QString reason);

    void showSignIn();
    void openCompany(QUuid id, User user, bool askCloud);

    void explainNoCloud(StartPage::Problem::Answers more = {});
    void explainDatabase(const Database::Opened &opened);
    void explainSignIn(const Response<> &cloud, const Response<> &local, bool isKeyStoreMissing);
    void explainCompany(const QString &reason, QUuid storedCompany, bool isDamaged, User user);
    void goOn(); // the cloud is there
    void forgetTyped();

    Shell &_shell;
    Services &_services;
    StartPage &_page;
    CompanyWork &_work;
    Credentials _credentials;
    const CloudConfiguration &_configuration;
    QDeadlineTimer _markTime{0}; // until then the start page stays, with the mark of its cloud
    bool _isNewDatabase = false;
    bool _hasAskedReset = false;
    const char *_resetTitle = "Start_Reset";
    bool _isResetLate = false; // the user wants it, but opened a job meanwhile
    bool _waitsForCloud = false; // the start page says that there is none
    QString _email, _password; // as they were typed, until they have led to the home page
    bool _isAutomatic = false; // the choice on the page: "on" counts once its user is in
};

} // namespace vardel
