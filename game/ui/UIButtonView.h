// How buttons and toggles feel: they shrink under the finger, spring back past their size, and a real click is heard
// and felt. A locked one with a lock shakes it. Whether a click counts is the button's own business.
#pragma once

#include "engine/async/Tween.h"
#include "engine/data/DataAsset.h"
#include "engine/interface/EventSystem.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"

namespace engine {
class RectTransform;
}

namespace flumeway {

// Shared by a family of buttons.
class UIButtonViewSettings : public engine::DataAsset {
    OBJECT_TYPE(UIButtonViewSettings, engine::DataAsset)

public:
    engine::Vector4 RaycastPadding;  // left, bottom, right, top; positive makes the target smaller
    float ScaleDuration = 0.15f;     // seconds for each step
    float ShrinkScale = 0.9f, ReleaseScale = 1.1f;
    engine::Ease ScaleEase = engine::Ease::InOutSine;
    HapticEvent Haptic = HapticEvent::ButtonUI;
    SFXAudioType SFX = SFXAudioType::buttonClick;
};

class UIButtonView : public engine::Component,
                     public engine::PointerDownHandler,
                     public engine::PointerUpHandler,
                     public engine::PointerEnterHandler,
                     public engine::PointerExitHandler {
    COMPONENT_TYPE(UIButtonView, engine::Component)

public:
    engine::Ref<UIButtonViewSettings> Settings;
    engine::Ref<engine::RectTransform> Lock;  // shown while the button is locked; may be none
    engine::Event<> OnLockedClick;

    void OnPointerDown(engine::PointerEvent& event) override;
    void OnPointerUp(engine::PointerEvent& event) override;
    void OnPointerEnter(engine::PointerEvent&) override { isPointerEnter = true; }
    void OnPointerExit(engine::PointerEvent&) override { isPointerEnter = false; }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDisable() override;

private:
    bool IsValidTarget() const;
    void StopAnimation();
    void SpringBack();
    void ShakeLock();
    engine::Tween ScaleTo(float factor) const;

    engine::Vector3 originalScale = engine::Vector3::One(), lockedStateOriginalPosition;
    engine::TweenHandle _scaleMotion, _lockHandle;
    bool isPointerDown = false, isPointerEnter = false;
};

}  // namespace flumeway
