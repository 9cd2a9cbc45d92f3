// Between the game and a store. A payment that no listener has taken over yet is told again to each new one, so that
// what was paid before a restart, or before the shop had started, still arrives.
#pragma once

#include "engine/core/Object.h"
#include "engine/data/Json.h"
#include "game/sdk/Purchases.h"

namespace flumeway {

class IStore {
public:
    virtual ~IStore() = default;
    virtual IdentifiedIAPStatus Status() const = 0;
    virtual void Buy(const Bundle& bundle) = 0;
    virtual void Confirm(const ProductReceivedInfo& product) = 0;  // the player has it: the store forgets the payment
    virtual void Restore(std::function<void(bool success, const std::string& message)> done) = 0;
    virtual std::optional<LocalizedPriceInfo> PriceOf(std::string_view productId) const = 0;
};

class IAPMediator {
public:
    explicit IAPMediator(std::unique_ptr<IStore> defaultStore) : store(std::move(defaultStore)) {}
    IStore& Store() { return *store; }

    void AddPurchaseDelegate(engine::Ref<IPurchaseDelegate> listener);  // told the store's state in the next frame
    void BuyIAPProduct(const Bundle& bundle) { store->Buy(bundle); }
    void RestorePurchases(std::function<void(bool, const std::string&)> done) { store->Restore(std::move(done)); }

    static std::vector<engine::Json> PurchasesSinceInstall();  // objects with "id", "type", "price" and "currency"

    // The store's answers.
    void OnPaid(const ProductReceivedInfo& product);
    void OnFailed(TolvexPurchaseFailureReason reason, const ProductReceivedInfo& product, std::string_view description);
    void OnDeferred(const ProductReceivedInfo& product);
    void OnStatusChanged();

private:
    void Record(const ProductReceivedInfo& product);
    template <class Call>
    void Tell(Call call);

    std::unique_ptr<IStore> store;
    std::vector<engine::Ref<IPurchaseDelegate>> listeners;
    std::vector<ProductReceivedInfo> untaken;
};

}  // namespace flumeway
