#pragma once

#include <QObject>
#include <QTimer>
#include <QtQml/qqmlregistration.h>

namespace vardel {

class SessionContext;

// Work in the background that goes on for so long that the user should know.
class WorkProgress : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
    Q_PROPERTY(bool isShown READ isShown NOTIFY changed)
    Q_PROPERTY(int percent READ percent NOTIFY changed) // 0: it is not known
public:
    explicit WorkProgress(QObject *parent = nullptr);

    void setSession(const SessionContext &session);
    bool isShown() const { return _isShown; }
    int percent() const { return _percent; }

signals:
    void changed();

private:
    void begin();
    void end();

    QTimer _delay;
    int _running = 0; // an import, for instance, and the thumbnails of its pages
    int _percent = 0;
    bool _isShown = false;
};

} // namespace vardel
