/*
 * Connects the running game to the skyline experiment: it gathers live state, lets SkylinePinGate
 * decide on the seed, and keeps the outcome in one race state that the start and finish reports
 * read. A race is expected to pass through in order: ResetRace and TryPinSeed while the seed is
 * resolved, then AddRaceStartContext, which opens the frame sampler, then AddRaceFinishContext,
 * which closes it. Apart from that, the card methods swap the name and world shown for the first
 * cup and leave the cup itself unchanged.
 */
#include "game/meta/cups/skyline/SkylineCupRuntime.h"

#include "engine/scene/Scene.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/skyline/SkylineCityDirector.h"
#include "game/meta/cups/skyline/SkylineCupAnalytics.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/track/LevelManager.h"

namespace flumeway {

using namespace engine;

namespace {
Static<SkylineRaceState> raceState;
Static<Ref<SkylineFrameSampler>> frameSampler;
}  // namespace

SkylineCupArm SkylineCupRuntime::Arm() {
    // Without a configuration all three flags go in as false, but a forced arm is still passed on.
    if (!FeatureManager::HasConfiguration())
        return SkylineCupArms::Resolve(*SkylineCupDebug::Force, false, false, false);
    const SkylineCupRemoteConfig& record = FeatureManager::Configuration().SkylineCup.Config();
    return SkylineCupArms::Resolve(*SkylineCupDebug::Force, record.IsEnabled, record.PinnedSeedsEnabled,
                                   record.CityEnabled);
}

SkylineRaceState& SkylineCupRuntime::Race() { return *raceState; }

// An early return here leaves Race() untouched, so ResetRace must have run before, or the last
// race's report would carry over. The seed is 0 whenever the result is false.
bool SkylineCupRuntime::TryPinSeed(const RaceSettings* settings, uint32_t& seed) {
    seed = 0;
    const SkylineCupArm arm = Arm();
    const Ref<CupManager> cups = CupManager::Registered();
    if (arm == SkylineCupArm::None || !cups || !cups->CurrentCup() || !LevelManager::Registered()) return false;
    // Null settings count as no races played and no seeds kept, so they look like a fresh player
    // to the gate.
    const SkylinePinDecision decision = SkylinePinGate::Decide({.Arm = arm,
                                                                .IsNormalMode = LevelManager::IsNormalMode(),
                                                                .CupNumber = cups->CurrentCupNumber(),
                                                                .RaceInCup = cups->CurrentCup()->GetProgress(),
                                                                .IsAreasActive = CupManager::IsAreasActive(),
                                                                .IsLatched = SkylineLatchStore::IsLatched(),
                                                                .QualifiedRaces = settings ? settings->RaceNum : 0,
                                                                .HasCupOneRaceSeeds = HasCupOneRaceSeeds(settings)});
    // Recorded even when the gate refuses, so that the reason for the skip can be reported.
    Race().Begin(arm, decision);
    // Race 1 latches here; races 2 and 3 then pass the gate through the latch, as they could not
    // count as fresh.
    if (decision.ShouldLatch) SkylineLatchStore::Latch();
    seed = decision.Seed;
    return decision.IsPinned;
}

// A seed of 0 stands for no race: {0, 0, 0} gives false, {0, 7, 0} gives true.
bool SkylineCupRuntime::HasCupOneRaceSeeds(const RaceSettings* settings) {
    return settings && settings->CupRaceSeedsCupNumber == CupOne &&
           std::ranges::any_of(settings->CupRaceSeeds, [](int seed) { return seed != 0; });
}

// Who waits keeps a copy of a cup, so it is known by its name and pass.
bool SkylineCupRuntime::ShowsSkylineCard(const CupData& cup) {
    const Ref<CupManager> cups = CupManager::Registered();
    if (Arm() != SkylineCupArm::City || !SkylineLatchStore::IsLatched() || !cups || cups->CupCount() == 0) return false;
    // The current cup number runs on over all passes, so it exceeds the cup count once the first
    // pass is over. With 10 cups the card still shows at number 10 and is gone at 11.
    return cup.GetName() == cups->Cups().front().GetName() && cup.GetWorldId() == CupOneWorldId &&
           cups->CupCount() >= cups->CurrentCupNumber();
}

std::string SkylineCupRuntime::CupName(const CupData& cup, std::string liveName) {
    return ShowsSkylineCard(cup) ? SkylineCupName : liveName;
}

std::string SkylineCupRuntime::CupWorldId(const CupData& cup) {
    return ShowsSkylineCard(cup) ? SkylineWorldGate::CityWorldId : cup.GetWorldId();
}

// Only an id is known here, so whichever cup it came from, an id equal to the first cup's is
// treated as that cup.
std::string SkylineCupRuntime::RouletteWorldId(std::string worldId) {
    const Ref<CupManager> cups = CupManager::Registered();
    const bool isFirst = cups && cups->CupCount() > 0 && cups->Cups().front().GetWorldId() == worldId;
    return isFirst ? CupWorldId(cups->Cups().front()) : worldId;
}

void SkylineCupRuntime::AddRaceStartContext(Json& abContext) {
    if (!Race().IsReported) return;
    // The director goes first because it completes the race state that the next line reports.
    SkylineCityDirector::OnRaceStarted();
    SkylineCupAnalytics::AddRaceStart(Race(), abContext);
    GetSampler().Race.Open();
}

void SkylineCupRuntime::AddRaceFinishContext(Json& abContext) {
    if (!Race().IsReported) return;
    // These values stand if no sampler was ever made; the finish does not create one.
    float median = SkylineFrameSampler::UnavailableFps, low = SkylineFrameSampler::UnavailableFps;
    if (*frameSampler) (*frameSampler)->Close(median, low);
    SkylineCupAnalytics::AddRaceFinish(Race(), median, low, abContext);
}

// Made on first use and kept across scene loads, so later races find the same sampler.
SkylineFrameSampler& SkylineCupRuntime::GetSampler() {
    if (!*frameSampler) {
        SceneObject& object = SceneObject::Create("SkylineFrameSampler");
        Scenes::KeepAcrossLoads(object);
        frameSampler = &object.AddComponent<SkylineFrameSampler>();
    }
    return **frameSampler;
}

}  // namespace flumeway
