#pragma once

#include "core/Units.h"
#include "session/CommandFactory.h"
#include "session/Designer.h"
#include "session/SessionEvents.h"
#include "session/TaskQueue.h"
#include "storage/Response.h"
#include "storage/Store.h"

#include <memory>

namespace vardel {

class AppSettings;
class JobContext;
class JobEntity;
struct LoadedJob;
struct SessionServices;
class UserSettings;

// The runtime of one open job, on the thread that opened it. The page, dialog or worker that uses it holds
// it.
class SessionContext : public std::enable_shared_from_this<SessionContext>
{
public:
    // Reads a job on any thread, as it stands in the sessions that have it open.
    static Response<LoadedJob> loadJob(const Store &store, QUuid id);
    static std::shared_ptr<SessionContext> open(
        const SessionServices &services, LoadedJob job, bool isMemoryOnly = false);
    static std::shared_ptr<SessionContext> openNewJob(const SessionServices &services); // not stored yet

    explicit SessionContext(const SessionServices &services); // without a job
    ~SessionContext();

    // Once all is stored. What could not be stored before is tried again; what fails then is still in the
    // session, which nothing holds meanwhile.
    static QCoro::Task<Response<>> whenSaved(std::weak_ptr<SessionContext> session);
    // Ends unfinished work and stops the thread until all is stored: only for the end of the program.
    Response<> close();

    void attach(Designer *designer); // the page that shows the session; null when the user leaves the job
    bool isLeft() const { return _isLeft; } // work may go on, but another session may have the job open now
    Designer &designer() const { return *_designer; }
    bool isHeadless() const { return _designer == &Designer::headless(); }
    // While pieces are laid out or labels made: the page shows it, and what would lead elsewhere waits.
    void setBusy(bool isBusy);
    bool isBusy() const { return _busy > 0; }
    Units units() const; // follows the settings
    bool isSaved() const; // false: something of the job could not be stored

    const Store store;
    AppSettings &settings;
    UserSettings &userSettings;
    SessionEvents events;
    TaskQueue work{std::chrono::seconds(5)};
    std::unique_ptr<JobContext> job;
    CommandFactory commands;

private:
    Designer *_designer = &Designer::headless();
    bool _isLeft = false;
    int _busy = 0; // commands
};

} // namespace vardel
