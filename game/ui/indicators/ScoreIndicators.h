// A score over a target in the world, and the gauge of knock-outs in a row.
#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Animator;
class Image;
class Label;
}  // namespace engine

namespace flumeway {

// Readable from far: its size grows with the square root of its distance to the camera.
class TargetModeScoreIndicator : public engine::Component {
    COMPONENT_TYPE(TargetModeScoreIndicator, engine::Component)

public:
    engine::Ref<engine::Label> label;
    const std::string& Text() const;
    void SetText(std::string value);
    void Show();
    void Hide();

protected:
    void OnLateFrame() override;

private:
    engine::Ref<engine::SceneObject> mainCameraTransform;  // kept once it was found
};

class KillStreakPanel : public engine::Component {
    COMPONENT_TYPE(KillStreakPanel, engine::Component)

public:
    engine::Ref<engine::Animator> anim;  // with the flag "Frenzy"
    engine::Ref<engine::Image> _fillImage;
    void UpdateFillAmount(float share);
    void ActivateSharkMode() { UpdateFillAmount(1); }
    void Reset();
};

}  // namespace flumeway
