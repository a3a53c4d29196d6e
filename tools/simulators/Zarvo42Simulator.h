#pragma once

#include "simulators/Simulator.h"

#include <QHash>

namespace vardel {

class Zarvo42Simulator : public Simulator
{
    Q_OBJECT

public:
    struct Shot {
        int x, y; // encoder ticks
        QByteArray distance; // in 0.1 mm, or an error such as "@E255"
    };

    Zarvo42Simulator();
    void receive(const QByteArray &bytes) override;

    bool isCalibrated = true;
    int checksUntilCalibrated = 2; // so many questions until the user has turned the head
    int startCode = 7; // why it was restarted
    std::vector<Shot> shots; // measured in turn

private:
    QByteArray replyTo(const QByteArray &command);

    QByteArray _buffer;
    QHash<QByteArray, QByteArray> _settings; // by their key
    std::size_t _nextShot = 0;
};

} // namespace vardel
