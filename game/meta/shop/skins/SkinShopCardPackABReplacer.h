// Swaps two sets of objects when its screen starts. Which variant of the screen carries it decides.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class SkinShopCardPackABReplacer : public engine::Component {
    COMPONENT_TYPE(SkinShopCardPackABReplacer, engine::Component)

protected:
    void OnStart() override;

private:
    std::vector<engine::Ref<engine::SceneObject>> objectsToHide, objectsToShow;
};

}  // namespace flumeway
