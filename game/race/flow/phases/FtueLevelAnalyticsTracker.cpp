#include "game/race/flow/phases/FtueLevelAnalyticsTracker.h"

#include "engine/core/Time.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/data/PlayerPrefsVar.h"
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
    float Elapsed() const {
        return Max(0.0f, _elapsedRaceTime + (_raceTimerPaused ? 0 : float(Time::Now() - _activeSegmentStartTime)));
    }
    void Pause() {
        _elapsedRaceTime = Elapsed();
        _raceTimerPaused = true;
    }
    void Resume() {
        if (!std::exchange(_raceTimerPaused, false)) return;
        _activeSegmentStartTime = Time::Now();
    }
    void Reset() { *this = {0, Time::Now(), false}; }

    float _elapsedRaceTime = 0;
    double _activeSegmentStartTime = 0;
    bool _raceTimerPaused = true;
};

struct Try {
    std::string levelId;  // empty for generated levels
    int _totalTries = 0;  // tries of this level, with this one
    int _revives = 0;
    bool _raceActive = false;
    RaceTimer timer;
    std::string _lastJumpSegmentId;  // of the last jump; empty: none is known
    bool _lastJumpWasAutomatic = false;
};
Static<Try> current;

PlayerPrefsInt TryCount() { return {"FtueLevelTries_" + current->levelId, 0, false}; }
void SaveTryCount() {
    TryCount().SetValue(current->_totalTries);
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
    current->_raceActive = FtueLevelAnalyticsTracker::IsActive();
    if (!current->_raceActive) return;
    current->_totalTries = TryCount().Value() + 1;
    SaveTryCount();
    current->timer.Reset();
    current->_revives = 0;
    current->_lastJumpSegmentId.clear();
    current->_lastJumpWasAutomatic = false;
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
    current->_lastJumpSegmentId = FormatSegmentId(from);
    current->_lastJumpWasAutomatic = isAutomatic;
}

void FtueLevelAnalyticsTracker::TryTrackJumpDeath() {
    if (!IsActive() || !current->_raceActive) return;
    std::string segment = current->_lastJumpSegmentId;
    bool isAutomatic = current->_lastJumpWasAutomatic;
    const Ref<PlayerController> player = PlayerController::Registered();
    if (segment.empty() && player && player->characterController) {
        const Tube tube = player->characterController->pathFollower->CurrentSpline();
        segment = FormatSegmentId(tube);
        isAutomatic = CharController::IsForcedCutJumpSegment(tube);
    }
    AnalyticsController::TrackFtueJumpDeath(current->levelId, segment, current->_totalTries, current->_revives,
                                            isAutomatic, current->timer.Elapsed());
    current->timer.Pause();
}

void FtueLevelAnalyticsTracker::OnPlayerRevived() {
    if (!IsActive() || !current->_raceActive) return;
    ++current->_revives;
    current->timer.Resume();
    current->_lastJumpSegmentId.clear();
    current->_lastJumpWasAutomatic = false;
}

void FtueLevelAnalyticsTracker::TryTrackLevelComplete() {
    if (!IsActive() || !current->_raceActive) return;
    const bool isWon = ResolveLevelWon();
    AnalyticsController::TrackFtueLevelComplete(current->levelId, current->_totalTries, current->timer.Elapsed(),
                                                isWon);
    if (isWon) current->_totalTries = 0;
    SaveTryCount();
    current->_raceActive = false;
}

}  // namespace flumeway
