/*
 * Runs the hardware tests while a SystemBus object and a Qt application exist.
 */
#include "support/SystemBus.h"

#include <QCoreApplication>
#include <gtest/gtest.h>

int main(int argc, char **argv)
{
    QCoreApplication app(argc, argv);
    const vardel::SystemBus system;
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
