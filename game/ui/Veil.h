// Takes a part of the interface from the eyes and the fingers, and gives it back, without switching it off.
#pragma once

#include "engine/interface/Canvas.h"

namespace flumeway {

inline void SetVeiled(engine::SceneObject& object, bool isVeiled) {
    engine::Ref<engine::CanvasGroup> group = object.GetComponent<engine::CanvasGroup>();
    if (!group) group = &object.AddComponent<engine::CanvasGroup>();
    group->alpha = isVeiled ? 0 : 1;
    group->interactable = group->blocksRaycasts = !isVeiled;
}

}  // namespace flumeway
