#include "game/meta/shop/deals/CardDealsManager.h"

#include "engine/core/Random.h"
#include "engine/data/Json.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/data/RealDateTime.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/foundation/texts/TimeTexts.h"
#include "game/meta/cards/CardManager.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/missions/skins/SkinMissionsService.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/store/IAPShopScreen.h"
#include "game/meta/shop/store/LootBoxAvailability.h"
#include "game/race/flow/phases/DataManager.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(CardDealsManager)

namespace {

using DealCards = std::vector<Ref<CardData>>;

CardDealsManager::PoolComposition Slots(int common, int rare, int epic) {
    CardDealsManager::PoolComposition slots(size_t(common), CardRarity::Common);
    slots.insert(slots.end(), size_t(rare), CardRarity::Rare);
    slots.insert(slots.end(), size_t(epic), CardRarity::Epic);
    return slots;
}

std::string IdsAsText(const DealCards& cards) {
    Json ids = Json::Array();
    for (const Ref<CardData>& card : cards) ids.Add(card ? card->Id() : "");
    return Json::Object({{"items", ids}}).ToText();
}

Ref<CardData> GetCardDataIfPresent(const std::string& id) {
    for (const Ref<CardData>& card : CardManager::Instance()->ItemCards())
        if (card->Id() == id) return card;
    return nullptr;
}

DealCards CardsOfText(const std::string& text) {  // empty where it cannot be read
    DealCards cards;
    try {
        const Json list = Json::Parse(text);
        for (const Json& id : list["items"].Elements()) cards.push_back(GetCardDataIfPresent(id.AsText()));
    } catch (const JsonError&) { return {}; }
    return cards;
}

DealCards PurchasableSkinMissionCards() {  // also those that the player has
    DealCards cards;
    for (const SkinMission& mission : SkinMissionsService::Config().GetSkinMissions()) {
        if (!mission.canBePurchased || mission.purchaseGemPrice <= 0) continue;
        if (const Ref<CardData> card = GetCardDataIfPresent(mission.skinId)) cards.push_back(card);
    }
    return cards;
}

Ref<CardData> PickRandomLockedPurchasableSkinMissionCard(CardType type) {
    DealCards cards = PurchasableSkinMissionCards();
    std::erase_if(cards, [type](const Ref<CardData>& card) { return card->IsUnlocked() || card->Type() != type; });
    return cards.empty() ? nullptr : cards[size_t(Random::Range(0, int(cards.size())))];
}

std::string FormatTimeLeft(TimeSpan left) {  // "05h07m", "05h", "07m09s"
    const int hours = int(left.TotalHours());
    if (hours < 1) return FormatTime("{0:00}m{1:00}s", left.Minutes(), left.Seconds());
    return FormatTime(left.Minutes() > 0 ? "{0:00}h{1:00}m" : "{0:00}h", hours, left.Minutes());
}

}  // namespace

bool CardDealsManager::UseSkinMissionShopDeal() { return SkinMissionsService::IsSkinMissionsActive(); }

void CardDealsManager::Init() {
    if (isInitialized) return;
    if (UseSkinMissionShopDeal()) InitSkinMissionShopDeal();
    else InitRegularCardDeals();
    UIManager::Instance()->OnScreenOpened.Add(this, &CardDealsManager::OnScreenOpened);
    UIManager::Instance()->OnScreenClosed.Add(this, &CardDealsManager::OnScreenClosed);
    CardManager::Instance()->OnCardUnlocked.Add(this, &CardDealsManager::OnCardChanged);
    CardManager::Instance()->OnCardUpdated.Add(this, &CardDealsManager::OnCardChanged);
    isInitialized = true;
    StartRoutine(UpdateEachSecond());
}

void CardDealsManager::InitRegularCardDeals() {
    if (lastCardDealsRefreshDateTime.Value().Date() >= RealDateTime::LocalNow().Date()) ResumeOnGoingDeal();
    else RefreshDeal();
}

void CardDealsManager::InitSkinMissionShopDeal() {
    if (GetTimeSpanUntilSkinMissionShopDealRotation().ticks > 0) ResumeSkinMissionShopDeal();
    else RefreshSkinMissionShopDeal();
    CardDealsInitialized.Raise(HasSkinMissionShopDealAvailable());
}

void CardDealsManager::OnScreenOpened(Ref<UIScreen> screen) {
    if (!ViewAs<IAPShopScreen>(screen) || !(wereDealsRefreshed || wereSkinMissionShopDealsRefreshed)) return;
    NavigationBar::Instance()->SetNotificationActive<IAPShopScreen>(false);
    wereDealsRefreshed = wereSkinMissionShopDealsRefreshed = false;
}

void CardDealsManager::OnScreenClosed(Ref<UIScreen> screen) {
    if (ViewAs<IAPShopScreen>(screen)) wereDealsRefreshed = wereSkinMissionShopDealsRefreshed = false;
}

Routine CardDealsManager::UpdateEachSecond() {
    while (true) {
        if (UseSkinMissionShopDeal()) {
            if (GetTimeSpanUntilSkinMissionShopDealRotation().ticks == 0) RefreshSkinMissionShopDeal();
        } else if (lastCardDealsRefreshDateTime.Value().Date() != RealDateTime::LocalNow().Date()) {
            RefreshDeal();
        }
        co_await Seconds(1);
    }
}

bool CardDealsManager::TryBuy(const Card& card, Cost cost, std::function<void()> onRevealed) {
    CurrencyManager& currencies = *CurrencyManager::Instance();
    if (!currencies.IsEnoughBalance(cost.currency, cost.amount)) return false;
    currencies.RemoveBalance(cost.currency, cost.amount, TransactionPlacement::card_deal);
    AnalyticsController::CardDealPurchased(card->Id(), DataManager::GetRaceSettings().ComingRace());
    CardPackManager::Instance()->OpenCard(card, std::move(onRevealed), ScreenPlacement::missions);
    return true;
}

bool CardDealsManager::IsCardPoolComplete() const {
    return cardDataPool.size() >= CARD_DEAL_POOL_SIZE &&
           std::ranges::all_of(cardDataPool, [](const Card& card) { return bool(card); });
}

CardDealsManager::Cost CardDealsManager::GetCardDealCurrencyAndCost(CardRarity rarity) {
    const CardDealsRemoteConfig& deals = FeatureManager::Configuration().CardDeals.Config();
    switch (rarity) {
        case CardRarity::Common: return {deals.CardCommonCurrencyType, deals.CardCommonCost};
        case CardRarity::Rare: return {deals.CardRareCurrencyType, deals.CardRareCost};
        case CardRarity::Epic: return {deals.CardEpicCurrencyType, deals.CardEpicCost};
        default: return {};
    }
}

TimeSpan CardDealsManager::GetTimeSpanUntilMidnight() {
    return TimeSpan::FromDays(1) - RealDateTime::LocalNow().TimeOfDay();
}

std::string CardDealsManager::GetTimeSpanUntilMidnightFormatted() { return FormatTimeLeft(GetTimeSpanUntilMidnight()); }

CardDealsManager::PoolComposition CardDealsManager::GetRiggedRandomPoolComposition(LockedCards locked, int roll) {
    const auto [common, rare, epic] = locked;
    if (common >= 3 && rare >= 2 && epic >= 1)
        return roll < 10 ? Slots(1, 1, 1) : roll < 40 ? Slots(1, 2, 0) : roll < 80 ? Slots(2, 1, 0) : Slots(3, 0, 0);
    if (common >= 1 && rare >= 1 && epic >= 1) return Slots(1, 1, 1);
    if (common + rare + epic < CARD_DEAL_POOL_SIZE) return {};
    const int commons = std::min(common, CARD_DEAL_POOL_SIZE);  // the cheapest that there are
    const int rares = std::min(rare, CARD_DEAL_POOL_SIZE - commons);
    return Slots(commons, rares, CARD_DEAL_POOL_SIZE - commons - rares);
}

CardDealsManager::PoolComposition CardDealsManager::GetRiggedRandomPoolCompositionNoEpic(LockedCards locked, int roll) {
    if (locked.common >= 3 && locked.rare >= 2)
        return roll < 35 ? Slots(1, 2, 0) : roll < 75 ? Slots(2, 1, 0) : Slots(3, 0, 0);
    return GetRiggedRandomPoolComposition({locked.common, locked.rare, 0}, roll);
}

void CardDealsManager::ResumeOnGoingDeal() {
    cardDataPool = CardsOfText(lastCardDealsIds.Value());
    if (lastCardDealsIds.Value().empty()) Log::Error("Couldn't load card deals from PlayerPrefs");
    CardDealsInitialized.Raise(IsCardPoolComplete());
}

void CardDealsManager::RefreshDeal() {
    const CardManager& cards = *CardManager::Instance();
    const LockedCards locked{cards.LockedItemCardCount(CardRarity::Common), cards.LockedItemCardCount(CardRarity::Rare),
                             cards.LockedItemCardCount(CardRarity::Epic)};
    const bool hasEpics = !LootBoxAvailability::IsLootBoxForRvEnabled();
    const int roll = Random::Range(0, 100);
    PoolComposition slots = hasEpics ? Slots(1, 1, 1) : Slots(1, 2, 0);  // the very first
    if (lastCardDealsRefreshDateTime.HasValue())
        slots = hasEpics ? GetRiggedRandomPoolComposition(locked, roll)
                         : GetRiggedRandomPoolCompositionNoEpic(locked, roll);
    cardDataPool.clear();
    for (const CardRarity rarity : slots)
        if (const Card card = cards.GetRandomLockedItemCard(rarity)) cardDataPool.push_back(card);
    lastCardDealsIds.SetValue(IdsAsText(cardDataPool));
    lastCardDealsRefreshDateTime.SetValue(RealDateTime::LocalNow());
    NavigationBar::Instance()->SetNotificationActive<IAPShopScreen>(true);
    wereDealsRefreshed = true;
    CardDealsRefreshed.Raise(IsCardPoolComplete());
}

bool CardDealsManager::HasSkinMissionShopDealAvailable() const {
    return UseSkinMissionShopDeal() && std::ranges::any_of(skinDeals, [](const Card& card) { return bool(card); }) &&
           std::ranges::any_of(PurchasableSkinMissionCards(), [](const Card& card) { return !card->IsUnlocked(); });
}

Ref<CardData> CardDealsManager::GetSkinMissionShopDealCard(CardType type) const {
    for (const Card& card : skinDeals)
        if (card && card->Type() == type) return card;
    return nullptr;
}

int CardDealsManager::GetSkinMissionShopDealDiscountPercent() {
    return std::clamp(SkinMissionsService::Config().ShopMissionSkinDiscount, 0, 99);
}

int CardDealsManager::GetSkinMissionShopDealDiscountedGemPrice(const Card& card) {
    if (!card) return 0;
    return std::max(1, int(std::nearbyint(double(card->GetPurchaseGemPrice()) *
                                          (100 - GetSkinMissionShopDealDiscountPercent()) / 100)));
}

TimeSpan CardDealsManager::GetTimeSpanUntilSkinMissionShopDealRotation() const {
    const TimeSpan interval =
        TimeSpan::FromHours(std::max(1, SkinMissionsService::Config().ShopMissionsSkinRotationIntervalHours));
    return std::max(lastSkinMissionShopDealRefreshDateTime.Value() + interval - RealDateTime::LocalNow(), TimeSpan());
}

std::string CardDealsManager::GetSkinMissionShopDealTimeRemainingFormatted() const {
    return FormatTimeLeft(GetTimeSpanUntilSkinMissionShopDealRotation());
}

void CardDealsManager::ResumeSkinMissionShopDeal() {
    skinDeals = CardsOfText(lastSkinMissionShopDealSkinIds.Value());
    if (skinDeals.empty()) skinDeals.push_back(GetCardDataIfPresent(lastSkinMissionShopDealSkinId.Value()));
    skinDeals.resize(std::size(DealTypes));
    const DealCards valid = PurchasableSkinMissionCards();
    for (size_t i = 0; i < skinDeals.size(); ++i)
        if (!std::ranges::count(valid, skinDeals[i]) || skinDeals[i]->Type() != DealTypes[i])
            skinDeals[i] = PickRandomLockedPurchasableSkinMissionCard(DealTypes[i]);
    SaveSkinMissionShopDealToPlayerPrefs();
}

void CardDealsManager::RefreshSkinMissionShopDeal() {
    for (size_t i = 0; i < skinDeals.size(); ++i)
        skinDeals[i] = PickRandomLockedPurchasableSkinMissionCard(DealTypes[i]);
    SaveSkinMissionShopDealToPlayerPrefs();
    lastSkinMissionShopDealRefreshDateTime.SetValue(RealDateTime::LocalNow());
    NavigationBar::Instance()->SetNotificationActive<IAPShopScreen>(true);
    wereSkinMissionShopDealsRefreshed = true;
    SkinMissionShopDealRefreshed.Raise(HasSkinMissionShopDealAvailable());
}

void CardDealsManager::SaveSkinMissionShopDealToPlayerPrefs() const {
    lastSkinMissionShopDealSkinIds.SetValue(IdsAsText(skinDeals));
    lastSkinMissionShopDealSkinId.SetValue(skinDeals.front() ? skinDeals.front()->Id() : "");
}

void CardDealsManager::OnCardChanged(Card card) {
    if (card->IsUnlocked() && std::ranges::count(skinDeals, card))
        SkinMissionShopDealRefreshed.Raise(HasSkinMissionShopDealAvailable());
}

}  // namespace flumeway
