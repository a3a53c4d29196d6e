/*
 * Keeps the messages on show as a list model, the newest last. The helpers for each kind end in
 * one show, which replaces a like message, gives the new one an id and, unless it stays until
 * closed, a timer. Each way of closing goes through closeIf, the one place that removes rows and
 * timers. While the window is unseen, the timers rest, so that no message runs out unread.
 */
#include "ui/kit/Toasts.h"

#include "core/TextOf.h"
#include "ui/Shell.h"

#include <QTimer>

namespace vardel {

using namespace std::chrono_literals;

static const QString kIssue = "issue";

int Toasts::show(Toast toast, std::chrono::milliseconds duration)
{
    toast.id = ++_lastId;
    toast.synopsis = toast.synopsis.trimmed(); // lists may end with an empty line
    // A repeated message thus moves to the end with a fresh time instead of standing there twice.
    closeIf([&](const Toast &shown) { return shown.isLike(toast); });
    if (duration > untilClosed) {
        toast.timer = new QTimer(this);
        toast.timer->setSingleShot(true);
        toast.timer->setInterval(duration);
        // Holds the id and not the row, since rows shift when an earlier message closes.
        connect(toast.timer, &QTimer::timeout, this, [this, id = _lastId] { close(id); });
        // While unseen, the timer only keeps its interval; setUnseen starts it later.
        if (!_isUnseen)
            toast.timer->start();
    }
    const int row = rowCount();
    // Views must hear of the row before the list changes, and again after it.
    beginInsertRows({}, row, row);
    _toasts.push_back(std::move(toast));
    endInsertRows();
    return _lastId;
}

void Toasts::success(const QString &title, const QString &synopsis)
{
    show({Success, title, synopsis}, 3s);
}

void Toasts::info(const QString &title, const QString &synopsis)
{
    show({Information, title, synopsis}, 3s);
}

void Toasts::warning(const QString &title, const QString &synopsis, bool stays)
{
    show({Warning, title, synopsis}, stays ? untilClosed : 8s);
}

void Toasts::error(const QString &title, const QString &synopsis)
{
    show({Error, title, synopsis}, 8s);
}

void Toasts::fileSaved(const QString &title, const QString &paths)
{
    show({Information, title, textOf("Save_Finished").arg(paths)}, 5s);
}

void Toasts::show(const Notification &notice, const QString &source)
{
    const bool isPermanent = notice.mode == NotificationPopupMode::Permanent;
    show(
        {Kind(notice.type), notice.title, notice.message, {}, source},
        isPermanent ? untilClosed : std::chrono::seconds(notice.seconds));
}

void Toasts::showIssue(
    const QString &title, const QString &synopsis, const QString &details, std::chrono::seconds duration)
{
    // Issues share one source, so a new one replaces the last even if its title differs.
    clearIssue();
    show({Warning, title, synopsis, details, kIssue}, duration);
}

void Toasts::clearIssue()
{
    closeAll(kIssue);
}

void Toasts::close(int id)
{
    closeIf([&](const Toast &toast) { return toast.id == id; });
}

void Toasts::closeAll(const QString &source)
{
    closeIf([&](const Toast &toast) { return toast.source == source; });
}

void Toasts::closeErrors(const QString &title)
{
    closeIf([&](const Toast &toast) { return toast.kind == Error && toast.title == title; });
}

void Toasts::clear()
{
    closeIf([](const Toast &) { return true; });
}

void Toasts::setUnseen(bool isUnseen)
{
    // A repeated call must not get through: a timer already stopped reports -1 as its remaining
    // time, which would replace the rest that was kept.
    if (std::exchange(_isUnseen, isUnseen) == isUnseen)
        return;
    for (const Toast &toast : _toasts) {
        if (toast.timer && isUnseen) {
            // Only the rest is kept: a message of 8 s that was hidden after 3 s shows for 5 s
            // more.
            toast.timer->setInterval(toast.timer->remainingTimeAsDuration());
            toast.timer->stop();
        } else if (toast.timer) {
            toast.timer->start();
        }
    }
}

void Toasts::takeOver(const Toasts *before)
{
    for (const Toast &toast : before->_toasts)
        if (!toast.timer && toast.source.isEmpty()) // else it is about that page
            show(toast, untilClosed);
}

void Toasts::follow(const Shell &shell)
{
    connect(&shell, &Shell::enteringBackground, this, [this] { setUnseen(true); });
    connect(&shell, &Shell::leavingBackground, this, [this] { setUnseen(false); });
    connect(&shell, &Shell::suspending, this, &Toasts::clear);
}

void Toasts::closeIf(const std::function<bool(const Toast &)> &unwanted)
{
    // From the end, so that removing a row does not move those still to be checked.
    for (int row = rowCount() - 1; row >= 0; --row) {
        if (!unwanted(_toasts[row]))
            continue;
        if (QTimer *timer = _toasts[row].timer)
            timer->deleteLater(); // it may have asked for this
        beginRemoveRows({}, row, row);
        _toasts.erase(_toasts.begin() + row);
        endRemoveRows();
    }
}

int Toasts::rowCount(const QModelIndex &parent) const
{
    // A flat list: a message has no rows below it.
    return parent.isValid() ? 0 : int(_toasts.size());
}

QVariant Toasts::data(const QModelIndex &index, int role) const
{
    const Toast &toast = _toasts[index.row()];
    // The numbers must match those in roleNames, or QML reads the wrong field under a name.
    switch (role - Qt::UserRole) {
    case 0:
        return toast.id;
    case 1:
        return toast.kind;
    case 2:
        return toast.title;
    case 3:
        return toast.synopsis;
    case 4:
        return toast.details;
    }
    return {};
}

QHash<int, QByteArray> Toasts::roleNames() const
{
    return {
        {Qt::UserRole, "toastId"},
        {Qt::UserRole + 1, "kind"},
        {Qt::UserRole + 2, "title"},
        {Qt::UserRole + 3, "synopsis"},
        {Qt::UserRole + 4, "details"}};
}

} // namespace vardel
