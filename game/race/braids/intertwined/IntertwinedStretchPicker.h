// Chooses the stretches of a growing track that become intertwined lanes. It is told of each piece as it is laid,
// offers the stretches that could end there, and learns which was built. Its only chance is a hash of the level's seed.
#pragma once

#include "engine/core/Maths.h"

#include <vector>

namespace flumeway {

struct IntertwinedHash {
    static float Unit(uint32_t hash);  // in [0, 1)
};

struct IntertwinedPiece {
    float Start = 0;  // along the track
    float Length = 0;
    float PlanLength = 0;
    bool IsFall = false;
    bool CanEnter = false;  // a split may follow it
    bool CanEndOn = false;  // a merge may
    bool Blocks = false;    // no stretch may have it
};

struct IntertwinedOutlook {
    bool FallNext = false;
    float FallStartsIn = engine::Infinity;
};

struct IntertwinedStretch {
    int Entry = 0;  // the piece before the first that lanes replace
    int Last = 0;
    bool HasFall = false;
    float GentlePlan = 0;          // its length in the plan, without falls
    bool FromInterchange = false;  // it begins at the merge of the section before
};

struct IntertwinedPickerSettings {
    float FirstEntryDistance = 0;
    float MinStretchLength = 0;
    float MaxStretchLength = 0;
    int MaxSections = 0;
    float InterchangeChance = 0;
};

class IntertwinedStretchPicker {
public:
    IntertwinedStretchPicker(uint32_t seed, IntertwinedPickerSettings settings) : _seed(seed), _settings(settings) {}

    // No stretch reaches beyond `endLimit` along the track.
    std::vector<IntertwinedStretch> Feed(int index, const IntertwinedPiece& piece, IntertwinedOutlook outlook,
                                         float endLimit);
    bool Built(const IntertwinedStretch& stretch);  // whether the next one is to begin at its merge
    void Failed(const IntertwinedStretch& stretch);
    bool Finished() const { return sections >= _settings.MaxSections; }
    float Unit(int section, uint32_t salt) const;

private:
    struct Candidate {
        IntertwinedStretch stretch;
        float Plan = 0;  // with falls
    };

    uint32_t _seed;
    IntertwinedPickerSettings _settings;
    std::vector<Candidate> _candidates;
    int _nextEntry = 0;
    int sections = 0;
};

}  // namespace flumeway
