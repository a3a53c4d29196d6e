/*
 * Announces two mock heads, each with its own sample file and calibration, and becomes their
 * parent.
 */
#include "hardware/pelmar/PelmarMockDiscovery.h"

#include "hardware/pelmar/PelmarMockDevice.h"

namespace vardel {

PelmarMockDiscovery::PelmarMockDiscovery(const QString &devicesFolder, QObject *parent)
    : HardwareDiscovery(parent)
    , _folder(devicesFolder + "/Pelmar/Mock/")
{
}

void PelmarMockDiscovery::start()
{
    // The heads are children of this object, so while they exist another start() adds none.
    if (!children().isEmpty())
        return;
    const auto add = [this](const char *serialId, const char *file, const DeviceCalibration &calibration) {
        emit added(new PelmarMockDevice(serialId, _folder + file, calibration, this));
    };
    // The two offsets are written in mm and divided to get metres: 73.38697 becomes 0.07338697.
    add("Kitchen Sample", "KitchenMeasure2.csv",
        {4.821612f, 0.615703f, 2.507903f / 1000, 73.38697f / 1000, 2.5f, -5.6f});
    add("Ceiling Sample", "CeilingLaserMeasure.csv",
        {0.191f, -0.052f, -3.46f / 1000, 73.82599f / 1000, 2.5f, -5.6f});
}

} // namespace vardel
