#include "game/sdk/local/SimulatedStore.h"

#include "engine/core/FormatCulture.h"
#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/scene/Loop.h"
#include "game/sdk/core/Extensions.h"
#include "game/sdk/core/TolvexBrumeServices.h"
#include "game/sdk/local/LocalAnswers.h"
#include "game/sdk/local/SimulatedPanel.h"

#include <filesystem>
#include <fstream>
#include <sstream>

namespace flumeway {

using namespace engine;

FIELDS(StoreProducts, currency, prices, rates, titles)

namespace {

Ref<StoreProducts> Products() {
    constexpr std::string_view address = "settings/StoreProducts";
    return Assets::Exists(address) ? Assets::Get<StoreProducts>(address) : nullptr;
}
IAPMediator& Mediator() { return TolvexBrumeServices::Get<IAPMediator>(); }

std::string File() {  // empty where nothing is kept
    return Preferences::Folder().empty() ? std::string()
                                         : Preferences::Folder() + "/" + std::string(SimulatedStore::FileName);
}

}  // namespace

SimulatedStore::SimulatedStore() {
    std::ifstream file(File());
    std::stringstream text;
    text << file.rdbuf();
    if (text.str().empty()) return;
    try {
        const Json kept = Json::Parse(text.str());
        for (const Json& payment : kept.Elements())
            payments.push_back({payment["product"].AsText(), payment["transaction"].AsText()});
    } catch (const JsonError& error) { Log::Error("The store's payments cannot be read: {0}", error.what()); }
}

void SimulatedStore::Store() const {
    if (File().empty()) return;
    Json kept = Json::Array();
    for (const ProductReceivedInfo& payment : payments)
        kept.Add(Json::Object({{"product", payment.ProductId}, {"transaction", payment.TransactionId}}));
    const std::string next = File() + ".new";  // the old file stays whole until the new one is
    if (!(std::ofstream(next) << kept.ToText() << std::flush))
        return Log::Error("The store's payments cannot be kept: {0} cannot be written", next);
    std::error_code problem;
    std::filesystem::rename(next, File(), problem);
    if (problem) Log::Error("The store's payments cannot be kept: {0}", problem.message());
}

void SimulatedStore::Open() {
    isOpen = true;
    Mediator().OnStatusChanged();
    for (const ProductReceivedInfo& payment : std::vector(payments)) Mediator().OnPaid(payment);
}

IdentifiedIAPStatus SimulatedStore::Status() const {
    using State = IAPInitializationState;
    return {"local", {isOpen ? State::Initialized : State::NotInitialized, std::nullopt}};
}

void SimulatedStore::Pay(const ProductReceivedInfo& product) {
    payments.push_back(product);
    Store();
}

void SimulatedStore::Confirm(const ProductReceivedInfo& product) {
    std::erase_if(payments, [&](const ProductReceivedInfo& one) { return one.TransactionId == product.TransactionId; });
    Store();
}

void SimulatedStore::Buy(const Bundle& bundle) {
    const ProductReceivedInfo product{bundle.ProductId, NewGuid()};
    const std::optional<LocalizedPriceInfo> price = PriceOf(bundle.ProductId);
    using Reason = TolvexPurchaseFailureReason;
    const auto fail = [product](Reason reason) {
        Mediator().OnFailed(reason, product, "The simulated store refused.");
    };
    if (!isOpen || !price) {
        return PostToMainThread(
            [=, isOpen = isOpen] { fail(isOpen ? Reason::ProductUnavailable : Reason::StoreUnavailable); });
    }
    const auto uncover = [] { Loop::NotifyCover(false); };
    Loop::NotifyCover(true);
    if (const std::optional<LocalAnswer> told = LocalAnswers::Take("purchase")) {
        if (told->success) Pay(product);  // also when nobody is told
        const auto answer = [=, reason = told->reason](bool success) {
            if (success) Mediator().OnPaid(product);
            else if (reason == "Deferred") Mediator().OnDeferred(product);
            else fail(EnumValue<Reason>(reason).value_or(Reason::Unknown));
        };
        return LocalAnswers::Give(*told, answer, uncover);
    }
    const auto title = Products()->titles.find(bundle.ProductId);
    const std::string message = (title == Products()->titles.end() ? bundle.ProductId : title->second) + "\n" +
                                price->formattedPrice + ", in play money";
    SimulatedPanel::Show({"Store", "shop", message, {"Buy", "Cancel"}}, [=, this](int choice) {
        uncover();
        if (choice == 1) return fail(Reason::UserCancelled);
        Pay(product);
        Mediator().OnPaid(product);
    });
}

void SimulatedStore::Restore(std::function<void(bool, const std::string&)> done) {
    LocalAnswers::Give(LocalAnswers::Take("restore").value_or(LocalAnswer()), [=](bool success) {
        done(success, success ? "There was nothing to restore." : "The store does not answer.");
    });
}

std::optional<LocalizedPriceInfo> SimulatedStore::PriceOf(std::string_view productId) const {
    const Ref<StoreProducts> products = Products();
    if (!isOpen || !products) return std::nullopt;
    const auto found = products->prices.find(std::string(productId));
    if (found == products->prices.end()) return std::nullopt;
    const Culture& own = Culture::Current();
    if (const auto rate = products->rates.find(own.currency); rate != products->rates.end()) {
        const double price = std::ceil(found->second) * rate->second - (rate->second < 50 ? 0.01 : 0);
        return LocalizedPriceInfo{price, own.currency, own.Money(price)};
    }
    const Culture* const culture = Culture::Find("en-US");
    return LocalizedPriceInfo{found->second, products->currency, culture->Money(found->second)};
}

}  // namespace flumeway
