// The mode's texts. The name of a key is the key of its translation.
#pragma once

#include "engine/data/Fields.h"
#include "game/foundation/texts/Translate.h"

namespace flumeway {

// The first entry is also what an empty initialiser gives, as for DisplayNameKey in
// SlingshotStatConfig, so putting another key in front changes that default.
enum class SlingshotLocalizationKey {
    SLINGSHOT_DISTANCE_X,
    SLINGSHOT_NEXT_LEVEL,
    SLINGSHOT_REACH_POOL,
    SLINGSHOT_MAX_LEVEL,
    LEVEL,
    SLINGSHOT_MULTIPLIER_X,
    NO_THANKS,
    SLINGSHOT_HEIGHT,
    SLINGSHOT_COINS_REWARDS,
    SLINGSHOT_SPEED,
    SLINGSHOT_UPGRADE_LIMIT_REACHED,
    CONTINUE
};
// A new key has to be added here as well, because EnumName supplies the text that Localize hands
// to Translate. Renaming a key cuts it off from its translation.
ENUM_NAMES(SlingshotLocalizationKey, SLINGSHOT_DISTANCE_X, SLINGSHOT_NEXT_LEVEL, SLINGSHOT_REACH_POOL,
           SLINGSHOT_MAX_LEVEL, LEVEL, SLINGSHOT_MULTIPLIER_X, NO_THANKS, SLINGSHOT_HEIGHT, SLINGSHOT_COINS_REWARDS,
           SLINGSHOT_SPEED, SLINGSHOT_UPGRADE_LIMIT_REACHED, CONTINUE)

struct SlingshotLocalization {
    static std::string Localize(SlingshotLocalizationKey key) { return Translate(engine::EnumName(key)); }

    template <class Value>
    static std::string LocalizeFormatted(SlingshotLocalizationKey key, const Value& value) {
        return Translate(engine::EnumName(key), value);
    }
};

}  // namespace flumeway
