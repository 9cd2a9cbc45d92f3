// Which bots there are, and how they may behave.
#pragma once

#include "engine/data/DataAsset.h"
#include "game/foundation/AbTestPrefabLoader.h"

namespace flumeway {

class SmartBotBehaviorProfile;

class BotsConfiguration : public engine::DataAsset {
    OBJECT_TYPE(BotsConfiguration, engine::DataAsset)

public:
    AbTestPrefabConfig _botPrefabConfig;
    std::vector<engine::Ref<SmartBotBehaviorProfile>> Profiles;  // passive, neutral, competitive, aggressive

    engine::Ref<engine::SceneObject> GetPrefab(int group) const { return _botPrefabConfig.GetPrefab(group); }
};

}  // namespace flumeway
