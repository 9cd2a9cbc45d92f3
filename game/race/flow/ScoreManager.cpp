#include "game/race/flow/ScoreManager.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(ScoreManager)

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
int ScoreManager::RacesPassedCount() const {
    NOT_BUILT_YET();
    return 0;
}

}  // namespace flumeway
