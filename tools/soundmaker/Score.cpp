/*
 * Turns a recipe's tempo, section and order statements into a timeline, and a track's lines into
 * timed hits. The constructor lays the sections out in playing order and reads their chords.
 * HitsOf then walks them step by step: TokensOf gives the tokens, TimeOf the swung time, HitOf the
 * force and NotesOf the frequencies, looked up in the chord that holds at that beat. Sections keep
 * pointers into the recipe, so it must outlive the score and stay unmoved.
 */
#include "tools/soundmaker/Score.h"

#include "tools/soundmaker/Sound.h"

#include <algorithm>

namespace soundmaker {
namespace {

constexpr int BeatsInBar = 4;

using Words = std::vector<std::string>;

// A4, 440 Hz, lies 4 * 12 + 9 = 57 semitones above C0.
double FrequencyOf(int semitonesAboveC0) { return 440 * Semitones(semitonesAboveC0 - 57); }

int SemitonesOf(const std::string& note) {  // above C0
    return int(std::lround(12 * std::log2(NoteFrequency(note) / 440))) + 57;
}

const std::map<std::string, std::vector<int>>& Qualities() {
    // Keyed by what follows the root's name; the values are semitones above the root. Their order
    // matters, for the tokens 1, 3, 5 and 7 pick by index: in "sus4" a 3 gives the fourth.
    static const std::map<std::string, std::vector<int>> qualities = {
        {"", {0, 4, 7}},         {"m", {0, 3, 7}},    {"7", {0, 4, 7, 10}}, {"maj7", {0, 4, 7, 11}},
        {"m7", {0, 3, 7, 10}},   {"6", {0, 4, 7, 9}}, {"sus4", {0, 5, 7}},  {"sus2", {0, 2, 7}},
        {"add9", {0, 4, 7, 14}}, {"dim", {0, 3, 6}},  {"5", {0, 7}},        {"9", {0, 4, 7, 10, 14}}};
    return qualities;
}

std::vector<Words> BarsOf(const Statement& line) {
    // There is one bar even without any "|", and a "|" at either end makes an empty bar.
    std::vector<Words> bars(1);
    for (const std::string& word : line.words) {
        if (word == "|") bars.emplace_back();
        else bars.back().push_back(word);
    }
    return bars;
}

// What a section's lines give the track to play, step by step. A single bar may be shorter, for it repeats.
Words TokensOf(const Statement& section, const std::string& track, size_t stepsInBar) {
    Words tokens;
    for (const Statement& line : section.children) {
        if (line.word != track) continue;
        const std::vector<Words> bars = BarsOf(line);
        // Just a section's first line for the track may be short; further lines add to it and need
        // full bars.
        const bool repeats = tokens.empty() && bars.size() == 1;
        for (const Words& bar : bars) {
            // With 8 steps in a bar, 1, 2 or 4 tokens pass and 3 fail. An empty bar must not reach
            // the modulo.
            const bool isPart = repeats && !bar.empty() && stepsInBar % bar.size() == 0;
            if (bar.size() != stepsInBar && !isPart)
                line.Fail("each bar needs " + std::to_string(stepsInBar) +
                          " steps; a repeated line may have half as many");
            tokens.insert(tokens.end(), bar.begin(), bar.end());
        }
    }
    return tokens;
}

}  // namespace

// An order may name a section several times, but only one defined above it. Without an order the
// sections play as they are written.
Score::Score(const std::vector<Statement>& recipe) {
    std::map<std::string, const Statement*> sections;
    std::vector<std::string> names, wanted;
    for (const Statement& statement : recipe) {
        if (statement.word == "tempo") {
            tempo = statement.NumberWord(0, 120);
            if (tempo <= 0) statement.Fail("a tempo is above 0");
            swing = statement.Number("swing", 0);
        } else if (statement.word == "section") {
            if (statement.words.size() != 1) statement.Fail("a section has one name");
            sections[statement.words[0]] = &statement;
            names.push_back(statement.words[0]);
        } else if (statement.word == "order") {
            wanted = statement.words;
            for (const std::string& name : wanted)
                if (!sections.count(name)) statement.Fail("no section '" + name + "' above");
        }
    }
    for (const std::string& name : wanted.empty() ? names : wanted) {
        Section section{sections[name], {}, 0};
        for (const Statement& line : section.statement->children)
            if (line.word == "chords") ReadChords(section, line);
        // Chord lines set the length themselves, four beats a bar; bars= counts only where there
        // are none.
        if (section.beats == 0) section.beats = section.statement->Number("bars", 1) * BeatsInBar;
        order.push_back(std::move(section));
    }
}

void Score::ReadChords(Section& section, const Statement& line) const {
    for (const Words& bar : BarsOf(line)) {
        for (size_t i = 0; i < bar.size(); ++i) {
            const std::string& name = bar[i];
            // "Bbm7" splits into "Bb" and "m7", "Bm" into "B" and "m".
            const size_t letters = name.size() > 1 && (name[1] == '#' || name[1] == 'b') ? 2 : 1;
            const auto quality = Qualities().find(name.substr(letters));
            if (NoteFrequency(name.substr(0, letters) + "4") == 0 || quality == Qualities().end())
                line.Fail("no chord '" + name + "'");
            // The chords of a bar share it evenly: two start on its beats 0 and 2. The octave 4
            // just makes the root a note that can be looked up, and % 12 drops it again.
            section.chords.push_back({section.beats + double(BeatsInBar) * double(i) / double(bar.size()),
                                      SemitonesOf(name.substr(0, letters) + "4") % 12, quality->second});
        }
        // An empty bar adds its beats too, so the chord before it holds on.
        section.beats += BeatsInBar;
    }
}

// With a swing of 0.5 the half beat comes at 0.75 and a quarter at 0.375, while whole beats stay
// put. Both halves meet at 0.5 + swing / 2, so the order of steps is kept for a swing from 0 to
// below 1.
double Score::TimeOf(double beat) const {
    const double whole = std::floor(beat), part = beat - whole;
    // The second half of a beat comes late; what lies between is stretched along.
    const double swung = part < 0.5 ? part * (1 + swing) : 0.5 + swing / 2 + (part - 0.5) * (1 - swing);
    return (whole + swung) * 60 / tempo;
}

double Score::Seconds() const {
    double beats = 0;
    for (const Section& section : order) beats += section.beats;
    return beats * 60 / tempo;
}

// E5 a note; 1 3 5 7 8 a step of the chord; x the chord, or a hit; D and U a strum down or up.
std::vector<double> Score::NotesOf(const Statement& track, const std::string& token, const Section& section,
                                   double beat) const {
    // An absolute note is tried first and needs no chords. An empty result means a hit without
    // pitch.
    if (const double note = NoteFrequency(token); note != 0) return {note};
    const std::string plays = track.Text("plays", "hits");
    if (token == "x" && plays == "hits") return {};
    const Chord* chord = nullptr;
    // The chords are in order of time, so the last match is the one that holds. The small margin
    // absorbs rounding, as with three chords in a bar.
    for (const Chord& candidate : section.chords)
        if (candidate.beat <= beat + 1e-6) chord = &candidate;
    if (!chord) track.Fail("'" + token + "' needs chords in the section");
    const auto isInChord = [&](int semitone) {
        // The difference may be negative or above an octave; a multiple of 12 leaves 0 either way.
        return std::any_of(chord->steps.begin(), chord->steps.end(),
                           [&](int step) { return (chord->root + step - semitone) % 12 == 0; });
    };
    std::vector<double> notes;
    const int low = SemitonesOf(track.Text("from", "C3"));
    if (token == "x") {  // close together from the lowest allowed note on
        // Twelve semitones hold each note of the chord once: C from E3 gives E3, G3, C4.
        for (int note = low; note < low + 12; ++note)
            if (isInChord(note)) notes.push_back(FrequencyOf(note));
    } else if (token == "D" || token == "U") {  // the lowest fitting fret on each string
        // For C major this gives G4, C4, E4 and C5, as on a ukulele.
        for (const char* string : {"G4", "C4", "E4", "A4"}) {
            int note = SemitonesOf(string);
            while (!isInChord(note)) ++note;
            notes.push_back(FrequencyOf(note));
        }
        // Upwards the strings come in reverse, and the G string, now last, is left out.
        if (token == "U") std::reverse(notes.begin(), notes.end()), notes.pop_back();
    } else {
        static const std::map<char, size_t> steps = {{'1', 0}, {'3', 1}, {'5', 2}, {'7', 3}, {'8', 0}};
        const auto step = steps.find(token[0]);
        if (token.size() != 1 || step == steps.end()) track.Fail("no note '" + token + "'");
        // The lowest root at or above "from": for Am from C3 it is A3, and a 3 then gives C4.
        int root = low;
        while ((root - chord->root) % 12 != 0) ++root;
        // A 7 on a chord of three notes falls back to its last one, the fifth.
        const size_t which = std::min(step->second, chord->steps.size() - 1);
        notes.push_back(FrequencyOf(root + chord->steps[which] + (token == "8" ? 12 : 0)));
    }
    return notes;
}

// Played with force where it ends in "!", gently where it ends in "?".
Hit Score::HitOf(const Statement& track, std::string token, const Section& section, double beat) const {
    Hit hit;
    const char force = token.back();
    if (force == '!' || force == '?') token.pop_back();
    hit.frequencies = NotesOf(track, token, section, beat);
    if (force == '!') hit.level = 3;
    if (force == '?') hit.level = -6;
    // Hits without pitch and forced ones stay unfiltered.
    if (force != '!' && !hit.frequencies.empty()) hit.brightest = force == '?' ? 2500 : 8000;
    if (token == "D" || token == "U") hit.stagger = 0.011;
    if (token == "U") hit.level -= 2.5;
    return hit;
}

// The random numbers start from the track's line in the recipe, so the same text gives the same
// hits, and moving the track to another line changes them.
std::vector<Hit> Score::HitsOf(const Statement& track) const {
    std::vector<Hit> hits;
    const std::string& name = track.words.empty() ? track.word : track.words[0];
    const int stepsInBeat = int(track.Number("steps", 2));
    Chance chance(uint32_t(track.line));
    double start = 0;
    for (const Section& section : order) {
        const Words tokens = TokensOf(*section.statement, name, size_t(stepsInBeat * BeatsInBar));
        // The section's length decides, not the line's: 8 tokens play four times in four bars of 8
        // steps. A track without a line here rests, which also keeps the modulo below from
        // dividing by zero.
        const size_t count = tokens.empty() ? 0 : size_t(std::lround(section.beats * stepsInBeat));
        size_t sounding = hits.size();        // the hit that '-' prolongs
        for (size_t i = 0; i < count; ++i) {  // a short line repeats
            const std::string& token = tokens[i % tokens.size()];
            const double beat = double(i) / stepsInBeat;
            const double time = TimeOf(start + beat), end = TimeOf(start + beat + 1.0 / stepsInBeat);
            if (token == "-") {
                // Reaches to the end of this step, so several '-' in a row each prolong the hit
                // further.
                if (sounding < hits.size()) hits[sounding].seconds = end - hits[sounding].time;
                continue;
            }
            // Set before the rest is skipped: after a '.' the index points past the last hit, and
            // a '-' that follows prolongs nothing.
            sounding = hits.size();
            if (token == ".") continue;
            Hit& hit = hits.emplace_back(HitOf(track, token, section, beat));
            hit.time = time;
            hit.seconds = end - time;
            hit.level += chance.Between(-1.2, 0);
        }
        start += section.beats;
    }
    const double loose = track.Number("loose", 0) / 1000;  // milliseconds
    // Done last, because '-' measures from the exact times. A hit on the first step may land just
    // before 0.
    for (Hit& hit : hits) hit.time += chance.Between(-loose, loose);
    return hits;
}

}  // namespace soundmaker
