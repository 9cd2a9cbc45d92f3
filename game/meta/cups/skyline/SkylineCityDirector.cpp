/*
 * Chooses the world of a race, then matches the finished track against the captured one and shows
 * or hides the city. ResolveWorldId comes first: choosing the city's world subscribes to the
 * decor's events, and without that subscription OnTrackComplete does nothing more than clear the
 * started flag. Whichever of track and decor comes last triggers the check. OnRaceStarted closes
 * that window and fills in the record. All of it shares one static state, which carries the decor
 * from race to race while the city's world stays chosen.
 */
#include "game/meta/cups/skyline/SkylineCityDirector.h"

#include "engine/core/Profiler.h"
#include "engine/picture/Graphics.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/skyline/SkylineCupRuntime.h"
#include "game/meta/cups/skyline/city/SkylineCityPresenter.h"
#include "game/meta/cups/skyline/city/SkylineDeck.h"
#include "game/meta/cups/worlds/WorldManager.h"
#include "game/presentation/world/EnvironmentController.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

struct DirectorState {
    bool _subscribed = false;
    Ref<SceneObject> _decor;
    Ref<WorldEnvironment> _decorEnvironment;
    bool _decorFailed = false;
    bool _raceStarted = false;
    bool _shown = false;
    int _shownDetail = SkylineRaceState::Unset;
    // Which guard kept the city's world from being chosen; empty if none did. Kept so that the
    // race's start can record it.
    std::string _worldSkipReason;
};
Static<DirectorState> state;
ProfilerMarker GateMarker("Skyline.Gate");  // outlives restarts

// Index of the race within its cup, by which the presenter finds track and city; 0 without a
// current cup.
int RaceInCup() {
    const Ref<CupManager> cups = CupManager::Registered();
    return cups && cups->CurrentCup() ? cups->CurrentCup()->GetProgress() : 0;
}

Ref<SkylineCityPresenter> Presenter() {
    return state->_decor ? state->_decor->GetComponent<SkylineCityPresenter>() : nullptr;
}

void SetDeck(Ref<EnvironmentController> island, bool cityLook, Ref<SkylineCityData> city) {
    const Ref<SkylineDeck> deck = island ? island->GetComponent<SkylineDeck>() : nullptr;
    if (!deck) return;
    deck->SetCityLook(cityLook);
    // Without a city the deck gets a null list of roofs. That is the case for the start island,
    // and for both islands once the city is hidden.
    deck->AlignPodium(city ? &city->_finishRoofs : nullptr);
}

void SetDecks(bool cityLook, Ref<SkylineCityData> city) {
    const Ref<WorldManager> worlds = WorldManager::Registered();
    if (!worlds || !worlds->environment) return;
    SetDeck(worlds->environment->StartEnvironment, cityLook, nullptr);
    SetDeck(worlds->environment->FinishEnvironment, cityLook, city);
}

void RecordShown() {
    // Uses the detail stored by Show, not the present level, so the record tells what was really
    // put on screen even if the quality setting has changed since.
    SkylineCupRuntime::Race().SetCity(true, {}, state->_shownDetail);
    SkylineCupRuntime::Race().SetLoadMs(SkylineCityDirector::LoadMilliseconds());
}

void RecordSkipped(std::string_view reason) {
    SkylineRaceState& race = SkylineCupRuntime::Race();
    // An empty reason writes nothing, so callers may pass one on without checking, and a plain
    // Hide leaves the record as it was.
    if (race.IsReported && !reason.empty()) race.SetCity(false, reason, SkylineRaceState::Unset);
}

// Expects that OnTrackComplete has found both a matching track and a city for this race. What it
// takes hold of here, sky, far plane and perhaps fog, Hide gives back through ReleaseHolds.
void Show(SkylineCityPresenter& presenter) {
    const int detail = SkylineCityDirector::DetailLevel();
    presenter.Owner().SetActive(true);
    if (const Ref<SkylineCityRenderer> renderer = presenter.Renderer()) {
        const Ref<CharController> rider = PlayerController::Rider();
        renderer->SetCity(presenter.CityFor(RaceInCup()));
        renderer->SetDetail(detail);
        // Without a rider the target is cleared, so none is left over from an earlier race.
        renderer->SetSeeThroughTarget(rider ? rider->CharacterTransform() : nullptr);
    }
    SetDecks(true, presenter.City());
    presenter.HoldSky(true);
    presenter.HoldFarPlane(true);
    if (FeatureManager::Configuration().SkylineCup.Config().CityFogEnabled) presenter.HoldFog(true);
    state->_shown = true;
    state->_shownDetail = detail;
    RecordShown();
}

// Copes with a missing decor or presenter, so it can be called when nothing was ever shown. The
// decor is only switched off, not forgotten, and can serve the next race.
void Hide(std::string_view skipReason = {}) {
    if (const Ref<SkylineCityPresenter> presenter = Presenter()) presenter->ReleaseHolds();
    if (state->_decor) state->_decor->SetActive(false);
    SetDecks(false, nullptr);
    state->_shown = false;
    RecordSkipped(skipReason);
}

// Other worlds have decors too, which are not the director's to switch off.
bool IsCityWorld(const Ref<WorldEnvironment>& world) { return world->WorldId() == SkylineWorldGate::CityWorldId; }

void OnDecorInstantiated(Ref<WorldEnvironment> world, Ref<SceneObject> decor) {
    if (!IsCityWorld(world)) return;
    state->_decor = decor;
    state->_decorEnvironment = world;
    state->_decorFailed = state->_shown = false;
    const Ref<SceneManager> track = SceneManager::Registered();
    // The track was finished before the decor came, so its check ran without a decor and is
    // repeated now. After the start it isn't, and the decor stays unshown.
    if (track && track->IsTrackComplete() && !state->_raceStarted) SkylineCityDirector::OnTrackComplete(*track);
}

void OnDecorFailed(Ref<WorldEnvironment> world) {
    if (!IsCityWorld(world)) return;
    state->_decorFailed = true;
    RecordSkipped(SkylineSkipReasons::LoadFailed);
}

// An island finds its world in its first frame, which a quick decor may come before.
void OnIslandAdded(bool) {
    const Ref<SkylineCityPresenter> presenter = Presenter();
    if (state->_shown && presenter) SetDecks(true, presenter->City());
}

void Subscribe() {
    // The exchange returns the old value, so only the first call goes on to add the handlers; a
    // second set would handle each event twice.
    if (std::exchange(state->_subscribed, true)) return;
    WorldEnvironment::DecorInstantiated.Add(&OnDecorInstantiated);
    WorldEnvironment::DecorFailed.Add(&OnDecorFailed);
    EventBus::EnvironmentAdded.Add(&OnIslandAdded);
}

std::string_view ChooseWorld(std::string_view worldId) {
    const SkylineCupArm arm = SkylineCupRuntime::Arm();
    if (arm != SkylineCupArm::City || !LevelManager::Registered() || !LevelManager::IsNormalMode()) return worldId;
    const Ref<CupManager> cups = CupManager::Registered();
    // The deck's world is tried before the record is looked at, so it doesn't depend on the race
    // being reported or pinned.
    if (cups && cups->CupCount() > 0 &&
        SkylineWorldGate::UseDeckWorld(arm, SkylineLatchStore::IsLatched(), cups->CurrentCupNumber(), worldId,
                                       cups->Cups().front().GetWorldId()))
        return SkylineWorldGate::DeckWorldId;
    const SkylineRaceState& race = SkylineCupRuntime::Race();
    if (!race.IsReported) return worldId;
    // Also refills the stored skip reason: empty if the city is chosen or the race isn't pinned,
    // otherwise the guard that tripped.
    if (SkylineWorldGate::UseCityWorld(arm, race.IsPinned, SkylineCityDirector::Guards(cups.Get()),
                                       state->_worldSkipReason)) {
        // Must come before the world is returned, so that the events of its decor find their
        // handlers.
        Subscribe();
        return SkylineWorldGate::CityWorldId;
    }
    RecordSkipped(state->_worldSkipReason);
    return worldId;
}

}  // namespace

std::string SkylineCityDirector::ResolveWorldId(std::string_view worldId) {
    const std::string chosen(ChooseWorld(worldId));
    // Leaving the city's world drops the old decor, so that a later race can't show it before a
    // new one has arrived. If the city's world is chosen again, the state stays and the decor is
    // used once more.
    if (chosen != SkylineWorldGate::CityWorldId && (state->_shown || state->_decor)) {
        Hide();
        state->_decor = nullptr;
        state->_decorEnvironment = nullptr;
        state->_decorFailed = false;
    }
    return chosen;
}

void SkylineCityDirector::OnTrackComplete(SceneManager& track) {
    if (SkylineCupRuntime::Arm() != SkylineCupArm::City) return;
    // Must precede the returns below: a flag left from the last race would make a decor that
    // arrives after the track be ignored.
    state->_raceStarted = false;  // also after races that a guard kept from ever subscribing
    if (!state->_subscribed) return;
    const ProfilerMarker::Scope scope(GateMarker);
    // No reason is given here, since the decor may still come. If it doesn't, OnRaceStarted
    // records that it failed or was late.
    if (!SkylineCupRuntime::Race().IsPinned || !state->_decor) return Hide();
    const Ref<SkylineCityPresenter> presenter = Presenter();
    const Ref<SkylineTrackData> captured = presenter ? presenter->TrackFor(RaceInCup()) : nullptr;
    // Cheapest test first: the tubes are gathered only if the seeds agree. Equal seeds aren't
    // enough, as every tube has to match the captured track too. A missing presenter also ends
    // here, so the lines below can use it.
    if (!captured || captured->_seed != RaceManager::Instance()->CurrentLevelSeed ||
        SkylineTrackFingerprint::FindMismatch(captured->_tubes, CurrentTubes(track)) !=
            SkylineTrackFingerprint::NoMismatch)
        return Hide(SkylineSkipReasons::TrackMismatch);
    if (!presenter->CityFor(RaceInCup())) return Hide(SkylineSkipReasons::LoadFailed);  // another's would be in the way
    Show(*presenter);
}

void SkylineCityDirector::OnRaceStarted() {
    const SkylineRaceState& race = SkylineCupRuntime::Race();
    if (!race.IsPinned || SkylineCupRuntime::Arm() != SkylineCupArm::City) return;
    state->_raceStarted = true;
    // The order decides what is recorded: a shown city first, then a reason already in the record,
    // then a tripped guard, and last the state of the decor. A decor that is there but not shown,
    // with no reason given, counts as late.
    if (state->_shown && state->_decor) return RecordShown();
    if (race.SkipReason != SkylineSkipReasons::None) return;
    if (!state->_worldSkipReason.empty()) return RecordSkipped(state->_worldSkipReason);
    RecordSkipped(!state->_decor && state->_decorFailed ? SkylineSkipReasons::LoadFailed
                                                        : SkylineSkipReasons::LoadLate);
}

// A guard is tripped when its value is true. The order matters, because only the first tripped one
// is named in the skip reason.
std::vector<SkylineGuard> SkylineCityDirector::Guards(const CupManager* cups) {
    const FeatureConfiguration& features = FeatureManager::Configuration();
    const IntertwinedLanesRemoteConfig& intertwined = features.IntertwinedLanes.Config();
    const CupData* const first = cups && cups->CupCount() > 0 ? &cups->Cups().front() : nullptr;
    return {{PoolSizeGuard, !Approximately(features.NewFTUEConfig.Config().PoolSizeMultiplier, LivePoolSize)},
            {LevelGenerationGuard, features.LevelGeneration || features.LevelGeneration.Config().poolForwardEnabled},
            {BraidedLanesGuard, features.BraidedLanes.Config().IsEnabled},
            {DownhillBraidsGuard, features.DownhillBraids.Config().IsEnabled},
            {EarlyRaceEaseGuard, features.EarlyRaceEaseConfig.Config().IsEnabled},
            {IntertwinedGuard, intertwined.IsEnabled && intertwined.FirstTimeAppearance <= CupOneLevels},
            {CupConfigGuard, !first || first->GetWorldId() != SkylineCupRuntime::CupOneWorldId ||
                                 first->Settings.levels != CupOneLevels}};
}

// Keeps the track's order of tubes and cleans their names, to be compared with the captured
// records.
std::vector<SkylineTubeRecord> SkylineCityDirector::CurrentTubes(const SceneManager& track) {
    std::vector<SkylineTubeRecord> records;
    records.reserve(track.Tubes().size());
    for (const Ref<TubeSceneController>& tube : track.Tubes()) {
        const SceneObject& object = tube->Owner();
        records.push_back(
            {SkylineTrackFingerprint::CleanTubeName(object.Name()), object.Position(), object.Rotation()});
    }
    return records;
}

int SkylineCityDirector::DetailLevel() {
    if (*SkylineCupDebug::ForcedDetail != SkylineCupDebug::NoDetailOverride) return *SkylineCupDebug::ForcedDetail;
    const SkylineCupRemoteConfig& record = FeatureManager::Configuration().SkylineCup.Config();
    // The lowest level is low, the last is high and all between are mid: with 4 levels, 0 is low,
    // 1 and 2 are mid, 3 is high. With 2 levels there is no mid.
    if (Quality::Level() < 1) return record.LowTierDetail;
    return Quality::Level() < Quality::Count() - 1 ? record.MidTierDetail : record.HighTierDetail;
}

int SkylineCityDirector::LoadMilliseconds() {
    return state->_decorEnvironment ? state->_decorEnvironment->DecorLoadMilliseconds : SkylineRaceState::Unset;
}

}  // namespace flumeway
