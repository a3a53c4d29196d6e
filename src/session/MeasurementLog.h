#pragma once

namespace vardel {

struct DeviceInformation;
struct Measurement;

// Each reading goes into the journal, also one that failed.
void logMeasurement(const Measurement &measurement, const DeviceInformation &information);

} // namespace vardel
