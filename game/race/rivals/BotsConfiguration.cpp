#include "game/race/rivals/BotsConfiguration.h"

#include "game/race/rivals/SmartBotBehaviorProfile.h"

namespace flumeway {

FIELDS(BotsConfiguration, _botPrefabConfig, Profiles)

}  // namespace flumeway
