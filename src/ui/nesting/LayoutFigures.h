#pragma once

#include <QObject>
#include <QVariant>
#include <QtQml/qqmlregistration.h>
#include <memory>

namespace vardel {

class LayoutContext;
class SessionContext;

// What the layout shown amounts to.
class LayoutFigures : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("the page has one")
    Q_PROPERTY(bool hasSlabs READ hasSlabs NOTIFY changed) // else all other figures but the last are empty
    Q_PROPERTY(int percentUsed READ percentUsed NOTIFY changed) // percent; more than 100: it cannot be told
    Q_PROPERTY(QString counts READ counts NOTIFY changed) // of slabs and pieces
    Q_PROPERTY(QString usage READ usage NOTIFY changed) // slabs of each stone, one a line
    Q_PROPERTY(QString area READ area NOTIFY changed)
    Q_PROPERTY(QVariantList edges READ edges NOTIFY changed) // maps of name, color and length
    Q_PROPERTY(QString unassigned READ unassigned NOTIFY changed) // pieces on no slab; empty: there are none
public:
    using QObject::QObject;

    void setSession(const std::shared_ptr<SessionContext> &session);

    bool hasSlabs() const;
    int percentUsed() const;
    QString counts() const;
    QString usage() const;
    QString area() const;
    QVariantList edges() const;
    QString unassigned() const;

signals:
    void changed();

private:
    LayoutContext *layout() const;

    std::shared_ptr<SessionContext> _session;
};

} // namespace vardel
