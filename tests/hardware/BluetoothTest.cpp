#include "hardware/BluetoothDiscovery.h"
#include "hardware/HardwareReports.h"
#include "hardware/link/BleLink.h"
#include "hardware/link/BluetoothWatcher.h"
#include "hardware/link/RfcommLink.h"

#include <gtest/gtest.h>

using namespace vardel;

namespace {

class Head : public Device
{
public:
    void connectDevice() override { _phase = Phase::Connected; }
    void disconnectDevice() override { endConnection(); }
    void measure() override { }
};

QBluetoothDeviceInfo peer(const QString &address, const QString &name)
{
    return {QBluetoothAddress(address), name, 0};
}

TEST(Bluetooth, HeadsComeAndGo)
{
    HardwareManager manager;
    HardwareReports reports(manager);
    BluetoothWatcher watcher;
    manager.addDiscovery(
        new BluetoothDiscovery(&watcher, "Pelmar", [](const QBluetoothDeviceInfo &) { return new Head; }));
    const QString address = "00:13:43:00:00:01";
    emit watcher.found(peer(address, "PELMAR"));
    emit watcher.found(peer(address, "PELMAR"));
    emit watcher.found(peer("00:13:43:00:00:02", "Pelmar 2"));
    EXPECT_EQ(reports.until({}, 0), QStringList("added"));

    Device *head = manager.devices()[0];
    manager.connectTo(head);
    for (int i = 0; i < 3; ++i)
        emit watcher.passed({});
    EXPECT_EQ(manager.devices().size(), 1) << "a connected head is silent";
    head->disconnectDevice();
    reports.until("disconnected");
    emit watcher.passed({});
    emit watcher.passed({address});
    emit watcher.passed({});
    EXPECT_EQ(manager.devices().size(), 1) << "missed once";
    emit watcher.passed({});
    EXPECT_TRUE(manager.devices().isEmpty());
}

// Needs no radio: whatever this computer has, opening ends in one signal.
TEST(Bluetooth, LinksToNobodyAreClosed)
{
    const auto info = peer("00:13:43:00:00:01", "Nobody");
    const QBluetoothUuid uuid(QString("d776ffff-2541-829b-f84a-b2cef9a9f9ef"));
    BleLink ble(info, {uuid, uuid, uuid, true});
    RfcommLink rfcomm(info.address());
    for (Link *link : {static_cast<Link *>(&ble), static_cast<Link *>(&rfcomm)}) {
        int closed = 0;
        QObject::connect(link, &Link::closed, [&] { ++closed; });
        link->open();
        EXPECT_FALSE(link->write("x"));
        EXPECT_TRUE(QTest::qWaitFor([&] { return closed > 0; }, 25000));
        EXPECT_EQ(closed, 1);
    }
    BluetoothWatcher watcher;
    watcher.start();
    QTest::qWait(50);
    watcher.stop();
}

} // namespace
