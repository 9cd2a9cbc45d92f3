// The keys to the chest room, of which the player holds up to three.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/SingletonMB.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/shop/chests/ChestroomConfig.h"

namespace flumeway {

class ChestroomController : public SingletonMB<ChestroomController> {
    COMPONENT_TYPE(ChestroomController, SingletonMB<ChestroomController>)
public:
    static constexpr int MaxKeys = 3;  // so many open the room

    engine::Ref<ChestroomConfig> Config;
    engine::Ref<ChestRoomChestsConfig> chestsConfig;
    engine::Event<int> OnKeyCollected;  // how many there are now
    engine::Event<> OnRewardPanelClose;
    const PlayerPrefsInt LastCollectedLevel{"Tolvex.Optimisation.Chestroom.lastcollected", -1};  // a race's number

    int KeysCount() const { return std::clamp(keys.Value(), 0, MaxKeys); }
    void SetKeysCount(int count) { keys.SetValue(count); }
    bool CanSpawnKey() const;  // this race may hold one
    void CollectKey(int qty);  // refused where they would be too many
    void FillUp();             // for a video, which may answer when the player has found some again
    void ConsumeKey() { SetKeysCount(KeysCount() - 1); }
    int GetChestroomChestCardPackCardQuantity() const;

    bool IsChestroomKeyLevel(int level) const;
    void UpdateChestroomKeySpawnCounter() { missingLevels.SetValue(missingLevels.Value() - 1); }
    void ChestroomKeyCollected() { missingLevels.SetValue(0); }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    PlayerPrefsInt keys{"Tolvex.Optimisation.Chestroom.chestroomKeysKey"};
    PlayerPrefsInt missingLevels{"Tolvex.Optimization.Chestroom.missingLevelsForKey"};
};

}  // namespace flumeway
