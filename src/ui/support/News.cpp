/*
 * Presents the notices and the release on offer from the bootstrap data in the store, and carries
 * out the user's decision about that release. The release is kept from one refresh to the next,
 * while notices are read from the store on each call. refresh runs at the start and when the shell
 * reports new notices or another user, and its changed makes QML read both again.
 */
#include "ui/support/News.h"

#include "cloud/EventUpload.h"
#include "core/JsonText.h"
#include "core/Logger.h"
#include "session/Services.h"
#include "session/Worker.h"
#include "session/settings/AppSettings.h"
#include "storage/Bootstrap.h"
#include "storage/Events.h"
#include "ui/Shell.h"

#include <QCoreApplication>
#include <QDesktopServices>
#include <QPointer>
#include <QUrl>
#include <nlohmann/json.hpp>

namespace vardel {

News::News(QObject *parent)
    : QObject(parent)
    , _shell(*Shell::instance())
{
    connect(&_shell, &Shell::noticesChanged, this, &News::refresh);
    connect(&_shell, &Shell::userChanged, this, &News::refresh);
    refresh();
}

void News::refresh()
{
    const auto releases
        = bootstrap::availableReleases(_shell.services.store, QCoreApplication::applicationVersion());
    // Only the first release is offered. An empty list clears the earlier one, so hasRelease turns
    // false.
    _release = releases.empty() ? std::nullopt : std::optional(releases.front());
    emit changed();
}

QVariantList News::notices() const
{
    QVariantList list;
    for (const SystemBootstrap::Notice &notice : bootstrap::currentNotices(_shell.services.store))
        list << QVariantMap{
            {"type", notice.type},
            {"title", notice.title},
            {"text", notice.description},
            {"time", timeOf(notice.updatedAt)}};
    return list;
}

QVariantMap News::release() const
{
    if (!_release)
        return {};
    return {
        {"title", _release->title.trimmed()},
        {"notes", _release->notes.trimmed()},
        {"version", _release->latestVersion.trimmed()},
        {"time", timeOf(_release->updatedAt)}};
}

bool News::isUpdateRequired() const
{
    return _release && _release->isUpdateRequired(QCoreApplication::applicationVersion());
}

static void logUpdate(const SystemBootstrap::Release &release, const char *outcome)
{
    // The version logged is that of the release, not of the running program.
    logEvent("App.Update", {{"Update", outcome}, {"Version", release.latestVersion}});
}

// What was downloaded is never run from here: the user installs it as any other program.
void News::update()
{
    // exchange sets the flag and answers its old value, so a second call during an update ends
    // here. The release is tested first: without one the flag stays untouched, as no task would
    // follow to clear it.
    if (!_release || std::exchange(_isUpdating, true))
        return;
    emit changed();
    start("update", [self = QPointer(this)]() -> QCoro::Task<> {
        // A copy, because refresh may replace or clear _release during the waits below.
        const SystemBootstrap::Release release = *self->_release;
        const Store store = self->_shell.services.store;
        Cloud &cloud = self->_shell.services.cloud;
        const Json detail = {{"patch", jsonOf(release.latestVersion)}};
        const EventType type = EventType::ClientSystemApplyPatch;
        co_await onWorker(&events::log, store, type, detail);
        // A token without a source can't be asked to stop, so the upload runs to its own end.
        const std::stop_token stop;
        co_await onWorker(&uploadEvents, std::ref(cloud), store, stop); // what cannot be sent now waits
        if (!self)
            co_return;
        self->_shell.services.settings.general.set("ShowNotWelcomeMessage", false);
        const QUrl address(release.url);
        // Any scheme but https counts as a failure and doesn't reach the browser. A true from
        // openUrl means that the request was accepted, not that the page has loaded.
        const bool isOpen = address.scheme() == "https" && QDesktopServices::openUrl(address);
        logUpdate(release, isOpen ? "Success" : "Failure");
        self->_isUpdating = false;
        emit self->changed();
        if (!isOpen)
            emit self->updateFailed();
    });
}

void News::ignoreUpdate()
{
    if (!_release)
        return;
    // Logged before quit is emitted, while the program is still running. Passing up a required
    // release counts as "Exit", any other as "Ignored".
    logUpdate(*_release, isUpdateRequired() ? "Exit" : "Ignored");
    if (isUpdateRequired())
        emit _shell.quit();
}

} // namespace vardel
