// The rider of the player.
#pragma once

#include "game/race/riders/CharController.h"

namespace flumeway {

class PlayerCharController : public CharController {
    COMPONENT_TYPE(PlayerCharController, CharController)

public:
    CharType charType() const override { return CharType::Player; }
    engine::Ref<PlayerProfile> GetProfile() const override;
    bool IsRotationClamped() const override { return false; }
    void InitCharacter() override;
    void ReachedLastTube() override;
    void PoolWaterEntered() override;
    void ObstacleTriggered(Transform obstacle) override;
    void CoinTriggered(engine::Ref<ICollectable> coin) override;
    void BoosterTriggered(engine::Ref<BoosterController> booster) override;
    void GemTriggered(engine::Ref<ICollectable> gem);
    void ChestKeyTrackTriggered(engine::Ref<ICollectable> key);

protected:
    void CheckPassedDistance() override;

private:
    static int CoinsMultiplier();
};

}  // namespace flumeway
