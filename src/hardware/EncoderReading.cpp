/*
 * Converts encoder ticks to angles, and angles with a distance to a point in space.
 */
#include "hardware/EncoderReading.h"

#include <cmath>

namespace vardel {

static double radiansOf(int ticks)
{
    return EncoderReading::degreesOf(ticks) * 0.017453292519943295;
}

EncoderReading::EncoderReading(int horizontalTicks, int verticalTicks)
    : isValid(true)
    , horizontalTicks(horizontalTicks)
    , verticalTicks(verticalTicks)
    , azimuthInRadians(radiansOf(horizontalTicks))
    , altitudeInRadians(radiansOf(verticalTicks))
{
}

bool EncoderReading::hasMovedSince(const EncoderReading &before) const
{
    return !isValid || !before.isValid || horizontalTicks != before.horizontalTicks
        || verticalTicks != before.verticalTicks;
}

double EncoderReading::degreesOf(double ticks)
{
    // fmod keeps the sign: -8192 ticks give -90, then 270. A tiny negative value can round up to
    // 360 when it is added, hence the last check.
    double degrees = std::fmod(ticks, kTicksPerRotation) * 360 / kTicksPerRotation;
    if (degrees < 0)
        degrees += 360;
    return degrees >= 360 ? degrees - 360 : degrees;
}

Point3D laserPoint(double azimuth, double altitude, double distance, double offset)
{
    // With both angles 0, distance 100 and offset 10, ahead is -100 and the point is (-10, 100,
    // 0). A reach of 0 would divide by zero below.
    const double ahead = -distance * std::cos(altitude);
    const double reach = std::sqrt(ahead * ahead + offset * offset);
    const double bearing = reach > 0 ? azimuth + std::asin(ahead / reach) : azimuth;
    return {-reach * std::cos(bearing), -reach * std::sin(bearing), -distance * std::sin(altitude)};
}

} // namespace vardel
