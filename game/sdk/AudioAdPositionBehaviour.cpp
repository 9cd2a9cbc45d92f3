/*
 * Destroys the whole owning object on creation where audible advertisements are switched off, not
 * just this component.
 */
#include "game/sdk/AudioAdPositionBehaviour.h"

#include "engine/scene/SceneObject.h"
#include "game/sdk/core/TolvexSettings.h"

namespace flumeway {

FIELDS(AudioAdPositionBehaviour)

void AudioAdPositionBehaviour::OnCreate() {
    if (!TolvexSettings::Get().AudioAds().IsEnabled) engine::Destroy(&Owner());
}

}  // namespace flumeway
