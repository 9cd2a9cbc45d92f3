#include "game/features/powerups/upgrades/PowerUpWidget.h"

#include "engine/data/Preferences.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/core/FormatCulture.h"
#include "game/features/powerups/PowerUpsManager.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/interface/InterfaceComponents.h"
#include "game/foundation/interface/InterfaceHelpers.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/missions/MissionsReportController.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/services/AdsController.h"
#include "game/services/AnalyticsController.h"

namespace flumeway {

using namespace engine;

FIELDS(ElementLevelValues, price, upgradeAmount)
FIELDS(PowerUpData, PowerUpLevels)
FIELDS(PowerUpWidget, powerUpData, powerUpType, lockObject, descriptionTransform, fillBarTransform, maxedOutOffsetY,
       fillBarImage, fillBarText, effectText, priceText, rvEffectText, upgradeButton, rvUpgradeButton,
       upgradeParticleSystem, newGameObject, canBuyWithCoinNotificationObject, grayscale)
METHODS(PowerUpWidget, TryUpgrade, TryRVUpgrade)

void PowerUpWidget::OnCreate() {
    descriptionPlace = descriptionTransform->AnchoredPosition();
    fillBarPlace = fillBarTransform->AnchoredPosition();
}

void PowerUpWidget::OnStart() {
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
    if (const Ref<PowerUpsManager> powers = PowerUpsManager::Registered()) powers->UnregisterPowerUpWidget(this);
}

int PowerUpWidget::GetCurrentLevel() const {
    return Max(Preferences::GetInt(PowerUpsManager::GetPlayerPrefPowerUpKey(powerUpType)), 0);
}

bool PowerUpWidget::IsFirstUpgradeFree() const {
    return !powerUpData->PowerUpLevels.empty() && powerUpData->PowerUpLevels[0].price == 0;
}

bool PowerUpWidget::IsLocked() const {
    return !IsFirstUpgradeFree() && !Preferences::Has(PowerUpsManager::GetPlayerPrefPowerUpKey(powerUpType));
}

bool PowerUpWidget::HasEnoughCoinsToBuyNextUpgrade() const {
    return !IsMaxedOut() && CurrencyManager::Instance()->IsEnoughBalance(
                                CurrencyType::Coins, powerUpData->PowerUpLevels[size_t(NextLevel())].price);
}

float PowerUpWidget::GetCurrentPowerUpValue() const {
    float total = 0;
    for (int level = 0; level <= Min(GetCurrentLevel(), GetMaxLevel()); ++level)
        total += powerUpData->PowerUpLevels[size_t(level)].upgradeAmount;
    return total;
}

std::string PowerUpWidget::WithUnit(float amount) const {
    const std::string unit = powerUpType == PowerUpType::RubberDuck ? Localization::TranslationOr("DUCK", "duck")
                                                                    : Localization::TranslationOr("SEC", "sec");
    return Format("{0:0.###} {1}", amount, ToLower(unit));
}

void PowerUpWidget::RefreshWidget() {
    const bool isLocked = IsLocked(), isMaxedOut = IsMaxedOut(), canBuy = HasEnoughCoinsToBuyNextUpgrade();
    const Vector2 down{0, isMaxedOut ? maxedOutOffsetY : 0};
    descriptionTransform->SetAnchoredPosition(descriptionPlace - down);
    fillBarTransform->SetAnchoredPosition(fillBarPlace - down);
    lockObject->SetActive(isLocked);
    if (isLocked) grayscale->Apply(true);
    else grayscale->Revert();
    fillBarTransform->Owner().SetActive(!isLocked);
    fillBarText->SetText(WithUnit(GetCurrentPowerUpValue()));
    fillBarImage->SetFillAmount(float(GetCurrentLevel() + 1) / float(Max(GetMaxLevel() + 1, 1)));
    upgradeButton->Owner().SetActive(canBuy);
    canBuyWithCoinNotificationObject->SetActive(canBuy);
    rvUpgradeButton->Owner().SetActive(!canBuy && !isMaxedOut);
    if (isMaxedOut) return;

    if (!isLocked)
        MissionsReportController::ReportMission(MissionsType::Unlock_Powerup,
                                                {{MissionsReportParamType::PowerUp_Name, GetPowerUpName()}});
    const ElementLevelValues& next = powerUpData->PowerUpLevels[size_t(NextLevel())];
    const std::string gain = "+" + WithUnit(next.upgradeAmount);
    effectText->SetText(isLocked ? Localization::TranslationOr("UNLOCK", "UNLOCK") : gain);
    rvEffectText->SetText(gain);
    priceText->SetText(std::to_string(next.price));
    if (canBuy) UpgradeCanBeBought.Raise();
}

void PowerUpWidget::SetButtonActive(bool isActive) {
    upgradeButton->SetInteractable(isActive);
    rvUpgradeButton->SetInteractable(isActive);
}

void PowerUpWidget::TryUpgrade() {
    if (!HasEnoughCoinsToBuyNextUpgrade()) return;
    CurrencyManager::Instance()->RemoveBalance(CurrencyType::Coins,
                                               powerUpData->PowerUpLevels[size_t(NextLevel())].price,
                                               TransactionPlacement::powerup_upgrade);
    Upgrade();
}

void PowerUpWidget::TryRVUpgrade() {
    if (IsMaxedOut()) return;
    AdsController::Instance()->ShowRewarded(
        [self = Ref(this)](bool isEarned) {
            if (self && isEarned) self->Upgrade();
        },
        "powerup_upgrade");
}

void PowerUpWidget::Upgrade() {
    const int level = NextLevel();
    Preferences::SetInt(PowerUpsManager::GetPlayerPrefPowerUpKey(powerUpType), level);
    PlayerPrefsFlush::FlushNow();
    RefreshWidget();
    upgradeParticleSystem->Owner().SetActive(true);
    upgradeParticleSystem->Play();
    UpgradeBought.Raise();
    AnalyticsController::PowerUpUpgradeBought(GetPowerUpName(), level);
    MissionsReportController::ReportMission(MissionsType::Upgrade_Powerup,
                                            {{MissionsReportParamType::PowerUp_Name, GetPowerUpName()}});
    AudioLibrary::PlaySFX(SFXAudioType::upgrade);
    if (const int xp = PowerUpsManager::OweUpgradeXp()) OwedRewards::Credit(xp, &upgradeButton->Owner());
}

}  // namespace flumeway
