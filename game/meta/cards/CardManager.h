// The player's collection of characters, floaties and gliders: the one place where cards are selected, credited,
// upgraded and drawn. Cards that are won are given with their show by CardPackManager.
//
// What finds nothing says so in the log and gives none.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/meta/cards/CardData.h"
#include "game/meta/cards/ViewConfiguration.h"

namespace flumeway {

class CardConfiguration;
class CardDropConfiguration;
class ICardDropEngine;

class CardManager : public SingletonMB<CardManager> {
    COMPONENT_TYPE(CardManager, SingletonMB<CardManager>)

public:
    static constexpr int ExecutionOrder = -9;  // as MissionsManager: cards have missions, too
    using Card = engine::Ref<CardData>;
    using Cards = std::vector<Card>;
    using Model = engine::Ref<engine::SceneObject>;

    engine::Event<Card> OnCardUnlocked;  // by UnlockCard alone: a card from a pack is an update
    engine::Event<Card> OnCardUpdated;
    engine::Event<Card> OnCardSelected;

    const Cards& ItemCards() const { return itemCards; }  // characters, then floaties, then gliders
    const Cards& CurrencyCards() const { return currencyCards; }
    const Cards& SlingshotCurrencyCards() const { return slingshotCurrencyCards; }
    const Cards& AdsFreeCards() const { return adsFreeCards; }
    Card GetCardData(std::string_view id) const;
    Card GetCardDataByName(std::string_view name) const;

    // Looks.
    engine::Ref<ViewConfiguration> GetViewConfiguration() const { return _viewConfiguration; }
    const ViewSettings* GetView(std::string_view id) const;
    const ViewSettings* GetCurrency(std::string_view viewId) const;
    Model GetModel(std::string_view id) const;  // the template of its view
    Model GetSelectedModel(CardType type) const;

    // What the player wears.
    Card GetSelectedCard(CardType type) const;
    const Cards& GetSelectedCards() const;  // the next call fills the same list anew
    std::string SelectedCardName(CardType type) const;
    bool SelectCard(std::string_view id, bool isFromStartup);  // false: unknown, or selected already

    // Changes of the collection.
    void AddCardCount(std::string_view id, int count, std::string_view placement);  // the first copy is put on
    void UpgradeCard(std::string_view id, bool useCoins);
    void UnlockCard(std::string_view id);
    void UnlockAllCards();
    void UnlockAllCardsOfRarity(CardRarity rarity);

    // Counts and draws. They pass over cards that only events give, except UnlockedItemCardCount.
    int LockedItemCardCount() const;
    int LockedItemCardCount(CardRarity rarity) const;
    int LockedItemCardCount(CardType type) const;
    int UnlockedItemCardCount(CardType type) const;
    bool IsAnyCardUpgradable(CardType type) const;  // and affordable
    int PossibleUpgrades() const;                   // of all cards, with the copies that are there
    Card GetRandomLockedItemCard(CardType type, CardRarity rarity, std::string_view excludedId) const;
    Card GetRandomLockedItemCard(CardRarity rarity) const;
    Card GetRandomCard(CardType type) const;
    Card GetRandomUnlockedCard(CardType type, std::string_view excludedName) const;  // another, failing that
    Card GetRandomCardExclude(CardType type, Card excluded) const;                   // that one, failing that
    Card GetHighestLevelUnlockedCard(CardType type, bool ignoreType) const;
    const Cards& GetAllCardsExclude(const Cards& excluded) const;  // these two fill their list anew, too
    const Cards& GetAllCardsExclude(CardType type, const Cards& excluded) const;
    static bool IsExcludedCard(const Card& card, std::string_view excludedId);

    // What a pack holds. Nothing is credited here.
    CardDrop DropCards(CardRarity packRarity);
    CardDrop DropBonusCards(CardRarity rarity);
    CardDrop DropCardsWithSpecificCharacter(std::string_view characterId, CardRarity rarity,
                                            std::string_view placement);
    bool GivesCopiesOf(const CardData& card) const;  // packs hold it also once it is owned
    void SetDropEngine(std::shared_ptr<ICardDropEngine> dropEngine) { _cardDropEngine = std::move(dropEngine); }

    // What the views of cards tell the screen on which they stand.
    engine::Event<Card> OnCardPreviewRequested;
    engine::Event<Card> OnShowLockedCardInfo;
    engine::Event<> OnLockedCardClicked;
    engine::Event<> OnShowNotEnoughGems;
    void RequestCardPreview(Card card);
    bool ShouldRestoreShopPreview(const Card& selectedCard) const;  // another of its kind is being tried on
    void ShowLockedCardInfo(Card card);
    void RaiseLockedCardClicked() { OnLockedCardClicked.Raise(); }
    void ShowNotEnoughGems() { OnShowNotEnoughGems.Raise(); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    void RestoreSelection(CardType type);
    static void DressPlayer(const Card& card);

    engine::Ref<CardConfiguration> _cardConfiguration;
    engine::Ref<ViewConfiguration> _viewConfiguration;
    engine::Ref<CardDropConfiguration> _cardDropConfiguration;
    engine::Ref<CardDropConfiguration> _specialMissionsDropConfiguration;  // while that feature is on

    Cards itemCards, currencyCards, slingshotCurrencyCards, adsFreeCards;
    std::map<CardType, PlayerPrefsString> _selectedCards;  // their ids
    std::shared_ptr<ICardDropEngine> _cardDropEngine;
    std::string _shopPreviewCardId;
    mutable Cards _cachedSelectedCards, _cachedExcludeCards, _cachedExcludeCardsByType;
};

}  // namespace flumeway
