#pragma once

#include "session/Designer.h"
#include "ui/designer/StyleMap.h"

namespace vardel {

class SessionContext;

// What the user puts in place of the edge styles in use, on the page shown or in the whole job.
class StyleReplacements : public StyleMap
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("a command asks for them")
    Q_PROPERTY(QString setName READ setName CONSTANT)
    Q_PROPERTY(bool isForThisPage READ isForThisPage WRITE setForThisPage NOTIFY scopeChanged)
public:
    StyleReplacements(std::shared_ptr<const SessionContext> session, bool isForThisPage);

    QString setName() const;
    bool isForThisPage() const { return _isForThisPage; }
    void setForThisPage(bool isForThisPage); // nothing is replaced then

    Q_INVOKABLE void accept() { _isAccepted = true; }
    EdgeStyleChoice result() const;

signals:
    void scopeChanged();

private:
    const std::shared_ptr<const SessionContext> _session;
    bool _isForThisPage;
    bool _isAccepted = false;
};

} // namespace vardel
