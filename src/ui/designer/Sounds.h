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
    std::array<std::unique_ptr<QSoundEffect>, 7> _effects; // made when they are first wanted
    QSoundEffect *_playing = nullptr;
};

} // namespace vardel
