#pragma once

#include <QImage>
#include <QObject>
#include <QtQml/qqmlregistration.h>
#include <memory>

namespace vardel {

class SessionContext;

// What the running command is about to place, turned as it will lie.
class CommandPreview : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
    Q_PROPERTY(QImage picture READ picture NOTIFY changed) // none: the command places nothing
    Q_PROPERTY(bool isShown READ isShown NOTIFY changed)
    Q_PROPERTY(double degrees READ degrees NOTIFY changed)
public:
    using QObject::QObject;

    void setSession(const std::shared_ptr<SessionContext> &session);
    const QImage &picture() const { return _picture; }
    bool isShown() const { return !_picture.isNull(); }
    double degrees() const { return _degrees; }
    Q_INVOKABLE void turn(); // to the next eighth
    void update();

signals:
    void changed();

private:
    std::shared_ptr<SessionContext> _session;
    QImage _picture;
    double _degrees = 0;
};

} // namespace vardel
