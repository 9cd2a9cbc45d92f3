// The store's side of a purchase: what is asked of it, and what it tells those who listen.
#pragma once

#include "engine/data/Fields.h"

namespace flumeway {

// A purchase that is asked for.
struct Bundle {
    explicit Bundle(std::string productId) : ProductId(std::move(productId)) {}

    std::string ProductId;
    std::vector<std::string> Rewards;
    int Quantity = 1;
    std::string placement;
    int discount = -1;  // percent; -1: none
    std::string additionalData, name, paymentProvider;
    std::map<std::string, std::string> customAnalyticsProperties;
};

struct LocalizedPriceInfo {
    double price = 0;
    std::string isoCurrencyCode;  // "USD"
    std::string formattedPrice;
};

// A payment that the store took. It is told again, also after a restart, until a listener has answered true; the
// number stays the same, so that nothing is given twice.
struct ProductReceivedInfo {
    std::string ProductId;
    std::string TransactionId;
};

enum class TolvexPurchaseFailureReason {
    Unknown = 0,
    StoreUnavailable = 1,
    ProductUnavailable = 2,
    PaymentDeclined = 3,
    UserCancelled = 4,
};
ENUM_NAMES(TolvexPurchaseFailureReason, Unknown, StoreUnavailable, ProductUnavailable, PaymentDeclined, UserCancelled)

enum class IAPInitializationState {
    Disabled = 0,
    NotInitialized = 1,
    InitializationInProgress = 2,
    InitializationFailed = 3,
    Initialized = 4,
};
enum class IAPInitializationFailureReason { PurchasingUnavailable, NoProductsAvailable };
ENUM_NAMES(IAPInitializationFailureReason, PurchasingUnavailable, NoProductsAvailable)

struct IAPStatus {
    IAPInitializationState iapInitializationState = IAPInitializationState::NotInitialized;
    std::optional<IAPInitializationFailureReason> initializationFailureReason;
};
struct IdentifiedIAPStatus {
    std::string storeId;
    IAPStatus status;
};

// Implemented by a component; it is forgotten with it.
class IPurchaseDelegate {
public:
    // True once what was bought is stored as the player's: the store then forgets the payment.
    virtual bool OnPurchaseComplete(const ProductReceivedInfo& product) = 0;
    virtual void OnPurchaseFailure(TolvexPurchaseFailureReason reason, const ProductReceivedInfo& product,
                                   std::string_view description) = 0;
    virtual void OnPurchaseDeferred(const ProductReceivedInfo& product) = 0;  // it may still be paid, days later
    virtual void OnInitializationStateChanged(const IdentifiedIAPStatus& status) = 0;

protected:
    ~IPurchaseDelegate() = default;
};

}  // namespace flumeway
