#include "ui/kit/Composition.h"

#include <QGuiApplication>
#include <QInputMethod>
#include <QInputMethodEvent>

namespace vardel {

QString composedWord(const QObject *field)
{
    return field ? field->property("preeditText").toString() : QString();
}

// Some hand it over when they are asked to, others when they are reset; a few only take it back.
void finishWord()
{
    QObject *field = QGuiApplication::focusObject();
    const QString word = composedWord(field);
    if (word.isEmpty())
        return;
    QGuiApplication::inputMethod()->commit();
    if (!composedWord(field).isEmpty())
        QGuiApplication::inputMethod()->reset();
    if (composedWord(field).isEmpty())
        return;
    QInputMethodEvent event;
    event.setCommitString(word);
    QCoreApplication::sendEvent(field, &event);
}

} // namespace vardel
