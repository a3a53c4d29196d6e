#pragma once

#include "session/Designer.h"

#include <array>

class QSoundEffect;

namespace vardel {

// Short sounds that spare a look at the screen. A new one cuts the last one short.
class Sounds
{
public:
    Sounds();
    ~Sounds();
    void play(UxDesignerAudioType sound);

private:
    // By their kinds; made when they are first wanted
    std::array<std::unique_ptr<QSoundEffect>, int(UxDesignerAudioType::PhotoTaken) + 1> _effects;
    QSoundEffect *_playing = nullptr;
};

} // namespace vardel
