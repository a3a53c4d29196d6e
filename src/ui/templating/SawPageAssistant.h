#pragma once

#include "session/sawpages/SawPages.h"
#include "ui/designer/PagePicker.h"

#include <QCoroTask>
#include <QPointer>

namespace vardel {

class SessionContext;

// Picks pages of the job and makes saw pages of their pieces. Cancelled, or taken away before it has
// finished, it changes nothing.
class SawPageAssistant : public PagePicker
{
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("for one dialog")
    Q_PROPERTY(vardel::SawPageOptions options MEMBER _options NOTIFY optionsChanged)
    Q_PROPERTY(int done MEMBER _done NOTIFY progressed) // of the picked pages
    Q_PROPERTY(bool isStoring MEMBER _isStoring NOTIFY progressed) // too late to cancel
public:
    explicit SawPageAssistant(const std::shared_ptr<SessionContext> &session);
    ~SawPageAssistant() override { _stop.request_stop(); }

    Q_INVOKABLE void create();
    Q_INVOKABLE void cancel() { _stop.request_stop(); }

    const SawPageOptions &options() const { return _options; }

    // What has come of it
    bool isFinished() const { return _isFinished; } // not cancelled
    int madeCount() const { return _madeCount; } // pages with a piece each, or pages that went onto one
    const QStringList &missing() const { return _missing; } // pages of which no piece could be made
    const QString &error() const { return _error; }

signals:
    void optionsChanged();
    void progressed();
    void finished();

private:
    static QCoro::Task<> make(QPointer<SawPageAssistant> self);
    static QCoro::Task<> makeAndStore(QPointer<SawPageAssistant> self, std::stop_token stop);

    const std::weak_ptr<SessionContext> _session;
    std::stop_source _stop;
    SawPageOptions _options;
    int _done = 0, _madeCount = 0;
    bool _isStoring = false, _isFinished = false;
    QStringList _missing;
    QString _error;
};

} // namespace vardel
