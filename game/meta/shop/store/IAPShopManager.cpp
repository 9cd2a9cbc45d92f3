#include "game/meta/shop/store/IAPShopManager.h"

#include "engine/core/Time.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Loop.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/MissionsReportController.h"
#include "game/foundation/MonetizationGate.h"
#include "game/foundation/data/PlayerPrefsFlush.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/cards/CardRewards.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/meta/shop/offers/BundlesManager.h"
#include "game/meta/shop/store/IAPShopScreen.h"
#include "game/meta/shop/store/LootBoxAvailability.h"
#include "game/meta/shop/store/ShopViews.h"
#include "game/sdk/TolvexBrume.h"
#include "game/sdk/core/LogContext.h"
#include "game/sdk/core/TolvexSettings.h"
#include "game/services/AdsController.h"
#include "game/services/NoAdsOffer.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(IAPShopManager)

namespace {

constexpr std::string_view StoreLogModule = "IAP", TOLVEX_LOG_TAG = "IAPShopManager";

// Of a currency that the game no longer has: the store may forget them.
constexpr std::string_view SkipItProducts[] = {"smallskipits",       "mediumskipits",          "largeskipits",
                                               "extralargeskipits",  "smallskipitsbundle",     "mediumskipitsbundle",
                                               "largeskipitsbundle", "extralargeskipitsbundle"};

bool IsOffer(IAPProductType type) { return type == IAPProductType::Bundle || type == IAPProductType::SpecialOffer; }

CardRarity RarityOfPack(std::string_view id) {
    if (id == "Epic" || id == "largecardpacks") return CardRarity::Epic;
    return id == "Rare" || id == "mediumcardpacks" ? CardRarity::Rare : CardRarity::Common;
}

// False where it was noted before. The store repeats only what it
// has not been answered for, so the latest ones suffice.
bool NoteTransaction(const std::string& transactionId) {
    constexpr std::string_view Key = "IAP_GrantedTransactions";
    constexpr size_t KeptBytes = 8000;
    if (transactionId.empty()) return true;
    const std::string entry = "<" + transactionId + ">", granted = Preferences::GetText(Key);
    if (granted.find(entry) != granted.npos) return false;
    Preferences::SetText(Key, entry + granted.substr(0, KeptBytes));
    return true;
}

}  // namespace

void IAPShopManager::OnStart() {
    RebuildProducts();
    prevCanUseCoinsDeal = CanUseCoinsDeal();
    prevCanUseGemsDeal = CanUseGemsDeal();
    TolvexBrume::RegisterIAPListener(this);
}

void IAPShopManager::RebuildProducts() {
    using Kind = IAPProductType;
    using Pay = CurrencyType;
    const IAPShopRemoteConfig& shop = FeatureManager::Configuration().Shop.Config();
    const bool hasLootBox = LootBoxAvailability::IsLootBoxForRvEnabled();
    const auto before = std::exchange(productsByProductIds, {});
    const auto add = [&](const std::string& id, Kind type, int quantity = -1, Pay pay = Pay::IAP, int gems = -1) {
        const auto old = before.find(id);
        productsByProductIds[id] = {id,          type, quantity,
                                    float(gems), pay,  old == before.end() ? nullptr : old->second.Origin};
    };
    add(SpecialOfferId, Kind::SpecialOffer);
    add("smallcardpacks", Kind::CardPacks, shop.SmallCardPacksQuantity, Pay::Gems, shop.SmallCardPacksPrice);
    add("mediumcardpacks", Kind::CardPacks, shop.MediumCardPacksQuantity, Pay::Gems, shop.MediumCardPacksPrice);
    add("largecardpacks", Kind::CardPacks, shop.LargeCardPacksQuantity, Pay::Gems, shop.LargeCardPacksPrice);
    add("Common", Kind::CardPacks, shop.SmallCardPacksQuantity, Pay::Gems, shop.CommonCardPacksPrice);
    add("Rare", Kind::CardPacks, shop.MediumCardPacksQuantity, Pay::Gems, shop.RareCardPacksPrice);
    add("Epic", Kind::CardPacks, shop.LargeCardPacksQuantity, Pay::Gems, shop.EpicCardPacksPrice);
    add(GemsDealId, Kind::Gems, shop.DealGemsQuantity, hasLootBox ? Pay::RV : Pay::Time);
    add("smallgems", Kind::Gems, shop.SmallGemsQuantity);
    add("mediumgems", Kind::Gems, shop.MediumGemsQuantity);
    add("largegems", Kind::Gems, shop.LargeGemsQuantity);
    add("extralargegems", Kind::Gems, shop.ExtraLargeGemsQuantity);
    add("smallcoinsbundle", Kind::Coins, shop.SmallCoinsBundleQuantity);
    add("smallcoins", Kind::Coins, shop.SmallCoinsQuantity, Pay::Gems, shop.SmallCoinsPrice);
    add("mediumcoins", Kind::Coins, shop.MediumCoinsQuantity, Pay::Gems, shop.MediumCoinsPrice);
    add("largecoins", Kind::Coins, shop.LargeCoinsQuantity, Pay::Gems, shop.LargeCoinsPrice);
    add("extralargecoins", Kind::Coins, shop.ExtraLargeCoinsQuantity, Pay::Gems, shop.ExtraLargeCoinsPrice);
    for (const char* id : {"starterbundle", "mediumbundle", "premiumbundle"}) add(id, Kind::Bundle);
    for (const char* id : {"supportthedevelopersitem1", "supportthedevelopersitem2", "supportthedevelopersitem3"})
        add(id, Kind::SupportTheDevelopers);
    if (hasLootBox) add(CardPackDealId, Kind::CardPacks, 1, Pay::RV);
    else add(CoinsDealId, Kind::Coins, shop.DealCoinsQuantity, Pay::RV);
    if (const std::string& noAds = TolvexSettings::Get().noAdsProductId; !noAds.empty() && !GetProduct(noAds))
        add(noAds, Kind::None);
}

IAPShopManager::Product* IAPShopManager::GetProduct(std::string_view id) {
    const auto found = productsByProductIds.find(id);
    return found == productsByProductIds.end() ? nullptr : &found->second;
}

std::vector<IAPShopManager::Product> IAPShopManager::GetAllPacks() {
    return {*GetProduct("Common"), *GetProduct("Rare"), *GetProduct("Epic")};
}

std::vector<IAPShopManager::Product> IAPShopManager::GetAllGemsIAP() {
    return {*GetProduct("smallgems"), *GetProduct("mediumgems"), *GetProduct("largegems"),
            *GetProduct("extralargegems")};
}

void IAPShopManager::WhenInitialized(const Object& owner, std::function<void()> then) {
    if (isInitialized) return then();
    Initialized.AddOwned(&owner, [then = std::move(then)]() mutable {
        if (then) std::exchange(then, nullptr)();
    });
}

bool IAPShopManager::Buy(const std::string& productId, std::function<void(bool)> onResult) {
    return BuyOffer(productId, [onResult = std::move(onResult)](bool isBought, const std::vector<int>&) {
        if (onResult) onResult(isBought);
    });
}

bool IAPShopManager::BuyOffer(const std::string& productId, OnOfferResult onResult) {
    if (!MonetizationGate::TryBegin()) return false;
    if (flow) EndFlow(false);  // the store never answered it; a payment that still comes is given all the same
    OnShopBusyInTransaction.Raise(true);
    Product* const known = GetProduct(productId);
    if (known && productId == GemsDealId)
        known->BoughtWithCurrencyType = IsGemsDealRvDriven() ? CurrencyType::RV : CurrencyType::Time;
    const Product product = known ? *known : Product{.Id = productId, .BoughtWithCurrencyType = CurrencyType::None};
    flow = Flow{product, std::move(onResult), MonetizationGate::Flow(), Time::UnscaledNow()};
    switch (product.BoughtWithCurrencyType) {
        case CurrencyType::Gems: EndFlow(PayWithGems(product)); break;
        case CurrencyType::IAP: TolvexBrume::Purchase(Bundle(productId)); break;
        case CurrencyType::Time: EndFlow(ClaimByTime(product)); break;
        case CurrencyType::RV: ClaimByVideo(product); break;
        default: EndFlow(false);
    }
    return true;
}

void IAPShopManager::EndFlow(bool isBought, const std::vector<int>& owed) {
    const Flow ended = *std::exchange(flow, std::nullopt);
    try {
        if (ended.onResult) ended.onResult(isBought, owed);
    } catch (...) { Log::CurrentException("the end of a purchase"); }
    MonetizationGate::End(ended.gate);
    if (!isBought || !IsOffer(ended.product.Type)) OnShopBusyInTransaction.Raise(false);  // else its show does
}

bool IAPShopManager::PayWithGems(const Product& product) {
    CurrencyManager& currencies = *CurrencyManager::Instance();
    if (!currencies.IsEnoughBalance(CurrencyType::Gems, int(product.Price))) return false;
    currencies.RemoveBalance(CurrencyType::Gems, int(product.Price), TransactionPlacement::shop);
    if (product.Type == IAPProductType::Coins)
        currencies.AddBalance(CurrencyType::Coins, product.Quantity, TransactionPlacement::shop, product.Origin);
    else
        CardPackManager::Instance()->OpenCardPack(RarityOfPack(product.Id), &ShopViews::ReturnToShop,
                                                  ScreenPlacement::shop);
    return true;
}

bool IAPShopManager::ClaimByTime(const Product& product) {
    if (!CanUseGemsDeal()) return false;
    CurrencyManager::Instance()->AddBalance(CurrencyType::Gems, product.Quantity, TransactionPlacement::shop_free_deal,
                                            product.Origin);
    gemsDeal.RecordClaim();
    GemsDealAvailabilityChanged.Raise(prevCanUseGemsDeal = false);
    MissionsReportController::ReportMission(MissionsType::Claim_Gems);
    return true;
}

void IAPShopManager::ClaimByVideo(const Product& product) {
    if (!(product.Id == GemsDealId ? CanUseGemsDeal() : CanUseCoinsDeal())) return EndFlow(false);
    const auto onWatched = [self = Ref<IAPShopManager>(this), product](bool isWatched) {
        if (!self) return;
        if (isWatched) self->GiveForVideo(product);
        if (self->IsBuying(product.Id)) self->EndFlow(isWatched);
    };
    if (!AdsController::Instance()->ShowRewarded(onWatched, product.Id, true)) EndFlow(false);
}

void IAPShopManager::GiveForVideo(const Product& product) {
    CurrencyManager& currencies = *CurrencyManager::Instance();
    if (product.Id == GemsDealId) {
        currencies.AddBalance(CurrencyType::Gems, product.Quantity, TransactionPlacement::shop_rv, product.Origin);
        gemsDeal.RecordClaim();
        GemsDealAvailabilityChanged.Raise(prevCanUseGemsDeal = false);
        return MissionsReportController::ReportMission(MissionsType::Claim_Gems);
    }
    const bool isPack = product.Id == CardPackDealId;
    if (!isPack)
        currencies.AddBalance(CurrencyType::Coins, product.Quantity, TransactionPlacement::shop_rv, product.Origin);
    coinsDeal.RecordClaim();
    CoinsDealAvailabilityChanged.Raise(prevCanUseCoinsDeal = false);
    if (!isPack) return MissionsReportController::ReportMission(MissionsType::Claim_Coins);
    CardPackManager& packs = *CardPackManager::Instance();
    const int pack = CardRewards::OwePack(CardRarity::Common, ScreenPlacement::shop);
    const UIManager& views = *UIManager::Instance();
    const bool isInShop = !flow && !views.CurrentPopup() && ViewAs<IAPShopScreen>(views.CurrentScreen());
    if (IsBuying(product.Id) || isInShop) packs.OpenOwedCardPack(pack, &ShopViews::ReturnToShop);
    else packs.KeepForMainMenu(pack);  // the answer came late, and the player may ride by now
}

std::vector<int> IAPShopManager::Grant(const Product& product) {
    if (product.Id == TolvexSettings::Get().noAdsProductId) NoAdsOffer::Grant();
    if (product.Type == IAPProductType::Bundle) return BundlesManager::Instance()->FindBundle(product.Id)->Owe();
    if (product.Type == IAPProductType::SpecialOffer) {
        const SpecialOffer& offer = FeatureManager::Configuration().specialOffer.Config();
        const int coins =
            OwedRewards::Owe(CurrencyType::Coins, offer.CoinsQuantity, TransactionPlacement::shop_special_offer);
        const int gems =
            OwedRewards::Owe(CurrencyType::Gems, offer.GemsQuantity, TransactionPlacement::shop_special_offer);
        return {coins, gems};
    }
    if (product.Type == IAPProductType::Coins || product.Type == IAPProductType::Gems) {
        const CurrencyType type = product.Type == IAPProductType::Coins ? CurrencyType::Coins : CurrencyType::Gems;
        CurrencyManager::Instance()->AddBalance(type, product.Quantity, TransactionPlacement::shop,
                                                IsBuying(product.Id) ? product.Origin : nullptr);
    }
    return {};
}

bool IAPShopManager::OnPurchaseComplete(const ProductReceivedInfo& paid) {
    if (std::ranges::count(SkipItProducts, paid.ProductId)) return true;
    const Product* const product = GetProduct(paid.ProductId);
    if (!product || product->BoughtWithCurrencyType != CurrencyType::IAP) return false;
    if (product->Type == IAPProductType::Bundle && !BundlesManager::Instance()->FindBundle(product->Id)) return false;
    if (NoteTransaction(paid.TransactionId)) {
        const std::vector<int> owed = Grant(Product(*product));
        if (IsBuying(paid.ProductId)) EndFlow(true, owed);
        else
            for (const int entry : owed) CardPackManager::Instance()->KeepForMainMenu(entry);  // no offer shows them
    }
    return Preferences::SaveNow();
}

void IAPShopManager::OnPurchaseFailure(TolvexPurchaseFailureReason reason, const ProductReceivedInfo& product,
                                       std::string_view) {
    if (reason == TolvexPurchaseFailureReason::UserCancelled)
        TolvexLog::LogDebug(StoreLogModule, TOLVEX_LOG_TAG, Format("User Canceled purchase: {0}", EnumName(reason)));
    else
        TolvexLog::LogError(StoreLogModule, TOLVEX_LOG_TAG,
                            Format("Error while making purchase: {0}", EnumName(reason)));
    if (IsBuying(product.ProductId)) EndFlow(false);
}

// The payment may take days, and the player cannot stay locked in the shop until then.
void IAPShopManager::OnPurchaseDeferred(const ProductReceivedInfo& product) {
    if (IsBuying(product.ProductId)) EndFlow(false);
}

void IAPShopManager::OnInitializationStateChanged(const IdentifiedIAPStatus& status) {
    if (status.status.iapInitializationState == IAPInitializationState::Initialized) {
        isInitialized = true;
        TolvexLog::LogDebug(StoreLogModule, TOLVEX_LOG_TAG, "The store is ready");
        Initialized.Raise();
    } else if (const auto& reason = status.status.initializationFailureReason) {
        isInitialized = false;
        TolvexLog::LogError(StoreLogModule, TOLVEX_LOG_TAG,
                            Format("Error while initializing store: {0}", EnumName(*reason)));
    }
}

bool IAPShopManager::IsGemsDealRvDriven() { return LootBoxAvailability::IsLootBoxForRvEnabled(); }

bool IAPShopManager::CanUseGemsDeal() const {
    return gemsDeal.IsCooldownOver() && (!IsGemsDealRvDriven() || TolvexBrume::IsRewardedVideoAvailable());
}

bool IAPShopManager::CanUseCoinsDeal() const {
    return coinsDeal.IsCooldownOver() && TolvexBrume::IsRewardedVideoAvailable();
}

void IAPShopManager::OnFrame() {
    constexpr float DEAL_CHECK_INTERVAL_IN_SECONDS = 60;
    if (dealCheckTimer < DEAL_CHECK_INTERVAL_IN_SECONDS) dealCheckTimer += Time::Delta();
    else CheckDeals();
    if (!flow) return;
    if (!Loop::HasFocus()) flow->silentSince = Time::UnscaledNow();  // he may take his time to pay or to watch
    const double silence = Time::UnscaledNow() - flow->silentSince;
    constexpr double VideoAnswerSeconds = 1;  // how much later than the player it may come
    if (flow->product.BoughtWithCurrencyType == CurrencyType::RV && silence >= VideoAnswerSeconds &&
        AdsController::Instance()->IsAnswerMissing())
        return EndFlow(false);  // one that is answered later is paid all the same
    // A store that stays silent keeps its flow, but lets the player go.
    const bool isOverdue = silence > double(MonetizationGate::MaxFlowDurationSeconds);
    if (!isOverdue || !std::exchange(flow->blocksShop, false)) return;
    if (flow->product.Type == IAPProductType::Gems) return EndFlow(false);  // a fallen player may wait for them
    MonetizationGate::End(flow->gate);
    OnShopBusyInTransaction.Raise(false);
}

void IAPShopManager::CheckDeals() {
    dealCheckTimer = 0;
    if (const bool can = CanUseGemsDeal(); std::exchange(prevCanUseGemsDeal, can) != can)
        GemsDealAvailabilityChanged.Raise(can);
    if (const bool can = CanUseCoinsDeal(); std::exchange(prevCanUseCoinsDeal, can) != can)
        CoinsDealAvailabilityChanged.Raise(can);
}

void IAPShopManager::ResetShopDailyDeals() {
    gemsDeal.Reset();
    coinsDeal.Reset();
    Preferences::Delete("GEMS_DEAL_LAST_USE_DATE");
    Preferences::Delete("COINS_DEAL_LAST_USE_DATE");
    PlayerPrefsFlush::FlushNow();
    GemsDealAvailabilityChanged.Raise(prevCanUseGemsDeal = true);
    CoinsDealAvailabilityChanged.Raise(prevCanUseCoinsDeal = true);
}

}  // namespace flumeway
