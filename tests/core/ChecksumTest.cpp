/*
 * Checks that a checksum covers a device from its start, whatever the reading position.
 */
#include "core/Checksum.h"

#include <QBuffer>
#include <gtest/gtest.h>

using namespace vardel;

TEST(Checksum, CoversTheWholeContentWhereverItStands)
{
    QByteArray bytes = "stone";
    QBuffer content(&bytes);
    EXPECT_EQ(checksum(content), ""); // not open
    content.open(QIODevice::ReadOnly);
    content.seek(3);
    EXPECT_EQ(checksum(content), "3D1Q2o2sBB9mDkuoUzmSiZXncdmcM8yGj1gpgAgp44I=");
    // The device is back at its start afterwards, not at 3.
    EXPECT_EQ(content.readAll(), "stone");
}
