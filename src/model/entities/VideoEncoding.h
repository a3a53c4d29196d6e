#pragma once

#include <QString>

namespace vardel {

class FieldArchive;

// A format that a camera offers.
struct VideoEncoding {
    void fields(FieldArchive &ar);

    quint32 width = 0, height = 0;
    quint32 frameRateNumerator = 0, frameRateDenominator = 0;
    quint32 pixelAspectRatioNumerator = 0, pixelAspectRatioDenominator = 0;
    int profileId = 0;
    QString subType; // of the media type
    quint32 bitRate = 0;

    quint32 frameRate() const; // whole frames a second
    double aspectRatio() const; // with two decimals; NaN without a height
    QString name() const; // "1920x1080"
    QString friendlyName(bool showAdvanced) const;
    // As the user tells them apart: by size and frame rate.
    bool operator==(const VideoEncoding &other) const;
};

} // namespace vardel
