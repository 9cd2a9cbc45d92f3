/*
 * Declares the profile asset's field list, which names no field.
 */
#include "game/race/flow/PlayerProfile.h"

#include "engine/core/Log.h"

namespace flumeway {

FIELDS(PlayerProfile)

std::string PlayerProfile::CharacterCardId() const {
    NOT_BUILT_YET();
    return {};
}

}  // namespace flumeway
