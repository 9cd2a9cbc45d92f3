/*
 * Renders a recipe for one member of its family into a finished sound. Renderer walks the top
 * statements in order: sources and tracks are added to the mix, and any other step works on what
 * has been mixed so far. Tracks are made in parallel but added in the order of the recipe. Render
 * then refuses unread options, folds to mono unless stereo is asked for, sets the loudness under a
 * ceiling and trims the silent end of what is not a loop. A loop keeps its exact length
 * throughout, with overhanging sound laid over its front.
 */
#include "tools/soundmaker/Render.h"

#include "tools/soundmaker/Processing.h"
#include "tools/soundmaker/Score.h"
#include "tools/soundmaker/Synthesis.h"

#include <algorithm>
#include <future>

namespace soundmaker {
namespace {

const Statement* Find(const std::vector<Statement>& recipe, const std::string& word) {
    for (const Statement& statement : recipe)
        if (statement.word == word) return &statement;
    return nullptr;
}

class Renderer {
public:
    Renderer(const std::vector<Statement>& recipe, const Member& member) : score(recipe), member(member) {
        // The length in samples comes from the score where there is one, otherwise from the loop's
        // own number. A `loop` of 0 stands for no loop in the rest of the class.
        if (const Statement* statement = Find(recipe, "loop"))
            loop = size_t(std::lround((score.IsEmpty() ? statement->NumberWord(0, 0) : score.Seconds()) * Rate));
    }

    Sound MixOf(const std::vector<Statement>& statements) {
        // A loop starts at its full length; anything else starts empty and grows as layers are
        // laid.
        Sound mix{std::vector<float>(loop), std::vector<float>(loop)};
        std::vector<std::future<Sound>> tracks;  // the long ones: all at once
        for (const Statement& statement : statements)
            if (statement.word == "track")
                tracks.push_back(std::async(std::launch::async, [&] { return TrackOf(statement); }));
        // Tracks are taken in the order they were started, and get() waits for each, so the mix
        // does not depend on which thread ends first.
        size_t track = 0;
        for (const Statement& statement : statements) {
            if (IsSource(statement.word)) AddLayer(mix, statement);
            else if (statement.word == "track") AddTrack(mix, statement, tracks[track++].get());
            else if (!IsSetting(statement.word)) {
                // Without a loop the ringing needs room past the end, and Process does not
                // lengthen the sound.
                if (!loop && (statement.word == "reverb" || statement.word == "echo")) AddTail(mix, statement);
                Process(statement, mix, {loop > 0, member.seed});
            }
        }
        return mix;
    }

private:
    // Lays samples into a channel, which grows; in a loop they run on at the front.
    void Lay(const std::vector<float>& samples, std::vector<float>& channel, double time, double gain) const {
        const size_t start = size_t(std::max(0.0, time) * Rate);
        if (!loop && start + samples.size() > channel.size()) channel.resize(start + samples.size());
        const size_t count = channel.size();
        // In a loop the place wraps as often as needed, so a sound longer than the loop overlaps
        // itself.
        for (size_t i = 0, place = loop ? start % count : start; i < samples.size(); ++i, ++place) {
            if (place == count) place = 0;
            channel[place] += float(gain) * samples[i];
        }
    }

    void Place(Sound& mix, const std::vector<float>& samples, double time, double decibels, double pan) const {
        // Keeps the power equal across the pan. In the middle both sides get a gain of 1; at -1
        // the left gets the square root of 2, about 3 dB more, and the right nothing.
        const double angle = (std::clamp(pan, -1.0, 1.0) + 1) * Pi / 4, gain = Gain(decibels) * std::sqrt(2);
        Lay(samples, mix.left, time, gain * std::cos(angle));
        Lay(samples, mix.right, time, gain * std::sin(angle));
    }

    static bool IsSetting(const std::string& word) {
        static const char* const settings[] = {"loop",  "stereo", "loudness", "family",
                                               "takes", "tempo",  "section",  "order"};
        return std::find(std::begin(settings), std::end(settings), word) != std::end(settings);
    }

    static void AddTail(Sound& mix, const Statement& statement) {
        const size_t tail = size_t((statement.word == "echo" ? 1.2 : statement.Number("seconds", 1)) * Rate);
        mix.left.resize(mix.left.size() + tail);
        if (!mix.right.empty()) mix.right.resize(mix.left.size());
    }

    void AddLayer(Sound& mix, const Statement& layer) {
        // Seeded by member and line, so a layer repeats exactly from one run to the next but
        // differs between members.
        Chance chance(member.seed * 7919 + uint32_t(layer.line));
        const int times = int(layer.Number("times", 1));
        const double at = layer.Number("at", 0), every = layer.Number("every", 0), within = layer.Number("within", 0);
        const double rush = layer.Number("rush", 1);  // above 1: most of them early
        const double vary = layer.Number("vary", 0), quieter = layer.Number("quieter", 0);
        const double pan = layer.Number("pan", 0), spread = layer.Number("spread", 0);
        const bool isWide = layer.Number("wide", 0) > 0;  // each side its own chance
        for (int i = 0; i < times; ++i) {
            Note note{.tune = member.tune + chance.Between(-vary, vary), .loop = loop, .seed = chance.Seed()};
            // A draw of 0.5 lands in the middle of `within` at a rush of 1, and at a quarter of it
            // at a rush of 2.
            const double time = at + every * i + within * std::pow(chance.Next(), rush);
            const double level = -quieter * chance.Next();
            if (isWide) {
                // The 3 dB taken off make up for what Place adds at a hard pan. Time and level are
                // shared by both sides; only the seed differs.
                Place(mix, Synthesise(layer, note), time, level - 3, -1);
                note.seed = chance.Seed();
                Place(mix, Synthesise(layer, note), time, level - 3, 1);
            } else {
                Place(mix, Synthesise(layer, note), time, level, pan + chance.Between(-spread, spread));
            }
        }
    }

    // Every track first gets the same loudness, so that level= alone balances the tune.
    void AddTrack(Sound& mix, const Statement& track, const Sound& sound) {
        // Brings the track to -20 dB plus its level. A track measured at -26 with level 0 gets 20
        // - 14 = 6 dB in all: 3 here and 3 from the hard pan in Place.
        const double level = track.Number("level", 0) - 20 - Loudness(sound, loop > 0) - 3;
        const double pan = track.Number("pan", 0);
        // Panning a track only lowers the far side, by up to 6 dB for pans within 1; the near side
        // keeps its level.
        Place(mix, sound.left, 0, level - 6 * std::max(0.0, pan), -1);
        Place(mix, sound.right.empty() ? sound.left : sound.right, 0, level + 6 * std::min(0.0, pan), 1);
    }

    // One channel, until an echo or a room makes two.
    Sound TrackOf(const Statement& track) const {
        Sound own{std::vector<float>(loop), {}};
        // Notes already made, by layer, pitch in hundredths, milliseconds, brightness and variant.
        // Repeated notes are laid again instead of being synthesised anew.
        std::map<std::tuple<const Statement*, int, int, int, int>, std::vector<float>> made;
        int number = 0;
        for (const Hit& hit : score.HitsOf(track)) {
            ++number;
            const size_t notes = std::max<size_t>(1, hit.frequencies.size());
            for (size_t i = 0; i < notes; ++i) {
                const double frequency = hit.frequencies.empty() ? 0 : hit.frequencies[i];
                for (const Statement& layer : track.children) {
                    if (!IsSource(layer.word)) continue;
                    const int variant = number % 3;  // so that no two neighbours are the same
                    auto& samples =
                        made[{&layer, int(frequency * 100), int(hit.seconds * 1000), int(hit.brightest), variant}];
                    // Variants run from 0 to 2, so the factor of 16 keeps the seeds of different
                    // lines apart.
                    const uint32_t seed = uint32_t(layer.line * 16 + variant);
                    const Note note{frequency, hit.seconds, member.tune, hit.brightest, 0, seed};
                    if (samples.empty()) samples = Synthesise(layer, note);
                    // The notes of a chord share the power of one: four of them are each turned
                    // down by about 6 dB. `stagger` starts each a little after the one before.
                    Lay(samples, own.left, hit.time + hit.stagger * double(i) + layer.Number("at", 0),
                        Gain(hit.level - 10 * std::log10(double(notes))));
                }
            }
        }
        // Steps run after all notes are laid, wherever they stand among the track's sources.
        for (const Statement& step : track.children) {
            if (IsSource(step.word)) continue;
            if (!loop && (step.word == "reverb" || step.word == "echo")) AddTail(own, step);
            Process(step, own, {loop > 0, member.seed});
        }
        return own;
    }

    Score score;
    Member member;
    size_t loop = 0;
};

void CutSilentEnd(Sound& sound) {
    size_t end = sound.left.size();
    while (end > 0 && std::abs(sound.left[end - 1]) < 0.0008f && std::abs(sound.right[end - 1]) < 0.0008f) --end;
    // Keeps 10 ms after the last audible sample. The fade below covers up to 20 ms and brings the
    // very last sample to 0.
    end = std::min(sound.left.size(), end + Rate / 100);
    sound.left.resize(end);
    sound.right.resize(end);
    const size_t fade = std::min<size_t>(end, Rate / 50);
    for (size_t i = 0; i < fade; ++i) {
        sound.left[end - 1 - i] *= float(i) / float(fade);
        sound.right[end - 1 - i] *= float(i) / float(fade);
    }
}

}  // namespace

std::vector<Member> MembersOf(const std::vector<Statement>& recipe, const std::string& name) {
    const Statement* family = Find(recipe, "family");
    // Without a family there is one member, under the plain name.
    if (!family) return {{name}};
    std::vector<Member> members;
    // "family 0 3" for "hit" gives hit-1 with tune 0 and seed 1, and hit-2 with tune 3 and seed 2.
    for (size_t i = 0; i < family->words.size(); ++i)
        members.push_back({name + "-" + std::to_string(i + 1), family->NumberWord(i, 0), uint32_t(i + 1)});
    return members;
}

Takes TakesOf(const std::vector<Statement>& recipe, const Member& member) {
    const Statement* const statement = Find(recipe, "takes");
    if (!statement) return {{member}};
    Takes takes;
    for (size_t i = 0; i < statement->words.size(); ++i) {
        // "climb" counts only as the last word after at least one take; anywhere else it is read
        // as a number and fails.
        if (i > 0 && i + 1 == statement->words.size() && statement->words[i] == "climb") takes.areClimbing = true;
        else
            takes.members.push_back(
                {member.name, member.tune + statement->NumberWord(i, 0), member.seed + uint32_t(i) * 31});
    }
    return takes;
}

bool IsLoop(const std::vector<Statement>& recipe) { return Find(recipe, "loop") != nullptr; }

Sound Render(const std::vector<Statement>& recipe, const Member& member) {
    Sound sound = Renderer(recipe, member).MixOf(recipe);
    // Must follow the mixing, which is what marks the options as read.
    for (const Statement& statement : recipe) statement.RefuseUnknownOptions();
    const bool isLoop = IsLoop(recipe);
    if (!Find(recipe, "stereo")) {
        for (size_t i = 0; i < sound.left.size(); ++i) sound.left[i] = (sound.left[i] + sound.right[i]) * 0.5f;
        // The right side stays as a copy because CutSilentEnd reads both channels; it is cleared
        // at the end.
        sound.right = sound.left;
    }
    Statement inaudible;  // on a phone, and it would only make the rest softer
    inaudible.word = "highpass";
    inaudible.words = {"60"};
    Process(inaudible, sound, {isLoop, member.seed});
    // A loop with sections is measured over all but its quiet parts, so one loud moment does not
    // set the level of the whole.
    const auto measure = isLoop && Find(recipe, "section") ? WholeLoudness : Loudness;
    const Statement* loudness = Find(recipe, "loudness");
    const double wanted = loudness ? loudness->NumberWord(0, -15) : -15, ceiling = Gain(-1.5);
    // The second round measures again and makes up what the first limiting took. Limit comes last
    // in each round, so the ceiling holds at the end.
    for (int round = 0; round < 2; ++round) {  // limiting takes a little loudness away
        const double gain = Gain(wanted - measure(sound, isLoop));
        for (float& sample : sound.left) sample *= float(gain);
        for (float& sample : sound.right) sample *= float(gain);
        Limit(sound, ceiling, isLoop);
    }
    // Trimming a loop would break its length and its seam.
    if (!isLoop) CutSilentEnd(sound);
    if (!Find(recipe, "stereo")) sound.right.clear();
    return sound;
}

}  // namespace soundmaker
