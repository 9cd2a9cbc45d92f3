// What an intertwined section is, what its lanes promise, and who takes which.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

namespace flumeway {

struct IntertwinedLanesRemoteConfig;

enum class IntertwinedSectionKind {
    Braid = 0,  // three lanes
    Fork = 1,   // the track, and one on its right
};

struct IntertwinedSection {
    static constexpr int NoSlot = -1;

    IntertwinedSectionKind Kind = IntertwinedSectionKind::Braid;
    int SideSlot = NoSlot;  // of a fork
    bool HasFall = false;
    bool IsInterchange = false;  // it begins at the merge of the one before
    int BoostSlot = NoSlot;
    int HazardSlot = NoSlot;  // with more obstacles

    // Never both on one lane, and the boost not where it was last time. Fractions lie in [0, 1).
    void AssignPerks(int previousBoostSlot, float boostFraction, float hazardFraction);
};

struct IntertwinedProgression {
    static bool Qualifies(const IntertwinedLanesRemoteConfig& config, int raceNumber, uint32_t seed, int installSalt);
};

struct IntertwinedBotPolicy {
    static float UnitValue(uint32_t levelSeed, int racerStream, int sectionIndex);
    static int PickSlot(float fraction, int boostSlot, const IntertwinedLanesRemoteConfig& config);
};

struct IntertwinedAnalytics {
    struct PerkRides {
        int boost = 0;
        int hazard = 0;
    };
    static PerkRides CountPerkRides(std::span<const IntertwinedSection> sections, std::string_view choices);
    static int SlotOfLetter(char letter);  // -1 for one that names no lane
};

}  // namespace flumeway
