// Motions that several screens and effects share: turns added to what is there, ways along points, and setters
// that tolerate a destroyed target.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/SceneObject.h"

namespace flumeway {

struct BlendableMotion {
    using Target = engine::Ref<engine::SceneObject>;

    // By `offset` degrees from the angles at the call.
    static engine::TweenHandle LocalRotateBy(Target target, engine::Vector3 offset, float duration,
                                             engine::Ease ease = engine::Ease::Linear, int loops = 1,
                                             engine::LoopType loopType = engine::LoopType::Restart, float delay = 0,
                                             bool ignoreTimeScale = false);
    static engine::TweenHandle RotateBy(Target target, engine::Vector3 offset, float duration,
                                        engine::Ease ease = engine::Ease::Linear, int loops = 1,
                                        engine::LoopType loopType = engine::LoopType::Restart, float delay = 0,
                                        bool ignoreTimeScale = false);
};

enum class EPathType { Linear = 0, CatmullRom = 1 };
ENUM_NAMES(EPathType, Linear, CatmullRom)

struct PathMotion {
    using Path = std::vector<engine::Vector3>;

    static engine::TweenHandle Create(engine::Ref<engine::SceneObject> target, engine::Vector3 startPosition, Path path,
                                      float duration, EPathType pathType = EPathType::CatmullRom,
                                      engine::Ease ease = engine::Ease::Linear, float delay = 0,
                                      std::function<void()> onComplete = nullptr);
    // From the start position through all points; each stretch takes the same share of `progress`.
    static engine::Vector3 Evaluate(engine::Vector3 startPosition, const Path& path, EPathType pathType,
                                    float progress);
    static engine::Vector3 CatmullRom(engine::Vector3 p0, engine::Vector3 p1, engine::Vector3 p2, engine::Vector3 p3,
                                      float t);
};

struct SafeMotionBind {
    using Target = engine::Ref<engine::SceneObject>;
    static void LOCAL_SCALE(engine::Vector3 value, const Target& target);
    static void POSITION_X(float value, const Target& target);
    static void POSITION_Y(float value, const Target& target);
};

}  // namespace flumeway
