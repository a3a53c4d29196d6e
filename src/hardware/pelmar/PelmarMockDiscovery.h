#pragma once

#include "hardware/HardwareDiscovery.h"

#include <QString>

namespace vardel {

// Two heads that replay a kitchen and a ceiling.
class PelmarMockDiscovery : public HardwareDiscovery
{
    Q_OBJECT

public:
    explicit PelmarMockDiscovery(const QString &devicesFolder, QObject *parent = nullptr);
    void start() override;

private:
    QString _folder;
};

} // namespace vardel
