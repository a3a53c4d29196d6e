#pragma once

#include <QBluetoothDeviceInfo>

namespace vardel {

class Link;

// Bluetooth devices that are simulated behind a path, named by the variable VARDEL_SIM_BLUETOOTH:
// "classic NAME=PATH;le NAME=PATH". Only those whose path exists are in reach.
QList<QBluetoothDeviceInfo> simulatedBluetoothDevices();

// Null for a real device.
Link *simulatedBluetoothLink(const QBluetoothDeviceInfo &device);

} // namespace vardel
