#pragma once

#include "hardware/pelmar/PelmarHead.h"

#include <QTimer>
#include <chrono>

namespace vardel {

class Link;

struct PelmarTimeLimits {
    std::chrono::milliseconds answer{10000}, secondPacket{1000}, keepAlive{60000};
};

// A Pelmar head behind a link that carries whole packets. One request is under way at a time; any packet
// answers it, and a request made meanwhile is refused.
class PelmarDevice : public PelmarHead
{
    Q_OBJECT

public:
    PelmarDevice(
        Link *link, HardwareConnectionType type, const QString &serialId, QObject *parent = nullptr,
        const PelmarTimeLimits &limits = {});

    void connectDevice() override;
    void disconnectDevice() override;
    void measure() override;
    void readCalibration(Done done) override;

    void requestLaserOn(Done done = {});
    void requestLaserOff(Done done = {});
    void requestCalibrationUpdate(const DeviceCalibration &calibration, Done done = {}); // offsets in mm

private:
    // Of a shot: after Half, its second packet is awaited. One that is Spoiled may still send its rest, which
    // must not become part of the next one.
    enum class Stage { NoShot, Asked, Half, Spoiled };

    void request(const QByteArray &bytes, Done done = {});
    void greet(int step);
    void close();
    void lose(const QString &reason);
    void processInput(const QByteArray &packet);
    void decode(const QByteArray &packet);
    void enter(Stage stage);
    bool isMeasuring() const { return _stage == Stage::Asked || _stage == Stage::Half; }
    void requestNext();
    void completeShot(int quality, float temperature, int error);
    void failShot();
    void refuseShot(const char *messageKey);
    void showStatus();

    Link *_link;
    PelmarTimeLimits _limits;
    bool _isWaiting = false;
    Done _done;
    QTimer _timer, _keepAlive;
    Stage _stage = Stage::NoShot;
    QTimer _shotLimit;
    bool _isShotNext = false; // after what is awaited
    Done _nextCalibration; // likewise: who wants it read
    bool _isCalibrationRead = false; // since it was asked for
    struct {
        float altitude = 0, azimuth = 0, distance = 0;
    } _shot;
};

} // namespace vardel
