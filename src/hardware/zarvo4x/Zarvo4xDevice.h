#pragma once

#include "hardware/Device.h"
#include "hardware/EncoderReading.h"
#include "hardware/zarvo4x/OperationQueue.h"

#include <QDeadlineTimer>
#include <QTimer>
#include <chrono>

namespace vardel {

class EncoderBox;
class LaserMeter;

struct Zarvo4xModel {
    HardwareType hardwareType;
    HardwareConnectionType connectionType;
    const char *hardwareVersion, *connectionText;
    double encoderOffsetInches, laserOffsetInches;
};
extern const Zarvo4xModel kZarvo40, kZarvo41;

struct Zarvo4xTimeLimits {
    std::chrono::milliseconds distance{5000}, laserOn{10000}; // the meter switches its beam off by itself
};

// The 4.0 and 4.1 heads: a laser meter for the distance and a box for the angles, which know nothing of each
// other. The box is read before and after each distance; the head must not have turned.
class Zarvo4xDevice : public Device
{
    Q_OBJECT

public:
    Zarvo4xDevice(
        const Zarvo4xModel &model, LaserMeter *meter, EncoderBox *box, OperationQueue *operations,
        QObject *parent = nullptr, const Zarvo4xTimeLimits &limits = {});

    QString serialId() const override;
    LaserMeter *meter() const { return _meter; }
    EncoderBox *box() const { return _box; }

    void connectDevice() override;
    void continueConnect() override;
    void cancelConnect() override;
    void disconnectDevice() override;
    void measure() override;

    // Whether both parts answer. Closes them again.
    void testConnection(std::function<void(bool)> done);
    void loseBox();

signals:
    void gone(); // a part of it was lost; the head may be found again

private:
    void finishConnect();
    void failConnect();
    void refusePaired();
    void closeParts();
    void lose(const char *messageKey, const QString &reason);

    void requestDistance(const EncoderReading &before);
    void onDistanceReceived(double metres);
    void onDistanceTimeout();
    void completeShot(const EncoderReading &after, double metres);
    void refuseDistance(const char *messageKey = "FailedMeasurementMessage");
    void refuseMoved();
    void finishShot();

    void configureSession();
    void configureDeviceInformation();

    const Zarvo4xModel &_model;
    LaserMeter *_meter;
    EncoderBox *_box;
    OperationQueue *_operations;
    OperationQueue::Turn _turn;
    bool _isAsking = false; // the user, whether to connect
    bool _isWaitingForDistance = false;
    EncoderReading _before;
    QTimer _distanceLimit, _laserOn;
    QDeadlineTimer _lateDistance; // until then the distance of a shot given up may still come
};

} // namespace vardel
