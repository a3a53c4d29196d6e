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
    using Done = std::function<void(bool answered)>;

    PelmarDevice(
        Link *link, HardwareConnectionType type, const QString &serialId, QObject *parent = nullptr,
        const PelmarTimeLimits &limits = {});

    void connectDevice() override;
    void disconnectDevice() override;
    void measure() override;

    void requestLaserOn(Done done = {});
    void requestLaserOff(Done done = {});
    void requestCalibrationUpdate(const DeviceCalibration &calibration, Done done = {}); // offsets in mm

private:
    struct Shot {
        float altitude, azimuth, distance;
    };

    void request(const QByteArray &bytes, Done done = {});
    void finish(bool answered);
    void greet(int step);
    void close();
    void lose(const QString &reason);
    void processInput(const QByteArray &packet);
    void decode(const QByteArray &packet);
    void completeShot(int quality, float temperature, int error);
    void failShot();
    void refuseShot(const char *messageKey);
    void showStatus();

    Link *_link;
    PelmarTimeLimits _limits;
    bool _isWaiting = false;
    Done _done;
    QTimer _timer, _keepAlive;
    bool _isShotAsked = false; // and has not come yet
    bool _isShotNext = false; // after the answer that is awaited
    std::optional<Shot> _shot; // waits for its second packet
};

} // namespace vardel
