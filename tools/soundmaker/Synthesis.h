// The sources: tone, noise, struck, pluck, bubble, voice. art/sounds/README.md tells what each
// understands.
#pragma once

#include "tools/soundmaker/Recipe.h"
#include "tools/soundmaker/Sound.h"

namespace soundmaker {

struct Note {
    double frequency = 0;  // 0: as the layer says
    double seconds = 0;    // how long it is held; 0: as the layer says
    double tune = 0;       // semitones on top
    double brightest = 0;  // what lies above this frequency fades; 0: nothing does
    size_t loop = 0;       // samples of the whole loop, for layers that sound without end; else 0
    uint32_t seed = 1;
};

bool IsSource(const std::string& word);
std::vector<float> Synthesise(const Statement& layer, const Note& note);

}  // namespace soundmaker
