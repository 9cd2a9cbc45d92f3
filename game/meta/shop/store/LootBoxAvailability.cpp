#include "game/meta/shop/store/LootBoxAvailability.h"

#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/sdk/TolvexBrume.h"

namespace flumeway {

using namespace engine;

namespace {

Static<bool> isAskingForCountry;
Static<std::string> playersCountry;

const IAPShopRemoteConfig* ShopRecord() {
    if (!FeatureManager::HasConfiguration() || !FeatureManager::Configuration().Shop.Record()) return nullptr;
    return &FeatureManager::Configuration().Shop.Config();
}

void OnCountryKnown(const TolvexBrumeInitCallbackResult& result) {
    using Boxes = LootBoxAvailability;
    playersCountry = result.CountryCode;
    if (Boxes::IsEnabled() != Boxes::IsEnabledIgnoringCountry() ||
        Boxes::IsLootBoxForRvEnabled() != Boxes::IsLootBoxForRvEnabledIgnoringCountry())
        Boxes::OnAvailabilityChanged.Raise();
}

void AskForCountry() {
    if (!std::exchange(*isAskingForCountry, true)) TolvexBrume::SubscribeOnInitFinishedEvent(&OnCountryKnown);
}

}  // namespace

bool LootBoxAvailability::IsLootBoxForRvEnabled() {
    AskForCountry();
    const IAPShopRemoteConfig* const shop = ShopRecord();
    if (!shop) return false;
    return shop->LootBoxForRvEnabled ||
           (!playersCountry->empty() && IsCountryInIosDisabledList(*shop, *playersCountry));
}

bool LootBoxAvailability::IsEnabled() {
    AskForCountry();
    return false;
}

bool LootBoxAvailability::IsEnabledIgnoringCountry() { return !ShopRecord() || ShopRecord()->LootBoxEnabled; }

bool LootBoxAvailability::IsLootBoxForRvEnabledIgnoringCountry() {
    return ShopRecord() && ShopRecord()->LootBoxForRvEnabled;
}

bool LootBoxAvailability::IsCountryInIosDisabledList(const IAPShopRemoteConfig& config, std::string_view countryCode) {
    return std::ranges::count(config.LootBoxIosDisabledCountries, countryCode) > 0;
}

}  // namespace flumeway
