// Single sounds of the race.
#pragma once

namespace flumeway {

struct SoundEffect {
    static void Stop_SpeedBoost();
    static void Play_SpeedBoostPickup();
    static void Play_OpponentScream();
    static void Play_PlayerObstacleHitPain();
    static void Play_TouchPlayerFromBehind();
    static void Play_AIHitBehind();
    static void PlayKeySpawn();
};

}  // namespace flumeway
