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
    explicit SingleInstance(const QString &dataFolder);

    enum Outcome { First, HandedOver, NoAnswer, NoFolder }; // the last: nothing can be written there
    // The token is the desktop's leave to come to the front.
    Outcome start(const QStringList &files, const QByteArray &activationToken = {});

signals:
    void startedAgain(const QStringList &files); // the window may come to the front now

private:
    bool handOver(const QStringList &files, const QByteArray &activationToken);
    void receive();

    QString _address;
    const QString _folder;
    QLockFile _lock;
    QLocalServer _server;
};

} // namespace vardel
