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
    return _dialog || _question;
}

OpenDialog *Dialogs::make(const QString &type, const QVariantMap &properties, const QObject *asker)
{
    auto *dialog = new OpenDialog(*_window, type, properties);
    if (asker)
        connect(asker, &QObject::destroyed, dialog, &OpenDialog::abandon);
    connect(dialog, &OpenDialog::closing, this, [this, dialog] { // another one may open at once
        for (QPointer<OpenDialog> *open : {&_dialog, &_question})
            if (*open == dialog)
                open->clear();
    });
    connect(dialog, &QObject::destroyed, this, &Dialogs::changed);
    return dialog;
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
    _question = make("MessagePrompt", properties, asker);
    auto answer = _question->answer();
    emit changed();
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
    _dialog = make(type, properties, asker);
    auto answer = _dialog->answer();
    emit changed();
    co_return co_await answer != OpenDialog::NotShown;
}

void Dialogs::open(const QString &type, const QVariantMap &properties)
{
    start("show dialog", [this, type, properties] { return show(type, properties); });
}

void Dialogs::pageChanged()
{
    if (_dialog && !_dialog->isMade())
        _dialog->abandon();
}

} // namespace vardel
