// An object's size, the same on all axes, as a tween that ends with the object. The caller eases and starts it.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/SceneObject.h"

namespace flumeway {

inline void SetScale(engine::SceneObject& object, float scale) { object.SetLocalScale({scale, scale, scale}); }

// From the scale that it has now.
inline engine::Tween ScaleTo(engine::SceneObject& object, float scale, float seconds) {
    const auto set = [&object](engine::Vector3 value) { object.SetLocalScale(value); };
    return engine::Tween(object.LocalScale(), {scale, scale, scale}, seconds, set).Link(object);
}

// Out of nothing; it is gone at once, also during a delay.
inline engine::Tween ScaleIn(engine::SceneObject& object, float seconds) {
    SetScale(object, 0);
    return ScaleTo(object, 1, seconds);
}

}  // namespace flumeway
