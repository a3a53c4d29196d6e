/*
 * Turns the entries of VARDEL_SIM_BLUETOOTH into Bluetooth devices and makes serial links to their
 * paths. Both functions read the variable anew, so a device finds its path again by its address
 * alone.
 */
#include "hardware/link/SimulatedRadio.h"

#include "hardware/link/PacketLink.h"
#include "hardware/link/SerialLink.h"

#include <QBluetoothAddress>
#include <QFileInfo>

namespace vardel {

namespace {

struct Entry {
    QBluetoothDeviceInfo device;
    QString path;
};

QList<Entry> entries()
{
    QList<Entry> entries;
    const QStringList texts = qEnvironmentVariable("VARDEL_SIM_BLUETOOTH").split(';', Qt::SkipEmptyParts);
    for (const QString &text : texts) {
        const QString device = text.section('=', 0, 0);
        const bool isLowEnergy = device.startsWith("le ");
        // The address comes from the entry's position, counted also when its path is absent, so it
        // stays the same while paths come and go: the second entry gets 0x001343000002.
        const QBluetoothAddress address(0x001343000001 + quint64(entries.size()));
        QBluetoothDeviceInfo info(address, device.section(' ', 1), 0);
        info.setRssi(-50);
        info.setCoreConfigurations(
            isLowEnergy ? QBluetoothDeviceInfo::LowEnergyCoreConfiguration
                        : QBluetoothDeviceInfo::BaseRateCoreConfiguration);
        entries << Entry{info, text.section('=', 1)};
    }
    return entries;
}

} // namespace

QList<QBluetoothDeviceInfo> simulatedBluetoothDevices()
{
    QList<QBluetoothDeviceInfo> devices;
    for (const Entry &entry : entries())
        if (QFileInfo::exists(entry.path))
            devices << entry.device;
    return devices;
}

// The link has no parent yet, so the caller has to take it over. Whether the path still exists is
// not checked here.
Link *simulatedBluetoothLink(const QBluetoothDeviceInfo &device)
{
    for (const Entry &entry : entries())
        if (entry.device.address() == device.address()) {
            Link *line = new SerialLink(entry.path, 115200);
            return device.coreConfigurations() == QBluetoothDeviceInfo::LowEnergyCoreConfiguration
                ? new PacketLink(line)
                : line;
        }
    return nullptr;
}

} // namespace vardel
