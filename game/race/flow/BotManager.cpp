/*
 * Keeps a growing pool of bots and lends the first ones to each race. SpawnBots hides the last
 * race's bots, fills the pool if needed and shows as many as asked; InitializeBots then places
 * them around the player, and StartBots sets them going. The other methods act on the bots of the
 * current race.
 */
#include "game/race/flow/BotManager.h"

#include "game/race/flow/GameManager.h"
#include "game/race/riders/BotCharController.h"
#include "game/race/riders/BotController.h"

namespace flumeway {

using namespace engine;

FIELDS(BotManager, rivals)

void BotManager::PrewarmPool(int count) {
    while (!rivals.empty() && int(made.size()) < count) {
        // Templates are taken in turn: with two rivals, the third bot copies the first again.
        SceneObject& bot = Copy(*rivals[made.size() % rivals.size()]);
        bot.SetActive(false);
        made.push_back(bot.GetComponent<BotController>());
    }
}

void BotManager::ReturnBotsToPool() {
    for (const Ref<BotController>& bot : Bots) bot->Owner().SetActive(false);
    Bots.clear();
}

void BotManager::SpawnBots(int count) {
    ReturnBotsToPool();
    if (rivals.empty()) return;
    PrewarmPool(count);
    Bots.assign(made.begin(), made.begin() + count);
    for (const Ref<BotController>& bot : Bots) bot->Owner().SetActive(true);
}

// Bots that don't start ahead of the player stand behind, the first one nearest.
void BotManager::InitializeBots(int playerPosition, float playerOffset) {
    const float spacing = GameManager::GetStartGridSpacing();
    const int count = int(Bots.size());
    float ahead = playerOffset, behind = playerOffset;
    // The last playerPosition - 1 bots go ahead. With three bots, position 2, offset 10 and
    // spacing 2, they stand at 8, 6 and 12.
    for (int i = 0; i < count; ++i) {
        Bots[size_t(i)]->SetDifficultySpeed(0);
        Bots[size_t(i)]->InitBot(i, count - i < playerPosition ? ahead += spacing : behind -= spacing, 0);
    }
}

void BotManager::StartBots() {
    for (const Ref<BotController>& bot : Bots) bot->StartBot();
}

void BotManager::ActivateBots(bool isActive, bool enableControl) {
    for (const Ref<BotController>& bot : Bots) {
        bot->Owner().SetActive(isActive);
        if (enableControl) bot->EnableControl();
        else bot->DisableControl();
    }
}

void BotManager::PauseBots(bool paused) {
    for (const Ref<BotController>& bot : Bots) bot->characterController->Pause(paused);
}

}  // namespace flumeway
