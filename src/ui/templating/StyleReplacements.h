#pragma once

#include "session/Designer.h"

#include <QObject>
#include <QVariantList>
#include <QtQml/qqmlregistration.h>

namespace vardel {

class SessionContext;

// What the user puts in place of the edge styles in use, on the page shown or in the whole job.
class StyleReplacements : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a command asks for them")
    Q_PROPERTY(QString setName READ setName CONSTANT)
    Q_PROPERTY(QVariantList choices READ choices CONSTANT) // maps of id, name and color
    Q_PROPERTY(QVariantList used READ used NOTIFY usedChanged) // likewise, by id
    Q_PROPERTY(bool isForThisPage READ isForThisPage WRITE setForThisPage NOTIFY usedChanged)
public:
    StyleReplacements(std::shared_ptr<const SessionContext> session, bool isForThisPage);

    QString setName() const;
    QVariantList choices() const;
    QVariantList used() const;
    bool isForThisPage() const { return _isForThisPage; }
    void setForThisPage(bool isForThisPage); // nothing is replaced then

    Q_INVOKABLE void replace(int id, int by); // by itself: it stays
    Q_INVOKABLE void accept() { _isAccepted = true; }
    EdgeStyleChoice result() const;

signals:
    void usedChanged();

private:
    const std::shared_ptr<const SessionContext> _session;
    QHash<int, int> _replacements;
    bool _isForThisPage;
    bool _isAccepted = false;
};

} // namespace vardel
