// Which seed the next level grows from.
#include "engine/core/Random.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cups/skyline/SkylineCupRuntime.h"
#include "game/race/braids/downhill/DownhillBraidRaces.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/CuratedLevelSeeds.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"

namespace flumeway {

using namespace engine;

namespace {

Static<uint32_t> forcedLevelSeed(0);  // 0: none

}  // namespace

void RaceManager::ForceNextLevelSeed(uint32_t seed) { forcedLevelSeed = seed; }

void RaceManager::ResolveLevelSeed() {
    const RaceSettings& settings = DataManager::GetRaceSettings();
    const auto use = [this](uint32_t seed, ESeedSource source) {
        LevelRandom::Set(seed);
        CurrentLevelSeed = LevelRandom::Seed();
        currentSeedSource = source;
    };
    SkylineCupRuntime::ResetRace();
    if (const uint32_t forced = std::exchange(*forcedLevelSeed, 0)) {
        GenerateNewScene = true;
        return use(forced, ESeedSource::FORCED);
    }
    if (uint32_t pinned = 0; SkylineCupRuntime::TryPinSeed(&settings, pinned)) return use(pinned, ESeedSource::PINNED);
    if (const uint32_t downhill = DownhillBraidRaces::Seed()) return use(downhill, ESeedSource::DOWNHILL_BRAID);
    uint32_t seed = 0;
    if (TryGetCupRaceSeed(seed)) return use(seed, ESeedSource::SAVED);
    if (!GenerateNewScene && settings.LastSavedSeed > 0 && LevelRandom::IsInPool(uint32_t(settings.LastSavedSeed)))
        return use(uint32_t(settings.LastSavedSeed), ESeedSource::SAVED);
    if (TryGetCupArmSeed(seed)) return use(seed, ESeedSource::CUP_ARM);
    use(LevelRandom::NewSeed(), ESeedSource::CONTROL);
}

// Which race of its cup comes next, from 0.
bool RaceManager::TryGetCupRaceSeedIndex(int& index) {
    index = RaceInCups::Played() ? CupArmRaceNumber() - 1 : -1;
    return index >= 0;
}

// Of an earlier try of this race.
bool RaceManager::TryGetCupRaceSeed(uint32_t& seed) {
    seed = 0;
    int index = -1;
    const RaceSettings& settings = DataManager::GetRaceSettings();
    if (!TryGetCupRaceSeedIndex(index) || settings.CupRaceSeedsCupNumber != CupArmCupNumber()) return false;
    if (index >= int(settings.CupRaceSeeds.size())) return false;
    const int stored = settings.CupRaceSeeds[size_t(index)];
    if (stored > 0) seed = uint32_t(stored);
    return LevelRandom::IsInPool(seed);
}

bool RaceManager::TryGetCupArmSeed(uint32_t& seed) {
    seed = CupArmSeedsActive()
               ? CuratedLevelSeeds::PickFromCup(CupSeedsArmNumber(), CupArmCupNumber(), CupArmRaceNumber())
               : 0;
    return seed != 0;
}

int RaceManager::CupSeedsArmNumber() {
    return FeatureManager::HasConfiguration()
               ? FeatureManager::Configuration().CuratedLevelSeeds.Config().armNumberToUse
               : 0;
}
int RaceManager::CupArmCupNumber() { return RaceInCups::Current() ? RaceInCups::Current()->cupNumber : 0; }
int RaceManager::CupArmRaceNumber() { return RaceInCups::Current() ? RaceInCups::Current()->raceInCup : 0; }
bool RaceManager::CupArmSeedsActive() {
    return LevelManager::IsNormalMode() &&
           !CuratedLevelSeeds::GetCupPool(CupSeedsArmNumber(), CupArmCupNumber(), CupArmRaceNumber()).empty();
}

// It is stored with the race's other settings, once the race's world is ready.
void RaceManager::RecordCupRaceSeed() {
    int index = -1;
    if (!TryGetCupRaceSeedIndex(index)) return;
    RaceSettings& settings = DataManager::GetRaceSettings();
    if (std::exchange(settings.CupRaceSeedsCupNumber, CupArmCupNumber()) != CupArmCupNumber())
        settings.CupRaceSeeds.clear();
    if (int(settings.CupRaceSeeds.size()) <= index) settings.CupRaceSeeds.resize(size_t(index) + 1);
    settings.CupRaceSeeds[size_t(index)] = int(CurrentLevelSeed);
}

void RaceManager::ClearCupRaceSeeds() {
    RaceSettings settings = DataManager::GetRaceSettings();
    settings.CupRaceSeedsCupNumber = 0;
    settings.CupRaceSeeds.clear();
    DataManager::SetRaceSettings(settings);
    PlayerPrefsFlush::RequestFlush();
}

int RaceManager::CuratedSeedSalt() { return DataManager::GetRaceSettings().CuratedSeedSalt; }
void RaceManager::EnsureCuratedSeedSalt() {
    if (CuratedSeedSalt() == 0) RerollCuratedSeedSalt();
}
void RaceManager::RerollCuratedSeedSalt() {
    RaceSettings settings = DataManager::GetRaceSettings();
    settings.CuratedSeedSalt = Random::Range(1, std::numeric_limits<int>::max());
    DataManager::SetRaceSettings(settings);
    PlayerPrefsFlush::FlushNow();
}

}  // namespace flumeway
