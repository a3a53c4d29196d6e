/*
 * Opens QML popups over the window and lets coroutines wait for their outcome. Ordinary dialogs
 * are stacked in a list, while a question is held apart, so it neither blocks a dialog nor is
 * blocked by one. Both go through ask(), which ties the popup to the life of its asker and hands
 * back a future. The window has to be set first, else callers get their negative answer at once.
 */
#include "ui/Dialogs.h"

#include "core/TextOf.h"
#include "session/Worker.h"
#include "ui/OpenDialog.h"
#include "ui/Shell.h"

#include <QQmlEngine>

namespace vardel {

Dialogs *Dialogs::create(QQmlEngine *, QJSEngine *)
{
    // A member of the shell, so the QML engine must not delete it; the shell has to exist by now.
    Dialogs *dialogs = &Shell::instance()->dialogs;
    QQmlEngine::setObjectOwnership(dialogs, QQmlEngine::CppOwnership);
    return dialogs;
}

void Dialogs::setWindow(QQuickWindow *window)
{
    _window = window;
}

bool Dialogs::isOpen() const
{
    return !_dialogs.empty() || _question;
}

bool Dialogs::isAsking() const
{
    return _question;
}

// Dereferences the window, so each caller checks it first.
QFuture<int> Dialogs::ask(
    const QString &type, const QVariantMap &properties, const QObject *asker, bool isQuestion)
{
    auto *dialog = new OpenDialog(*_window, type, properties);
    if (asker)
        connect(asker, &QObject::destroyed, dialog, &OpenDialog::abandon);
    for (const QVariant &property : properties) // a part of the asker goes before he does
        if (const auto *shown = property.value<QObject *>())
            connect(shown, &QObject::destroyed, dialog, &OpenDialog::abandon);
    // OpenDialog emits closing() before it delivers the answer, so whoever resumes finds this
    // dialog gone from the list. It may come twice, on hiding and on finishing; the second time
    // finds nothing to remove.
    connect(dialog, &OpenDialog::closing, this, [this, dialog] { // another one may open at once
        std::erase(_dialogs, dialog);
        if (_question == dialog)
            _question.clear();
    });
    connect(dialog, &QObject::destroyed, this, &Dialogs::changed);
    if (isQuestion)
        _question = dialog;
    else
        _dialogs.push_back(dialog);
    const QFuture<int> answer = dialog->answer();
    emit opened();
    emit changed();
    return answer;
}

QCoro::Task<PopupResult> Dialogs::prompt(PromptText text, const QObject *asker)
{
    // Ends the earlier prompt() first; its closing() clears _question before ask() stores the new
    // one.
    if (_question)
        _question->abandon();
    if (!_window)
        co_return PopupResult::None;
    const QVariantMap properties{
        {"title", text.title},
        {"message", text.text},
        {"confirmText", text.primary},
        {"isDangerous", text.isDangerous},
        {"secondaryText", text.secondary},
        {"cancelText", text.canBeCancelled ? textOf("Button_Cancel") : QString()}};
    const QFuture<int> answer = ask("MessagePrompt", properties, asker, true);
    const int given = co_await answer;
    // NotShown is -1 and no button, so it is sorted out before the cast.
    co_return given == OpenDialog::NotShown ? PopupResult::None : PopupResult(given);
}

QCoro::Task<bool> Dialogs::showDialog(const char *type, QObject &model, const QObject *asker)
{
    QVariantMap properties;
    properties["model"] = QVariant::fromValue(&model);
    return show(type, properties, asker ? asker : &model);
}

QCoro::Task<bool> Dialogs::show(QString type, QVariantMap properties, const QObject *asker)
{
    // A question doesn't count here, only another dialog, made or still loading.
    if (!_dialogs.empty() || !_window)
        co_return false;
    const QFuture<int> answer = ask(type, properties, asker);
    co_return co_await answer != OpenDialog::NotShown;
}

QCoro::Task<bool> Dialogs::showInner(const char *type, QObject &model, const QObject &asker)
{
    // The first call leaves a dialog that is still loading on top, so a repeated one is refused
    // until that is made.
    if (!_window || (!_dialogs.empty() && !_dialogs.back()->isMade()))
        co_return false; // a second tap
    QVariantMap properties;
    properties["model"] = QVariant::fromValue(&model);
    const QFuture<int> answer = ask(type, properties, &asker);
    co_return co_await answer != OpenDialog::NotShown;
}

void Dialogs::open(const QString &type, const QVariantMap &properties, QObject *asker)
{
    start("show dialog", [this, type, properties, asker] { return show(type, properties, asker); });
}

void Dialogs::pageChanged()
{
    // Dialogs already made stay open over the new page, and so does a question.
    for (OpenDialog *dialog : std::vector(_dialogs)) // which changes
        if (!dialog->isMade())
            dialog->abandon();
}

bool Dialogs::hasUnsaved() const
{
    return std::ranges::any_of(_dialogs, &OpenDialog::hasUnsaved);
}

void Dialogs::abandonAll()
{
    for (OpenDialog *dialog : std::vector(_dialogs.rbegin(), _dialogs.rend())) // the upmost first
        dialog->abandon();
}

} // namespace vardel
