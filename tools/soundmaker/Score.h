// The notes of a tune: sections of lines, one for each track, one token for each step.
#pragma once

#include "tools/soundmaker/Recipe.h"

namespace soundmaker {

struct Hit {
    double time = 0, seconds = 0;     // when, and how long it is held
    double level = 0;                 // decibels
    double stagger = 0;               // seconds from one of its notes to the next, as on strings
    double brightest = 0;             // hertz: what is played softly also sounds duller; 0: as it is
    std::vector<double> frequencies;  // none: a sound without a pitch
};

class Score {
public:
    explicit Score(const std::vector<Statement>& recipe);
    bool IsEmpty() const { return order.empty(); }
    double Seconds() const;
    std::vector<Hit> HitsOf(const Statement& track) const;

private:
    struct Chord {
        double beat;
        int root;  // semitones above C
        std::vector<int> steps;
    };
    struct Section {
        const Statement* statement;
        std::vector<Chord> chords;
        double beats = 0;
    };
    void ReadChords(Section& section, const Statement& line) const;
    double TimeOf(double beat) const;
    std::vector<double> NotesOf(const Statement& track, const std::string& token, const Section& section,
                                double beat) const;
    Hit HitOf(const Statement& track, std::string token, const Section& section,
              double beat) const;  // its time is open

    std::vector<Section> order;
    double tempo = 120, swing = 0;
};

}  // namespace soundmaker
