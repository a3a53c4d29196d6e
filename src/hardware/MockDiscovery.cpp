/*
 * Announces two Pelmar heads and one Zarvo4x head that replay sample files below one devices
 * folder, all at once within start(). The heads are children of this object, so it owns them, and
 * their presence is what tells a second start() to do nothing.
 */
#include "hardware/MockDiscovery.h"

#include "hardware/pelmar/PelmarMockDevice.h"
#include "hardware/zarvo4x/Zarvo4xMockDevice.h"

namespace vardel {

MockDiscovery::MockDiscovery(const QString &devicesFolder, QObject *parent)
    : HardwareDiscovery(parent)
    , _folder(devicesFolder)
{
}

void MockDiscovery::start()
{
    if (!children().isEmpty())
        return;
    const QString pelmar = _folder + "/Pelmar/Mock/";
    emit added(new PelmarMockDevice(
        "Kitchen Sample", pelmar + "KitchenMeasure2.csv",
        {4.821612f, 0.615703f, 2.507903f / 1000, 73.38697f / 1000, 2.5f, -5.6f}, this));
    emit added(new PelmarMockDevice(
        "Ceiling Sample", pelmar + "CeilingLaserMeasure.csv",
        {0.191f, -0.052f, -3.46f / 1000, 73.82599f / 1000, 2.5f, -5.6f}, this));
    emit added(new Zarvo4xMockDevice(_folder + "/Zarvo/Mock/MockData.csv", this));
}

} // namespace vardel
