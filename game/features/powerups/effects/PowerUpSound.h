// Sounds whenever its object is shown: for effects that have no place among the game's own sounds.
#pragma once

#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

namespace flumeway {

class PowerUpSound : public engine::Component {
    COMPONENT_TYPE(PowerUpSound, engine::Component)

public:
    engine::Ref<engine::AudioClip> clip;

protected:
    void OnEnable() override;
};

}  // namespace flumeway
