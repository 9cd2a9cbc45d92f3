// Shows a racer that the player knocked out, thrown against the lens.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

class CharController;

class KoOnScreenPresenter : public engine::Component {
    COMPONENT_TYPE(KoOnScreenPresenter, engine::Component)

public:
    bool IsTrackingSpecialKo(engine::Ref<CharController> racer) const;
};

}  // namespace flumeway
