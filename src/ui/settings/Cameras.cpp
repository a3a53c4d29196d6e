/*
 * Gathers the cameras with their formats and cuts each camera's formats down to a short list to
 * choose from. The cameras are read once, when Cameras is built, and its queries use that copy, so
 * a camera plugged in later appears only in a new object. resolutions and resolutionIndex both go
 * through offeredBy, which is why a position in one list is valid for the other.
 */
#include "ui/settings/Cameras.h"

#include "core/JsonText.h"
#include "core/Logger.h"
#include "model/FieldArchive.h"
#include "ui/photos/DeviceCamera.h"
#include "ui/photos/FolderCamera.h"

#include <nlohmann/json.hpp>
#include <set>

namespace vardel {

CameraAndResolutions::CameraAndResolutions(
    QString id, QString name, std::vector<VideoEncoding> resolutions, bool isBack)
    : id(std::move(id))
    , name(std::move(name))
    , isBack(isBack)
    , availableResolutions(std::move(resolutions))
{
    const auto pixels = [](const VideoEncoding &format) { return quint64(format.width) * format.height; };
    // Most pixels first, then the higher frame rate, so the first format met for a size is its
    // fastest. Formats equal in both keep the order in which the camera gave them.
    std::ranges::stable_sort(availableResolutions, [&](const VideoEncoding &a, const VideoEncoding &b) {
        return std::pair(pixels(a), a.frameRate()) > std::pair(pixels(b), b.frameRate());
    });
    constexpr quint32 kUsualHeights[] = {2160, 1440, 1080, 720, 480, 360};
    std::set<quint64> sizes;
    // insert answers false for a pixel count already seen: after 1920 x 1080 at 30 frames, the
    // same size at 15 is passed over.
    for (const VideoEncoding &format : availableResolutions)
        if (sizes.insert(pixels(format)).second && std::ranges::count(kUsualHeights, format.height))
            availableFriendlyResolutions.push_back(format);
    // The order by pixels is not yet one by height: 3840 x 1080 has more pixels than 2560 x 1440
    // but belongs below it here.
    std::ranges::stable_sort(availableFriendlyResolutions, std::greater(), &VideoEncoding::height);
    // A camera without a usual height still offers its largest format, so this list is empty only
    // if the camera names no formats.
    if (availableFriendlyResolutions.empty() && !availableResolutions.empty())
        availableFriendlyResolutions.push_back(availableResolutions.front());
}

std::vector<CameraAndResolutions> getAvailableCamerasAndResolutions()
{
    // A folder that is set takes the place of the devices, which are then not asked.
    if (const QString folder = FolderCamera::folder(); !folder.isEmpty())
        return FolderCamera::available(folder);
    std::vector<CameraAndResolutions> cameras;
    for (const auto &[id, camera] : DeviceCamera::available()) {
        std::vector<VideoEncoding> formats;
        for (const QCameraFormat &offered : camera.videoFormats()) {
            VideoEncoding format;
            format.width = quint32(offered.resolution().width());
            format.height = quint32(offered.resolution().height());
            // The rate becomes a fraction in thousandths: 29.97 is kept as 29970 / 1000.
            format.frameRateNumerator = quint32(std::lround(offered.maxFrameRate() * 1000));
            format.frameRateDenominator = 1000;
            format.pixelAspectRatioNumerator = format.pixelAspectRatioDenominator = 1;
            format.subType = QVideoFrameFormat::pixelFormatToString(offered.pixelFormat());
            formats.push_back(std::move(format));
        }
        cameras.emplace_back(
            id, camera.description(), std::move(formats), camera.position() == QCameraDevice::BackFace);
    }
    if (cameras.empty())
        logError("PhotoDialog", "Returned no video devices.");
    return cameras;
}

Cameras::Cameras(QObject *parent)
    : QObject(parent)
    , _cameras(getAvailableCamerasAndResolutions())
{
}

QVariantList Cameras::all() const
{
    QVariantList list;
    for (const CameraAndResolutions &camera : _cameras)
        list << QVariantMap{{"id", camera.id}, {"name", camera.name}};
    return list;
}

// The reference points into _cameras, or to one shared empty list for an unknown id, so callers
// can loop over it without a check.
const std::vector<VideoEncoding> &Cameras::offeredBy(const QString &cameraId) const
{
    static const std::vector<VideoEncoding> none;
    const auto camera = std::ranges::find(_cameras, cameraId, &CameraAndResolutions::id);
    return camera == _cameras.end() ? none : camera->availableFriendlyResolutions;
}

QVariantList Cameras::resolutions(const QString &cameraId) const
{
    QVariantList list;
    for (const VideoEncoding &format : offeredBy(cameraId)) {
        Json stored = Json::object();
        writeFields(format, stored);
        list << QVariantMap{{"name", format.friendlyName(false)}, {"encoding", variantOf(stored)}};
    }
    return list;
}

int Cameras::resolutionIndex(const QString &cameraId, const QVariantMap &encoding) const
{
    VideoEncoding wanted;
    // The settings' map is read back into a VideoEncoding, so whole formats are compared and not
    // their friendly names.
    readFields(wanted, jsonOf(encoding));
    const auto &offered = offeredBy(cameraId);
    const auto found = std::ranges::find(offered, wanted);
    return found == offered.end() ? -1 : int(found - offered.begin());
}

} // namespace vardel
