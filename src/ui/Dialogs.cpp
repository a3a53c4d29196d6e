#include "ui/Dialogs.h"

#include "core/TextOf.h"
#include "session/Worker.h"
#include "ui/OpenDialog.h"
#include "ui/Shell.h"

#include <QQmlEngine>

namespace vardel {

Dialogs *Dialogs::create(QQmlEngine *, QJSEngine *)
{
    Dialogs *dialogs = &Shell::create(nullptr, nullptr)->dialogs;
    QQmlEngine::setObjectOwnership(dialogs, QQmlEngine::CppOwnership);
    return dialogs;
}

void Dialogs::setWindow(QQuickWindow *window)
{
    _window = window;
}

bool Dialogs::isOpen() const
{
    return _dialog || _inner || _question;
}

QFuture<int> Dialogs::ask(
    Place &place, const QString &type, const QVariantMap &properties, const QObject *asker)
{
    auto *dialog = new OpenDialog(*_window, type, properties);
    if (asker)
        connect(asker, &QObject::destroyed, dialog, &OpenDialog::abandon);
    connect(dialog, &OpenDialog::closing, this, [this, dialog] { // another one may open at once
        for (Place *open : {&_dialog, &_inner, &_question})
            if (*open == dialog)
                open->clear();
    });
    connect(dialog, &QObject::destroyed, this, &Dialogs::changed);
    place = dialog;
    const QFuture<int> answer = dialog->answer();
    emit changed();
    return answer;
}

QCoro::Task<PopupResult> Dialogs::prompt(PromptText text, const QObject *asker)
{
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
    const QFuture<int> answer = ask(_question, "MessagePrompt", properties, asker);
    const int given = co_await answer;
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
    if (_dialog || !_window)
        co_return false;
    const QFuture<int> answer = ask(_dialog, type, properties, asker);
    co_return co_await answer != OpenDialog::NotShown;
}

QCoro::Task<bool> Dialogs::showInner(const char *type, QObject &model, const QObject &asker)
{
    if (_inner || !_window)
        co_return false;
    QVariantMap properties;
    properties["model"] = QVariant::fromValue(&model);
    const QFuture<int> answer = ask(_inner, type, properties, &asker);
    co_return co_await answer != OpenDialog::NotShown;
}

void Dialogs::open(const QString &type, const QVariantMap &properties)
{
    start("show dialog", [this, type, properties] { return show(type, properties); });
}

void Dialogs::pageChanged()
{
    for (const Place &place : {_dialog, _inner})
        if (place && !place->isMade())
            place->abandon();
}

} // namespace vardel
