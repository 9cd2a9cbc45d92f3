/*
 * Keeps the state of one card. The count and the level are stored under keys made from the card's
 * id, while the requirement, price and stats are computed from the level by FollowLevel. Changes
 * of count, selection and level raise Updated, with true just for an upgrade. While skin missions
 * are active, the card's mission decides whether it comes from events and whether gems can buy it.
 */
#include "game/meta/cards/CardData.h"

#include "engine/core/Log.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/shop/economy/CurrencyManager.h"

namespace flumeway {

using namespace engine;

FIELDS(CardData)

CardDataType CardDataTypeExtensions::ToCardDataType(CardType cardType) {
    switch (cardType) {
        case CardType::Character:
        case CardType::Floatie:
        case CardType::Glider: return CardDataType::Item;
        case CardType::Currency: return CardDataType::Currency;
        default: throw std::out_of_range("cardType");
    }
}

// Settings is declared before CardCount and Level, so it is ready when their keys are built from
// its id. The card "glider_1" keeps its level under "CardData_glider_1_Level"; a card that changes
// its id loses touch with its stored values.
CardData::CardData(std::shared_ptr<const CardSettings> settings)
    : Settings(std::move(settings)),
      CardCount("CardData_" + Settings->Id() + "_CardCount", Settings->DefaultCardCount()),
      Level("CardData_" + Settings->Id() + "_Level", 1) {
    SetName(Settings->Name());
    FollowLevel();
}

CardData::CardData(const ItemCardSettings& settings) : CardData(std::make_shared<const ItemCardSettings>(settings)) {
    // Written down, so that the player keeps it whatever a later catalogue starts with.
    if (settings.DefaultCardCount() > 0 && !CardCount.HasValue()) CardCount.SetValue(settings.DefaultCardCount());
}

CardData::CardData(const CurrencyCardSettings& settings)
    : CardData(std::make_shared<const CurrencyCardSettings>(settings)) {
    // The cast holds because this constructor has just made the settings as CurrencyCardSettings.
    // Settings shares ownership, so the pointer stays valid as long as the card lives.
    currency = static_cast<const CurrencyCardSettings*>(Settings.get());
}

bool CardData::IsUnlocked() const { return !IsItem() || CardCount.Value() > 0; }

void CardData::AddCardCount(int count) {
    if (!IsItem()) return Log::Warning("Cannot add card count to currency card.");
    CardCount.Add(count);
    Updated.Raise(this, false);
}

void CardData::SetSelected(bool selected) {
    if (!IsItem()) return Log::Warning("Cannot select currency card.");
    isSelected = selected;
    Updated.Raise(this, false);
}

int CardData::MaxLevel() { return FeatureManager::Configuration().Cards.Config().CardMaxLevel; }

// The multiplier is an exponent of the level: with a multiplier of 2 and a base of 5, level 3 asks
// for 3 * 3 * 5 = 45 copies. That is the total owned, not a further 45.
int CardData::CalculateCardCountForLevelUp(int level) {
    const CardRemoteConfiguration& rules = FeatureManager::Configuration().Cards.Config();
    return RoundToInt(Pow(float(level), rules.CardCountRequirementMultiplier) * float(rules.BaseCardCountRequirement));
}

int CardData::CalculateUpgradeCost(int level) {
    constexpr int Step = 100;
    const CardRemoteConfiguration& rules = FeatureManager::Configuration().Cards.Config();
    const float cost = Pow(float(level), rules.CardUpgradePriceMultiplier) * float(rules.BaseCardUpgradePrice);
    // Integer division cuts the price down to whole hundreds: 1270 becomes 1200, and anything
    // below 100 becomes 0.
    return RoundToInt(cost) / Step * Step;
}

bool CardData::IsMaxCardCount() const { return CardCount.Value() >= CalculateCardCountForLevelUp(MaxLevel()); }
bool CardData::CanUpgrade() const { return !IsMaxLevel() && CardCount.Value() >= cardCountForLevelUp; }
int CardData::PossibleUpgrades() const {
    const int now = Max(Level.Value(), 1);
    // Climbs while the same total meets the next requirement. If levels 1, 2 and 3 ask for 5, 20
    // and 45 copies, 20 copies at level 1 reach level 3, so the answer is 2, provided the highest
    // level is at least 3.
    int level = now;
    while (level < MaxLevel() && CardCount.Value() >= CalculateCardCountForLevelUp(level)) ++level;
    return level - now;
}
bool CardData::IsEnoughCurrencyToUpgrade() const {
    return CurrencyManager::Instance()->IsEnoughBalance(CurrencyType::Coins, upgradeCost);
}

void CardData::Upgrade() {
    Level.Add(1);
    // Comes before the event, so that listeners already see the new price and stats.
    FollowLevel();
    Updated.Raise(this, true);
}

// CanUpgrade, UpgradeCost and Stats read these cached values, so a change of Level must be
// followed by this call.
void CardData::FollowLevel() {
    const int level = Level.Value();
    cardCountForLevelUp = CalculateCardCountForLevelUp(level);
    upgradeCost = CalculateUpgradeCost(level);
    stats = CardStats(Settings->BaseStats(), level);
}

void CardData::InitializeSkinMission(std::shared_ptr<SkinMissionProgress> progress) {
    skinMissionProgress = std::move(progress);
}

const SkinMission* CardData::Mission() const {
    return SkinMissionsService::IsSkinMissionsActive() ? SkinMissionsService::Config().GetSkinMission(Id()) : nullptr;
}

bool CardData::IsEffectivelyOnlyGivenInEvents() const {
    const SkinMission* const mission = Mission();
    // A mission's word replaces the card's own setting in both directions.
    return mission ? mission->unlockedInEvent : Settings->OnlyGivenInEvents();
}

bool CardData::CanBePurchasedWithGems() const {
    const SkinMission* const mission = Mission();
    return mission && mission->canBePurchased && mission->purchaseGemPrice > 0 && !IsUnlocked();
}

int CardData::GetPurchaseGemPrice() const {
    const SkinMission* const mission = Mission();
    return mission ? mission->purchaseGemPrice : 0;
}

// Progress shows for a locked card that has to be earned; one that gems can buy or that comes only
// from events shows none.
bool CardData::ShouldShowSkinMissionProgress() const {
    return HasSkinMission() && SkinMissionsService::IsSkinMissionsActive() && !IsUnlocked() &&
           !CanBePurchasedWithGems() && !IsEffectivelyOnlyGivenInEvents();
}

}  // namespace flumeway
