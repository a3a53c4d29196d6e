#pragma once

namespace vardel {

// The first byte of each packet from the head; the second one is always kPelmarCheck.
enum class PelmarPacket {
    Status = 1,
    Measurement,
    Info,
    NoMeasure,
    Calibration,
    Ack = 7,
    StartupStatus,
    MeasurementSecondPart = 12,
    CalibrationSecondPart
};
inline constexpr char kPelmarCheck = char(0xf0);

constexpr int pelmarPacketLength(int code) // 0 for an unknown code
{
    constexpr int lengths[] = {0, 6, 18, 16, 14, 18, 0, 2, 18, 0, 0, 0, 11, 10};
    return code >= 0 && code < int(sizeof lengths / sizeof *lengths) ? lengths[code] : 0;
}

} // namespace vardel
