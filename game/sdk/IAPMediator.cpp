/*
 * Passes the store's answers to the listeners and settles each payment by what they reply. OnPaid
 * asks them all: one true answer has the payment recorded in the preferences and then confirmed to
 * the store, while without one it waits in untaken. AddPurchaseDelegate offers the waiting
 * payments again, through the same OnPaid.
 */
#include "game/sdk/IAPMediator.h"

#include "engine/async/Task.h"
#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/core/TolvexSettings.h"

namespace flumeway {

using engine::Json;
using engine::Ref;

constexpr const char* PurchasesKey = "TolvexIAP.Purchases";

template <class Call>
void IAPMediator::Tell(Call call) {
    // The loop runs over a copy, since a listener may add another during its call and so change
    // the vector. An exception is logged and the rest are still told.
    for (const Ref<IPurchaseDelegate>& listener : std::vector(listeners)) {
        if (!listener) continue;
        try {
            call(*listener);
        } catch (...) { engine::Log::CurrentException("a listener of the store"); }
    }
}

void IAPMediator::AddPurchaseDelegate(Ref<IPurchaseDelegate> listener) {
    // Adding a listener again moves it to the end, so it is not told twice. Entries that have
    // become null go too.
    std::erase_if(listeners, [&](const auto& one) { return !one || one == listener; });
    listeners.push_back(listener);
    engine::PostToMainThread([listener] {
        IAPMediator* const mediator = TolvexBrumeServices::TryGet<IAPMediator>();
        if (!mediator || !listener) return;
        listener->OnInitializationStateChanged(mediator->store->Status());
        // untaken is emptied before the loop because OnPaid puts back what is still not taken; so
        // each payment is offered once here.
        for (const ProductReceivedInfo& product : std::exchange(mediator->untaken, {})) mediator->OnPaid(product);
    });
}

std::vector<Json> IAPMediator::PurchasesSinceInstall() {
    try {
        return Json::Parse(engine::Preferences::GetText(PurchasesKey, "[]")).Elements();
    } catch (const engine::JsonError&) { return {}; }
}

void IAPMediator::Record(const ProductReceivedInfo& product) {
    std::vector<Json> all = PurchasesSinceInstall();
    // If the game ended between Record and Confirm, the payment can come again though it is
    // already listed. Its transaction id keeps it from being listed twice.
    if (std::ranges::any_of(all, [&](const Json& one) { return one["transaction"].AsText() == product.TransactionId; }))
        return;
    // Where the store knows no price, the entry gets price 0 and an empty currency.
    const LocalizedPriceInfo price = store->PriceOf(product.ProductId).value_or(LocalizedPriceInfo());
    const bool isForEver = product.ProductId == TolvexSettings::Get().noAdsProductId;
    all.push_back(Json::Object({{"transaction", product.TransactionId},
                                {"id", product.ProductId},
                                {"type", isForEver ? "NonConsumable" : "Consumable"},
                                {"price", price.price},
                                {"currency", price.isoCurrencyCode}}));
    engine::Preferences::SetText(PurchasesKey, Json::Array(std::move(all)).ToText());
    engine::Preferences::Save();  // once the store is told, nobody reports it again
}

void IAPMediator::OnPaid(const ProductReceivedInfo& product) {
    bool taken = false;
    // The |= makes the call even when taken is already true, so later listeners hear of the
    // payment too.
    Tell([&](IPurchaseDelegate& listener) { taken |= listener.OnPurchaseComplete(product); });
    if (taken) Record(product);
    if (taken) return store->Confirm(product);
    const auto isSame = [&](const ProductReceivedInfo& one) { return one.TransactionId == product.TransactionId; };
    if (std::ranges::none_of(untaken, isSame)) untaken.push_back(product);
}
void IAPMediator::OnFailed(TolvexPurchaseFailureReason reason, const ProductReceivedInfo& product,
                           std::string_view description) {
    Tell([&](IPurchaseDelegate& listener) { listener.OnPurchaseFailure(reason, product, description); });
}
void IAPMediator::OnDeferred(const ProductReceivedInfo& product) {
    Tell([&](IPurchaseDelegate& listener) { listener.OnPurchaseDeferred(product); });
}
void IAPMediator::OnStatusChanged() {
    Tell([&](IPurchaseDelegate& listener) { listener.OnInitializationStateChanged(store->Status()); });
}

}  // namespace flumeway
