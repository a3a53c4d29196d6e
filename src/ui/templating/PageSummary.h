#pragma once

#include "session/DrawingFindings.h"

#include <QObject>
#include <QUuid>
#include <QVariant>
#include <QtQml/qqmlregistration.h>
#include <optional>

namespace vardel {

class SessionContext;

// What the page shown amounts to. It follows the page only while the user wants to see it.
class PageSummary : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
    Q_PROPERTY(QString notice READ notice NOTIFY changed) // why there are no figures, else empty
    Q_PROPERTY(bool hasErrors READ hasErrors NOTIFY changed)
    Q_PROPERTY(QString area READ area NOTIFY changed)
    Q_PROPERTY(QVariantList edges READ edges NOTIFY changed) // finished ones: maps of name, color and length
public:
    using QObject::QObject;

    void setSession(const std::shared_ptr<SessionContext> &session);

    QString notice() const;
    bool hasErrors() const;
    QString area() const;
    QVariantList edges() const;

signals:
    void changed();

private:
    void update();

    std::shared_ptr<SessionContext> _session;
    QUuid _page;
    std::optional<DrawingSummary> _figures; // none until they are worked out
};

} // namespace vardel
