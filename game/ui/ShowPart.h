// Shows or hides a part of a view, given as its object or as any component on it. A part that is none is passed over,
// since most are optional.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

inline void ShowPart(const engine::Ref<engine::SceneObject>& part, bool isShown) {
    if (part) part->SetActive(isShown);
}
template <class T>
void ShowPart(const engine::Ref<T>& part, bool isShown) {
    if (part) part->Owner().SetActive(isShown);
}

}  // namespace flumeway
