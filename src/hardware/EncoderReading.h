#pragma once

#include "core/Point3D.h"

namespace vardel {

// What the two encoders of a Trovi-Duo head show at one moment.
struct EncoderReading {
    static constexpr int kTicksPerRotation = 32768;

    EncoderReading() = default; // not read
    EncoderReading(int horizontalTicks, int verticalTicks);

    // One tick is enough. So is a reading that failed.
    bool hasMovedSince(const EncoderReading &before) const;

    static double degreesOf(double ticks); // from 0 to less than 360

    bool isValid = false;
    int horizontalTicks = 0, verticalTicks = 0;
    double azimuthInRadians = 0, altitudeInRadians = 0;
};

// The laser's spot in centimetres. The beam passes the vertical axis of the head at the offset.
Point3D laserPoint(double azimuth, double altitude, double distance, double offset);

} // namespace vardel
