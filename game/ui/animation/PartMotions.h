// Motions of the interface's parts between two given states.
// They end with their part; the caller eases and starts them.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Graphic.h"

namespace flumeway {

struct PartMotions {
    using Part = engine::Ref<engine::SceneObject>;

    static engine::Tween Scale(Part part, float from, float to, float seconds);
    static engine::Tween Scale(Part part, engine::Vector3 from, engine::Vector3 to, float seconds);
    static engine::Tween Move(engine::Ref<engine::RectTransform> part, engine::Vector2 from, engine::Vector2 to,
                              float seconds);
    static engine::Tween MoveY(Part part, float by, float seconds);  // from where it is now
    static engine::Tween Fade(engine::Ref<engine::CanvasGroup> group, float from, float to, float seconds);
    static engine::Tween Fade(engine::Ref<engine::Graphic> graphic, float from, float to, float seconds);
};

}  // namespace flumeway
