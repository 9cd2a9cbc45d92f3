/*
 * Applies the steps of a recipe to a sound in place, then measures and limits the result. Process
 * looks at a statement's first word and hands the sound to the matching step. Most steps go
 * through EachChannel, while echo and reverb mix the two sides and so make a mono sound stereo
 * first. Where a filter or delay line carries state in a loop, the end is run through unheard
 * beforehand, so that the seam does not click. Both loudness measures read the same overlapping
 * windows, and Limit lowers only what surrounds a peak.
 */
#include "tools/soundmaker/Processing.h"

#include <algorithm>

namespace soundmaker {
namespace {

// Runs `step` over the samples. In a loop the end runs first, unheard, so that the beginning goes
// on from it.
template <class Step>
void Run(std::vector<float>& samples, bool isLoop, Step step) {
    const size_t count = samples.size();
    // The unheard pass covers at most the last four seconds: a 10 s loop runs from 6 s to 10 s
    // first. Its results are dropped, so the second pass still finds the samples unchanged.
    // Without a loop it starts at `count` and does nothing.
    for (size_t i = isLoop ? count - std::min<size_t>(count, Rate * 4) : count; i < count; ++i)
        step(samples[i], double(i) / Rate, i);
    for (size_t i = 0; i < count; ++i) samples[i] = float(step(samples[i], double(i) / Rate, i));
}

// An empty right channel means mono, so `work` then runs once. The number it gets lets the two
// sides draw different random seeds.
template <class Work>
void EachChannel(Sound& sound, Work work) {
    work(sound.left, 0);
    if (!sound.right.empty()) work(sound.right, 1);
}

void Pass(const Statement& step, Sound& sound, const Context& context, Filter::Kind kind) {
    const double seconds = double(sound.left.size()) / Rate;
    Curve frequency = step.CurveWord(0, 1000);
    frequency.Stretch(seconds);
    const double quality = step.Number("q", kind == Filter::Kind::Band ? 1.5 : 0.707);
    const double decibels = step.Number("gain", 0);
    const double wander = step.Number("wander", 0);  // octaves, at random
    EachChannel(sound, [&](std::vector<float>& samples, int channel) {
        const uint32_t seed = context.seed + uint32_t(step.line * 2 + channel);
        const Drift drift(step.Number("speed", 1), std::max(seconds, 0.01), seed);
        // One filter for each channel, since it remembers what it has heard.
        Filter filter(kind);
        Run(samples, context.isLoop, [&](double in, double time, size_t index) {
            const double octaves = index % 16 == 0 && wander > 0 ? wander * drift.At(time) : 0;
            // Coefficients are renewed every 16 samples because tan and pow are costly. Index 0 is
            // among them, so the heard pass begins with the right frequency. The drift counts in
            // octaves: a product of 1 doubles the frequency, -1 halves it.
            if (index % 16 == 0) filter.Set(frequency.RatioAt(time) * std::pow(2, octaves), quality, decibels);
            return filter.Step(in);
        });
    });
}

void Gusts(const Statement& step, Sound& sound, const Context& context) {  // level that wanders at random
    const double depth = step.NumberWord(0, 6), speed = step.Number("speed", 1);
    const double seconds = std::max(0.01, double(sound.left.size()) / Rate);
    EachChannel(sound, [&](std::vector<float>& samples, int channel) {
        const Drift drift(speed, seconds, context.seed + uint32_t(step.line * 2 + channel));
        double gain = 1;
        // No run-in is needed even in a loop: the gain is set anew at index 0 and depends on no
        // earlier sample.
        Run(samples, false, [&](double in, double time, size_t index) {
            if (index % 16 == 0) gain = Gain(depth * drift.At(time));
            return in * gain;
        });
    });
}

void Tremolo(const Statement& step, Sound& sound, const Context& context) {
    Curve rate = step.CurveWord(0, 8);
    const double seconds = double(sound.left.size()) / Rate, depth = step.Number("depth", 0.5);
    rate.Stretch(seconds);
    // A loop needs a whole number of swings, at least one, or the level would jump at the seam.
    // 8.3 a second over 2 s is 16.6 swings, rounded to 17, so the rate becomes 8.5. Only the
    // curve's first value counts here.
    if (context.isLoop) rate = Curve(std::max(1.0, std::round(rate.First() * seconds)) / seconds);
    const double start = step.Number("phase", 0);  // 0.5 begins at the quietest
    EachChannel(sound, [&](std::vector<float>& samples, int) {
        double phase = start;
        Run(samples, false, [&](double in, double time, size_t) {
            // Summing the phase keeps it continuous while the rate changes; rate times time would
            // jump. The gain then moves between 1 at whole phases and 1 - depth at half ones.
            phase += rate.At(time) / Rate;
            return in * (1 - depth * (0.5 - 0.5 * std::cos(2 * Pi * phase)));
        });
    });
}

void Drive(const Statement& step, Sound& sound) {  // warm saturation
    const double amount = Gain(step.NumberWord(0, 6));
    EachChannel(sound, [&](std::vector<float>& samples, int) {
        // Dividing by tanh(amount) keeps full scale at 1 while quiet samples rise: with an amount
        // of 2, a sample of 0.1 becomes about 0.2.
        for (float& sample : samples) sample = float(std::tanh(sample * amount) / std::tanh(amount));
    });
}

void Widen(Sound& sound) {
    if (sound.right.empty()) sound.right = sound.left;
}

void Echo(const Statement& step, Sound& sound, const Context& context) {
    Widen(sound);
    // At least one sample, since the delay is the divisor that finds the slot.
    const size_t delay = std::max<size_t>(1, size_t(step.NumberWord(0, 0.25) * Rate));
    const double feedback = step.Number("feedback", 0.35), mix = step.Number("mix", 0.3);
    Filter dull[2] = {Filter(Filter::Kind::Low), Filter(Filter::Kind::Low)};
    for (Filter& filter : dull) filter.Set(step.Number("dull", 4000), 0.7);
    std::vector<double> lines[2] = {std::vector<double>(delay), std::vector<double>(delay)};
    const size_t count = sound.left.size();
    const size_t warm = context.isLoop ? std::min<size_t>(count, Rate * 6) : 0;
    for (size_t i = 0; i < warm + count; ++i) {
        // In a loop `place` first walks the last `warm` samples, then the whole sound. With a
        // count of 100 and a warm of 30, i = 0 reads sample 70 and i = 30 reads sample 0.
        const size_t place = (i + count - warm) % count, slot = i % delay;
        const double left = lines[0][slot], right = lines[1][slot];
        // Only the left line takes in the sound; the right one is fed by what leaves the left.
        // With a delay of 0.25 s the echo is heard left at 0.25 s, right at 0.5 s and left again
        // at 0.75 s, there scaled by the feedback. Both slots must be read before they are
        // overwritten.
        lines[0][slot] = dull[0].Step((sound.left[place] + sound.right[place]) * 0.5 + right * feedback);
        lines[1][slot] = dull[1].Step(left);  // from side to side
        if (i < warm) continue;
        sound.left[place] += float(left * mix);
        sound.right[place] += float(right * mix);
    }
}

// A room: eight echoes that feed one another.
void Reverb(const Statement& step, Sound& sound, const Context& context) {
    Widen(sound);
    static constexpr double seconds[8] = {0.0297, 0.0371, 0.0411, 0.0437, 0.0531, 0.0613, 0.0677, 0.0743};
    const double mix = step.NumberWord(0, 0.2), size = step.Number("size", 1), ring = step.Number("seconds", 1);
    std::vector<double> lines[8];
    double loss[8];
    std::vector<Filter> dull(8, Filter(Filter::Kind::Low));
    for (int i = 0; i < 8; ++i) {
        lines[i].resize(size_t(seconds[i] * size * Rate) + 1);
        // Chosen so that the room falls by 60 dB in `ring` seconds, whatever the length of a line.
        // At size 1 and a ring of 1 s, the 0.0297 s line keeps about 0.81 on each pass, and some
        // 34 passes leave a thousandth.
        loss[i] = std::pow(10, -3 * seconds[i] * size / ring);
        dull[size_t(i)].Set(step.Number("dull", 5000), 0.6);
    }
    Filter rumble[2] = {Filter(Filter::Kind::High), Filter(Filter::Kind::High)};
    for (Filter& filter : rumble) filter.Set(180, 0.7);
    const size_t count = sound.left.size();
    const size_t warm = context.isLoop ? std::min(count, size_t(ring * 2 * Rate)) : 0;
    for (size_t i = 0; i < warm + count; ++i) {
        const size_t place = (i + count - warm) % count;
        double out[8], sum = 0;
        // All eight outputs are read before any line is written, because every line takes in their
        // sum.
        for (int j = 0; j < 8; ++j) sum += out[j] = lines[j][i % lines[j].size()];
        const double in[2] = {rumble[0].Step(sound.left[place]), rumble[1].Step(sound.right[place])};
        // Taking a quarter of the sum from each of eight outputs mixes them without changing their
        // total energy, so only `loss` and the dulling filters make the room fade. Another number
        // of lines would need another share: 2 divided by that number. Even lines take the left
        // side, odd ones the right.
        for (int j = 0; j < 8; ++j)
            lines[j][i % lines[j].size()] = dull[size_t(j)].Step((out[j] - sum / 4) * loss[j] + in[j & 1]);
        if (i < warm) continue;
        sound.left[place] += float(mix * 0.5 * (out[0] - out[2] + out[4] - out[6]));
        sound.right[place] += float(mix * 0.5 * (out[1] - out[3] + out[5] - out[7]));
    }
}

void Chorus(const Statement& step, Sound& sound, const Context& context) {  // a second player, slightly off
    Widen(sound);
    const double mix = step.NumberWord(0, 0.5), depth = step.Number("depth", 0.003) * Rate, base = 0.012 * Rate;
    const size_t count = sound.left.size();
    const double seconds = double(count) / Rate;
    double rate = step.Number("speed", 0.6);
    // As in Tremolo, a loop gets a whole number of sweeps, so that the delay ends where it began.
    if (context.isLoop) rate = std::max(1.0, std::round(rate * seconds)) / seconds;
    int channel = 0;
    EachChannel(sound, [&](std::vector<float>& samples, int) {
        // The delayed voice reads this copy; reading `samples` would pick up places already
        // changed and feed the chorus into itself.
        const std::vector<float> dry = samples;
        const double turn = channel++ * 0.25;
        for (size_t i = 0; i < count; ++i) {
            const double back = base + depth * std::sin(2 * Pi * (rate * double(i) / Rate + turn));
            double place = double(i) - back;
            // Nothing sounds before the beginning, so the first samples stay dry, except in a
            // loop, where the delay reaches back into the end.
            if (place < 0) {
                if (!context.isLoop) continue;
                place += double(count);
            }
            const size_t index = size_t(place);
            const double t = place - double(index);
            // Blends the two neighbours of a place between samples: 99.25 takes three quarters of
            // sample 99 and one quarter of sample 100.
            samples[i] += float(mix * (dry[index] * (1 - t) + dry[(index + 1) % count] * t));
        }
    });
}

// Weighted power of each 0.4 s, one every 0.05 s.
std::vector<double> WindowPowers(const Sound& sound, bool isLoop) {
    constexpr size_t Hop = Rate / 20, Hops = 8;
    // Sounds shorter than 0.4 s are padded with silence, and one more hop holds an unfinished
    // rest. At least nine hops exist, so the result is never empty, which Loudness relies on.
    std::vector<double> hops(std::max(sound.left.size(), Hops * Hop) / Hop + 1);
    const auto add = [&](const std::vector<float>& samples) {
        Filter head(Filter::Kind::High), rumble(Filter::Kind::High);
        head.Set(1500, 0.707);  // the head's shadow lifts what is high by 4 dB
        rumble.Set(38, 0.5);
        size_t i = 0;
        for (const float sample : samples) {
            const double value = rumble.Step(sample + 0.58 * head.Step(sample));
            hops[i++ / Hop] += value * value;
        }
    };
    add(sound.left);
    // Mono counts twice, so it measures the same as a stereo sound with two equal sides.
    add(sound.right.empty() ? sound.left : sound.right);
    std::vector<double> powers;
    // In a loop a window starts at every hop and wraps round the end; otherwise only windows that
    // fit are taken.
    for (size_t i = 0; i + (isLoop ? 1 : Hops) <= hops.size(); ++i) {
        double sum = 0;
        for (size_t j = 0; j < Hops; ++j) sum += hops[(i + j) % hops.size()];
        powers.push_back(sum / (Hops * Hop));
    }
    return powers;
}

// Silence gets -100, since its logarithm would be minus infinity.
double DecibelsOf(double power) { return power > 0 ? -0.691 + 10 * std::log10(power) : -100; }

}  // namespace

void Filter::Set(double frequency, double quality, double decibels) {
    // The tangent grows without bound towards half the sample rate, hence the upper clamp. The
    // filter's memory is left alone, so it can be retuned in mid-sound.
    g = std::tan(Pi * std::clamp(frequency, 10.0, Rate * 0.45) / Rate);
    // Divided by 40 and not 20 because the peak's gain at its centre comes out as `lift` squared.
    const double lift = std::pow(10, decibels / 40);
    k = kind == Kind::Peak ? 1 / (quality * lift) : 1 / quality;
    mix = k * (lift * lift - 1);
    a = 1 / (1 + g * (g + k));
}

double Filter::Step(double in) {
    const double rest = in - second;
    const double band = a * first + g * a * rest;
    const double low = second + g * band;
    // `first` and `second` are the states of two trapezoidal integrators. They must be updated
    // after band and low are known, as both depend on the old values.
    first = 2 * band - first;
    second = 2 * low - second;
    switch (kind) {
        case Kind::Low: return low;
        case Kind::High: return in - k * band - low;
        case Kind::Band: return k * band;
        case Kind::Peak: return in + mix * band;
    }
    return in;
}

void Process(const Statement& step, Sound& sound, const Context& context) {
    // Steps further down divide by the length of the sound.
    if (sound.left.empty()) return;
    if (step.word == "lowpass") Pass(step, sound, context, Filter::Kind::Low);
    else if (step.word == "highpass") Pass(step, sound, context, Filter::Kind::High);
    else if (step.word == "bandpass") Pass(step, sound, context, Filter::Kind::Band);
    else if (step.word == "peak") Pass(step, sound, context, Filter::Kind::Peak);
    else if (step.word == "gusts") Gusts(step, sound, context);
    else if (step.word == "tremolo") Tremolo(step, sound, context);
    else if (step.word == "drive") Drive(step, sound);
    else if (step.word == "echo") Echo(step, sound, context);
    else if (step.word == "reverb") Reverb(step, sound, context);
    else if (step.word == "chorus") Chorus(step, sound, context);
    else step.Fail("no step '" + step.word + "'");
}

double Peak(const Sound& sound) {
    float peak = 0;
    for (const float sample : sound.left) peak = std::max(peak, std::abs(sample));
    for (const float sample : sound.right) peak = std::max(peak, std::abs(sample));
    return peak;
}

double Loudness(const Sound& sound, bool isLoop) {
    const std::vector<double> powers = WindowPowers(sound, isLoop);
    return DecibelsOf(*std::max_element(powers.begin(), powers.end()));
}

double WholeLoudness(const Sound& sound, bool isLoop) {
    const std::vector<double> powers = WindowPowers(sound, isLoop);
    const auto meanAbove = [&](double least) {
        double sum = 0, count = 0;
        for (const double power : powers)
            if (power > least) sum += power, ++count;
        return count > 0 ? sum / count : 0;
    };
    // Two gates. The inner mean skips windows near silence, the outer one skips those more than 10
    // dB below that mean. Powers of 0.1, 0.1 and 0.001 average 0.067, so the last falls under
    // 0.0067 and the result is the loudness of 0.1.
    return DecibelsOf(meanAbove(meanAbove(1e-7) / 10));
}

void Limit(Sound& sound, double ceiling, bool isLoop) {
    // About 4 ms to each side, but no more than half the sound.
    const size_t count = sound.left.size(), reach = std::min<size_t>(Rate / 250, count / 2);
    if (count == 0 || Peak(sound) <= ceiling) return;
    std::vector<float> gain(count, 1);
    for (size_t i = 0; i < count; ++i) {
        // The louder side sets one gain for both, so that the stereo image does not shift.
        const double peak = std::max(std::abs(sound.left[i]), sound.right.empty() ? 0.0f : std::abs(sound.right[i]));
        if (peak <= ceiling) continue;
        const double needed = ceiling / peak;
        // Spreads the needed gain over `reach` samples to both sides, keeping the lowest where
        // peaks overlap. With a ceiling of 0.84, a peak of 1.2 asks for 0.7.
        for (size_t j = 0; j <= 2 * reach; ++j) {
            if (!isLoop && (i + j < reach || i + j - reach >= count)) continue;
            float& at = gain[(i + j + count - reach) % count];
            at = std::min(at, float(needed));
        }
    }
    // The mean over the same reach never lies above what its middle needs.
    const auto at = [&](size_t place) -> double {  // shifted by `reach`
        if (isLoop) return gain[(place + count - reach) % count];
        return gain[std::min(std::max(place, reach) - reach, count - 1)];
    };
    // A running sum over 2 * reach + 1 gains: each turn adds the one ahead and, after use, drops
    // the one behind, so the cost does not grow with `reach`.
    double sum = 0;
    for (size_t j = 0; j < 2 * reach; ++j) sum += at(j);
    for (size_t i = 0; i < count; ++i) {
        sum += at(i + 2 * reach);
        const float mean = float(sum / double(2 * reach + 1));
        sound.left[i] *= mean;
        if (!sound.right.empty()) sound.right[i] *= mean;
        sum -= at(i);
    }
}

}  // namespace soundmaker
