/*
 * Turns upgrade levels into values for a race and pays for the time away. OnCreate measures the
 * absence from the stored time, works out the gold and opens the claim popup if there is any. From
 * there Claim pays the plain amount and Reward the multiplied one. Glide and damage are read at
 * the start of a race and kept in statics, which the static getters return without needing an
 * instance.
 */
#include "game/meta/shop/upgrades/UpgradeSpecAPI.h"

#include "engine/data/Preferences.h"
#include "game/foundation/FeatureManager.h"
#include "game/meta/shop/upgrades/UpgradeSpecs.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(DamageSystem, startingDamage, increaseAmount)
FIELDS(PassiveIncomeSystem, startingGoldPerMinute, increaseAmount, minTimeInMinutes, maxTimeInMinutes, multiplier)
FIELDS(ClaimButton::SpriteList, index, percentage)
FIELDS(ClaimButton, goldAmountText, claimAmountText, claimMultiplierAmountText, rewardedClaimButton, coinParticles,
       objectList, objects)
METHODS(ClaimButton, Claim)
FIELDS(UpgradeSpecAPI, damageSystem, passiveIncomeSystem, claimPopup, claimButton, multiplierText)
METHODS(UpgradeSpecAPI, Reward)

namespace {

Static<int> glideSpecValue, passiveIncomeSpecValue;
Static<float> damageSpecValue;

// The factory returns null for types it does not know, so only Glide, Damage and PassiveIncome may
// be passed here.
int SpecLevel(UpgradeSpecType type) { return UpgradeSpecFactory::CreateUpgradeSpec(type)->GetUpgradeProgress(); }

void NoteEntrance() {
    // Kept as text, which OnCreate reads back with strtoll, so that the 64-bit ticks are not cut.
    Preferences::SetText(UpgradeSpecAPI::KEY_PASSIVE_INCOME_TIME_VAL, std::to_string(DateTime::Now().ticks));
}

}  // namespace

PassiveIncomeSystem::Income PassiveIncomeSystem::CalculateGold(TimeSpan absence, int level) const {
    // Cut to whole minutes before the test, so 9.9 minutes count as 9 and earn nothing with a
    // shortest absence of 10. Time beyond the longest absence adds nothing.
    const float minutes = std::trunc(std::min(float(absence.TotalMinutes()), maxTimeInMinutes));
    if (level == 0 || minutes < minTimeInMinutes) return {};
    const float span = maxTimeInMinutes - minTimeInMinutes;
    // With the default fields, 100 minutes at level 3 earn (1 + 0.5 * 2) * 100 = 200 gold, and the
    // percentage is 90 * 100 / 470, rounded up to 20. If both limits are equal there is nothing to
    // divide by, and it counts as 100.
    return {int(std::floor((startingGoldPerMinute + increaseAmount * float(level - 1)) * minutes)),
            span > 0 ? int(std::ceil((minutes - minTimeInMinutes) * 100 / span)) : 100};
}

void ClaimButton::OnFrame() {
    if (!rewardedClaimButton->IsActive() && TolvexBrume::IsRewardedVideoAvailable())
        rewardedClaimButton->SetActive(true);
}

void ClaimButton::Pay(int amount) const {
    constexpr float ParticleSeconds = 7.5f;
    DataManager::AddCoins(amount);
    // A copy is played and destroyed after its time, so the original stays for the next payment.
    if (coinParticles) Destroy(&Copy(*coinParticles), ParticleSeconds);
}

void ClaimButton::Claim() {
    Pay(*passiveIncomeSpecValue);
    SoundEffect::PlayPassiveClaim();
    // Hiding the parent is what ends the claim, as the amount itself is not reset.
    Owner().Parent()->SetActive(false);
}

void ClaimButton::SetCoinImageActive(int percentage) {
    // The first entry that reaches the percentage wins, so the list must rise: with 25, 50 and
    // 100, a value of 30 picks the second. The object is taken by position in the list, not by the
    // index field.
    const auto found = std::ranges::find_if(objectList, [=](SpriteList one) { return one.percentage >= percentage; });
    if (found != objectList.end()) objects.at(size_t(found - objectList.begin()))->SetActive(true);
    else if (percentage >= 100 && !objects.empty()) objects.back()->SetActive(true);
}

int UpgradeSpecAPI::GetGlideSpecProgress() { return *glideSpecValue; }

int UpgradeSpecAPI::GetPassiveIncomeSpecProgress() { return *passiveIncomeSpecValue; }

float UpgradeSpecAPI::GetDamageSpecProgress() {
    constexpr float Overwhelming = 999;
    const auto rider = PlayerController::Rider();
    // During shark mode or a boost a value of 12 becomes 11988. Without a rider the plain value is
    // returned.
    return *damageSpecValue * (rider && (rider->SharkModeEnabled() || rider->IsBoosting()) ? Overwhelming : 1);
}

void UpgradeSpecAPI::OnCreate() {
    EventBus::OnRaceStart.Add(this, &UpgradeSpecAPI::OnRaceStart);
    if (FeatureManager::IsOn(&FeatureConfiguration::HybridMeta)) return;
    const DateTime now = DateTime::Now();
    // Must be read before NoteEntrance writes the present time over it, or the absence would
    // always be nil. Text without a number gives 0, which counts as no absence and earns nothing.
    const int64_t stored = std::strtoll(Preferences::GetText(KEY_PASSIVE_INCOME_TIME_VAL).c_str(), nullptr, 10);
    NoteEntrance();
    const auto income = passiveIncomeSystem->CalculateGold(stored > 0 ? now - DateTime(stored) : TimeSpan(),
                                                           SpecLevel(UpgradeSpecType::PassiveIncome));
    passiveIncomeSpecValue = income.gold;
    ShowPart(claimPopup, income.gold >= 1);
    if (income.gold < 1) return;
    ShowIncome();
    claimButton->claimMultiplierAmountText->SetText(std::to_string(passiveIncomeSystem->multiplier * income.gold));
    multiplierText->SetText("X" + std::to_string(passiveIncomeSystem->multiplier));
    claimButton->SetCoinImageActive(income.percentage);
}

// The absence counts from here. The time noted in OnCreate stands in if a session ends without
// this call.
void UpgradeSpecAPI::OnDestroy() { NoteEntrance(); }

void UpgradeSpecAPI::OnRaceStart() {
    glideSpecValue = SpecLevel(UpgradeSpecType::Glide);
    damageSpecValue = damageSystem->GetPercentageByProgress(SpecLevel(UpgradeSpecType::Damage));
}

void UpgradeSpecAPI::ShowIncome() {
    claimButton->goldAmountText->SetText("Earned: " + std::to_string(*passiveIncomeSpecValue));
    claimButton->claimAmountText->SetText(std::to_string(*passiveIncomeSpecValue));
}

void UpgradeSpecAPI::Reward() {
    *passiveIncomeSpecValue *= passiveIncomeSystem->multiplier;
    // The amount was multiplied in place just before, so the labels, the payment and the coin
    // animation all use the same total: 200 at a multiplier of 3 is 600.
    ShowIncome();
    ShowPart(claimPopup, false);
    claimButton->Pay(*passiveIncomeSpecValue);
    UpgradeManager::Instance()->AnimateCoin(*passiveIncomeSpecValue);
}

}  // namespace flumeway
