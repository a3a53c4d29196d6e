/*
 * Plays a single sound at a time, loading each effect from the Qt resources on its first use and
 * keeping it for the next.
 */
#include "ui/designer/Sounds.h"

#include <QSoundEffect>

namespace vardel {

static constexpr const char *kFiles[]
    = {"complete_capture", "start_capture", "device_connected", "device_disconnected",
       "invalid_capture",  "start_command", "camera_shutter"};
// Only the count is compared here; the order of kFiles must be kept in line with the enum by hand.
static_assert(std::size(kFiles) == int(UxDesignerAudioType::PhotoTaken) + 1);

Sounds::Sounds() = default;
Sounds::~Sounds() = default;

void Sounds::play(UxDesignerAudioType sound)
{
    auto &effect = _effects.at(std::size_t(sound));
    if (!effect) {
        effect = std::make_unique<QSoundEffect>();
        effect->setSource(QUrl(QString("qrc:/sounds/%1.wav").arg(kFiles[int(sound)])));
    }
    if (_playing)
        _playing->stop();
    _playing = effect.get();
    _playing->play();
}

} // namespace vardel
