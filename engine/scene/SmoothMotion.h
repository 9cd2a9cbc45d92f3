// Shows evenly, at every frame rate, what moves in physics steps: from the animations of a frame until it is drawn, the
// object stands between its places after the last two steps. All other code finds it where the last step left it.
#pragma once

#include "engine/scene/Component.h"

namespace engine {

class SmoothMotion final : public Component {
    COMPONENT_TYPE(SmoothMotion, Component)

public:
    // In one step, in the parent's space: what goes or turns further was put there.
    static constexpr float LongestWay = 5, WidestTurn = 90;  // metres, degrees

    // It is drawn so far from its place, and turned by so much, in the parent's space.
    Vector3 aside;
    Quaternion lean;

    // For the loop. Nothing is shown between steps until somebody draws.
    static void SetShown(bool value);
    static bool IsShown();
    static void EndStep();
    static void Show();
    static void Restore();
    static float ShownPart();  // of the way that the last step made; 1 while nobody draws

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Remember();
    void PutBack();
    Pose before, latest;  // after the last two steps, in the parent's space
    Pose shown;
    bool isShown = false, hadMoved = false;  // who waits for it to move must not see this
};

}  // namespace engine
