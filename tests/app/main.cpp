#include "support/SystemBus.h"
#include "ui/Ui.h"

#include <QApplication>
#include <gtest/gtest.h>

int main(int argc, char *argv[])
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    qputenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nowhere"); // keeps off the key store of whoever runs this
    qputenv("CUPS_SERVER", "/nowhere"); // and off the printers
    QApplication app(argc, argv);
    const vardel::SystemBus system;
    app.setQuitOnLastWindowClosed(false);
    vardel::prepareUi();
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
