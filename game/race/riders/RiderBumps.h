// What a push does to a rider: it rolls around the slide by a force that fades, unable to steer, and falls when it
// passes the rim. Whoever touched it last is remembered for a second, and credited if it falls in that time.
#pragma once

#include "game/race/riders/RiderDuty.h"

#include <limits>

namespace flumeway {

// A running push. A bot's is stepped by the race world, the player's by a routine.
struct DotsBump {
    bool Active = false;
    bool Started = false;
    float Force = 0;      // degrees a step
    float Decrease = 0;   // of the force, per second
    float Direction = 0;  // 1 right, -1 left
};

// A bump that may not throw its victim off the slide pushes it no further than this.
struct SoftBumpLimit {
    static constexpr float Least = 75, Most = 85;  // degrees
    static float Get(float startRotation, float direction) {
        return engine::Clamp(startRotation * direction, Least, Most);
    }
    static float Clamp(float rotation, float direction, float limit) {
        return rotation * direction > limit ? direction * limit : rotation;
    }
};

class RiderBumps : public RiderDuty {
public:
    using RiderDuty::RiderDuty;
    struct Push {
        Racer bumper;  // none for a thing
        bool toRight = false;
        float force = 0;  // degrees a step
        bool canKnockOut = true;
    };

    void Bump(const Push& push);
    void BumpToRightByPendulum(float bumpForce) { Bump({.toRight = true, .force = bumpForce}); }
    void BumpToLeftByPendulum(float bumpForce) { Bump({.toRight = false, .force = bumpForce}); }
    void StopBump();  // leaves status and steering as they are
    bool IsRunning() const { return _dotsBump.Active; }
    bool HasBumpRoutine() const { return _dotsBump.Started || bumpingRoutineC.IsRunning(); }
    void DotsBumpPass(float limit = engine::Infinity);  // one step; degrees that it won't push beyond

    // Beaten in a closed tube, where nobody can be pushed off.
    void DefeatSpinOnClosedTube(Racer killer);
    void StopDefeatSpin() { closedTubeDefeatRoutineC.Stop(); }
    void OnRiderDisabled() { _dotsBump.Active = false; }

    Racer Bumper() const { return bumperChar; }
    bool WasJustBumpedByPlayer() const;
    void Remember(Racer bumper);
    void Forget() { bumperChar = nullptr; }
    void ForgetOldBumper();  // each step
    void ExpireMemory() { lastBumpedTime = std::numeric_limits<float>::lowest(); }

private:
    void SetCollPosition(const CharController& bumper);
    void StartBump(bool toRight, float force, bool canKnockOut);
    void AddBumpForce(float bumpDir);
    engine::Routine BumpingRoutine(float limit);
    engine::Routine DefeatSpinOnClosedTubeRoutine();

    Racer bumperChar;
    float lastBumpedTime = 0;  // race time
    DotsBump _dotsBump;
    engine::RoutineHandle bumpingRoutineC;
    engine::RoutineHandle closedTubeDefeatRoutineC;
};

}  // namespace flumeway
