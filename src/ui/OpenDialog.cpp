#include "ui/OpenDialog.h"

#include "core/Logger.h"

#include <QQmlEngine>

namespace vardel {

OpenDialog::OpenDialog(QQuickWindow &window, const QString &type, const QVariantMap &properties)
    : QObject(&window)
    , _window(window)
    , _component(qmlEngine(&window), "qrc:/qml/Vardel/Ui/" + type + ".qml", QQmlComponent::Asynchronous)
{
    _answer.start();
    setInitialProperties(properties);
    if (_component.isLoading())
        connect(&_component, &QQmlComponent::statusChanged, this, &OpenDialog::make);
    else // not before the asker waits
        QMetaObject::invokeMethod(this, &OpenDialog::make, Qt::QueuedConnection);
}

OpenDialog::~OpenDialog()
{
    finish(isMade() ? 0 : NotShown);
    clear();
    delete _popup;
}

void OpenDialog::make()
{
    if (_component.isError())
        fail(_component.errorString());
    else if (!_isFinished)
        _component.create(*this, qmlContext(&_window));
}

void OpenDialog::setInitialState(QObject *popup)
{
    popup->setParent(&_window); // over which it opens
    _popup = popup;
}

void OpenDialog::statusChanged(Status status)
{
    if (status == Error)
        fail(errors().isEmpty() ? QString() : errors().constFirst().toString());
    if (status != Ready)
        return;
    connect(_popup, SIGNAL(aboutToHide()), this, SIGNAL(closing()));
    connect(_popup, SIGNAL(closed()), this, SLOT(onClosed()));
    if (_popup->metaObject()->indexOfSignal("answered(int)") >= 0)
        connect(_popup, SIGNAL(answered(int)), this, SLOT(onAnswered(int)));
    QMetaObject::invokeMethod(_popup, "open");
}

void OpenDialog::fail(const QString &reason)
{
    logError("Ui", reason);
    finish(NotShown);
    deleteLater();
}

bool OpenDialog::hasUnsaved() const
{
    QVariant answer;
    if (isMade() && _popup)
        QMetaObject::invokeMethod(_popup, "hasUnsaved", Q_RETURN_ARG(QVariant, answer));
    return answer.toBool();
}

void OpenDialog::abandon()
{
    if (_isAnswered) // it fades out and gives the keys back to what lies below
        return;
    const int answer = isMade() ? 0 : NotShown;
    clear();
    delete _popup; // at once, since its model may be going; as in onClosed() it goes first
    finish(answer);
    deleteLater();
}

void OpenDialog::onAnswered(int answer)
{
    _isAnswered = true;
    finish(answer);
}

void OpenDialog::onClosed()
{
    _popup->deleteLater(); // before the model that it shows, which goes with who asked
    finish();
    deleteLater();
}

void OpenDialog::finish(int answer)
{
    if (std::exchange(_isFinished, true))
        return;
    emit closing();
    _answer.addResult(answer);
    _answer.finish();
}

} // namespace vardel
