#include "hardware/link/BluetoothPairings.h"

namespace vardel {

BluetoothPairings::~BluetoothPairings()
{
    for (const QString &address : std::as_const(_own))
        _radio.requestPairing(QBluetoothAddress(address), QBluetoothLocalDevice::Unpaired);
}

bool BluetoothPairings::isPaired(const QString &address) const
{
    return isPairedWithSystem(address) && !_own.contains(address);
}

void BluetoothPairings::onConnected(const QString &address)
{
    if (isPairedWithSystem(address))
        _own.insert(address);
}

bool BluetoothPairings::isPairedWithSystem(const QString &address) const
{
    return _radio.isValid()
        && _radio.pairingStatus(QBluetoothAddress(address)) != QBluetoothLocalDevice::Unpaired;
}

} // namespace vardel
