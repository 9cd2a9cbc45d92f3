// A store that takes no money. It keeps each payment in a file of its own until the game has taken it over, as a real
// one does: whatever happens to the game in between, what was paid arrives.
#pragma once

#include "engine/data/DataAsset.h"
#include "game/sdk/IAPMediator.h"

namespace flumeway {

class StoreProducts : public engine::DataAsset {  // content/settings/StoreProducts.json
    OBJECT_TYPE(StoreProducts, engine::DataAsset)

public:
    std::string currency = "USD";
    std::map<std::string, double> prices;       // by product id
    std::map<std::string, double> rates;        // of the other currencies in which it sells
    std::map<std::string, std::string> titles;  // what the buyer reads; without one, the id
};

class SimulatedStore final : public IStore {
public:
    static constexpr std::string_view FileName = "payments.json";

    SimulatedStore();
    void Open();  // in the start of the services: from here on it sells, and tells of payments that were left over
    IdentifiedIAPStatus Status() const override;
    void Buy(const Bundle& bundle) override;
    void Confirm(const ProductReceivedInfo& product) override;
    void Restore(std::function<void(bool, const std::string&)> done) override;
    std::optional<LocalizedPriceInfo> PriceOf(std::string_view productId) const override;

private:
    void Pay(const ProductReceivedInfo& product);
    void Store() const;
    std::vector<ProductReceivedInfo> payments;
    bool isOpen = false;
};

}  // namespace flumeway
