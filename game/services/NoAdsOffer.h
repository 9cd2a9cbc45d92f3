// Whether the player has paid to do without the advertisements between races.
#pragma once

#include "game/foundation/data/PlayerPrefsVar.h"

namespace flumeway {

struct NoAdsOffer {
    static constexpr const char* Key = "NoAdsPurchased";

    static bool IsOwned() { return PlayerPrefsBool(Key).Value(); }
    static void Grant() { PlayerPrefsBool(Key).SetValue(true); }
};

}  // namespace flumeway
