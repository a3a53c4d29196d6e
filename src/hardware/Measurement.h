#pragma once

#include "model/entities/DeviceRecords.h"

namespace vardel {

enum class HardwareMeasurementStatus { Unknown, Valid, Invalid };

// One reading as the head reports it. The point is in centimetres; angles and distance keep the units of
// their head: degrees and metres (Pelmar), radians and centimetres (Trovi-Duo), degrees and centimetres
// (its mock). Who receives it fills `calibrating` and `point2D`.
struct Measurement : RawMeasurement {
    Measurement() = default;
    Measurement(float altitude, float azimuth, float distance, const Point3D &point);
    static Measurement invalidMeasurement(const QString &error);

    bool isValid() const { return status == HardwareMeasurementStatus::Valid; }

    HardwareMeasurementStatus status = HardwareMeasurementStatus::Unknown;
    QString error;
};

} // namespace vardel
