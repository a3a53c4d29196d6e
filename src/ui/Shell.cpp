#include "ui/Shell.h"

#include <QQmlEngine>

namespace vardel {

static Shell *theShell = nullptr;

Shell::Shell(Services &services)
    : services(services)
{
    theShell = this;
}

Shell::~Shell()
{
    theShell = nullptr;
}

Shell *Shell::create(QQmlEngine *, QJSEngine *)
{
    QQmlEngine::setObjectOwnership(theShell, QQmlEngine::CppOwnership);
    return theShell;
}

void Shell::show(const QString &page, const QString &jobId)
{
    if (_page == page && _jobId == jobId)
        return;
    _page = page;
    _jobId = jobId;
    emit pageChanged();
}

void Shell::showStart()
{
    show("start");
}

void Shell::showHome()
{
    show("home");
}

void Shell::openJob(const QString &id)
{
    show("templating", id);
}

void Shell::setUser(const QString &name, const QString &company)
{
    _userName = name;
    _companyName = company;
    emit userChanged();
}

void Shell::setCloudConnected(bool isConnected)
{
    if (_isCloudConnected == isConnected)
        return;
    _isCloudConnected = isConnected;
    emit cloudChanged();
}

void Shell::setLastSync(const QDateTime &time)
{
    _lastSync = time;
    emit syncChanged();
}

void Shell::setSyncing(bool isSyncing, double progress)
{
    _isSyncing = isSyncing;
    _syncProgress = progress;
    emit syncChanged();
}

} // namespace vardel
