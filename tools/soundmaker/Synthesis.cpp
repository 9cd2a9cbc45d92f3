/*
 * Makes the samples of one layer of a sound for one note. Synthesise settles the length with a
 * Shape, lets one of the sources fill that many samples, then applies the note's brightness, the
 * layer's processing steps and at last the shape's loudness. Most sources follow a Pitch, which in
 * a loop is tuned so that whole cycles fit. Bubbles go their own way, as their length and fading
 * follow from their size. Random parts start from the note's seed, so the same note gives the same
 * samples.
 */
#include "tools/soundmaker/Synthesis.h"

#include "tools/soundmaker/Processing.h"

#include <algorithm>
#include <array>
#include <functional>

namespace soundmaker {
namespace {

// How loud a layer is over its life.
class Shape {
public:
    // The first rule that fits sets the length. A loop with neither length= nor decay= fills the
    // loop and never fades. A held note lasts as long as it is held plus its release, but one with
    // a decay rings out unless release= is given: with decay=0.5 a note of 0.2 s lasts 0.503 s,
    // and with release=0.1 as well it lasts 0.3 s.
    Shape(const Statement& layer, const Note& note)
        : attack(layer.Number("attack", 0.003)),
          decay(layer.Number("decay", 0)),
          release(layer.Number("release", 0.02)),
          level(layer.CurveOf("level", 0)) {
        const double length = layer.Number("length", 0);
        isEndless = note.loop && length == 0 && decay == 0;
        if (isEndless) seconds = double(note.loop) / Rate;
        else if (note.seconds > 0 && (decay == 0 || layer.Has("release"))) seconds = note.seconds + release;
        else if (length > 0) seconds = length;
        else if (decay > 0) seconds = attack + decay;
        else layer.Fail("'" + layer.word + "' needs length= or decay=");
        release = std::min(release, seconds / 2);
        level.Stretch(seconds);
    }

    size_t Samples() const { return size_t(std::lround(seconds * Rate)); }
    double At(double time) const {
        double gain = Gain(level.At(time));
        // No attack or release here, or each round of the loop would dip at the seam.
        if (isEndless) return gain;
        if (time < attack) gain *= 0.5 - 0.5 * std::cos(time / attack * Pi);
        else if (decay > 0) gain *= std::pow(10, -3 * (time - attack) / decay);
        // Comes on top of attack and decay. Synthesise asks up to 16 samples ahead, so the time
        // left may be negative; held at 0, the cosine can't rise again.
        const double left = seconds - time;
        if (left < release) gain *= 0.5 - 0.5 * std::cos(std::max(left, 0.0) / release * Pi);
        return gain;
    }

    double seconds = 0;
    bool isEndless = false;

private:
    double attack, decay, release;
    Curve level;
};

// Frequency over time. In a loop everything is pulled so that whole cycles fit.
class Pitch {
public:
    // The layer's own pitch= wins over the note's frequency, and "otherwise" serves where neither
    // is given.
    Pitch(const Statement& layer, const Note& note, double seconds, double otherwise = 440)
        : base(layer.CurveOf("pitch", otherwise)),
          bend(layer.CurveOf("bend", 0)),
          factor(Semitones(layer.Number("tune", 0) + note.tune)),
          vibrato(layer.Number("vibrato", 0)),
          vibratoRate(layer.Number("vibratorate", 5.5)),
          wobble(layer.Number("wobble", 0)),
          drift(layer.Number("wobblerate", 4), seconds, note.seed) {
        if (note.frequency > 0 && !layer.Has("pitch")) base = Curve(note.frequency);
        base.Stretch(seconds);
        bend.Stretch(seconds);
        if (!note.loop) return;
        // Vibrato must close before the cycles are counted: 5.5 Hz in a loop of 2.5 s makes 13.75
        // swings, so it becomes 14 swings at 5.6 Hz.
        vibratoRate = std::max(1.0, std::round(vibratoRate * seconds)) / seconds;
        double cycles = 0;
        // Counts the cycles with bend, vibrato and wobble included, then scales the pitch to a
        // whole number of them: 880.6 cycles become 881, a change too small to hear. Without this
        // the wave would jump at the seam.
        for (double time = 0; time < seconds; time += 1.0 / Rate) cycles += At(time) / Rate;
        factor *= std::max(1.0, std::round(cycles)) / cycles;
    }
    double At(double time) const {
        double semitones = bend.At(time);
        // Vibrato starts at a fifth of its depth and is full after 0.12 s.
        const double swell = std::min(1.0, time / 0.15 + 0.2);
        if (vibrato > 0) semitones += vibrato * swell * std::sin(2 * Pi * vibratoRate * time);
        if (wobble > 0) semitones += wobble * drift.At(time);
        return base.RatioAt(time) * factor * (semitones == 0 ? 1 : Semitones(semitones));
    }

private:
    Curve base, bend;
    double factor, vibrato, vibratoRate, wobble;
    Drift drift;
};

// Removes the corner that would fold back as a whistle.
double Corner(double phase, double step) {
    // Rises from -1 at the wrap to 0 one step later; the next line rises from 0 to 1 in the step
    // before it. Taken from a saw, which falls from 1 to -1 there, both sides meet at 0. The phase
    // must lie within 0 to 1.
    if (phase < step) return phase /= step, phase + phase - phase * phase - 1;
    if (phase > 1 - step) return phase = (phase - 1) / step, phase * phase + phase + phase + 1;
    return 0;
}

using Wave = std::function<double(double phase, double step)>;

Wave WaveOf(const Statement& layer) {
    const std::string name = layer.Text("wave", "sine");
    const double width = layer.Number("width", 0.5);
    if (name == "sine") return [](double phase, double) { return std::sin(2 * Pi * phase); };
    if (name == "triangle") return [](double phase, double) { return 1 - 4 * std::abs(phase - 0.5); };
    if (name == "saw") return [](double phase, double step) { return 2 * phase - 1 - Corner(phase, step); };
    if (name == "pulse")
        return [width](double phase, double step) {
            // The phase counted from the falling edge, wrapped into 0 to 1, so that one Corner
            // serves both edges: added where the pulse rises, subtracted where it falls.
            const double sinceFall = phase < width ? phase + 1 - width : phase - width;
            // The last terms take out the mean: a width of 0.25 averages -0.5 and gets 0.5 added.
            return (phase < width ? 1.0 : -1.0) + Corner(phase, step) - Corner(sinceFall, step) + 1 - 2 * width;
        };
    layer.Fail("no wave '" + name + "'");
}

// Each unison part gets a Pitch of its own, so in a loop each closes on whole cycles by itself.
// Dividing by the root of their number keeps the loudness about the same, since parts out of step
// add in power.
std::vector<float> Tone(const Statement& layer, const Note& note, const Shape& shape) {
    std::vector<float> samples(shape.Samples());
    const Wave wave = WaveOf(layer);
    const int unison = int(layer.Number("unison", 1));
    const double detune = layer.Number("detune", 0.12);
    Chance chance(note.seed);
    for (int part = 0; part < unison; ++part) {
        Note own = note;
        // Spreads the parts evenly in semitones: three at 0.12 lie at -0.12, 0 and 0.12.
        if (unison > 1) own.tune += detune * (2.0 * part / (unison - 1) - 1);
        const Pitch pitch(layer, own, shape.seconds);
        // Random starts keep unison parts from beginning as one loud peak; a single part starts at
        // 0.
        double phase = unison > 1 ? chance.Next() : 0, step = 0;
        for (size_t i = 0; i < samples.size(); ++i) {
            // The pitch changes slowly, so every eighth sample is enough and spares much work.
            if (i % 8 == 0) step = pitch.At(double(i) / Rate) / Rate;
            samples[i] += float(wave(phase, step) / std::sqrt(unison));
            phase += step;
            phase -= std::floor(phase);
        }
    }
    return samples;
}

std::vector<float> Noise(const Statement& layer, const Note& note, const Shape& shape) {
    std::vector<float> samples(shape.Samples());
    Chance chance(note.seed);
    for (float& sample : samples) sample = float(chance.Between(-1, 1));
    const std::string color = layer.Text("color", "pink");
    if (color == "white") return samples;
    if (color != "pink") layer.Fail("no color '" + color + "'");
    double a = 0, b = 0, c = 0;
    // A loop is filtered twice around and the second round overwrites the first. The slopes then
    // enter the start in the state the end leaves them in, and the seam can't be heard. The white
    // noise has to stay unchanged for this, hence the separate result.
    const size_t warm = shape.isEndless ? samples.size() : 0;
    std::vector<float> result(samples.size());
    for (size_t i = 0; i < warm + samples.size(); ++i) {
        const double white = samples[i % samples.size()];
        a = 0.99765 * a + white * 0.0990460;  // three slopes that add up to 3 dB an octave
        b = 0.96300 * b + white * 0.2965164;
        c = 0.57000 * c + white * 1.0526913;
        result[i % samples.size()] = float((a + b + c + white * 0.1848) * 0.3);
    }
    return result;
}

// The ratio multiplies the pitch; level and ring are shares of the lowest partial's.
struct Partial {
    double ratio, level, ring;  // ring: of the lowest one's
};

// Each list begins with {1, 1, 1}, on which Struck relies, as the shape fades like that one.
// Ratios close together beat: the steel pan's 1 and 1.003 at 440 Hz do so about 1.3 times a
// second.
std::vector<Partial> PartialsOf(const Statement& layer) {
    const std::string material = layer.Text("material", "bell");
    if (material == "bell") return {{1, 1, 1}, {2.756, 0.5, 0.55}, {5.404, 0.25, 0.3}, {8.933, 0.1, 0.15}};
    if (material == "marimba") return {{1, 1, 1}, {3.932, 0.28, 0.3}, {9.538, 0.1, 0.12}};
    if (material == "steelpan")
        return {{1, 1, 1},        {1.003, 0.4, 0.9},  {2.001, 0.55, 0.75},
                {3.01, 0.2, 0.5}, {4.03, 0.14, 0.35}, {5.3, 0.05, 0.2}};
    if (material == "glass")
        return {{1, 1, 1}, {2.32, 0.6, 0.7}, {4.25, 0.35, 0.5}, {6.63, 0.25, 0.35}, {9.38, 0.12, 0.2}};
    if (material == "wood") return {{1, 1, 1}, {2.572, 0.5, 0.6}, {4.644, 0.2, 0.4}, {6.984, 0.1, 0.3}};
    if (material == "metal")
        return {{1, 1, 1},         {1.342, 0.7, 0.9}, {1.871, 0.6, 0.8}, {2.513, 0.5, 0.7},
                {3.127, 0.4, 0.6}, {3.923, 0.3, 0.5}, {5.331, 0.2, 0.35}};
    if (material == "skin") return {{1, 1, 1}, {1.593, 0.5, 0.6}, {2.135, 0.3, 0.5}, {2.653, 0.15, 0.35}};
    if (material == "musicbox") return {{1, 1, 1}, {2.0, 0.15, 0.6}, {3.0, 0.1, 0.4}, {6.27, 0.18, 0.2}};
    layer.Fail("no material '" + material + "'");
}

// What hits a bar or picks a string is heard itself: a few milliseconds of noise. `hard` is 0 to 1.
void AddStrike(std::vector<float>& samples, double hard, uint32_t seed) {
    Chance chance(seed);
    Filter filter(Filter::Kind::Band);
    filter.Set(4000, 0.7);
    // The noise falls to 1/e every 2 ms, so after 12 ms it is down to a 400th and can stop.
    const size_t count = std::min(samples.size(), size_t(0.012 * Rate));
    for (size_t i = 0; i < count; ++i)
        samples[i] += float(3 * hard * filter.Step(chance.Between(-1, 1)) * std::exp(-double(i) / (0.002 * Rate)));
}

// Adds up one sine for each partial, all following the same pitch. The strike goes in before the
// shape is applied, so a slow attack softens it too.
std::vector<float> Struck(const Statement& layer, const Note& note, const Shape& shape) {
    std::vector<float> samples(shape.Samples());
    const Pitch pitch(layer, note, shape.seconds);
    const double ring = layer.Number("decay", 1);
    for (const Partial& partial : PartialsOf(layer)) {
        double phase = 0, step = 0, gain = 0;
        const double seconds = ring * partial.ring;
        for (size_t i = 0; i < samples.size(); ++i) {
            if (i % 16 == 0) {
                const double time = double(i) / Rate;
                step = pitch.At(time) * partial.ratio / Rate;
                // The shape itself already fades like the lowest partial.
                gain = step > 0.45 ? 0 : partial.level * std::pow(10, -3 * time * (1 / seconds - 1 / ring));
            }
            samples[i] += float(gain * std::sin(2 * Pi * phase));
            phase += step;
            phase -= std::floor(phase);
        }
    }
    AddStrike(samples, layer.Number("hard", 0.3), note.seed);
    return samples;
}

// A string as a short delay that feeds itself: the noise of the pluck turns into its tone.
std::vector<float> Pluck(const Statement& layer, const Note& note, const Shape& shape) {
    std::vector<float> samples(shape.Samples());
    // The delay's length is fixed, so the pitch is taken once at the start and later bend or
    // vibrato has no effect.
    const double frequency = Pitch(layer, note, shape.seconds).At(0);
    const double softness = layer.Number("soft", 0.5);
    const double period = Rate / frequency - 0.5;  // the averaging below takes half a sample
    const size_t length = size_t(period);
    // The delay holds whole samples; an all-pass filter adds the rest without changing the level.
    // At 440 Hz the period is 99.73, so 99 places and a rest of 0.73, which gives a factor of
    // 0.16.
    const double rest = period - double(length), allpass = (1 - rest) / (1 + rest);
    std::vector<double> string(length);
    Chance chance(note.seed);
    double smooth = 0, mean = 0;
    // Smooths the noise, the more the softer, and sums it up on the way.
    for (double& place : string) mean += place = smooth += (chance.Between(-1, 1) - smooth) * (1 - softness * 0.9);
    // A constant offset would lose just 0.1 % a round and linger under the tone.
    for (double& place : string) place -= mean / double(length);
    const size_t picked = std::max<size_t>(1, length / 5);  // a string plucked there lacks every fifth partial
    std::vector<double> comb = string;
    // Reads from the copy, because places already combed would feed into later ones.
    for (size_t i = 0; i < length; ++i) string[i] = comb[i] - 0.8 * comb[(i + length - picked) % length];
    double before = 0, in = 0, out = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        double& place = string[i % length];
        const double value = place;
        // Averaging neighbours dulls the high partials a little each round, as on a real string.
        // Just under one half, it lets the low ones fade as well.
        const double averaged = 0.4995 * (value + before);
        before = value;
        // Here "out" and "in" still hold the previous sample's values, so both are updated only
        // after use.
        out = allpass * (averaged - out) + in;
        in = averaged;
        place = out;
        samples[i] = float(value * 1.6);
    }
    AddStrike(samples, layer.Number("hard", 0.3), note.seed);
    return samples;
}

// Air rising in water: the smaller the bubble, the higher and shorter its ring.
std::vector<float> Bubble(const Statement& layer, const Note& note) {
    const double frequency = Pitch(layer, note, 0.1, 900).At(0), rise = layer.Number("rise", 1);
    const double radius = 3 / frequency;  // metres
    const double fading = 0.13 / radius + 0.0072 * std::pow(radius, -1.5);
    std::vector<float> samples(size_t(std::min(0.5, 7 / fading) * Rate));
    double phase = 0;
    const double gain = Gain(layer.Number("level", 0));
    for (size_t i = 0; i < samples.size(); ++i) {
        const double time = double(i) / Rate;
        // The pitch climbs in step with the fading: with rise=1 it is 1.7 times as high after
        // seven fading times.
        phase += frequency * (1 + 0.1 * rise * fading * time) / Rate;
        const double start = std::min(1.0, time / 0.0008);
        samples[i] = float(gain * start * std::sin(2 * Pi * phase) * std::exp(-fading * time));
    }
    return samples;
}

// Formants of a mouth: a as in father, E bed, e they, i see, o go, u too, A cat.
double Formant(const std::string& vowel, int which) {
    static const std::map<std::string, std::array<double, 3>> formants = {
        {"a", {850, 1220, 2810}}, {"E", {610, 2000, 2990}}, {"e", {440, 2400, 3000}}, {"i", {310, 2790, 3310}},
        {"o", {500, 900, 2710}},  {"u", {350, 850, 2670}},  {"A", {860, 1850, 2850}}};
    const auto found = formants.find(vowel);
    return found == formants.end() ? 0 : found->second[size_t(which)];
}

// A buzzing, breathy source runs through three band filters side by side, whose centres glide
// along the vowels in say=.
std::vector<float> Voice(const Statement& layer, const Note& note, const Shape& shape) {
    std::vector<float> source(shape.Samples());
    const Pitch pitch(layer, note, shape.seconds, 300);
    const double breath = layer.Number("breath", 0.08), size = layer.Number("size", 1);
    Chance chance(note.seed);
    double phase = 0, step = 0, dull = 0;
    for (size_t i = 0; i < source.size(); ++i) {
        // A tremble of up to 0.6 % keeps the voice from sounding like a machine.
        if (i % 8 == 0) step = pitch.At(double(i) / Rate) * (1 + chance.Between(-0.006, 0.006)) / Rate;
        const double saw = 2 * phase - 1 - Corner(phase, step);
        dull += (saw - dull) * 0.25;  // a throat is softer than a saw
        // The breath swells within each cycle, from 0.4 to 1.4 of its strength, so it pulses with
        // the voice rather than hissing evenly.
        source[i] = float(dull + breath * chance.Between(-1, 1) * (0.4 + phase));
        phase += step;
        phase -= std::floor(phase);
    }
    std::vector<float> samples(source.size());
    for (int which = 0; which < 3; ++which) {
        Curve center = layer.CurveOf("say", 0, [&](const std::string& vowel) { return Formant(vowel, which); });
        if (center.First() == 0) layer.Fail("'voice' needs say=");
        center.Stretch(shape.seconds);
        Filter filter(Filter::Kind::Band);
        const double width[] = {7, 12, 16}, gain[] = {1, 0.6, 0.35};
        for (size_t i = 0; i < samples.size(); ++i) {
            // A larger size lowers the formants: at 1.2 the first one of "a" moves from 850 to 708
            // Hz.
            if (i % 16 == 0) filter.Set(center.RatioAt(double(i) / Rate) / size, width[which] * 0.6);
            // The middle formant is turned over, as neighbouring band filters would otherwise
            // cancel between their centres.
            samples[i] += float(gain[which] * filter.Step(source[i]) * (which == 1 ? -2 : 2));
        }
    }
    return samples;
}

}  // namespace

bool IsSource(const std::string& word) {
    // Has to match the words Synthesise tells apart; a new source belongs in both.
    static const char* const sources[] = {"tone", "noise", "struck", "pluck", "bubble", "voice"};
    return std::find(std::begin(sources), std::end(sources), word) != std::end(sources);
}

std::vector<float> Synthesise(const Statement& layer, const Note& note) {
    if (layer.word == "bubble") {
        Sound bubble{Bubble(layer, note), {}};
        // The level is already in the samples here, so the steps come after the fading, and a
        // bubble is processed as no loop even inside one.
        for (const Statement& step : layer.children) Process(step, bubble, {false, note.seed});
        // A member isn't moved out by a plain return; without the move the samples would be
        // copied.
        return std::move(bubble.left);
    }
    const Shape shape(layer, note);
    Sound sound;
    if (layer.word == "tone") sound.left = Tone(layer, note, shape);
    else if (layer.word == "noise") sound.left = Noise(layer, note, shape);
    else if (layer.word == "struck") sound.left = Struck(layer, note, shape);
    else if (layer.word == "pluck") sound.left = Pluck(layer, note, shape);
    else if (layer.word == "voice") sound.left = Voice(layer, note, shape);
    else layer.Fail("no source '" + layer.word + "'");
    if (note.brightest > 0) {
        Filter dull(Filter::Kind::Low);
        dull.Set(note.brightest, 0.6);
        for (float& sample : sound.left) sample = float(dull.Step(sample));
    }
    // Filters first: an envelope over a filtered sound ends in silence, not the other way round.
    for (const Statement& step : layer.children) Process(step, sound, {shape.isEndless, note.seed});
    // The loudness is worked out every 16 samples and drawn straight between, which saves time and
    // avoids audible stairs. Each stretch starts from the value the last one aimed at.
    double gain = 0, next = shape.At(0);
    for (size_t i = 0; i < sound.left.size(); ++i) {
        if (i % 16 == 0) gain = next, next = shape.At(double(i + 16) / Rate);
        sound.left[i] *= float(gain + (next - gain) * double(i % 16) / 16);
    }
    return std::move(sound.left);
}

}  // namespace soundmaker
