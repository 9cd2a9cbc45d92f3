/*
 * Works out which lanes of a section carry the boost and the hazard, whether a race has
 * intertwined lanes, and which slot a bot takes, and counts the perks met by a string of lane
 * choices. Random fractions and seeds come in as arguments, and nothing is remembered between
 * calls.
 */
#include "game/race/braids/intertwined/IntertwinedSection.h"

#include "game/foundation/SeededChance.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/braids/BraidRouter.h"
#include "game/race/braids/intertwined/IntertwinedStretchPicker.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr uint32_t RaceRollSalt = 0x1D7E4B;

// With a count of 3, a fraction of 0.7 gives int(2.1) = 2. Min keeps a fraction of 1 from giving
// 3.
int PickAmong(int count, float fraction) { return Min(count - 1, int(float(count) * fraction)); }
// Skips the excluded slot: with 1 excluded, indices 0 and 1 become slots 0 and 2.
int OtherSlot(int excluded, int index) { return index >= excluded ? index + 1 : index; }

}  // namespace

void IntertwinedSection::AssignPerks(int previousBoostSlot, float boostFraction, float hazardFraction) {
    BoostSlot =
        previousBoostSlot < 0 ? PickAmong(3, boostFraction) : OtherSlot(previousBoostSlot, PickAmong(2, boostFraction));
    // Needs the new BoostSlot, so it has to come second.
    HazardSlot = OtherSlot(BoostSlot, PickAmong(2, hazardFraction));
}

bool IntertwinedProgression::Qualifies(const IntertwinedLanesRemoteConfig& config, int raceNumber, uint32_t seed,
                                       int installSalt) {
    if (!config.IsEnabled || raceNumber < Max(1, config.FirstTimeAppearance)) return false;
    // An interval of 3 takes races 3, 6 and 9, once the first appearance is reached. An interval
    // below 1 leaves it to the chance.
    return config.RaceInterval >= 1 ? raceNumber % config.RaceInterval == 0
                                    : SeededChance::Roll(seed, installSalt, RaceRollSalt, config.RaceChance);
}

float IntertwinedBotPolicy::UnitValue(uint32_t levelSeed, int racerStream, int sectionIndex) {
    return IntertwinedHash::Unit(levelSeed * 0xB492BF15u + uint32_t(racerStream) * 0xD37220E3u +
                                 uint32_t(sectionIndex) * 0x7AA2C2BDu + 0x681D2714u);
}

int IntertwinedBotPolicy::PickSlot(float fraction, int boostSlot, const IntertwinedLanesRemoteConfig& config) {
    fraction = Clamp01(fraction);
    if (const float chance = config.BotBoostLaneChance; boostSlot >= 0 && boostSlot <= 2 && chance > 0) {
        if (chance >= 1 || fraction < chance) return boostSlot;
        // Stretches what is left of the fraction back over 0 to 1, so that one number serves both
        // choices: chance 0.4 and fraction 0.7 give 0.5.
        fraction = (fraction - chance) / (1 - chance);
    }
    return BraidRouter::WeightedSlot(fraction, config.BotWeightLeft, config.BotWeightCentre, config.BotWeightRight);
}

IntertwinedAnalytics::PerkRides IntertwinedAnalytics::CountPerkRides(std::span<const IntertwinedSection> sections,
                                                                     std::string_view choices) {
    PerkRides rides;
    for (size_t i = 0; i < Min(sections.size(), choices.size()); ++i) {
        const int slot = SlotOfLetter(choices[i]);
        // An unknown letter gives -1, which equals NoSlot. Without the test for 0 it would count
        // as a ride wherever a section has no such perk.
        rides.boost += slot >= 0 && slot == sections[i].BoostSlot;
        rides.hazard += slot >= 0 && slot == sections[i].HazardSlot;
    }
    return rides;
}

int IntertwinedAnalytics::SlotOfLetter(char letter) {
    for (int slot = 0; slot < 3; ++slot)
        if (BraidRouter::SlotLetter(slot) == letter) return slot;
    return -1;
}

}  // namespace flumeway
