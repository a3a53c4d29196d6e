// What waits for the user on the home page: a job made of files that he opened, and news of the program
#include "core/Logger.h"
#include "core/TextOf.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/Bootstrap.h"
#include "storage/UserState.h"
#include "ui/Shell.h"
#include "ui/home/HomePage.h"

#include <QCoreApplication>
#include <QPointer>

namespace vardel {

using namespace std::chrono_literals;

// One thing after the other, and none over a dialog or a job
void HomePage::goOn()
{
    if (!_isFree || !isShown() || _isOpening || _isImporting || _isGreeting)
        return;
    if (const auto job = std::exchange(_newJob, {})) {
        if (_services.store.user->access.canUpdate(*job)) // its name and so on are still to be told
            _services.settings.designer.set("uxJobProperties", true);
        return enterJob(job->id, job->name);
    }
    if (_greetings.isEmpty() || _shell.isQuitting())
        return;
    const QString next = _greetings.takeFirst();
    const bool isWelcome = next == kWelcome;
    const bool isWanted = isWelcome ? !_services.settings.general.get<bool>("ShowNotWelcomeMessage")
                                    : _shell.isCloudConnected()
            && !bootstrap::availableReleases(_services.store, QCoreApplication::applicationVersion()).empty();
    if (isWanted) {
        logEvent("App.Action", {{"Show", next}});
        return start("greet", [this, next] { return greet(next); });
    }
    if (isWelcome)
        _toasts.show(
            {Toasts::Information, textOf("HomeEarlyAdoptersReminderTitle"),
             textOf("HomeEarlyAdoptersReminderMessage")},
            8s);
    goOn();
}

QCoro::Task<> HomePage::greet(QString dialog)
{
    const QPointer self(this);
    _isGreeting = true;
    const bool isShown = co_await _shell.dialogs.show(dialog);
    if (!self)
        co_return;
    _isGreeting = false;
    if (!isShown) // the user went to a job before
        _greetings.prepend(dialog);
    goOn();
}

} // namespace vardel
