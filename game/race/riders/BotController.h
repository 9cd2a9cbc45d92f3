// The race flow's handle on one bot.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/scene/Component.h"

namespace flumeway {

class BotController : public engine::Component {
    COMPONENT_TYPE(BotController, engine::Component)

public:
    engine::Ref<engine::DataAsset> BehaviorProfile;  // none for plain bots

    template <class T>
    engine::Ref<T> GetBehaviorProfile() const { return dynamic_cast<T*>(BehaviorProfile.Get()); }
};

}  // namespace flumeway
