// Keeps smart bots near the player: each has a place before or behind that changes every few seconds. Near the end the
// leader becomes the rival; chasers come after a player who wins too often, and two bots follow a long flight.
// All speeds are the player's pace plus or minus something, so that nobody is ever far away.
#pragma once

#include "game/foundation/SingletonMB.h"

#include <array>
#include <string_view>

namespace flumeway {

class BotController;
class CharController;
struct SmartBotsRemoteConfig;

class SmartBotRubberBanding : public SingletonMB<SmartBotRubberBanding> {
    COMPONENT_TYPE(SmartBotRubberBanding, SingletonMB<SmartBotRubberBanding>)

public:
    using Bot = engine::Ref<BotController>;

    void Activate();
    void Deactivate() { IsActive = false; }
    void RecordRaceResult(bool won);  // the first of a race counts
    float GetBumpForceMultiplier(const Bot& bumper) const;
    bool IsStreakChaser(const Bot& bot) const;  // sent after a player who wins too often

    // Of this race.
    bool IsActive = false;
    std::string_view RaceRivalBand;  // see AdaptiveRivalHistory
    int RaceRivalWins = 0;
    float RaceRivalPaceOffset = 5;  // the rival's speed over the player's
    int RaceWinStreak = 0;
    bool RaceStreakChaserArmed = false;
    int RaceStreakChaserCount = 0;   // wanted at once
    int RaceStreakChasersShown = 0;  // sent so far
    bool RaceStreakChaserShown() const { return RaceStreakChasersShown > 0; }

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnPhysicsStep() override { Tick(); }

private:
    void OnRaceClockStarted();
    void Tick();
    void UpdateCombatRaceSpeed(CharController& player);
    void UpdatePace();
    void FollowPace(CharController& bot, float faster) const;
    void ApplyClusterSpeed(CharController& bot, int slot, int count, int visible) const;
    void ApplyRivalSpeed(CharController& bot) const;
    Bot ResolveRival() const;

    void UpdateStreakChasers();
    void PruneStreakChasers();
    Bot PickStreakChaser() const;
    void ApplyStreakChaserSpeed(CharController& bot, size_t index);

    void UpdateTrailingBotsInAir();
    void SpawnTrailingBots();
    void UpdateTrailingBot(Bot& bot, float delay) const;
    engine::Vector3 GetDelayedPlayerPosition(float delay) const;
    void ResetTrailingBotsInAir();

    struct StreakChaser {
        Bot bot;
        bool hasPassed = false;  // the player
    };
    struct PlayerPathSample {
        float time = 0;
        engine::Vector3 position;
    };

    const SmartBotsRemoteConfig* _config = nullptr;  // of this step
    engine::Ref<CharController> player;              // likewise
    float _pace = 0;                                 // the player's speed as the others follow it
    float _paceAhead = 0;                            // metres that it was further than he was
    float _clusterRotationTime = 0;
    bool _raceResultPending = false;
    Bot _currentRival;
    std::vector<StreakChaser> _streakChasers;  // in the order of their arrival
    float _nextStreakChaserTime = 0;           // race time, as all here

    std::array<PlayerPathSample, 128> _playerPath;  // of the last moments of a flight, as a ring
    int _playerPathHead = 0, _playerPathCount = 0;
    float _flightStartTime = -1;  // not flying
    bool _trailingBotsSpawned = false;
    Bot _trailingBotNear, _trailingBotFar;
};

}  // namespace flumeway
