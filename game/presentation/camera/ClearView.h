// Nobody flies or swims between the camera and whom it watches: the pictures of rivals who would, give way to the
// sides. Their bodies stay where they are. Nor does their spray hide him.
#pragma once

#include "engine/core/Maths.h"
#include "engine/core/Object.h"

namespace engine {
class Camera;
class SceneObject;
class SmoothMotion;
}  // namespace engine

namespace flumeway {

class CharController;
struct WatchedRider;

class ClearView {
public:
    void Keep(const engine::Camera& camera, const WatchedRider& rider);  // in every frame
    void End();

private:
    struct Rival {
        engine::Ref<CharController> racer;
        engine::Ref<engine::SmoothMotion> figure;
        float aside = 0;  // metres, to the picture's right
    };
    void FindRivals();
    static void GiveWay(Rival& rival, const engine::SceneObject& eye, float width, float depth, float share);

    std::vector<Rival> rivals;
    float seconds = 0;  // that it has kept the view
};

}  // namespace flumeway
