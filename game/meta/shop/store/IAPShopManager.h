// What the shop sells, and every way to pay for it: the store, gems, a video, or waiting. One purchase runs at a time.
//
// Whatever the store was paid for is given once, by its id and its transaction, also
// when it arrives late, twice, or after a restart. The contents of bundles and of the
// special offer go into OwedRewards; the view that waits for them only shows them.
#pragma once

#include "engine/core/Event.h"
#include "game/foundation/CurrencyType.h"
#include "game/foundation/SingletonMB.h"
#include "game/meta/shop/store/DailyDeal.h"
#include "game/sdk/Purchases.h"

namespace flumeway {

enum class IAPProductType {
    None = 0,
    Coins = 1,
    Gems = 2,
    CardPacks = 3,
    UnusedSlot4 = 4,
    SpecialOffer = 6,
    Bundle = 7,
    SupportTheDevelopers = 8
};

class IAPShopManager : public SingletonMB<IAPShopManager>, public IPurchaseDelegate {
    COMPONENT_TYPE(IAPShopManager, SingletonMB<IAPShopManager>)
public:
    static constexpr const char* SpecialOfferId = "specialoffer";
    static constexpr const char* GemsDealId = "dealgems";
    static constexpr const char* CoinsDealId = "dealcoins";
    static constexpr const char* CardPackDealId = "dealcommoncardpack";  // shares the cooldown of the coins

    struct Product {
        std::string Id;
        IAPProductType Type = IAPProductType::None;
        int Quantity = -1;  // -1: it gives nothing by itself
        float Price = -1;   // gems; -1: it is paid otherwise
        CurrencyType BoughtWithCurrencyType = CurrencyType::IAP;
        engine::Ref<engine::SceneObject> Origin = nullptr;  // the widget from which gains fly
    };

    engine::Event<bool> OnShopBusyInTransaction;  // the views of offers raise it too, round their shows
    engine::Event<bool> GemsDealAvailabilityChanged;
    engine::Event<bool> CoinsDealAvailabilityChanged;
    engine::Event<> Initialized;  // the store is ready
    engine::Event<> SpecialOfferBought;

    // False: another purchase or advertisement runs, and `onResult` is never called.
    bool Buy(const std::string& productId, std::function<void(bool isBought)> onResult);
    // `owed` are its entries in OwedRewards, in the order of its contents.
    using OnOfferResult = std::function<void(bool isBought, const std::vector<int>& owed)>;
    bool BuyOffer(const std::string& productId, OnOfferResult onResult);

    Product* GetProduct(std::string_view id);  // null where there is none
    std::vector<Product> GetAllPacks();
    std::vector<Product> GetAllGemsIAP();
    void RebuildProducts();

    bool IsInitialized() const { return isInitialized; }
    void WhenInitialized(const engine::Object& owner, std::function<void()> then);  // once; now, where it is

    bool CanUseGemsDeal() const;
    bool CanUseCoinsDeal() const;
    static bool IsGemsDealRvDriven();
    std::string GetCooldownHoursMinutesBeforeGemsDealRefresh() const { return gemsDeal.CooldownText(); }
    std::string GetCooldownHoursMinutesBeforeCoinsDealRefresh() const { return coinsDeal.CooldownText(); }
    void ResetShopDailyDeals();

    bool OnPurchaseComplete(const ProductReceivedInfo& paid) override;
    void OnPurchaseFailure(TolvexPurchaseFailureReason reason, const ProductReceivedInfo& product,
                           std::string_view description) override;
    void OnPurchaseDeferred(const ProductReceivedInfo& product) override;
    void OnInitializationStateChanged(const IdentifiedIAPStatus& status) override;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    struct Flow {
        Product product;
        OnOfferResult onResult;
        int gate = 0;            // its number at the MonetizationGate
        double silentSince = 0;  // unscaled seconds
        bool blocksShop = true;
    };

    bool IsBuying(std::string_view id) const { return flow && flow->product.Id == id; }
    void EndFlow(bool isBought, const std::vector<int>& owed = {});
    bool PayWithGems(const Product& product);
    bool ClaimByTime(const Product& product);
    void ClaimByVideo(const Product& product);
    void GiveForVideo(const Product& product);
    std::vector<int> Grant(const Product& product);
    void CheckDeals();

    std::map<std::string, Product, std::less<>> productsByProductIds;
    std::optional<Flow> flow;
    DailyDeal gemsDeal{"GEMS_DEAL_LAST_CLAIM_UTC_DATE"};
    DailyDeal coinsDeal{"COINS_DEAL_LAST_CLAIM_UTC_DATE"};
    float dealCheckTimer = 0;
    bool prevCanUseGemsDeal = false, prevCanUseCoinsDeal = false;
    bool isInitialized = false;
};

}  // namespace flumeway
