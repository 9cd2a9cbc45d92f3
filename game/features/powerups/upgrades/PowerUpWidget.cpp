/*
 * Draws one power-up row from its ladder and carries out the purchase of its next level, with
 * coins or with a rewarded video. RefreshWidget reads the ladder and sets the controls from it, so
 * it runs at start, after each coin change and after each upgrade. Both ways to buy meet in
 * Upgrade, which climbs first and then redraws, celebrates and reports. The row is registered with
 * PowerUpsManager from OnEnable until OnDisable.
 */
#include "game/features/powerups/upgrades/PowerUpWidget.h"

#include "engine/picture/ParticleSystem.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/interface/InterfaceComponents.h"
#include "game/foundation/interface/InterfaceHelpers.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerUpWidget, powerUpData, powerUpType, lockObject, descriptionTransform, fillBarTransform, maxedOutOffsetY,
       fillBarImage, fillBarText, effectText, priceText, rvEffectText, upgradeButton, rvUpgradeButton,
       upgradeParticleSystem, newGameObject, canBuyWithCoinNotificationObject, grayscale)
METHODS(PowerUpWidget, TryUpgrade, TryRVUpgrade)

void PowerUpWidget::OnCreate() {
    // RefreshWidget works out positions from these two saved places and not from the current ones,
    // so repeated refreshes don't add up their shifts.
    descriptionPlace = descriptionTransform->AnchoredPosition();
    fillBarPlace = fillBarTransform->AnchoredPosition();
}

void PowerUpWidget::OnStart() {
    // An empty text keeps the values already in powerUpData. The import must precede the first
    // refresh, because the ladder reads this data.
    if (const std::string_view json = PowerUpsManager::GetPowerUpDataJson(powerUpType); !json.empty())
        powerUpData->ImportFromJson(json);
    CurrencyManager::Instance()->CurrencyBalanceChanged.AddOwned(this,
                                                                 [this](CurrencyType type, int, Ref<SceneObject>) {
                                                                     if (type == CurrencyType::Coins) RefreshWidget();
                                                                 });
    RefreshWidget();
}

void PowerUpWidget::OnEnable() { PowerUpsManager::Instance()->RegisterPowerUpWidget(this); }

void PowerUpWidget::OnDisable() {
    // The manager may be gone by the time a row is disabled, so this asks for the registered one
    // and accepts that there is none.
    if (const Ref<PowerUpsManager> powers = PowerUpsManager::Registered()) powers->UnregisterPowerUpWidget(this);
}

std::string PowerUpWidget::WithUnit(float amount) const {
    const std::string unit = powerUpType == PowerUpType::RubberDuck ? Localization::TranslationOr("DUCK", "duck")
                                                                    : Localization::TranslationOr("SEC", "sec");
    return Format("{0:0.###} {1}", amount, unit);
}

void PowerUpWidget::RefreshWidget() {
    const PowerUpLadder ladder = Ladder();
    const bool isLocked = ladder.IsLocked(), isMaxedOut = ladder.IsMaxedOut(),
               canBuy = ladder.HasEnoughCoinsToBuyNextUpgrade();
    // Subtracting this lowers both parts once no level is left to buy: with an offset of 60, a y
    // of 10 becomes -50.
    const Vector2 down{0, isMaxedOut ? maxedOutOffsetY : 0};
    // A locked row centres the description between the two saved places: y values of 40 and 0 give
    // 20.
    descriptionTransform->SetAnchoredPosition(isLocked ? (descriptionPlace + fillBarPlace) / 2  // there is no bar
                                                       : descriptionPlace - down);
    fillBarTransform->SetAnchoredPosition(fillBarPlace - down);
    lockObject->SetActive(isLocked);
    if (isLocked) grayscale->Apply(true);
    else grayscale->Revert();
    fillBarTransform->Owner().SetActive(!isLocked);
    fillBarText->SetText(WithUnit(ladder.GetCurrentPowerUpValue()));
    // Levels count from 0, so both sides add one: level 0 of a maximum of 4 fills 1/5, and level 4
    // fills the bar. Max keeps the divisor at 1 or more.
    fillBarImage->SetFillAmount(float(ladder.GetCurrentLevel() + 1) / float(Max(ladder.GetMaxLevel() + 1, 1)));
    upgradeButton->Owner().SetActive(canBuy);
    canBuyWithCoinNotificationObject->SetActive(canBuy);
    // The video is offered only where coins don't suffice and a level is left.
    rvUpgradeButton->Owner().SetActive(!canBuy && !isMaxedOut);
    // The rest describes the next level, which a maxed-out ladder doesn't have.
    if (isMaxedOut) return;

    if (!isLocked)
        MissionsReportController::ReportMission(MissionsType::Unlock_Powerup,
                                                {{MissionsReportParamType::PowerUp_Name, GetPowerUpName()}});
    const ElementLevelValues& next = ladder.Next();
    const std::string gain = "+" + WithUnit(next.upgradeAmount);
    effectText->SetText(isLocked ? Localization::TranslationOr("UNLOCK", "UNLOCK") : gain);
    rvEffectText->SetText(gain);
    priceText->SetText(std::to_string(next.price));
    // Raised last, when the row already shows its new state.
    if (canBuy) UpgradeCanBeBought.Raise();
}

void PowerUpWidget::SetButtonActive(bool isActive) {
    upgradeButton->SetInteractable(isActive);
    rvUpgradeButton->SetInteractable(isActive);
}

void PowerUpWidget::TryUpgrade() {
    if (Ladder().TryPay()) Upgrade();
}

void PowerUpWidget::TryRVUpgrade() {
    if (Ladder().IsMaxedOut()) return;
    // The row may be destroyed while the video plays, so the callback tests its reference first. A
    // video that earned nothing changes nothing.
    AdsController::Instance()->ShowRewarded(
        [self = Ref(this)](bool isEarned) {
            if (self && isEarned) self->Upgrade();
        },
        "powerup_upgrade");
}

void PowerUpWidget::Upgrade() {
    // Climbing comes before the refresh, which reads the level back from the ladder.
    const int level = Ladder().Climb();
    RefreshWidget();
    upgradeParticleSystem->Owner().SetActive(true);
    upgradeParticleSystem->Play();
    UpgradeBought.Raise();
    AnalyticsController::PowerUpUpgradeBought(GetPowerUpName(), level);
    MissionsReportController::ReportMission(MissionsType::Upgrade_Powerup,
                                            {{MissionsReportParamType::PowerUp_Name, GetPowerUpName()}});
    AudioLibrary::PlaySFX(SFXAudioType::upgrade);
    // An amount of zero skips the credit; otherwise the button is passed along as its origin.
    if (const int xp = PowerUpsManager::OweUpgradeXp()) OwedRewards::Credit(xp, &upgradeButton->Owner());
}

}  // namespace flumeway
