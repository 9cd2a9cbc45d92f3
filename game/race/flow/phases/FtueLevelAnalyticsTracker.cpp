#include "game/race/flow/phases/FtueLevelAnalyticsTracker.h"

#include "engine/core/Time.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/TubeSceneController.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

namespace {

// Seconds of the game's time while it runs.
class RaceTimer {
public:
    float Elapsed() const { return Max(0.0f, counted + (isPaused ? 0 : float(Time::Now() - since))); }
    void Pause() {
        counted = Elapsed();
        isPaused = true;
    }
    void Resume() {
        if (!std::exchange(isPaused, false)) return;
        since = Time::Now();
    }
    void Reset() { *this = {0, Time::Now(), false}; }

    float counted = 0;
    double since = 0;
    bool isPaused = true;
};

struct Try {
    std::string levelId;  // empty for generated levels
    int total = 0;        // tries of this level, with this one
    int revives = 0;
    bool isMeasured = false;
    RaceTimer timer;
    std::string jumpSegmentId;  // of the last jump; empty: none is known
    bool wasJumpAutomatic = false;
};
Static<Try> current;

PlayerPrefsInt TryCount() { return {"FtueLevelTries_" + current->levelId, 0, false}; }
void SaveTryCount() {
    TryCount().SetValue(current->total);
    PlayerPrefsFlush::RequestFlush();
}

std::string FormatSegmentId(const Ref<TubeSceneController>& tube) {
    if (!tube) return {};
    if (tube->SegmentElementId.empty() || tube->SegmentOrderIndex < 0) return tube->Owner().Name();
    return Format("{0}_{1}", tube->SegmentElementId, tube->SegmentOrderIndex);
}

// The result of the round, once there is one; else the player's arrival.
bool ResolveLevelWon() {
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    if (!elimination || !elimination->IsEnabled()) return true;
    if (elimination->QualificationEnded()) return elimination->WasQualifiedForLastCompletedRace();
    const int position = RaceManager::Instance()->GetPlayerFinishPosition();
    return position >= 0 && elimination->IsFinishPositionQualified(position);
}

void OnRaceStart() {
    current->isMeasured = FtueLevelAnalyticsTracker::IsActive();
    if (!current->isMeasured) return;
    current->total = TryCount().Value() + 1;
    SaveTryCount();
    current->timer.Reset();
    current->revives = 0;
    current->jumpSegmentId.clear();
    current->wasJumpAutomatic = false;
}

}  // namespace

void FtueLevelAnalyticsTracker::Init() { EventBus::OnRaceStart.Add(&OnRaceStart); }

void FtueLevelAnalyticsTracker::OnCustomLevelLoaded(const std::string& levelId) { current->levelId = levelId; }
void FtueLevelAnalyticsTracker::OnCustomLevelCleared() { current->levelId.clear(); }

bool FtueLevelAnalyticsTracker::IsActive() {
    const Ref<GameManager> game = GameManager::Registered();
    return !(game && game->isDevMode) && FtueRaceHelper::IsFtueCupRace() && !current->levelId.empty();
}

void FtueLevelAnalyticsTracker::RecordPlayerJump(Tube from, bool isAutomatic) {
    if (!IsActive()) return;
    current->jumpSegmentId = FormatSegmentId(from);
    current->wasJumpAutomatic = isAutomatic;
}

void FtueLevelAnalyticsTracker::TryTrackJumpDeath() {
    if (!IsActive() || !current->isMeasured) return;
    std::string segment = current->jumpSegmentId;
    bool isAutomatic = current->wasJumpAutomatic;
    const Ref<PlayerController> player = PlayerController::Registered();
    if (segment.empty() && player && player->characterController) {
        const Tube tube = player->characterController->pathFollower->CurrentSpline();
        segment = FormatSegmentId(tube);
        isAutomatic = CharController::IsForcedCutJumpSegment(tube);
    }
    AnalyticsController::TrackFtueJumpDeath(current->levelId, segment, current->total, current->revives, isAutomatic,
                                            current->timer.Elapsed());
    current->timer.Pause();
}

void FtueLevelAnalyticsTracker::OnPlayerRevived() {
    if (!IsActive() || !current->isMeasured) return;
    ++current->revives;
    current->timer.Resume();
    current->jumpSegmentId.clear();
    current->wasJumpAutomatic = false;
}

void FtueLevelAnalyticsTracker::TryTrackLevelComplete() {
    if (!IsActive() || !current->isMeasured) return;
    const bool isWon = ResolveLevelWon();
    AnalyticsController::TrackFtueLevelComplete(current->levelId, current->total, current->timer.Elapsed(), isWon);
    if (isWon) current->total = 0;
    SaveTryCount();
    current->isMeasured = false;
}

}  // namespace flumeway
