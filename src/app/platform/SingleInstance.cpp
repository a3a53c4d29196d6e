#include "app/platform/SingleInstance.h"

#include <QCryptographicHash>
#include <QDataStream>
#include <QDeadlineTimer>
#include <QDir>
#include <QFileInfo>
#include <QLocalSocket>
#include <QTemporaryFile>
#include <QThread>

#include <cerrno>
#include <unistd.h>

namespace vardel {

static constexpr int kPatienceMs = 5000;

SingleInstance::SingleInstance(const QString &dataFolder, const QString &lastingFolder)
    : _folder(dataFolder)
    , _lock(QDir(dataFolder).filePath(QStringLiteral("Vardel.lock")))
{
    const QByteArray folder = QFileInfo(dataFolder).canonicalFilePath().toUtf8();
    const QString name = QStringLiteral("vardel-")
        + QString::fromLatin1(QCryptographicHash::hash(folder, QCryptographicHash::Sha1).toHex().left(16));
    // The file alone means nothing: a dead program may have left it on a computer that was set up anew since,
    // while a living one holds a lock of the file system, too, however long it runs. It gets that a moment
    // after the file.
    _lock.setStaleLockTime(1000);
    for (const QString &place : {lastingFolder, QString()}) {
        QLocalServer &server = _servers[place + name];
        server.setSocketOptions(QLocalServer::UserAccessOption);
        connect(&server, &QLocalServer::newConnection, this, [this, &server] { receive(server); });
    }
}

static bool canWriteTo(const QString &folder, const QString &lock)
{
    if (access(QFile::encodeName(lock), W_OK) != 0 && errno == EACCES)
        return false; // it belongs to another user, such as root
    QTemporaryFile file(QDir(folder).filePath(QStringLiteral("XXXXXX")));
    return file.open() && file.write("x") == 1 && file.flush();
}

SingleInstance::Outcome SingleInstance::start(const QStringList &files, const QByteArray &activationToken)
{
    // The other program may be starting as well, or ending.
    const QDeadlineTimer patience(kPatienceMs);
    do {
        if (_lock.tryLock(0)) {
            for (auto &[address, server] : _servers) {
                QLocalServer::removeServer(address); // left by a program that crashed
                server.listen(address);
            }
            return First;
        }
        if (_lock.error() != QLockFile::LockFailedError)
            return NoFolder;
        if (handOver(files, activationToken))
            return HandedOver;
        if (!canWriteTo(_folder, _lock.fileName())) // where the lock of a program that crashed stays for good
            return NoFolder;
        QThread::msleep(50);
    } while (!patience.hasExpired());
    return NoAnswer;
}

bool SingleInstance::handOver(const QStringList &files, const QByteArray &activationToken)
{
    QLocalSocket socket;
    const bool isThere = std::ranges::any_of(_servers, [&socket](const auto &server) {
        socket.connectToServer(server.first);
        return socket.waitForConnected(kPatienceMs);
    });
    if (!isThere)
        return false;
    QStringList paths;
    for (const QString &file : files)
        paths << QFileInfo(file).absoluteFilePath();
    QDataStream stream(&socket);
    stream << paths << activationToken;
    return socket.waitForReadyRead(kPatienceMs); // it has them
}

void SingleInstance::receive(QLocalServer &server)
{
    while (QLocalSocket *socket = server.nextPendingConnection()) {
        connect(socket, &QLocalSocket::disconnected, socket, &QObject::deleteLater);
        connect(socket, &QLocalSocket::readyRead, this, [this, socket] {
            QStringList files;
            QByteArray activationToken;
            QDataStream stream(socket);
            stream.startTransaction();
            stream >> files >> activationToken;
            if (!stream.commitTransaction())
                return;
            socket->write("ok");
            socket->flush();
            qputenv("XDG_ACTIVATION_TOKEN", activationToken); // where Qt looks for it under Wayland
            emit startedAgain(files);
            qunsetenv("XDG_ACTIVATION_TOKEN");
        });
    }
}

} // namespace vardel
