#pragma once

#include <QLocalServer>
#include <QLockFile>
#include <QStringList>

namespace vardel {

// One running program for each data folder. A later start hands it its files and ends.
class SingleInstance : public QObject
{
    Q_OBJECT
public:
    // Later starts are heard in the lasting folder, since Debian 13 clears /tmp of what is ten days old. /tmp
    // serves where that fails, and older versions, which may still be open after an update.
    explicit SingleInstance(const QString &dataFolder, const QString &lastingFolder = {});

    enum Outcome { First, HandedOver, NoAnswer, NoFolder }; // the last: nothing can be written there
    // The token is the desktop's leave to come to the front.
    Outcome start(const QStringList &files, const QByteArray &activationToken = {});

signals:
    void startedAgain(const QStringList &files); // the window may come to the front now

private:
    bool handOver(const QStringList &files, const QByteArray &activationToken);
    void receive();

    QStringList _addresses;
    const QString _folder;
    QLockFile _lock;
    QLocalServer _server;
};

} // namespace vardel
