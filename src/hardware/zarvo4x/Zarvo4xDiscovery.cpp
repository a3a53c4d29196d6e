/*
 * Finds heads by pairing the laser meters seen on the radio with the encoder boxes seen on serial
 * ports, and testing whether both parts of a pair answer. The watchers fill _meters and _boxes,
 * whose entries are marked absent rather than deleted, because heads point to their parts. A
 * single-shot timer starts testPairs(), which builds candidates; testNext() tries them one by one,
 * announces those that answer and sets the timer again. All heads share _operations, so their
 * tests, connection attempts and shots take turns.
 */
#include "hardware/zarvo4x/Zarvo4xDiscovery.h"

#include "core/TextOf.h"
#include "hardware/link/BluetoothWatcher.h"
#include "hardware/zarvo4x/EncoderBox.h"
#include "hardware/zarvo4x/LaserMeter.h"
#include "hardware/zarvo4x/Zarvo4xDevice.h"

namespace vardel {

Zarvo4xDiscovery::Zarvo4xDiscovery(
    SerialPortWatcher *ports, BluetoothWatcher *radio, Links links, std::chrono::milliseconds testInterval,
    QObject *parent)
    : HardwareDiscovery(parent)
    , _ports(ports)
    , _radio(radio)
    , _links(std::move(links))
{
    connect(ports, &SerialPortWatcher::added, this, &Zarvo4xDiscovery::addBox);
    connect(ports, &SerialPortWatcher::removed, this, &Zarvo4xDiscovery::removeBox);
    connect(radio, &BluetoothWatcher::found, this, &Zarvo4xDiscovery::addMeter);
    connect(radio, &BluetoothWatcher::passed, this, &Zarvo4xDiscovery::lookForMissing);
    _nextTest.setSingleShot(true);
    _nextTest.setInterval(testInterval);
    connect(&_nextTest, &QTimer::timeout, this, &Zarvo4xDiscovery::testPairs);
}

void Zarvo4xDiscovery::start()
{
    if (std::exchange(_isStarted, true))
        return;
    _radio->start();
    _ports->start();
    _nextTest.start();
}

void Zarvo4xDiscovery::stop()
{
    // A round of tests under way still runs to its end, but testNext() then leaves the timer
    // alone.
    _isStarted = false;
    _radio->stop();
    _nextTest.stop();
}

void Zarvo4xDiscovery::addBox(const SerialPort &port)
{
    if (port.name.compare("FT232R USB UART", Qt::CaseInsensitive) != 0)
        return;
    // A box plugged in again at the same path gets its old object back, so no second one is made
    // for that port.
    const auto known = std::ranges::find(_boxes, port.path, &Box::path);
    if (known != _boxes.end())
        known->isPresent = true;
    else
        _boxes << Box{new EncoderBox(_links.box(port.path), port.path.section('/', -1), this), port.path};
}

void Zarvo4xDiscovery::removeBox(const SerialPort &port)
{
    const auto box = std::ranges::find(_boxes, port.path, &Box::path);
    if (box == _boxes.end())
        return;
    box->isPresent = false;
    // Goes through a copy, because remove() changes the list.
    for (Zarvo4xDevice *device : QList(_devices))
        if (device->box() == box->box) {
            // For a connected head this already leads to remove() through gone(); the call below
            // then finds nothing and emits nothing.
            device->loseBox();
            remove(device);
        }
}

void Zarvo4xDiscovery::addMeter(const QBluetoothDeviceInfo &info)
{
    const QString address = info.address().toString();
    const bool isLowEnergy = info.coreConfigurations() == QBluetoothDeviceInfo::LowEnergyCoreConfiguration;
    // Low Energy meters are recognised by name, classic ones by the start of the address. A device
    // that reports both configurations counts as classic.
    if (isLowEnergy ? !info.name().startsWith("DISTO") : !address.startsWith("00:13:43"))
        return;
    const auto known = std::ranges::find(_meters, address, [](const Meter &m) { return m.meter->address(); });
    if (known != _meters.end()) {
        known->isPresent = true;
        known->missed = 0;
        return;
    }
    // The meter keeps this function and asks it anew at each open(), so a pairing made later is
    // noticed too.
    const auto isPaired = [this, address] { return _pairings.isPaired(address); };
    if (isPaired()) {
        // The notice is shown once in the life of this object, however many paired meters turn up.
        if (!std::exchange(_isPairedNoticeShown, true))
            emit notification(
                {textOf("PairedLaserFoundTitle"), textOf("PairedLaserFoundMessage"),
                 NotificationPopupType::Information, NotificationPopupMode::Permanent});
        return;
    }
    const LaserMeter::Identity identity{info.name(), address, isPaired};
    LaserMeter *meter = isLowEnergy
        ? static_cast<LaserMeter *>(new LowEnergyLaserMeter(_links.lowEnergyMeter(info), identity, this))
        : new ClassicLaserMeter(_links.classicMeter(info), identity, this);
    if (isLowEnergy)
        connect(meter, &LaserMeter::opened, this, [this, address] { _pairings.onConnected(address); });
    _meters << Meter{meter, isLowEnergy};
}

// A meter that no longer makes itself known may still answer, and one in use is silent anyway.
void Zarvo4xDiscovery::lookForMissing(const QSet<QString> &addresses)
{
    for (Meter &meter : _meters) {
        const bool isHere = addresses.contains(meter.meter->address()) || meter.meter->isTaken;
        meter.missed = isHere ? 0 : meter.missed + 1;
        // Acts on exactly the second pass in a row without the meter: a count of 1 may be chance,
        // and at 3 the test has already been asked for.
        if (meter.missed != 2)
            continue;
        meter.isPresent = false;
        // The test can answer at once and remove the head, so this loop needs a copy as well.
        for (Zarvo4xDevice *device : QList(_devices))
            if (device->meter() == meter.meter)
                device->testConnection([this, device = QPointer(device)](bool answers) {
                    // By the time of the answer the head may have been deleted or be in use; then
                    // it stays as it is.
                    if (!answers && device && device->isIdle())
                        remove(device);
                });
    }
}

bool Zarvo4xDiscovery::isNewPair(const LaserMeter *meter, const Box &box) const
{
    // Asked before and after the test, as the box or the list may change in between.
    return box.isPresent && std::ranges::none_of(_devices, [&](const Zarvo4xDevice *device) {
               return device->meter() == meter && device->box() == box.box;
           });
}

void Zarvo4xDiscovery::testPairs()
{
    QList<Zarvo4xDevice *> candidates;
    // Each meter is tried with each box: two of both give up to four candidates, less the pairs
    // already listed and those with a part in use.
    for (const Meter &meter : _meters)
        for (const Box &box : _boxes)
            if (meter.isPresent && !meter.meter->isTaken && !box.box->isTaken && isNewPair(meter.meter, box))
                candidates << new Zarvo4xDevice(
                    meter.isLowEnergy ? kZarvo41 : kZarvo40, meter.meter, box.box, &_operations, this);
    testNext(candidates);
}

void Zarvo4xDiscovery::testNext(QList<Zarvo4xDevice *> candidates)
{
    if (candidates.isEmpty()) {
        // The interval counts from the end of a round, however long its tests took.
        if (_isStarted)
            _nextTest.start();
        return;
    }
    Zarvo4xDevice *candidate = candidates.takeFirst();
    candidate->testConnection([=, this](bool answers) {
        // Meanwhile the box may have been unplugged, or a test begun before a stop has found the head.
        if (answers
            && isNewPair(candidate->meter(), *std::ranges::find(_boxes, candidate->box(), &Box::box))) {
            _devices << candidate;
            connect(candidate, &Zarvo4xDevice::gone, this, [=, this] { remove(candidate); });
            emit added(candidate);
        } else {
            // Deleted later, since this runs in the answer to the candidate's own test.
            candidate->deleteLater();
        }
        testNext(candidates);
    });
}

void Zarvo4xDiscovery::remove(Zarvo4xDevice *device)
{
    // Emits once for each head, even when several paths report the same loss. The parts stay, so
    // the pair counts as new and can be found again in a later round.
    if (_devices.removeOne(device))
        emit removed(device);
}

} // namespace vardel
