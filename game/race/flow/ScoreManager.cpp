/*
 * Answers for the player's counters over all races, which live in the stored preferences. The
 * static getters read them there at each call, and this class holds no copy that could fall
 * behind.
 */
#include "game/race/flow/ScoreManager.h"

#include "engine/core/Log.h"
#include "game/foundation/data/PlayerPrefsVar.h"

namespace flumeway {

FIELDS(ScoreManager)

namespace {

// The strings are the keys the counts are stored under. Changing one would make the count start
// anew for everybody who has played.
const PlayerPrefsInt killCount("KillCount"), racesPassedCount("RacesPassedCount"),
    slingshotPoolsReachedCount("SlingshotPoolsReachedCount");

}  // namespace

void ScoreManager::InitScore(bool) { NOT_BUILT_YET(); }
void ScoreManager::UpdateLeaderSliderPos(float) { NOT_BUILT_YET(); }
void ScoreManager::UpdatePlayerSliderPos() { NOT_BUILT_YET(); }
void ScoreManager::GliderUsed() { NOT_BUILT_YET(); }
void ScoreManager::JetStreamUsed() { NOT_BUILT_YET(); }
void ScoreManager::ObstacleHit() { NOT_BUILT_YET(); }
void ScoreManager::PlayerJumped() { NOT_BUILT_YET(); }
void ScoreManager::PlayerHit() { NOT_BUILT_YET(); }
void ScoreManager::PlayerLandedOnTube() { NOT_BUILT_YET(); }
void ScoreManager::PlayerKilledSomeone() { NOT_BUILT_YET(); }
void ScoreManager::SpeedBoostUsed() { NOT_BUILT_YET(); }
void ScoreManager::PoolCollectableHit(engine::SceneObject&) { NOT_BUILT_YET(); }
void ScoreManager::TryAddAirTimeBonus(float) { NOT_BUILT_YET(); }
void ScoreManager::BonusAirCoins(float, bool, bool) { NOT_BUILT_YET(); }
void ScoreManager::BonusPerfectLandCoin() { NOT_BUILT_YET(); }
void ScoreManager::RegisterRacePassed() { NOT_BUILT_YET(); }
float ScoreManager::PlayerRacePositionBonusCoins(bool) const {
    NOT_BUILT_YET();
    return 0;
}
int ScoreManager::FreeJumps() const {
    NOT_BUILT_YET();
    return 0;
}
// The three getters are static and touch only the stored counters, so they can be asked when no
// ScoreManager is in the scene.
int ScoreManager::TotalKillCount() { return killCount.Value(); }
int ScoreManager::RacesPassedCount() { return racesPassedCount.Value(); }
int ScoreManager::SlingshotPoolsReachedCount() { return slingshotPoolsReachedCount.Value(); }

}  // namespace flumeway
