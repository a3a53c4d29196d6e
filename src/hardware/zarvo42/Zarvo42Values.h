#pragma once

#include <QString>
#include <limits>

namespace vardel {

// Everything that a 4.2 head has told about itself; each reply fills its part.
struct Zarvo42Values {
    static constexpr int kUnknownEncoder = std::numeric_limits<int>::max();
    static constexpr double kUnknownLaser = std::numeric_limits<double>::quiet_NaN();

    enum Status { // bits
        SystemOk,
        VerticalEncoderError,
        HorizontalEncoderError,
        TiltError = 4,
        LaserError = 8,
        UnknownStatus = 16
    };
    enum StartCode {
        NormalWakeup,
        SoftwareReset = 3,
        WatchdogTimerReset,
        MclrReset,
        BrownOutReset,
        PowerOnReset,
        UnknownStart
    };

    QString hardwareVersion, serialId, hardwareBuildDate, hardwareSpareManufacturingInfo;
    QString softwareVersion, softwareBuildDate;

    int batteryLevel = 0, batteryStatus = 0, powerStatus = 0; // level in percent
    int laserStatus = UnknownStatus, laserStartupCode = UnknownStart;
    quint32 sessionId = 0;
    bool isEncoderXCalibrated = false, isEncoderYCalibrated = false;

    // Encoders in ticks, X turning the head and Y tilting it; before and after the shot
    int horizontalEncoderTickRawValue = kUnknownEncoder, verticalEncoderTickRawValue = kUnknownEncoder;
    int horizontalPostEncoderTickRawValue = kUnknownEncoder,
        verticalPostEncoderTickRawValue = kUnknownEncoder;
    int horizontalEncoderTickValueWithOffset = kUnknownEncoder;
    int verticalEncoderTickValueWithOffset = kUnknownEncoder;
    int horizontalPostEncoderTickValueWithOffset = kUnknownEncoder;
    int verticalPostEncoderTickValueWithOffset = kUnknownEncoder;
    double rawLaserDistanceInCm = kUnknownLaser, laserDistanceWithOffsetInCm = kUnknownLaser;
    double laserTemperatureInFahrenheit = kUnknownLaser;
    bool isLaserPointerOn = false;

    int laserLowBatteryThreshold = 0, laserBatteryOffset = 0, laserOffset = 0;
    int tiltXOffset = 0, tiltYOffset = 0, tiltZOffset = 0; // also the tilt itself, when that was read
    int encoderXZeroOffset = 0, encoderYZeroOffset = 0;
};

QString zarvo42StatusNames(int status); // "VerticalEncoderError, TiltError"
QString zarvo42StartCodeName(int code);

} // namespace vardel
