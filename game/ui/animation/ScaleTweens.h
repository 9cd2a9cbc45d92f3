// An object's size as a tween that ends with the object. The caller eases and starts it.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/SceneObject.h"

namespace flumeway {

inline void SetScale(engine::SceneObject& object, float scale) { object.SetLocalScale({scale, scale, scale}); }

// From the scale that it has when the tween, or its step of a sequence, starts.
inline engine::Tween ScaleTo(engine::SceneObject& object, engine::Vector3 scale, float seconds) {
    return engine::Tween::To([&object] { return object.LocalScale(); }, scale, seconds,
                             [&object](engine::Vector3 now) { object.SetLocalScale(now); })
        .Link(object);
}
inline engine::Tween ScaleTo(engine::SceneObject& object, float scale, float seconds) {
    return ScaleTo(object, engine::Vector3::One() * scale, seconds);
}

// Out of nothing; it is gone at once, also during a delay.
inline engine::Tween ScaleIn(engine::SceneObject& object, float seconds) {
    SetScale(object, 0);
    return ScaleTo(object, 1, seconds);
}

}  // namespace flumeway
