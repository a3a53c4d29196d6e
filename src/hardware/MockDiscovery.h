#pragma once

#include "hardware/HardwareDiscovery.h"

#include <QString>

namespace vardel {

// The heads that replay sample files, for trying things out.
class MockDiscovery : public HardwareDiscovery
{
    Q_OBJECT

public:
    explicit MockDiscovery(const QString &devicesFolder, QObject *parent = nullptr);
    void start() override;

private:
    QString _folder;
};

} // namespace vardel
