/*
 * Makes finished readings: the constructor yields a valid one with its values,
 * invalidMeasurement() one that carries just an error text and leaves the status Unknown behind.
 */
#include "hardware/Measurement.h"

namespace vardel {

Measurement::Measurement(float altitude, float azimuth, float distance, const Point3D &point)
    : status(HardwareMeasurementStatus::Valid)
{
    this->altitude = altitude;
    this->azimuth = azimuth;
    this->distance = distance;
    point3D = point;
}

Measurement Measurement::invalidMeasurement(const QString &error)
{
    Measurement invalid;
    invalid.status = HardwareMeasurementStatus::Invalid;
    invalid.error = error;
    return invalid;
}

} // namespace vardel
