/*
 * Lists the fields of an encoding for reading and writing, and derives from them the rate, ratio
 * and names that are shown.
 */
#include "model/entities/VideoEncoding.h"

#include "model/FieldArchive.h"

#include <cmath>

namespace vardel {

void VideoEncoding::fields(FieldArchive &ar)
{
    ar("Width", width);
    ar("Height", height);
    ar("FrameRateNumerator", frameRateNumerator);
    ar("FrameRateDenominator", frameRateDenominator);
    ar("PixelAspectRatioNumerator", pixelAspectRatioNumerator);
    ar("PixelAspectRatioDenominator", pixelAspectRatioDenominator);
    ar("ProfileId", profileId);
    ar("SubType", subType);
    ar("BitRate", bitRate);
}

quint32 VideoEncoding::frameRate() const
{
    // Whole division drops the fraction: 30000 / 1001 gives 29. A zero denominator gives 0.
    return frameRateDenominator ? frameRateNumerator / frameRateDenominator : 0;
}

double VideoEncoding::aspectRatio() const
{
    // For 1920 by 1080, 177.78 is rounded to 178 and gives 1.78.
    return height ? std::round(100.0 * width / height) / 100 : std::nan("");
}

QString VideoEncoding::name() const
{
    return QStringLiteral("%1x%2").arg(width).arg(height);
}

QString VideoEncoding::friendlyName(bool showAdvanced) const
{
    return showAdvanced ? QStringLiteral("%1 [%2] %3 FPS").arg(name()).arg(aspectRatio()).arg(frameRate())
                        : name();
}

bool VideoEncoding::operator==(const VideoEncoding &other) const
{
    // Compares whole rates, so 30000/1001 equals 29/1; subtype, bit rate and profile do not count.
    return width == other.width && height == other.height && frameRate() == other.frameRate();
}

} // namespace vardel
