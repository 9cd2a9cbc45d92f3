/*
 * Declares the field list of the component that hands out profiles; it names no field.
 */
#include "game/race/flow/PlayerProfileGenerator.h"

#include "engine/core/Log.h"

#include "game/race/flow/PlayerProfile.h"

namespace flumeway {

FIELDS(PlayerProfileGenerator)

engine::Ref<PlayerProfile> PlayerProfileGenerator::PlayersProfile() const {
    NOT_BUILT_YET();
    return nullptr;
}

}  // namespace flumeway
