/*
 * Works out which mechanics are on for the current race, as a mask of bits, and passes calls on to
 * those whose bits are set. GetActiveLevelMechanics builds that mask anew at each call, from the
 * forced one or from the remote config, the race and the table of levels, so the answers follow
 * the race without being told. Initialize comes before the first tube, Process once for each tube
 * and pass, and Clear ends both the level and a forced mask.
 */
#include "game/race/flow/mechanics/LevelMechanics.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/braids/downhill/DownhillBraidRaces.h"
#include "game/race/flow/mechanics/NearTubeSpawnManager.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/track/SceneManager.h"

namespace flumeway {

using namespace engine;

FIELDS(LevelMechanic)
FIELDS(LevelMechanicEntry, ProcessingType, FIELD_AS(Mechanic, "LevelMechanic"))
FIELDS(LevelMechanicsConfiguration, LevelMechanics)
FIELDS(LevelMechanicsManager, configuration, levelMechanics)

namespace {

constexpr LevelMechanicType GeometryReplacingMechanics = LevelMechanicType::CutTube | LevelMechanicType::DownwardTube;

// True when type has no bit that mask lacks. With mask 5, type 4 passes, as 4 & ~5 is 0, but type
// 2 leaves 2 and fails.
bool HasAll(LevelMechanicType mask, LevelMechanicType type) { return (type & ~mask) == LevelMechanicType::None; }

}  // namespace

LevelMechanicType LevelMechanicsConfiguration::GetLevelMechanicsForLevel(int level) const {
    // The test for an empty table also keeps the modulo below from dividing by zero. With 3 masks,
    // level 7 reads index 1.
    if (level < 0 || LevelMechanics.empty()) return LevelMechanicType::None;
    return LevelMechanicType(LevelMechanics[size_t(level) % LevelMechanics.size()]);
}

bool LevelMechanicsConfiguration::IsLevelMechanicEnabled(int level, LevelMechanicType type) const {
    return HasAll(GetLevelMechanicsForLevel(level), type);
}

void LevelMechanicsManager::OnCreate() {
    SingletonMB::OnCreate();
    const auto& feature = FeatureManager::Configuration().LevelMechanics;
    if (IsDuplicateInstance() || !feature) return;
    if (!configuration) return Log::Error("LevelMechanicsConfiguration is not set in LevelMechanicsManager");
    // Without text from the remote config the asset keeps the masks it came with.
    if (!feature.Config().JsonConfig.empty()) configuration->ImportFromJson(feature.Config().JsonConfig);
}

LevelMechanicType LevelMechanicsManager::GetActiveLevelMechanics() const {
    // A forced mask needs neither configuration nor race, but still goes through Filter, so it
    // can't bring cut tubes into a race with lanes.
    if (isMechanicForced) return Filter(forcedMechanicType);
    const std::optional<RaceInCups>& now = RaceInCups::Current();
    if (!configuration || !now) return LevelMechanicType::None;
    const LevelMechanicsRemoteConfig& config = FeatureManager::Configuration().LevelMechanics.Config();
    int cup = now->cupNumber, race = now->raceInCup;
    // This may put other numbers into cup and race, so it has to run before either is used below.
    DownhillBraidRaces::TryGetGenerationCupRace(cup, race);
    const int withoutMechanics = config.FirstCupsWithoutMechanics;
    // With 2 cups without mechanics, cups 1 and 2 end here and cup 3 becomes level 0.
    if (withoutMechanics >= cup) return LevelMechanicType::None;

    int level = cup - withoutMechanics - 1;
    if (config.DifferentMechanicsEveryRound) {  // races since the first cup that has mechanics
        level = race - 1;
        // With 2 cups without mechanics, race 2 of cup 5 starts from 1 and adds the races for i =
        // 2 and 3. At 4 races each that gives level 9. In cup 3 the loop adds nothing.
        for (int i = withoutMechanics; i < cup - 1; ++i) level += now->RacesOfCup(i);
    }
    return Filter(configuration->GetLevelMechanicsForLevel(level));
}

bool LevelMechanicsManager::SuppressGeometryReplacingMechanics() {
    // Until there is a configuration the answer is no, and SceneManager isn't asked.
    return FeatureManager::HasConfiguration() && SceneManager::MultiLaneRequested();
}

// Lanes take away both cut and downward tubes, an intertwined race only the cut ones. Mask 7
// becomes 1 in the first case and 5 in the second.
LevelMechanicType LevelMechanicsManager::Filter(LevelMechanicType mask) {
    if (SuppressGeometryReplacingMechanics()) return mask & ~GeometryReplacingMechanics;
    if (TrackBraids::IntertwinedRaceRequested()) return mask & ~LevelMechanicType::CutTube;
    return mask;
}

void LevelMechanicsManager::ForceMechanic(LevelMechanicType mask) {
    forcedMechanicType = mask;
    // A flag of its own lets None be forced too, which turns all mechanics off for the level.
    isMechanicForced = true;
}

void LevelMechanicsManager::Initialize() {
    // Stands before the early return, so the used shortcuts are forgotten even in a level without
    // mechanics.
    NearTubeSpawnManager::Instance()->ClearTotalShortcuts();
    const LevelMechanicType active = GetActiveLevelMechanics();
    if (active == LevelMechanicType::None) return;
    for (const LevelMechanicEntry& entry : levelMechanics)
        if (HasAll(active, entry.Mechanic->Type())) entry.Mechanic->Initialize();
}

void LevelMechanicsManager::Process(LevelMechanicProcessingType pass, LevelMechanic::Tube tube, const TubeList& tubes) {
    const LevelMechanicType active = GetActiveLevelMechanics();
    if (active == LevelMechanicType::None) return;
    // An entry runs when its ProcessingType holds the bit of the pass: 5 runs in Default (1) and
    // PostProcess (4), but not in PreProcess (2).
    for (const LevelMechanicEntry& entry : levelMechanics)
        if ((int(pass) & ~entry.ProcessingType) == 0 && HasAll(active, entry.Mechanic->Type()))
            entry.Mechanic->Process(tube, tubes);
}

void LevelMechanicsManager::Clear() {
    // Goes to all of them, on or off, because the mask worked out now may differ from the one with
    // which the level was laid.
    for (const LevelMechanicEntry& entry : levelMechanics) entry.Mechanic->Dispose();
    isMechanicForced = false;
}

bool LevelMechanicsManager::IsMidSequence() const {
    const LevelMechanicType active = GetActiveLevelMechanics();
    if (active == LevelMechanicType::None) return false;
    for (const LevelMechanicEntry& entry : levelMechanics)
        if (HasAll(active, entry.Mechanic->Type()) && entry.Mechanic->IsMidSequence()) return true;
    return false;
}

Ref<LevelMechanic> LevelMechanicsManager::Find(LevelMechanicType type) const {
    // Compares for equality, not by bits, so a combination of types finds nothing. Entries without
    // a mechanic are passed over.
    for (const LevelMechanicEntry& entry : levelMechanics)
        if (entry.Mechanic && entry.Mechanic->Type() == type) return entry.Mechanic;
    return nullptr;
}

Ref<LevelMechanic> LevelMechanicsManager::ActiveMechanic(LevelMechanicType type) const {
    return HasAll(GetActiveLevelMechanics(), type) ? Find(type) : nullptr;
}

Ref<LevelMechanic> LevelMechanicsManager::Get(LevelMechanicType type) const {
    const Ref<LevelMechanic> found = Find(type);
    if (!found) Log::Error("LevelMechanic of type {0} not found", EnumName(type));
    return found;
}

bool LevelMechanicsManager::ConvertsNext(LevelMechanicType type, float spawnedLength, float nextLength) const {
    const Ref<LevelMechanic> mechanic = ActiveMechanic(type);
    return mechanic && mechanic->ConvertsNext(spawnedLength, nextLength);
}

float LevelMechanicsManager::DistanceToNextRun(LevelMechanicType type, float spawnedLength) const {
    const Ref<LevelMechanic> mechanic = ActiveMechanic(type);
    // Infinity lets callers compare distances without asking first whether the mechanic is on.
    return mechanic ? mechanic->DistanceToNextRun(spawnedLength) : Infinity;
}

}  // namespace flumeway
