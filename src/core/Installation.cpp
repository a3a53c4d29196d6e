#include "core/Installation.h"

#include <QFile>
#include <QSysInfo>
#include <QUuid>

namespace vardel {

QString installationId()
{
    static const QUuid vardel("{6f1c1e0a-6b0e-4c53-9d5c-0b1f6d1c7a52}");
    return QUuid::createUuidV5(vardel, QSysInfo::machineUniqueId()).toString(QUuid::WithoutBraces);
}

QString computerModel()
{
    QFile file("/sys/class/dmi/id/product_name");
    return file.open(QFile::ReadOnly) ? QString::fromUtf8(file.readAll()).trimmed() : QString();
}

} // namespace vardel
