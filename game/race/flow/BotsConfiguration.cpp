/*
 * Names three fields for the FIELDS macro and holds no logic.
 */
#include "game/race/flow/BotsConfiguration.h"

#include "game/race/flow/SmartBotBehaviorProfile.h"

namespace flumeway {

FIELDS(BotsConfiguration, _botPrefabConfig, Looks, Profiles)

}  // namespace flumeway
