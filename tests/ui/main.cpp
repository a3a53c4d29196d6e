#include "ui/Ui.h"

#include <QApplication>
#include <gtest/gtest.h>

int main(int argc, char *argv[])
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QApplication app(argc, argv); // as the program has it
    vardel::prepareUi();
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
