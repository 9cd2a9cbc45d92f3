// What shapes a sound after its making: filters, echoes, rooms, loudness.
#pragma once

#include "tools/soundmaker/Recipe.h"
#include "tools/soundmaker/Sound.h"

namespace soundmaker {

// Stays steady while its frequency moves.
class Filter {
public:
    enum class Kind { Low, High, Band, Peak };
    explicit Filter(Kind kind) : kind(kind) {}
    void Set(double frequency, double quality, double decibels = 0);
    double Step(double in);

private:
    Kind kind;
    double g = 0.1, k = 1, a = 0.9, mix = 0;
    double first = 0, second = 0;
};

struct Context {
    bool isLoop = false;  // the end runs on into the beginning
    uint32_t seed = 1;
};

void Process(const Statement& step, Sound& sound, const Context& context);

// Perceived loudness in decibels below full scale (the broadcast weighting).
double Loudness(const Sound& sound, bool isLoop);       // of the loudest 0.4 s
double WholeLoudness(const Sound& sound, bool isLoop);  // of all but the quiet parts: for music
double Peak(const Sound& sound);
void Limit(Sound& sound, double ceiling, bool isLoop);  // turns peaks down, smoothly

}  // namespace soundmaker
