// Whether the shop's free deals are the variant with videos: a card pack in place of the coins, and gems for a video.
#pragma once

#include "engine/core/StaticEvent.h"

namespace flumeway {

struct IAPShopRemoteConfig;

struct LootBoxAvailability {
    inline static engine::StaticEvent<> OnAvailabilityChanged;  // once the services have told the country

    static bool IsLootBoxForRvEnabled();
    static bool IsEnabled();  // the plain loot box: never
    static bool IsEnabledIgnoringCountry();
    static bool IsLootBoxForRvEnabledIgnoringCountry();
    static bool IsCountryInIosDisabledList(const IAPShopRemoteConfig& config, std::string_view countryCode);
};

}  // namespace flumeway
