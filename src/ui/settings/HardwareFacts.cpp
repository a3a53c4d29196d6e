/*
 * Turns what the connected measuring head reports into texts for display. Each read asks the
 * LaserModel for its device again, and only the time of the last calibration read is kept here.
 * Changes of the model and of the hardware status both come out as changed, upon which QML reads
 * the properties anew. Without a device, the connection text and the facts are empty.
 */
#include "ui/settings/HardwareFacts.h"

#include "core/TextOf.h"
#include "session/Services.h"
#include "ui/Shell.h"

#include <QLocale>
#include <QPointer>

namespace vardel {

static Services &services()
{
    return Shell::instance()->services;
}

// The disconnect must come after _laser is built, because it only cuts connections that exist by
// then.
HardwareFacts::HardwareFacts(QObject *parent)
    : QObject(parent)
    , _laser(services().hardware, services().settings, this)
{
    connect(&_laser, &LaserModel::changed, this, &HardwareFacts::changed);
    connect(&services().hardware, &HardwareManager::status, this, &HardwareFacts::changed);
    // A head that must be prepared waits for who can ask the user; on the home page nobody does.
    disconnect(&services().hardware, &HardwareManager::beforeConnect, &_laser, nullptr);
}

QString HardwareFacts::connection() const
{
    const Device *device = _laser.device();
    return device ? textOf(QStringLiteral("Hardware_By_") + nameOf(device->connectionType())) : QString();
}

bool HardwareFacts::canReadCalibration() const
{
    const Device *device = _laser.device();
    return device && device->connectionType() == HardwareConnectionType::Usb;
}

// A device must be connected, as the pointer is used at once; canReadCalibration being true
// implies one.
void HardwareFacts::readCalibration()
{
    // The answer can arrive after this object is gone, hence the QPointer. A failed read keeps the
    // earlier time and emits nothing.
    _laser.device()->readCalibration([self = QPointer(this)](bool isRead) {
        if (!self || !isRead)
            return;
        self->_calibrationReadAt = QTime::currentTime();
        emit self->changed();
    });
}

QVariantList HardwareFacts::facts() const
{
    const Device *device = _laser.device();
    if (!device)
        return {};
    const DeviceInformation &head = device->information();
    // An empty text and "NA" both count as no error.
    const bool hasError = !head.lastError.isEmpty() && head.lastError != "NA";
    const QString lastError = hasError ? head.lastError : textOf("Hardware_NoError");
    // Seven significant digits in the notation of the default locale: 0.12345678 becomes
    // 0.1234568, or 0,1234568 where a comma is usual.
    const auto number
        = [](float value, const char *unit = "") { return QLocale().toString(value, 'g', 7) + unit; };
    // The first of each pair is a text key, looked up in the loop below; the second is shown as it
    // stands. The order here is the order in the list.
    const std::pair<const char *, QString> facts[] = {
        {"Hardware_Model", device->modelName()},
        {"Hardware_Serial", device->serialId()},
        {"Hardware_Version", head.hardwareVersion},
        {"Hardware_Software", head.softwareVersion},
        {"Hardware_Calibrated", textOf(head.isCalibrated ? "Yes" : "No")},
        {"Hardware_LastError", lastError},
        {"Hardware_Laser", head.laserStatus},
        {"Hardware_Encoders", head.encoderStatus},
        {"Hardware_AltitudeIndex", number(head.altitudeIndexAngleDegrees, "°")},
        {"Hardware_AxisAlignment", number(head.laserAxisAlignmentDegrees, "°")},
        {"Hardware_DistanceOffset", number(head.distanceOffsetMeters, " m")},
        {"Hardware_RadialOffset", number(head.radialOffsetMeters, " m")},
        {"Hardware_TemperatureSlope", number(head.temperatureSlope)},
        {"Hardware_TemperatureConstant", number(head.temperatureConst)},
        {"Hardware_Session", QString::number(head.sessionId)},
        {"Hardware_Restart", head.restartReason},
    };
    QVariantList list;
    for (const auto &[key, value] : facts)
        list << QVariantMap{{"name", textOf(key)}, {"value", value}};
    return list;
}

} // namespace vardel
