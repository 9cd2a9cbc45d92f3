// How fast a rider slides, in metres per second: a sum of terms with owners of their own, and one timed change (a
// boost, a brake, a push from behind) at a time. A setter pushes the total to the rider's path follower unless it says
// otherwise; the follower keeps what was pushed last.
#pragma once

#include "game/race/riders/RiderDuty.h"

#include <functional>

namespace flumeway {

using AccelerationCallback = std::function<void()>;  // a timed change has run out

// A bonus that follows a curve for a while. A bot's is stepped by the race world, the player's by a routine.
struct DotsSpeedChange {
    bool Active = false;
    float StartTime = 0;            // race time
    float Duration = 0;             // seconds
    float MaxAcceleration = 0;      // metres per second where the curve is 1; below 0 brakes
    float LastT = 0;                // share of the duration at the last step
    engine::Curve Curve;            // over the duration
    AccelerationCallback Callback;  // may be missing
};

class RiderSpeed : public RiderDuty {
public:
    using RiderDuty::RiderDuty;
    static constexpr float MinSpeed = 5;
    static constexpr float SHARK_BASE_SPEED = 1.2f;  // a factor

    void Reset();  // for a race: the cup's cap, and no terms but the default speed and the power tiers

    float ComputeTotalSpeed(bool includePowerTiers) const;
    float DefaultSpeed() const { return defaultSpeed; }
    float RaceSpeed() const { return raceSpeed; }
    void Push() const;
    void PushInstead(float speed) const;  // until the next push; the terms stay

    void SetSpeed(float deltaSpeed);  // the term of the timed changes
    void SetDefaultSpeed(float speed);
    void SetRaceSpeed(float speed);
    void SetPowerTierSpeed(float speedBonus, float sharkSpeedBonus, float boostMultiplier);
    void SetDifficultySpeed(float speed) { difficultySpeed = speed; }  // with the next push
    void UpdateSpeedWithWater();                                       // from the roll; with the next push
    void Fade(float share);                                            // takes this much off the factor of the whole
    void EndFade() { speedMultiplier = 1; }                            // with the next push

    void StartSpeedChange(float duration, float maxAcc, const engine::Curve& curve, AccelerationCallback callback);
    void StopSpeedChange();  // its term stays, its callback never runs
    bool IsChanging() const { return _dotsSpeedChange.Active; }
    void SpeedChangePass();  // one step of it

    bool lockSpeed = false;  // a boost or brake tube decides

private:
    void ResolveSpeedCap();
    engine::Routine SpeedChangeRoutine();

    float defaultSpeed = 0;              // its owner's
    float raceSpeed = 0;                 // of the rubber band
    float difficultySpeed = 0;           // a bot's
    float deltaIteractionSpeed = 0;      // of the timed change
    float CurrentControlWaterSpeed = 0;  // the player's: best at the bottom of the slide
    float powerTierSpeedBonus = 0;
    float powerTierSharkSpeedBonus = 0;  // added to the shark's factor
    float powerTierBoostMultiplier = 1;  // of gains alone
    float speedMultiplier = 1;
    float maxSpeedCap = engine::Infinity;
    DotsSpeedChange _dotsSpeedChange;
    engine::RoutineHandle speedChangingRoutineC;
};

}  // namespace flumeway
