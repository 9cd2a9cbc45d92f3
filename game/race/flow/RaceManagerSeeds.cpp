// Which seed the next level grows from.
#include "engine/core/Random.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/meta/cups/CupManager.h"
#include "game/meta/cups/SkylineCupRuntime.h"
#include "game/race/braids/TrackBraids.h"
#include "game/race/flow/DataManager.h"
#include "game/race/flow/RaceManager.h"
#include "game/race/track/CuratedLevelSeeds.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/LevelRandom.h"

namespace flumeway {

using namespace engine;

namespace {

// ResolveLevelSeed takes it out when it reads it, so a forced seed serves one race.
Static<uint32_t> forcedLevelSeed(0);  // 0: none

struct CupRace {  // the race to come; numbers from 1, 0: none
    int cup = 0, race = 0;
    int Index() const { return race - 1; }
};

// Outside the normal mode, or without a cup manager, both numbers stay 0 and Index() is -1, which
// the callers test for. A missing level manager counts as normal mode.
CupRace CurrentCupRace() {
    const Ref<LevelManager> level = LevelManager::Registered();
    const Ref<CupManager> cups = CupManager::Registered();
    if ((level && level->Mode != LevelMode::Normal) || !cups) return {};
    return {cups->CurrentCupNumber(), cups->CurrentRaceInCup()};
}

// A race of the same cup that is tried again gets the course it had. Seeds of another cup do not
// count, nor does an entry of 0, which RecordCupRaceSeed leaves for races it has skipped.
uint32_t SeedOfEarlierTry(const RaceSettings& settings) {  // 0: none
    const CupRace now = CurrentCupRace();
    if (now.Index() < 0 || settings.CupRaceSeedsCupNumber != now.cup || now.Index() >= int(settings.CupRaceSeeds.size())) return 0;
    const int seed = settings.CupRaceSeeds[size_t(now.Index())];
    return seed > 0 && LevelRandom::IsInPool(uint32_t(seed)) ? uint32_t(seed) : 0;
}

// The configuration must be there before the arm is read from it; until then there is no curated
// seed.
uint32_t CuratedSeed() {  // 0: none
    const CupRace now = CurrentCupRace();
    if (now.Index() < 0 || !FeatureManager::HasConfiguration()) return 0;
    return CuratedLevelSeeds::PickFromCup(FeatureManager::Configuration().CuratedLevelSeeds.Config().armNumberToUse, now.cup, now.race);
}

}  // namespace

void RaceManager::ForceNextLevelSeed(uint32_t seed) { forcedLevelSeed = seed; }

// The sources are asked in order of rank and the first seed that is not 0 wins. Only when all have
// none is a new one drawn.
void RaceManager::ResolveLevelSeed() {
    const RaceSettings& settings = DataManager::GetRaceSettings();
    const auto use = [this](uint32_t seed, ESeedSource source) {
        LevelRandom::Set(seed);
        // Read back from LevelRandom, so that what is recorded later is the seed in use.
        CurrentLevelSeed = LevelRandom::Seed();
        currentSeedSource = source;
    };
    SkylineCupRuntime::ResetRace();
    if (const uint32_t forced = std::exchange(*forcedLevelSeed, 0)) {
        GenerateNewScene = true;
        return use(forced, ESeedSource::FORCED);
    }
    if (const uint32_t pinned = SkylineCupRuntime::PinnedSeed()) return use(pinned, ESeedSource::PINNED);
    if (const uint32_t downhill = DownhillBraidRaces::Seed()) return use(downhill, ESeedSource::DOWNHILL_BRAID);
    if (const uint32_t earlier = SeedOfEarlierTry(settings)) return use(earlier, ESeedSource::SAVED);
    // The sign is tested before the cast, as a negative number would turn into a large unsigned
    // one.
    if (!GenerateNewScene && settings.LastSavedSeed > 0 && LevelRandom::IsInPool(uint32_t(settings.LastSavedSeed)))
        return use(uint32_t(settings.LastSavedSeed), ESeedSource::SAVED);
    if (const uint32_t curated = CuratedSeed()) return use(curated, ESeedSource::CUP_ARM);
    use(LevelRandom::NewSeed(), ESeedSource::CONTROL);
}

// It is stored with the race's other settings, once the race's world is ready.
void RaceManager::RecordCupRaceSeed() {
    const CupRace now = CurrentCupRace();
    if (now.Index() < 0) return;
    RaceSettings& settings = DataManager::GetRaceSettings();
    // The list belongs to one cup; the first race recorded in another empties it.
    if (settings.CupRaceSeedsCupNumber != now.cup) {
        settings.CupRaceSeedsCupNumber = now.cup;
        settings.CupRaceSeeds.clear();
    }
    // Grows only as far as needed: race 3 in an empty list makes three entries, 0, 0 and the seed.
    if (int(settings.CupRaceSeeds.size()) < now.race) settings.CupRaceSeeds.resize(size_t(now.race));
    settings.CupRaceSeeds[size_t(now.Index())] = int(CurrentLevelSeed);
}

void RaceManager::ClearCupRaceSeeds() {
    // A copy, unlike in RecordCupRaceSeed, so it has to be handed back.
    RaceSettings settings = DataManager::GetRaceSettings();
    settings.CupRaceSeedsCupNumber = 0;
    settings.CupRaceSeeds.clear();
    DataManager::SetRaceSettings(settings);
    PlayerPrefsFlush::RequestFlush();
}

int RaceManager::CuratedSeedSalt() { return DataManager::GetRaceSettings().CuratedSeedSalt; }
// A salt of 0 means none has been drawn; one already there is kept.
void RaceManager::EnsureCuratedSeedSalt() {
    if (CuratedSeedSalt() == 0) RerollCuratedSeedSalt();
}
void RaceManager::RerollCuratedSeedSalt() {
    RaceSettings settings = DataManager::GetRaceSettings();
    // Starts at 1, so that a drawn salt is not taken for a missing one.
    settings.CuratedSeedSalt = Random::Range(1, std::numeric_limits<int>::max());
    DataManager::SetRaceSettings(settings);
    PlayerPrefsFlush::FlushNow();
}

}  // namespace flumeway
