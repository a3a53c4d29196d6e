/*
 * Checks which of a camera's formats are offered, in what order and with which rate, by comparing
 * the joined texts with the expected ones.
 */
#include "ui/settings/Cameras.h"

#include <gtest/gtest.h>

using namespace vardel;

// One format for each usual size, the fastest, and never none.
TEST(Cameras, OfferAFewOfTheirFormats)
{
    // The rate is frames over in: 30000 over 1001 is 29.97, shown as 29, so 60 wins at the same
    // size.
    const auto format = [](quint32 width, quint32 height, quint32 frames, quint32 in = 1) {
        VideoEncoding format;
        format.width = width;
        format.height = height;
        format.frameRateNumerator = frames;
        format.frameRateDenominator = in;
        return format;
    };
    // In the last case the 800x600 format with a denominator of 0 has no rate, so the one at 15 is
    // offered in its place.
    const struct {
        std::vector<VideoEncoding> formats;
        const char *offered;
    } cases[] = {
        {{}, ""},
        {{format(640, 480, 30), format(1920, 1080, 30000, 1001), format(1920, 1080, 60)},
         "1920x1080 at 60, 640x480 at 30"},
        {{format(1440, 1080, 30), format(1920, 1080, 30000, 1001)}, "1920x1080 at 29, 1440x1080 at 30"},
        {{format(640, 512, 30), format(800, 600, 30, 0), format(800, 600, 15)}, "800x600 at 15"},
    };
    for (const auto &[formats, offered] : cases) {
        QStringList texts;
        for (const VideoEncoding &each :
             CameraAndResolutions("1", "Front", formats).availableFriendlyResolutions)
            texts << QString("%1 at %2").arg(each.friendlyName(false)).arg(each.frameRate());
        EXPECT_EQ(texts.join(", ").toStdString(), offered);
    }
}
