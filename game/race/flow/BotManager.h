// The bots of a race.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class BotController;

class BotManager : public SingletonMB<BotManager> {
    COMPONENT_TYPE(BotManager, SingletonMB<BotManager>)

public:
    std::vector<engine::Ref<engine::SceneObject>> rivals;  // templates of those who race; more bots are doubles of the first
    std::vector<engine::Ref<BotController>> Bots;  // of this race; hidden ones too

    void PrewarmPool(int count);  // so many rest from the beginning
    void SpawnBots(int count);
    void ReturnBotsToPool();
    void InitializeBots(int playerPosition, float playerOffset);
    void StartBots();
    void ActivateBots(bool isActive, bool enableControl);
    void PauseBots(bool paused);

private:
    std::vector<engine::Ref<BotController>> made;  // also those that rest
};

}  // namespace flumeway
