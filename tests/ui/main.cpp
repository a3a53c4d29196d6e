#include "ui/Ui.h"

#include <QGuiApplication>
#include <gtest/gtest.h>

int main(int argc, char *argv[])
{
    qputenv("QT_QPA_PLATFORM", "offscreen");
    qputenv("QT_QUICK_BACKEND", "software");
    QGuiApplication app(argc, argv);
    vardel::prepareUi();
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
