/*
 * Decides whether the coming cup race follows an authored design and, if so, answers with the seed
 * and number of the race it is built on. The whole decision lies in FindCurrent, which the other
 * queries ask anew on each call, so nothing here is cached.
 */
#include "game/race/braids/downhill/DownhillBraidRaces.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/braids/downhill/DownhillBraidDesigns.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

const DownhillBraidDesign* DownhillBraidRaces::FindCurrent() {
    if (!RaceInCups::Played() || !LevelManager::Registered() ||
        !FeatureManager::IsOn(&FeatureConfiguration::DownhillBraids) ||
        FeatureManager::IsOn(&FeatureConfiguration::LevelGeneration))
        return nullptr;
    return DownhillBraidDesigns::Find(DownhillBraidLevelOrder::LevelFor(
        FeatureManager::Configuration().DownhillBraids.Config().LevelOrder, RaceInCups::Current()->raceNumber));
}

uint32_t DownhillBraidRaces::Seed() {
    const DownhillBraidDesign* const design = FindCurrent();
    return design ? design->Seed : 0;
}

int DownhillBraidRaces::GenerationRaceNumber(int raceNumber) {
    const DownhillBraidDesign* const design = FindCurrent();
    return design ? design->SourceRace : raceNumber;
}

bool DownhillBraidRaces::TryGetGenerationCupRace(int& cup, int& race) {
    const DownhillBraidDesign* const design = FindCurrent();
    if (!design) return false;
    SplitRaceNumber(design->SourceRace, RaceInCups::Current()->racesOfCups, cup, race);
    return true;
}

void DownhillBraidRaces::SplitRaceNumber(int raceNumber, std::span<const int> racesOfCups, int& cup, int& race) {
    race = raceNumber;
    // With cups of 3 and 5 races, number 10 loses 3, then 5, and becomes race 2 of cup 3, where
    // the first size is used again. An empty list leaves cup 1 and the number unchanged. A size
    // below 1 ends the search, which could otherwise run forever.
    for (cup = 1; !racesOfCups.empty(); ++cup) {
        const int count = racesOfCups[size_t(cup - 1) % racesOfCups.size()];
        if (count < 1 || count >= race) break;
        race -= count;
    }
}

}  // namespace flumeway
