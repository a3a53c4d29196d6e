#include "ui/Ui.h"

#include <QApplication>
#include <gtest/gtest.h>

int main(int argc, char *argv[])
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QApplication app(argc, argv); // as the program has it
    // No real printer: nobody listens there, unless a test stands in for the print service.
    qputenv("CUPS_SERVER", "/tmp/vardel-printers-" + QByteArray::number(app.applicationPid()));
    vardel::prepareUi();
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
