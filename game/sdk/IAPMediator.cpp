#include "game/sdk/IAPMediator.h"

#include "engine/async/Task.h"
#include "engine/core/Log.h"
#include "game/sdk/core/TolvexBrumeServices.h"

namespace flumeway {

using engine::Ref;

template <class Call>
void IAPMediator::Tell(Call call) {
    for (const Ref<IPurchaseDelegate>& listener : std::vector(listeners)) {
        if (!listener) continue;
        try {
            call(*listener);
        } catch (...) { engine::Log::CurrentException("a listener of the store"); }
    }
}

void IAPMediator::AddPurchaseDelegate(Ref<IPurchaseDelegate> listener) {
    std::erase_if(listeners, [&](const auto& one) { return !one || one == listener; });
    listeners.push_back(listener);
    engine::PostToMainThread([listener] {
        IAPMediator* const mediator = TolvexBrumeServices::TryGet<IAPMediator>();
        if (!mediator || !listener) return;
        listener->OnInitializationStateChanged(mediator->store->Status());
        for (const ProductReceivedInfo& product : std::exchange(mediator->untaken, {})) mediator->OnPaid(product);
    });
}

void IAPMediator::OnPaid(const ProductReceivedInfo& product) {
    bool taken = false;
    Tell([&](IPurchaseDelegate& listener) { taken |= listener.OnPurchaseComplete(product); });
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
