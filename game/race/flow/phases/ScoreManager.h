// Counts what the player does in a race and what it earns, and says so on screen; RaceManager takes the total at the
// end. Riders and their controllers report each event once. Three counts outlive races in the preference store.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/race/flow/phases/RaceTimingTracker.h"

namespace flumeway {

class NotifInfo;
enum class NotificationType;

class ScoreManager : public SingletonMB<ScoreManager> {
    COMPONENT_TYPE(ScoreManager, SingletonMB<ScoreManager>)

public:
    enum class JumpType { JetStream = 0, Free = 1, Hit = 2 };

    int m_PerfectLandValue = 10;           // coins
    int m_AirTimeValue = 10;               // shown for a long flight; the race earns nothing by it
    float _airTimeThresholdInSeconds = 8;  // from here on a flight is long
    std::vector<int> m_First3Coins;        // of the first places
    int poolCollectableCoins = 0;

    void InitScore(bool resetCoins);  // for a new race, once its track stands

    // Reports.
    void PlayerJumped();  // off the slide, by itself
    void PlayerHit();     // off the slide, by a rival
    void JetStreamUsed();
    void PlayerLandedOnTube() { ++m_LandedOnTube; }
    void GliderUsed() { ++m_CurrentGameNbGliderUsed; }
    void SpeedBoostUsed() { ++m_CurrentGameNbSpeedBoostUsed; }
    void UpdatePlayerSliderPos() {}  // no slider follows the riders' ways
    void UpdateLeaderSliderPos(float) {}
    void ObstacleHit() { ++m_CurrentGameNbObstaclesHit; }
    void CollectCoin() { ++m_CurrentGameCollectedCoins; }
    void PoolCollectableHit();   // pays once a race
    void PlayerKilledSomeone();  // counts it, and pays the next
    void BonusKillCoin();
    void BonusAirCoins(float flightSeconds, bool showNotification, bool landedOnTube);
    void BonusPerfectLandCoin();
    void TryAddAirTimeBonus(float secondsSinceJump);  // in each step of a flight

    // Coins.
    void AddToRaceCoins(int amount) { m_CurrentGameBonusCoins += amount; }
    void AddBonusCoinAndDontNotify(int amount) { AddToRaceCoins(amount); }
    void AddToWinScreenCoin(int amount) { m_TotalCurrentGameCollectedCoins += amount; }
    int GetRaceCoins() const;                            // for the player's place in this moment
    int GetRaceCoins(int order) const;                   // 0 is first
    double PlayerRacePositionBonusCoins(bool reviving);  // the race's total; a revived player has no place yet
    double GetWinScreenCoins() const { return m_TotalCurrentGameCollectedCoins; }
    double CurrentGameBonusCoins() const { return m_CurrentGameBonusCoins; }
    double CurrentGameBonusCoins_KillCoin() const { return m_CurrentGameBonusCoins_KillCoin; }
    double CurrentGameBonusCoins_PerfectLand() const { return m_CurrentGameBonusCoins_PerfectLand; }
    double CurrentGameBonusCoins_AirTime() const { return m_CurrentGameBonusCoins_AirTime; }
    // The collect button of the race's last screen.
    void FinishCollectClickedRV();  // for twice the coins, after a video
    void FinishCollectClicked();

    // Of this race.
    int CurrentGameNbGliderUsed() const { return m_CurrentGameNbGliderUsed; }
    int CurrentGameNbSpeedBoostUsed() const { return m_CurrentGameNbSpeedBoostUsed; }
    int CurrentGameNbJetStreamUsed() const { return m_CurrentGameNbJetStreamUsed; }
    int CurrentGameNbObstaclesHit() const { return m_CurrentGameNbObstaclesHit; }
    int FreeJumps() const { return m_FreeJumps; }
    int HitJumps() const { return m_HitJumps; }
    int LandedOnTube() const { return m_LandedOnTube; }
    int PerfectLandingCount() const { return m_PerfectLanding; }
    JumpType LastJumpType() const { return _lastJumpType; }
    float PlayerCompletionPercentage();  // 0 to 1: of its way
    float CurrentGameTotalAirTime() const { return RaceTiming.InAirSeconds; }
    float CurrentGameTimeSpentOnTube() const { return RaceTiming.OnTubeSeconds; }
    RaceTimingTracker RaceTiming;

    // Of all races.
    static int TotalKillCount();
    static int RacesPassedCount();
    static int SlingshotPoolsReachedCount();
    static void RegisterRacePassed();
    static void RegisterSlingshotPoolReached();

    ScoreManager();

private:
    enum class Gold { Kill, Glide, Landing };  // how the race's last screen groups it
    void Earn(double& share, int amount);
    static void Credit(Gold kind, int amount);
    static void Announce(NotificationType type, int amount, std::string text, float height);
    void PlayerTookOff() { _hasJumped = true; }

    float m_SceneLength = 0;  // the player's way
    double m_CurrentGameBonusCoins = 0, m_CurrentGameCollectedCoins = 0, m_TotalCurrentGameCollectedCoins = 0;
    double m_CurrentGameBonusCoins_KillCoin = 0, m_CurrentGameBonusCoins_PerfectLand = 0,
           m_CurrentGameBonusCoins_AirTime = 0;
    int m_CurrentGameNbGliderUsed = 0, m_CurrentGameNbSpeedBoostUsed = 0, m_CurrentGameNbJetStreamUsed = 0,
        m_CurrentGameNbObstaclesHit = 0;
    int m_FreeJumps = 0, m_HitJumps = 0, m_LandedOnTube = 0, m_PerfectLanding = 0;
    JumpType _lastJumpType = JumpType::JetStream;
    bool _hasHitPoolCollectable = false;
    bool _hasJumped = false;  // since the last long flight
};

}  // namespace flumeway
