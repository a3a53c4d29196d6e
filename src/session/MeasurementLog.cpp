/*
 * Turns one reading into a single journal event, whose device properties tell the model, its
 * versions and whether the reading is valid.
 */
#include "session/MeasurementLog.h"

#include "core/Logger.h"
#include "hardware/Measurement.h"

namespace vardel {

void logMeasurement(const Measurement &measurement, const DeviceInformation &information)
{
    LogProperties device{
        {"Model", information.hardwareName},
        {"Status", measurement.isValid() ? "Valid" : "Invalid"},
        {"HardwareVersion", information.hardwareVersion},
        {"SoftwareVersion", information.softwareVersion}};
    // A failed reading carries its error among the device properties and ends here, so none of its
    // angles or points are logged.
    if (!measurement.isValid())
        return logEvent("Device.Measurement", device << std::pair{"Error", measurement.error});
    LogProperties reading{
        {"azimuth", QString::number(measurement.azimuth)},
        {"altitude", QString::number(measurement.altitude)},
        {"distance", QString::number(measurement.distance)},
        {"point3D", measurement.point3D.toString()}};
    // A valid reading may lack this point; the property is then left out.
    if (measurement.point2D.isValid())
        reading.append({"point2D", measurement.point2D.toString()});
    logEvent("Device.Measurement", device, reading);
}

} // namespace vardel
