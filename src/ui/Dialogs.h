#pragma once

#include "session/Designer.h"

#include <QFuture>
#include <QObject>
#include <QPointer>
#include <QQuickWindow>
#include <QVariantMap>
#include <QtQml/qqmlregistration.h>

class QJSEngine;
class QQmlEngine;

namespace vardel {

class OpenDialog;

// Asks the user something over whatever page is shown. There is one, that of the shell. Dialogs are made when
// they are wanted, between frames, and go with who asked.
class Dialogs : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
    Q_PROPERTY(bool isOpen READ isOpen NOTIFY changed)
    // Where help was closed: its tab, and how far it had scrolled
    Q_PROPERTY(QPointF helpPlace MEMBER _helpPlace)
public:
    // No default: QML would make an instance of its own.
    explicit Dialogs(QObject *parent)
        : QObject(parent)
    {
    }
    static Dialogs *create(QQmlEngine *, QJSEngine *); // hands the one instance to QML

    void setWindow(QQuickWindow *window); // in which they open; without one nobody is asked
    bool isOpen() const; // or is being made
    bool isAsking() const; // see prompt()

    // One question over all else. A later one takes its place: then, and when the asker has gone, the answer
    // is None.
    QCoro::Task<PopupResult> prompt(PromptText text, const QObject *asker = nullptr);
    // Opens a dialog of QML, which shows the model in its property of that name, and goes on when it has
    // closed. False: another one is open, it can't be made, or the user went to another page meanwhile.
    QCoro::Task<bool> showDialog(const char *type, QObject &model, const QObject *asker = nullptr);
    // The same for one that has other properties or none
    QCoro::Task<bool> show(QString type, QVariantMap properties = {}, const QObject *asker = nullptr);
    // The same for a model in the dialog on top, over which it opens
    QCoro::Task<bool> showInner(const char *type, QObject &model, const QObject &asker);
    // When nobody waits for it
    Q_INVOKABLE void open(const QString &type, const QVariantMap &properties = {}, QObject *asker = nullptr);
    void pageChanged(); // what is still being made no longer opens
    bool hasUnsaved() const; // something was entered in one of them that closing it would lose
    void abandonAll();

    // In which files were chosen, by those in which the first questions for them begin
    QHash<QString, QString> lastFolders;

signals:
    void opened();
    void changed();

private:
    QFuture<int> ask(
        const QString &type, const QVariantMap &properties, const QObject *asker, bool isQuestion = false);

    QPointer<QQuickWindow> _window;
    std::vector<OpenDialog *> _dialogs; // one over the other
    QPointer<OpenDialog> _question; // over them all
    QPointF _helpPlace;
};

} // namespace vardel
