/*
 * Gathers facts about the program and its computer once and hands out the same constant object
 * afterwards.
 */
#include "core/Installation.h"

#include <QCoreApplication>
#include <QFile>
#include <QSysInfo>
#include <QUuid>

namespace vardel {

// Without telling the machine's own id.
static QString clientIdOfMachine()
{
    static const QUuid vardel("{6f1c1e0a-6b0e-4c53-9d5c-0b1f6d1c7a52}");
    // Where the system has no machine id, the host name stands in, and the result then changes
    // with it.
    const QByteArray machine = QSysInfo::machineUniqueId();
    // A version 5 UUID is a hash, so equal input gives an equal id.
    return QUuid::createUuidV5(vardel, machine.isEmpty() ? QSysInfo::machineHostName().toUtf8() : machine)
        .toString(QUuid::WithoutBraces);
}

static QString modelNameOfMachine()
{
    QFile file(QStringLiteral("/sys/class/dmi/id/product_name"));
    // An unreadable file gives an empty name.
    return file.open(QFile::ReadOnly) ? QString::fromUtf8(file.readAll()).trimmed() : QString();
}

const Installation &Installation::here()
{
    // Filled at the first call, so the application's version must be set before that.
    static const Installation installation{
        clientIdOfMachine(),           QCoreApplication::applicationVersion(),
        QSysInfo::prettyProductName(), QSysInfo::productVersion(),
        QSysInfo::kernelVersion(),     modelNameOfMachine(),
        QSysInfo::machineHostName()};
    return installation;
}

} // namespace vardel
