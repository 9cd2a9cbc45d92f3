/*
 * Lists the prefab configuration and the behaviour profiles as the asset's fields.
 */
#include "game/race/flow/bots/BotsConfiguration.h"

#include "game/race/flow/bots/SmartBotBehaviorProfile.h"

namespace flumeway {

FIELDS(BotsConfiguration, _botPrefabConfig, Profiles)

}  // namespace flumeway
