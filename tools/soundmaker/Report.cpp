/*
 * Boils a sound down to one line of text: length, levels, brightness and loop seam. One pass over
 * the left channel gathers sums of samples and steps, while filtered copies of the whole sound
 * tell what a phone loses and what share lies above 3 kHz.
 */
#include "tools/soundmaker/Report.h"

#include "tools/soundmaker/Processing.h"

#include <algorithm>
#include <cstdio>

namespace soundmaker {
namespace {

double Energy(const Sound& sound) {
    double energy = 0;
    for (const float sample : sound.left) energy += sample * sample;
    return energy;
}

// Filters its own copy, for the sound is taken by value.
Sound WithoutBelow(const char* hertz, Sound sound, bool isLoop) {
    Statement step;
    step.word = "highpass";
    step.words = {hertz};
    Process(step, sound, {isLoop});
    return sound;
}

}  // namespace

std::string Report(const std::string& name, const Sound& sound, bool isLoop) {
    const std::vector<float>& samples = sound.left;
    double sum = 0, change = 0, jump = 0;
    for (size_t i = 1; i < samples.size(); ++i) {
        const double step = samples[i] - samples[i - 1];
        sum += samples[i];
        // A sine's steps grow with its frequency, so the root of change over energy gives the
        // centre in hertz below.
        change += step * step;
        jump = std::max(jump, std::abs(step));
    }
    const double energy = std::max(Energy(sound), 1e-12), loudness = Loudness(sound, isLoop);
    const double onPhone = Loudness(WithoutBelow("400", sound, isLoop), isLoop);  // its speaker plays nothing below
    const double lost = loudness - onPhone;
    // Up to 1, the jump from end to start is no larger than the largest one inside.
    const double seam = isLoop ? std::abs(samples.front() - samples.back()) / jump : 0;
    char line[240];
    std::snprintf(line, sizeof line,
                  "%-44s %6.2f s  peak %5.1f dB  loudness %5.1f  lost on a phone %4.1f%s  above 3 kHz %2.0f %%  "
                  "centre %5.0f Hz  offset %6.4f  seam %4.2f %s\n",
                  name.c_str(), double(samples.size()) / Rate, 20 * std::log10(Peak(sound) + 1e-9), loudness, lost,
                  lost > 4 ? " (!)" : "    ", 100 * Energy(WithoutBelow("3000", sound, isLoop)) / energy,
                  std::sqrt(change / energy) * Rate / (2 * Pi), sum / double(samples.size()), seam,
                  sound.right.empty() ? "" : "stereo");
    return line;
}

}  // namespace soundmaker
