#pragma once

#include <QSet>
#include <QString>

namespace vardel {

// Which devices the user has paired with this computer. The system may pair by itself when the program
// connects by Bluetooth LE: that does not count, and is undone in the end.
class BluetoothPairings
{
public:
    ~BluetoothPairings();

    bool isPaired(const QString &address) const;
    void onConnected(const QString &address); // to a device that was not paired before

private:
    QSet<QString> _own;
};

} // namespace vardel
