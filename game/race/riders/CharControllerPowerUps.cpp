// What a rider picks up. Only a rider with RiderPowerUps, the player's, has powers.
#include "game/race/riders/CharController.h"

#include "game/features/powerups/rider/RiderPowerUps.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/track/BoosterController.h"
#include "game/race/track/CollectableTypes.h"
#include "game/race/track/LevelContent.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/RaceGemManager.h"
#include "game/race/track/SceneManager.h"
#include "game/ui/notifications/InGameNotificationManager.h"
#include "game/ui/notifications/NotifInfo.h"

namespace flumeway {

using namespace engine;

void CharController::BoosterTriggered(Ref<BoosterController> booster) {
    if (CharacterAlive()) Boost(booster, -1, true, false, false);
}

// A rider without the component, such as a bot, or one that is no longer alive, gets neither the
// power nor the vibration.
void CharController::PowerUpTriggered(PowerUpType forcedType) {
    const Ref<RiderPowerUps> powers = GetComponent<RiderPowerUps>();
    if (!powers || !CharacterAlive()) return;
    powers->PowerUp(forcedType);
    HapticManager::Apply(HapticEvent::BoosterPickUp);
}

void CharController::StartMagnetPowerUp(bool immediate) {
    GetComponent<RiderPowerUps>()->StartMagnetPowerUpAsync(immediate);
}

// Does nothing for a rider without powers, so it can be called for any of them.
void CharController::CancelPowerUps() {
    if (const Ref<RiderPowerUps> powers = GetComponent<RiderPowerUps>()) powers->CancelPowerUpWork();
}

void CharController::PickupGem(Ref<ICollectable> gem, int amount) {
    constexpr int GemIcon = 5;
    constexpr float MessageHeight = 0.6f;
    const Ref<SceneManager> track = LevelManager::Instance()->DefaultLevelGenerator;
    // The refusal comes before Collect, so a second gem on a generated track is neither counted
    // nor paid, and stays uncollected. Custom collectables skip this limit.
    if (!gem || (tally.wasRaceGemPickedUp && !track->Content().HasCustomCollectables))
        return;  // generated tracks give one
    // The same amount goes to the race's tally and to the lasting balance: a gem worth 3 adds 3 to
    // both.
    tally.GemsCollected += amount;
    CurrencyManager::Instance()->AddBalance(CurrencyType::Gems, amount, TransactionPlacement::in_game);
    gem->Collect();
    SoundEffect::PlayKeySpawn();
    // The message is optional. By now the gem is paid for, so a missing manager or view costs the
    // player nothing.
    if (const Ref<InGameNotificationManager> messages = InGameNotificationManager::Registered();
        messages && messages->NotificationView())
        messages->NotificationView()->NewNotif(
            NotifInfoCoin(NotificationType::Gem, amount).SetIconID(GemIcon).SetHeight(MessageHeight).SetIsBig(true));
    // Set on custom tracks too, where the check above ignores it.
    tally.wasRaceGemPickedUp = true;
    if (!track->Content().HasCustomCollectables) RaceGemManager::Instance()->RemoveOtherGems();
}

}  // namespace flumeway
