// The locked cards that the shop sells: three a day, or, while
// skin missions are active, one of each kind at a discount.
#pragma once

#include "engine/core/DateTime.h"
#include "game/foundation/CurrencyType.h"
#include "game/foundation/SingletonMB.h"
#include "game/meta/cards/CardData.h"

namespace flumeway {

class UIScreen;

class CardDealsManager : public SingletonMB<CardDealsManager> {
    COMPONENT_TYPE(CardDealsManager, SingletonMB<CardDealsManager>)
public:
    using Card = engine::Ref<CardData>;
    using PoolComposition = std::vector<CardRarity>;  // of the slots; empty: too few cards are locked

    static constexpr int CARD_DEAL_POOL_SIZE = 3;
    static constexpr CardType DealTypes[] = {CardType::Character, CardType::Floatie, CardType::Glider};

    struct Cost {
        CurrencyType currency = CurrencyType::None;
        int amount = 0;
    };
    struct LockedCards {
        int common = 0, rare = 0, epic = 0;
    };

    // Each tells whether there is something to show.
    engine::Event<bool> CardDealsInitialized, CardDealsRefreshed, SkinMissionShopDealRefreshed;

    void Init();  // at its start; a second call does nothing
    bool IsInitialized() const { return isInitialized; }
    static bool UseSkinMissionShopDeal();
    static bool TryBuy(const Card& card, Cost cost, std::function<void()> onRevealed);  // false: it costs too much

    // The daily ones.
    const std::vector<Card>& CardDataPool() const { return cardDataPool; }
    bool IsCardPoolComplete() const;
    static Cost GetCardDealCurrencyAndCost(CardRarity rarity);
    static engine::TimeSpan GetTimeSpanUntilMidnight();
    static std::string GetTimeSpanUntilMidnightFormatted();
    bool WereDealsRefreshed() const { return wereDealsRefreshed; }  // since the shop was last seen
    static PoolComposition GetRiggedRandomPoolComposition(LockedCards locked, int roll);  // from 0 to 99
    static PoolComposition GetRiggedRandomPoolCompositionNoEpic(LockedCards locked, int roll);

    // Those of skin missions.
    bool HasSkinMissionShopDealAvailable() const;
    Card GetSkinMissionShopDealCard(CardType type) const;  // may be none
    static int GetSkinMissionShopDealDiscountPercent();
    static int GetSkinMissionShopDealDiscountedGemPrice(const Card& card);
    engine::TimeSpan GetTimeSpanUntilSkinMissionShopDealRotation() const;
    std::string GetSkinMissionShopDealTimeRemainingFormatted() const;
    bool WereSkinMissionShopDealsRefreshed() const { return wereSkinMissionShopDealsRefreshed; }

protected:
    void OnStart() override { Init(); }

private:
    engine::Routine UpdateEachSecond();
    void InitRegularCardDeals();
    void InitSkinMissionShopDeal();
    void ResumeOnGoingDeal();
    void RefreshDeal();
    void ResumeSkinMissionShopDeal();
    void RefreshSkinMissionShopDeal();
    void SaveSkinMissionShopDealToPlayerPrefs() const;
    void OnCardChanged(Card card);
    void OnScreenOpened(engine::Ref<UIScreen> screen);
    void OnScreenClosed(engine::Ref<UIScreen> screen);

    PlayerPrefsDateTime lastCardDealsRefreshDateTime{"LAST_CARD_DEALS_REFRESH_DATE_TIME"};
    PlayerPrefsString lastCardDealsIds{"LAST_CARD_DEALS"};
    PlayerPrefsDateTime lastSkinMissionShopDealRefreshDateTime{"SKIN_MISSION_SHOP_DEAL_REFRESH_DATE_TIME"};
    PlayerPrefsString lastSkinMissionShopDealSkinId{"SKIN_MISSION_SHOP_DEAL_SKIN_ID"};  // all that older games kept
    PlayerPrefsString lastSkinMissionShopDealSkinIds{"SKIN_MISSION_SHOP_DEAL_SKIN_IDS"};

    std::vector<Card> cardDataPool;
    std::vector<Card> skinDeals{nullptr, nullptr, nullptr};  // in the order of DealTypes
    bool isInitialized = false;
    bool wereDealsRefreshed = false;
    bool wereSkinMissionShopDealsRefreshed = false;
};

}  // namespace flumeway
