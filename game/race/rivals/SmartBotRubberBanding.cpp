#include "game/race/rivals/SmartBotRubberBanding.h"

#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/riders/CharVisualController.h"
#include "game/race/riders/CharacterBody.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/rivals/AdaptiveRivalHistory.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"
#include "game/race/simulation/RaceDeterminism.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(SmartBotRubberBanding)

namespace {

using History = AdaptiveRivalHistory;

const PlayerPrefsString recentRaceWins("SmartBotsRecentRaceWins");

float Passed(const CharController& racer) { return racer.pathFollower->FollowerDistancePassed; }
CharController& RiderOf(const Ref<BotController>& bot) { return *bot->characterController; }

// Fit to be sent somewhere.
bool IsFree(const Ref<BotController>& bot) {
    return bot && bot->ControlEnabled && !bot->FinishedRace && RiderOf(bot).CharacterAlive() &&
           RiderOf(bot).IsOnTube() && !RiderOf(bot).IsBotSharkRiding();
}

float ProgressOf(const Ref<CharController>& player) {
    const Ref<GameManager> game = GameManager::Registered();
    return game ? game->GetPlayerProgressPercent(player) : 0;
}

}  // namespace

void SmartBotRubberBanding::OnCreate() {
    SingletonMB::OnCreate();
    RaceRivalBand = History::BandWarmUp;
    _streakChasers.reserve(History::MaxStreakChasers);
}
void SmartBotRubberBanding::OnEnable() {
    Listen(RaceDeterminism::RaceClockStarted(), &SmartBotRubberBanding::OnRaceClockStarted);
}

// A race.

void SmartBotRubberBanding::Activate() {
    IsActive = true;
    _pace = _paceAhead = 0;
}

void SmartBotRubberBanding::OnRaceClockStarted() {
    if (!FeatureManager::HasConfiguration()) return;
    const SmartBotsRemoteConfig& config = FeatureManager::Configuration().SmartBots.Config();
    const std::string history = recentRaceWins.Value();
    _clusterRotationTime = 0;
    RaceRivalWins = History::CountWins(history, config.AdaptiveRivalWindow);
    RaceWinStreak = History::CountWinStreak(history);
    RaceStreakChaserArmed = false;
    RaceStreakChaserCount = RaceStreakChasersShown = 0;
    _streakChasers.clear();
    _nextStreakChaserTime = 0;
    _currentRival = nullptr;
    ResetTrailingBotsInAir();

    _raceResultPending = BotManager::CurrentCupRace().cup > config.WeakRivalMaxCup;
    if (!_raceResultPending) {
        RaceRivalBand = History::BandWeakRival;
        RaceRivalPaceOffset = config.WeakRivalPaceOffset;
        return;
    }
    RaceRivalBand = History::GetBand(history, config.AdaptiveRivalWindow, config.AdaptiveRivalHotWins);
    RaceRivalPaceOffset = config.AdaptiveRivalEnabled ? History::GetPaceOffset(RaceRivalBand, config.RivalPaceOffset,
                                                                               config.AdaptiveRivalHotPaceOffset,
                                                                               config.AdaptiveRivalColdPaceOffset)
                                                      : config.RivalPaceOffset;
    if (!config.StreakChaserEnabled) return;
    RaceStreakChaserArmed = History::IsStreakChaserArmed(history, config.StreakChaserWins);
    RaceStreakChaserCount = History::GetStreakChaserCount(
        history, config.StreakChaserWins, config.StreakChaserWinsPerExtraChaser, config.StreakChaserMaxChasers);
}

void SmartBotRubberBanding::RecordRaceResult(bool won) {
    if (std::exchange(_raceResultPending, false)) recentRaceWins.SetValue(History::Append(recentRaceWins.Value(), won));
}

void SmartBotRubberBanding::Tick() {
    const Ref<RaceManager> race = RaceManager::Registered();
    const Ref<PlayerController> controller = PlayerController::Registered();
    if (!IsActive || !GameManager::GameStarted() || !race || !controller || !BotManager::Registered() ||
        !FeatureManager::HasConfiguration() || !LevelManager::IsNormalMode() || !race->GetLeaderNotFinished())
        return;
    _config = &FeatureManager::Configuration().SmartBots.Config();
    player = controller->characterController;
    if (player->IsOnTube()) ResetTrailingBotsInAir();
    else UpdateTrailingBotsInAir();
    UpdateCombatRaceSpeed(*player);
}

// The field.

void SmartBotRubberBanding::UpdateCombatRaceSpeed(CharController& rider) {
    constexpr float ClusterRotationInterval = 4;  // seconds
    rider.SetRaceSpeed(0);
    UpdatePace();
    UpdateStreakChasers();
    _currentRival = ResolveRival();
    const std::vector<Bot>& bots = BotManager::Registered()->Bots;
    const int special = int(_streakChasers.size()) + (_currentRival ? 1 : 0), count = int(bots.size()) - special;
    const int visible = special == 0 ? _config->VisibleClusterCap : Max(1, _config->VisibleClusterCap - special);
    _clusterRotationTime += Time::Delta();
    int place = int(_clusterRotationTime / ClusterRotationInterval);
    for (const Bot& bot : bots) {
        if (!bot) continue;
        CharController& racer = RiderOf(bot);
        const auto chaser = std::ranges::find(_streakChasers, bot, &StreakChaser::bot);
        const bool isChaser = chaser != _streakChasers.end();
        if (racer.IsBotSharkRiding()) {
            FollowPace(racer, _pace * (racer.BotSharkSpeedMultiplier() - 1));
            if (!isChaser && bot != _currentRival) ++place;
        } else if (isChaser) {
            ApplyStreakChaserSpeed(racer, size_t(chaser - _streakChasers.begin()));
        } else if (bot == _currentRival) {
            ApplyRivalSpeed(racer);
        } else {
            ApplyClusterSpeed(racer, count < 1 ? 0 : place++ % count, count, visible);
        }
    }
}

// What the player hits stops him, but not everybody else at the same moment: they slow down gently, and later give back
// the metres that they win by it.
void SmartBotRubberBanding::UpdatePace() {
    constexpr float Slowing = 20;                  // metres per second, each second
    constexpr float GiveBack = 1, MostSlower = 6;  // metres per second: for each metre, and at most
    const float speed = player->GetBotCopySpeed();
    _pace = Max(speed - Min(_paceAhead * GiveBack, MostSlower), _pace - Slowing * Time::Delta());
    _paceAhead = Max(0.0f, _paceAhead + (_pace - speed) * Time::Delta());
}

void SmartBotRubberBanding::FollowPace(CharController& bot, float faster) const {
    bot.CopySpeedWithDelta(*player, _pace - player->GetBotCopySpeed() + faster);
}

// The first places are spread around the player, the others wait unseen behind.
void SmartBotRubberBanding::ApplyClusterSpeed(CharController& bot, int slot, int count, int visible) const {
    constexpr float ReserveNear = -15, ReserveFar = -35, OffScreenBehindDistance = 12;  // metres
    constexpr float CombatConvergeSpeed = 6, OffScreenCatchUpSpeed = 30;
    const int spread = Min(visible, count);
    float lead = ReserveNear;
    if (slot < visible) {
        const float share = spread < 2 ? 0 : float(slot) / float(spread - 1);
        lead = _config->ClusterSpreadMin + share * (_config->ClusterSpreadMax - _config->ClusterSpreadMin);
    } else if (count - visible >= 2) {
        lead += float(slot - visible) / float(count - visible - 1) * (ReserveFar - ReserveNear);
    }
    const float gap = Passed(bot) - Passed(*player);
    const float nearness = Clamp01((gap + OffScreenBehindDistance) / OffScreenBehindDistance);
    const float limit = Lerp(OffScreenCatchUpSpeed, CombatConvergeSpeed, nearness);
    FollowPace(bot, Clamp((lead - gap) * _config->ClusterConvergeGain, -limit, limit));
}

SmartBotRubberBanding::Bot SmartBotRubberBanding::ResolveRival() const {
    const RaceManager& race = *RaceManager::Registered();
    if (!_streakChasers.empty() || ProgressOf(player) < _config->RivalLastPartProgressPercent ||
        race.GetPlayerRacePosition() == 0)
        return nullptr;
    const auto* const leader = dynamic_cast<BotCharController*>(race.GetLeaderNotFinished().Get());
    return leader ? leader->botController : nullptr;
}

void SmartBotRubberBanding::ApplyRivalSpeed(CharController& bot) const {
    const bool isFarAhead = Passed(bot) - Passed(*player) > _config->RivalTargetLead;
    FollowPace(bot, isFarAhead ? -_config->RivalDecelerationSpeed : RaceRivalPaceOffset);
}

// Chasers.

bool SmartBotRubberBanding::IsStreakChaser(const Bot& bot) const {
    return std::ranges::find(_streakChasers, bot, &StreakChaser::bot) != _streakChasers.end();
}

float SmartBotRubberBanding::GetBumpForceMultiplier(const Bot& bumper) const {
    return _config && IsStreakChaser(bumper) ? Max(1.0f, _config->StreakChaserBumpForceMultiplier) : 1;
}

void SmartBotRubberBanding::UpdateStreakChasers() {
    PruneStreakChasers();
    const float now = RaceDeterminism::Time();
    if (!RaceStreakChaserArmed || int(_streakChasers.size()) >= RaceStreakChaserCount ||
        RaceStreakChasersShown >= Max(1, _config->StreakChaserMaxPerRace) || now < _nextStreakChaserTime ||
        ProgressOf(player) < _config->StreakChaserProgressPercent ||
        (!_config->StreakChaserAnyPosition && RaceManager::Registered()->GetPlayerRacePosition() != 0))
        return;
    const Bot chaser = PickStreakChaser();
    if (!chaser) return;
    _streakChasers.push_back({chaser});
    ++RaceStreakChasersShown;
    _nextStreakChaserTime = now + Max(0.0f, _config->StreakChaserArrivalInterval);
    RiderOf(chaser).charVisualController->BoostAnimation();
}

void SmartBotRubberBanding::PruneStreakChasers() {
    std::erase_if(_streakChasers, [](const StreakChaser& chaser) {
        if (chaser.bot && RiderOf(chaser.bot).CharacterAlive() && !chaser.bot->TriggeredGameOver &&
            !chaser.bot->FinishedRace)
            return false;
        if (chaser.bot && !chaser.hasPassed) RiderOf(chaser.bot).charVisualController->StopBoostAnimation();
        return true;
    });
}

// The nearest behind the player.
SmartBotRubberBanding::Bot SmartBotRubberBanding::PickStreakChaser() const {
    Bot best;
    if (!player->IsOnTube()) return best;
    float nearest = -Infinity;
    for (const Bot& bot : BotManager::Registered()->Bots) {
        if (!IsFree(bot) || IsStreakChaser(bot)) continue;
        const float gap = Passed(RiderOf(bot)) - Passed(*player);
        if (gap >= 0 || gap <= nearest) continue;
        nearest = gap;
        best = bot;
    }
    return best;
}

void SmartBotRubberBanding::ApplyStreakChaserSpeed(CharController& bot, size_t index) {
    const float lead = _config->StreakChaserTargetLead - Max(0.0f, _config->StreakChaserSpacing) * float(index);
    const float gap = Passed(bot) - Passed(*player);
    bool& hasPassed = _streakChasers[index].hasPassed;
    if (!hasPassed && gap > Min(lead, 0.0f)) {
        hasPassed = true;
        bot.charVisualController->StopBoostAnimation();
    }
    FollowPace(bot, !hasPassed   ? _config->StreakChaserCatchUpSpeed
                    : gap > lead ? -_config->RivalDecelerationSpeed
                                 : RaceRivalPaceOffset);
}

// Bots that follow a long flight on the player's own way through the air.

constexpr float TrailDelayNear = 0.4f, TrailDelayFar = 0.6f;  // seconds

void SmartBotRubberBanding::ResetTrailingBotsInAir() {
    _flightStartTime = -1;
    _trailingBotsSpawned = false;
    _trailingBotNear = _trailingBotFar = nullptr;
    _playerPathHead = _playerPathCount = 0;
}

void SmartBotRubberBanding::UpdateTrailingBotsInAir() {
    const float now = RaceDeterminism::Time();
    if (_flightStartTime < 0) {
        ResetTrailingBotsInAir();
        _flightStartTime = now;
    }
    const int size = int(_playerPath.size());
    _playerPath[size_t(_playerPathHead)] = {now, player->GetCurrentPosition()};
    _playerPathHead = (_playerPathHead + 1) % size;
    _playerPathCount = Min(_playerPathCount + 1, size);
    if (now - _flightStartTime < _config->TrailTriggerFlightSeconds) return;
    if (!std::exchange(_trailingBotsSpawned, true)) SpawnTrailingBots();
    UpdateTrailingBot(_trailingBotNear, TrailDelayNear);
    UpdateTrailingBot(_trailingBotFar, TrailDelayFar);
}

void SmartBotRubberBanding::SpawnTrailingBots() {
    for (const Bot& bot : BotManager::Registered()->Bots) {
        if (_trailingBotFar) return;
        if (!IsFree(bot) || bot == _currentRival || IsStreakChaser(bot)) continue;
        const bool isNear = !_trailingBotNear;
        (isNear ? _trailingBotNear : _trailingBotFar) = bot;
        RiderOf(bot).ForceControlJump();
        RiderOf(bot).charRigidContainer->SetPosition(GetDelayedPlayerPosition(isNear ? TrailDelayNear : TrailDelayFar));
    }
}

void SmartBotRubberBanding::UpdateTrailingBot(Bot& bot, float delay) const {
    constexpr float TrailSeekGain = 6, TrailMaxSpeed = 40;
    if (!bot) return;
    CharController& racer = RiderOf(bot);
    if (!racer.CharacterAlive() || !bot->ControlEnabled || racer.IsOnTube()) {
        bot = nullptr;
        return;
    }
    const Vector3 at = racer.GetCurrentPosition();
    if (Distance(at, player->GetCurrentPosition()) < _config->TrailKillDistance) {
        racer.KillByPlayer();
        bot = nullptr;
        return;
    }
    const Vector3 speed = (GetDelayedPlayerPosition(delay) - at) * TrailSeekGain;
    CharacterBody& body = racer.charRigidController->Body();
    body.SetLinearVelocity(speed.Length() > TrailMaxSpeed ? speed.Normalized() * TrailMaxSpeed : speed);
}

Vector3 SmartBotRubberBanding::GetDelayedPlayerPosition(float delay) const {
    if (_playerPathCount == 0) return player->GetCurrentPosition();
    const int size = int(_playerPath.size());
    const float time = RaceDeterminism::Time() - delay;
    const PlayerPathSample* sample = nullptr;
    for (int back = 1; back <= _playerPathCount; ++back) {
        sample = &_playerPath[size_t((_playerPathHead - back + size) % size)];
        if (sample->time <= time) break;
    }
    return sample->position;
}

}  // namespace flumeway
