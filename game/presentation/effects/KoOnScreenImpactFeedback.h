// What a knock-out on the lens does to the player: a vibration, a shake, and a crack in the glass.
#pragma once

#include "engine/scene/Component.h"
#include "game/foundation/motion/MotionGroup.h"

#include <functional>

namespace engine {
class Camera;
class Canvas;
class Image;
class RectTransform;
}  // namespace engine

namespace flumeway {

enum class HapticEvent;

class ScreenCrack : public engine::Component {
    COMPONENT_TYPE(ScreenCrack, engine::Component)

public:
    engine::Ref<engine::Image> _screenCrackImage;
    engine::Ref<engine::Image> ScreenCrackImage() const { return _screenCrackImage; }
};

struct KoImpactShake {
    float duration = 0, strength = 0;  // seconds, metres
    int vibrato = 0;                   // swings in a second
};

class KoOnScreenImpactFeedback {
public:
    struct Glass {
        engine::Ref<ScreenCrack> crack;           // a template; none: the glass holds
        engine::Ref<engine::RectTransform> rect;  // that the cracks are put on
    };
    void Initialize(MotionGroup& motionGroup, std::function<void(std::string)> logDebug, Glass glass,
                    KoImpactShake launchShake, KoImpactShake lensHitShake);

    void PlayLaunchFeedback() const;
    void PlayLensHitFeedback() const;
    engine::Ref<ScreenCrack> TrySpawnScreenCrack(const engine::SceneObject& lensVisual) const;
    // Gone after these seconds, unless the show has been broken off by then.
    void FadeOutScreenCrack(engine::Ref<ScreenCrack> crack, float seconds, std::function<bool()> isCurrent) const;
    static void DestroyScreenCrack(engine::Ref<ScreenCrack> crack);
    // The camera's shake, seen from the camera: what stands still on the glass moves against it.
    static engine::Vector3 GetLensShakeCompensationLocalOffset(const engine::SceneObject& camera);

private:
    void PlayImpact(HapticEvent event, const KoImpactShake& shake) const;

    MotionGroup* _motionGroup = nullptr;
    std::function<void(std::string)> _logDebug;
    Glass glass;
    KoImpactShake launchShake, lensHitShake;
};

}  // namespace flumeway
