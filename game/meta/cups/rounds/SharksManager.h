// The fins that circle the showcase.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"

namespace flumeway {

// Swims from point to point, round and round, and faces the one that it is heading for.
class SharkFinMovement : public engine::Component {
    COMPONENT_TYPE(SharkFinMovement, engine::Component)

public:
    static constexpr float HIDE_DISTANCE = 2;     // metres
    static constexpr float HIDE_DURATION = 0.2f;  // seconds

    int startingPoint = 0;   // it begins at the one after this
    float moveDuration = 2;  // seconds from one point to the next
    std::vector<engine::Ref<engine::SceneObject>> targetTransforms;

    void Show();
    void Hide();  // it sinks

protected:
    void OnFrame() override;

private:
    void MoveOn();
    engine::Tween MoveTo(engine::Vector3 place, float seconds);

    size_t currentTargetIndex = 0;
    engine::TweenHandle _moveHandle;
};

class SharksManager : public engine::Component {
    COMPONENT_TYPE(SharksManager, engine::Component)

public:
    std::vector<engine::Ref<SharkFinMovement>> sharks;

    void ShowAllSharks();
    void HideAllSharks();
};

}  // namespace flumeway
