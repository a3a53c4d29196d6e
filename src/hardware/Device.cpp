#include "hardware/Device.h"

namespace vardel {

const char *nameOf(HardwareConnectionType type)
{
    static constexpr const char *kNames[]
        = {"Unknown", "None", "Bluetooth", "Usb", "BleUsbCombo", "BtClassicUsbCombo", "Mock"};
    return kNames[int(type)];
}

QString Device::identifier() const
{
    return QStringLiteral("%1 (%2)").arg(modelName(), serialId());
}

} // namespace vardel
