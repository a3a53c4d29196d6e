#pragma once

#include <QObject>
#include <QTimer>
#include <functional>

namespace vardel {

class Link;

// The laser distance meter of a 4.0 or 4.1 head, reached over Bluetooth.
class LaserMeter : public QObject
{
    Q_OBJECT

public:
    enum class Status { Connected, NotConnected, NotConnectedAndPaired };

    struct Identity {
        QString name, address;
        std::function<bool()> isPaired; // with the system, which then keeps the meter for itself
    };

    QString name() const { return _identity.name; }
    QString address() const { return _identity.address; }

    void open(std::function<void(Status)> done);
    void close(); // without an answer to what was asked

    // Commands go out one by one; what they bring arrives through distanceReceived().
    virtual void requestDistance() { send('g'); }
    void laserOn() { send('o'); }
    void laserOff() { send('p'); }
    virtual void clearLaser() { }

    bool isTaken = false; // by a head that is connected or connecting

signals:
    void opened();
    void distanceReceived(double metres); // NaN for an error
    void closed(const QString &reason);

protected:
    LaserMeter(Link *link, Identity identity, QObject *parent);

    void send(char command);
    virtual QByteArray frame(char command) const = 0;
    virtual void decode(const QByteArray &bytes) = 0;

private:
    void sendNext();

    Link *_link;
    Identity _identity;
    std::function<void(Status)> _done;
    QList<char> _commands;
    QTimer _pace;
    int _failedWrites = 0; // in a row
};

// Model 4.0: lines of text over a classic Bluetooth channel.
class ClassicLaserMeter : public LaserMeter
{
    Q_OBJECT

public:
    ClassicLaserMeter(Link *link, Identity identity, QObject *parent = nullptr);

    void requestDistance() override;
    void clearLaser() override { send('c'); }

protected:
    QByteArray frame(char command) const override;
    void decode(const QByteArray &bytes) override;

private:
    QByteArray _buffer;
};

// Model 4.1: single bytes out, distances in as numbers.
class LowEnergyLaserMeter : public LaserMeter
{
    Q_OBJECT

public:
    LowEnergyLaserMeter(Link *link, Identity identity, QObject *parent = nullptr);

protected:
    QByteArray frame(char command) const override { return QByteArray(1, command); }
    void decode(const QByteArray &bytes) override;
};

} // namespace vardel
