// The burst at the player's feet: water where he comes down on water, dust on land.
#pragma once

#include "engine/scene/SceneObject.h"

namespace flumeway {

inline void RestartGroundHit(const engine::Ref<engine::SceneObject>& effect, bool isWet) {
    if (!effect) return;
    effect->SetActive(false);
    effect->FindBelow("Water")->SetActive(isWet);
    effect->FindBelow("Dust")->SetActive(!isWet);
    effect->SetActive(true);
}

}  // namespace flumeway
