// One card of the collection: how many of it the player has, and its level. Both are stored; the rest follows from
// them. The count only grows: an upgrade asks for a count and costs coins. CardManager makes all changes.
#pragma once

#include "engine/core/Event.h"
#include "engine/data/DataAsset.h"
#include "game/foundation/data/PlayerPrefsVar.h"
#include "game/meta/cards/CardSettings.h"

namespace flumeway {

class SkinMissionProgress;
struct SkinMission;

enum class CardDataType { Item = 0, Currency = 1 };

struct CardDataTypeExtensions {
    static CardDataType ToCardDataType(CardType cardType);  // throws std::out_of_range for what is neither
};

class CardData : public engine::DataAsset {
    OBJECT_TYPE(CardData, engine::DataAsset)

public:
    // Who makes a card destroys it.
    explicit CardData(const ItemCardSettings& settings);
    explicit CardData(const CurrencyCardSettings& settings);

    const std::shared_ptr<const CardSettings> Settings;
    const PlayerPrefsInt CardCount;
    const PlayerPrefsInt Level;
    engine::Event<engine::Ref<CardData>, bool> Updated;  // after every change; true: it was an upgrade

    const std::string& Id() const { return Settings->Id(); }
    CardType Type() const { return Settings->Type(); }
    CardRarity Rarity() const { return Settings->Rarity(); }
    CardDataType DataType() const { return CardDataTypeExtensions::ToCardDataType(Type()); }
    bool IsItem() const { return DataType() == CardDataType::Item; }
    const CurrencyCardSettings* CurrencySettings() const { return currency; }  // null for items

    bool IsUnlocked() const;  // currencies always are
    bool IsSelected() const { return isSelected; }
    void AddCardCount(int count);
    void SetSelected(bool selected);

    // Levels.
    static int MaxLevel();
    static int CalculateCardCountForLevelUp(int level);
    static int CalculateUpgradeCost(int level);                      // coins
    int CardCountForLevelUp() const { return cardCountForLevelUp; }  // to leave its level
    int UpgradeCost() const { return upgradeCost; }
    const CardStats& Stats() const { return stats; }
    bool IsMaxLevel() const { return Level.Value() >= MaxLevel(); }
    bool IsMaxCardCount() const;
    bool CanUpgrade() const;       // whatever it costs
    int PossibleUpgrades() const;  // in a row, with the copies that are there
    bool IsEnoughCurrencyToUpgrade() const;
    void Upgrade();  // checks nothing

    // Other ways to a locked card, while skin missions are active.
    const std::shared_ptr<SkinMissionProgress>& GetSkinMissionProgress() const { return skinMissionProgress; }
    bool HasSkinMission() const { return skinMissionProgress != nullptr; }
    void InitializeSkinMission(std::shared_ptr<SkinMissionProgress> progress);
    void ClearSkinMission() { skinMissionProgress.reset(); }
    void NotifySkinMissionUpdated() { Updated.Raise(this, false); }
    bool IsEffectivelyOnlyGivenInEvents() const;
    bool ShouldShowSkinMissionProgress() const;
    bool CanBePurchasedWithGems() const;
    int GetPurchaseGemPrice() const;

private:
    explicit CardData(std::shared_ptr<const CardSettings> settings);
    void FollowLevel();
    const SkinMission* Mission() const;  // null without one, or while they are off

    const CurrencyCardSettings* currency = nullptr;
    bool isSelected = false;
    int cardCountForLevelUp = 0;
    int upgradeCost = 0;
    CardStats stats;
    std::shared_ptr<SkinMissionProgress> skinMissionProgress;
};

enum class CardDropType {
    None = 0,
    Free = 1,
    RV = 2,   // a bonus for watching a video
    Pick = 3  // a bonus of which the player takes one
};

// A card as it comes out of a pack.
struct CardDataWrapper {
    engine::Ref<CardData> Card;
    CardDropType DropType = CardDropType::Free;
    int OwedEntry = 0;        // in OwedRewards; 0: showing it gives nothing
    std::string Reason = {};  // the goal that it is the reward for; may be empty

    bool IsBonus() const { return DropType == CardDropType::RV || DropType == CardDropType::Pick; }
};
using CardDrop = std::vector<CardDataWrapper>;

}  // namespace flumeway
