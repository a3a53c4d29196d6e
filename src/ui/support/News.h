#pragma once

#include "model/bootstrap/SystemBootstrap.h"

#include <QDateTime>
#include <QObject>
#include <QVariantList>
#include <QtQml/qqmlregistration.h>
#include <optional>

namespace vardel {

class Shell;

// What the cloud has for the users of this program: notices, and a newer version.
class News : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(
        QVariantList notices READ notices NOTIFY changed) // maps of title, text and time, the latest first
    Q_PROPERTY(bool hasRelease READ hasRelease NOTIFY changed)
    Q_PROPERTY(QVariantMap release READ release NOTIFY changed) // title, notes, version, time
    Q_PROPERTY(
        bool isUpdateRequired READ isUpdateRequired NOTIFY changed) // the cloud no longer serves this one
    Q_PROPERTY(bool isUpdating MEMBER _isUpdating NOTIFY changed) // until the browser has been asked
public:
    explicit News(QObject *parent = nullptr);

    QVariantList notices() const;
    bool hasRelease() const { return _release.has_value(); }
    QVariantMap release() const;
    bool isUpdateRequired() const;

    Q_INVOKABLE void update(); // opens the release's page in the browser
    Q_INVOKABLE void ignoreUpdate(); // ends the program when it is required

signals:
    void changed();
    void updateFailed();

private:
    void refresh();

    Shell &_shell;
    std::optional<SystemBootstrap::Release> _release;
    bool _isUpdating = false;
};

} // namespace vardel
