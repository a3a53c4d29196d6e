#pragma once

#include <QLocalServer>
#include <QLockFile>
#include <QStringList>
#include <map>

namespace vardel {

// One running program for each data folder. A later start hands it its files and ends.
class SingleInstance : public QObject
{
    Q_OBJECT
public:
    // Later starts are heard in two folders: Debian 13 clears /tmp of what is ten days old, and the lasting
    // one may go when its user logs out elsewhere. Older versions know only /tmp.
    explicit SingleInstance(const QString &dataFolder, const QString &lastingFolder = {});

    enum Outcome { First, HandedOver, NoAnswer, NoFolder }; // the last: nothing can be written there
    // The token is the desktop's leave to come to the front.
    Outcome start(const QStringList &files, const QByteArray &activationToken = {});

signals:
    void startedAgain(const QStringList &files); // the window may come to the front now

private:
    bool handOver(const QStringList &files, const QByteArray &activationToken);
    void receive(QLocalServer &server);

    const QString _folder;
    QLockFile _lock;
    std::map<QString, QLocalServer> _servers; // by address; they end before the lock does
};

} // namespace vardel
