/*
 * Holds what heads of different kinds share: names, reports and the end of a connection. _phase
 * decides what a lost link means: a failure while connecting, a notice and disconnected()
 * afterwards, and no signal when already disconnected.
 */
#include "hardware/Device.h"

#include "core/TextOf.h"

namespace vardel {

const char *nameOf(HardwareConnectionType type)
{
    // Indexed by the enum's value, so the order must match; the assertion checks only the count.
    static constexpr const char *kNames[]
        = {"Unknown", "None", "Bluetooth", "Usb", "BleUsbCombo", "BtClassicUsbCombo", "Mock"};
    static_assert(std::size(kNames) == int(HardwareConnectionType::Mock) + 1);
    return kNames[int(type)];
}

QString Device::identifier() const
{
    return serialId().isEmpty() ? modelName() : QStringLiteral("%1 (%2)").arg(modelName(), serialId());
}

void Device::report(const Measurement &measurement)
{
    emit measured(measurement, _session.value_or(ConfigurationSession()), _information);
}

void Device::notify(
    const char *titleKey, const char *messageKey, NotificationPopupType type, NotificationPopupMode mode,
    int seconds)
{
    emit notification({textOf(titleKey), textOf(messageKey), type, mode, seconds});
}

void Device::endConnection()
{
    // The phase changes before the signal, so listeners already see an idle head and a second call
    // emits nothing.
    if (std::exchange(_phase, Phase::Disconnected) != Phase::Disconnected)
        emit disconnected();
}

void Device::loseConnection(const char *messageKey, const QString &reason)
{
    _disconnectReason = reason;
    if (_phase == Phase::Connecting) {
        _phase = Phase::Disconnected;
        emit connectFailure();
    } else if (_phase == Phase::Connected) {
        notify(
            "LaserDisconnectedTitle", messageKey, NotificationPopupType::Warning,
            NotificationPopupMode::Permanent);
        endConnection();
    }
}

} // namespace vardel
