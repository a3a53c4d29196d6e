/*
 * Declares the device for one kind of head together with its time limits; the device holds the
 * protocol, and its checks and shots are requests to it.
 */
#pragma once

#include "hardware/Device.h"
#include "hardware/zarvo42/Zarvo42Protocol.h"

#include <QElapsedTimer>

namespace vardel {

// keepAlive and calibrationCheck are the pauses between checks with and without calibration. When
// nothing was heard for longer than restart, a check goes before the shot.
struct Zarvo42TimeLimits {
    std::chrono::milliseconds answer{10000}, calibrationCheck{1000}, keepAlive{60000}, restart{5000};
};

// The 4.2 head: encoders and laser in one box behind one serial line.
class Zarvo42Device : public Device
{
    Q_OBJECT

public:
    explicit Zarvo42Device(Link *link, QObject *parent = nullptr, const Zarvo42TimeLimits &limits = {});

    void connectDevice() override;
    void disconnectDevice() override;
    void measure() override;
    void readCalibration(Done done) override;

    Zarvo42Protocol &protocol() { return _protocol; } // for the settings that the head keeps itself

private:
    void greet();
    void check(const Done &done = {});
    void shoot();
    void configureDeviceInformation();
    void configureSession();
    void showCalibrateNotice();
    void sendMeasurement(bool withOffset);
    void showError(const Zarvo42Error &error);
    void lose(const QString &reason);
    bool isCalibrated() const;

    Link *_link;
    Zarvo42TimeLimits _limits;
    Zarvo42Protocol _protocol;
    QTimer _nextCheck;
    // Runs from the last bytes received, whatever they were.
    QElapsedTimer _sinceHeard;
    bool _isMeasuring = false;
};

} // namespace vardel
