#include "game/race/flow/phases/ScoreManager.h"

#include "game/foundation/FlyingCollectiblesGate.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cups/results/VictoryScreenReworkManager.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/AdsController.h"
#include "game/ui/notifications/InGameNotificationManager.h"
#include "game/ui/notifications/NotifInfo.h"

namespace flumeway {

using namespace engine;

FIELDS(ScoreManager, m_PerfectLandValue, m_AirTimeValue, _airTimeThresholdInSeconds, m_First3Coins,
       poolCollectableCoins)

namespace {

constexpr std::string_view LANDING = "LANDING", KILL = "KILL";  // keys, and what is shown without a translation
const PlayerPrefsInt killCount("KillCount"), racesPassed("RacesPassedCount"),
    slingshotPoolsReached("SlingshotPoolsReachedCount");

// While a race's coins hang in the air, its deeds are praised but earn nothing.
bool EarnsBonus() { return !FlyingCollectiblesGate::IsBonusRaceCoinRewardBlocked(); }

}  // namespace

ScoreManager::ScoreManager() : RaceTiming(&TolvexBrume::OnGamePauseButtonClicked) {}

// Once a race, however often the touch is reported.
void ScoreManager::PoolCollectableHit() {
    if (!std::exchange(_hasHitPoolCollectable, true)) AddToRaceCoins(poolCollectableCoins);
}

void ScoreManager::InitScore(bool resetCoins) {
    const Ref<PlayerController> player = PlayerController::Registered();
    const Ref<CharController> rider = PlayerController::Rider();
    if (rider && rider->pathFollower) m_SceneLength = rider->pathFollower->SequenceTotalLength();
    else m_SceneLength = LevelManager::Instance()->LevelGenerator->SpawnedSceneLength();
    if (resetCoins) {
        m_CurrentGameBonusCoins = m_CurrentGameCollectedCoins = m_TotalCurrentGameCollectedCoins = 0;
        m_CurrentGameBonusCoins_KillCoin = m_CurrentGameBonusCoins_PerfectLand = m_CurrentGameBonusCoins_AirTime = 0;
    }
    m_CurrentGameNbGliderUsed = m_CurrentGameNbSpeedBoostUsed = m_CurrentGameNbJetStreamUsed =
        m_CurrentGameNbObstaclesHit = 0;
    _hasHitPoolCollectable = false;
    RaceTiming.Reset();
    m_FreeJumps = m_HitJumps = m_LandedOnTube = m_PerfectLanding = 0;
    if (!player) return;
    player->Jumped.Remove(this, &ScoreManager::PlayerTookOff);  // it may be the one of the race before
    player->Jumped.Add(this, &ScoreManager::PlayerTookOff);
}

// Reports.

void ScoreManager::PlayerJumped() {
    ++m_FreeJumps;
    _lastJumpType = JumpType::Free;
    MissionsReportController::ReportMission(MissionsType::Jump);
}
void ScoreManager::PlayerHit() {
    ++m_HitJumps;
    _lastJumpType = JumpType::Hit;
}
void ScoreManager::JetStreamUsed() {
    ++m_CurrentGameNbJetStreamUsed;
    _lastJumpType = JumpType::JetStream;
}

void ScoreManager::PlayerKilledSomeone() {
    killCount.Add(1);
    BonusKillCoin();
}

void ScoreManager::BonusKillCoin() {
    constexpr int Coins = 5000;
    constexpr float Height = 0.7f;
    if (EarnsBonus()) {
        Earn(m_CurrentGameBonusCoins_KillCoin, Coins);
        Credit(Gold::Kill, Coins);
    }
    Announce(NotificationType::Kill, Coins, Localization::TranslationOr(KILL, KILL), Height);
}

void ScoreManager::BonusAirCoins(float, bool showNotification, bool landedOnTube) {
    constexpr int Coins = 5000;
    constexpr float Height = 0.7f;
    if (!landedOnTube) return;
    if (EarnsBonus()) Earn(m_CurrentGameBonusCoins_AirTime, Coins);
    if (!showNotification) return;
    if (EarnsBonus()) Credit(Gold::Glide, Coins);
    Announce(NotificationType::Land, Coins, Localization::TranslationOr(LANDING, LANDING), Height);
}

void ScoreManager::BonusPerfectLandCoin() {
    constexpr float Height = 0.67f;
    ++m_PerfectLanding;
    if (EarnsBonus()) {
        Earn(m_CurrentGameBonusCoins_PerfectLand, m_PerfectLandValue);
        Credit(Gold::Landing, m_PerfectLandValue);
    }
    Announce(NotificationType::PerfectLand, m_PerfectLandValue,
             Localization::TranslationOr("PERFECT_LANDING", "PERFECT LANDING"), Height);
}

void ScoreManager::TryAddAirTimeBonus(float secondsSinceJump) {
    if (!_hasJumped || secondsSinceJump < _airTimeThresholdInSeconds) return;
    _hasJumped = false;
    EventBus::OnLongFly.Raise();
    if (m_AirTimeValue < 1) return;
    if (EarnsBonus()) Credit(Gold::Glide, m_AirTimeValue);
    Announce(NotificationType::AirTime, m_AirTimeValue, Localization::GetTranslation("LONG_FLIGHT"),
             NotifInfo::DefaultHeight);
}

void ScoreManager::Earn(double& share, int amount) {
    AddToRaceCoins(amount);
    share += amount;
}

void ScoreManager::Credit(Gold kind, int amount) {
    const Ref<VictoryScreenReworkManager> victory = VictoryScreenReworkManager::Registered();
    if (!victory || !victory->IsAvailable()) return;
    switch (kind) {
        case Gold::Kill: return victory->AddKillGold(amount);
        case Gold::Glide: return victory->AddGlideGold(amount);
        case Gold::Landing: return victory->AddLandingGold(amount);
    }
}

void ScoreManager::Announce(NotificationType type, int amount, std::string text, float height) {
    const Ref<InGameNotificationManager> notifications = InGameNotificationManager::Registered();
    const Ref<NotificationViewBase> view = notifications ? notifications->NotificationView() : nullptr;
    if (!view) return;
    NotifInfoCoin info(type, amount);
    info.SetIconID(0).SetHeight(height).SetText(std::move(text)).SetIsCentreOnly(!EarnsBonus());
    view->NewNotif(info);
}

// Coins.

int ScoreManager::GetRaceCoins() const {
    const Ref<PlayerController> player = PlayerController::Registered();
    return GetRaceCoins(player ? player->CurrentRacePosition : -1);
}
int ScoreManager::GetRaceCoins(int order) const {
    constexpr int CoinsOfOthers = 10;
    const int coins = order >= 0 && order < int(m_First3Coins.size()) ? m_First3Coins[size_t(order)] : 0;
    return coins < 1 ? CoinsOfOthers : coins;
}

double ScoreManager::PlayerRacePositionBonusCoins(bool reviving) {
    const Ref<PlayerController> player = PlayerController::Registered();
    if (!player || player->CurrentRacePosition < 0) return 0;
    m_TotalCurrentGameCollectedCoins =
        (reviving ? 0 : GetRaceCoins()) + m_CurrentGameBonusCoins + m_CurrentGameCollectedCoins;
    return m_TotalCurrentGameCollectedCoins;
}

void ScoreManager::FinishCollectClickedRV() {
    AdsController::Instance()->ShowRewarded(
        [self = Ref(this)](bool) {
            if (self) self->FinishCollectClicked();
        },
        "double_coin_leaderboard");
}
void ScoreManager::FinishCollectClicked() {
    HapticManager::Apply(HapticEvent::ButtonUI);
    const Ref<VictoryScreenReworkManager> victory = VictoryScreenReworkManager::Registered();
    if (victory && victory->IsAvailable()) victory->CollectAndContinue();
}

// The track may have grown since the race was prepared, or be gone by now.
float ScoreManager::PlayerCompletionPercentage() {
    const Ref<CharController> rider = PlayerController::Rider();
    if (!rider) return 0;
    const PathFollower& path = *rider->pathFollower;
    if (const float length = path.SequenceTotalLength(); length > 0) m_SceneLength = length;
    return m_SceneLength > 0 ? path.FollowerDistancePassed / m_SceneLength : 0;
}

// Of all races.

int ScoreManager::TotalKillCount() { return killCount.Value(); }
int ScoreManager::RacesPassedCount() { return racesPassed.Value(); }
int ScoreManager::SlingshotPoolsReachedCount() { return slingshotPoolsReached.Value(); }
void ScoreManager::RegisterRacePassed() { racesPassed.Add(1); }
void ScoreManager::RegisterSlingshotPoolReached() { slingshotPoolsReached.Add(1); }

}  // namespace flumeway
