// Holds a part of a screen back for some seconds after the screen has opened, where remote configuration says so for
// its id.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"

namespace engine {
class CanvasGroup;
}

namespace flumeway {

struct DelayedUiElementsConfig;

class DelayedUiElement : public engine::Component {
    COMPONENT_TYPE(DelayedUiElement, engine::Component)

public:
    std::string _id;
    engine::Ref<engine::SceneObject> _container;  // what is held back; never the object that this stands on
    engine::Ref<engine::CanvasGroup> _canvasGroup;
    bool _isAnimated = false;  // fades in
    float _animationDuration = 0.3f;
    engine::Ease _animationEase = engine::Ease::Linear;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    static DelayedUiElementsConfig& Config();
    engine::Routine ShowLater(float delay);
    engine::TweenHandle _fadeHandle;
    engine::RoutineHandle waiting;
};

}  // namespace flumeway
