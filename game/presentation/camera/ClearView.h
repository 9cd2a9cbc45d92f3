// The last flight and the dive belong to whom the camera watches: a few rivals fly at his sides, looking at the camera,
// each in a pose of its own, the others far behind him and small. Under water nobody swims between him and the camera.
// Only the pictures of rivals give way; their bodies stay where they are. Nor does their spray hide him.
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
    void Keep(const engine::Camera& camera, const WatchedRider& rider, bool isInAir);  // in every frame
    void End();

private:
    // Beside whom the camera watches.
    struct Seat {
        float aside;   // part of half the picture's width, to the right
        float above;   // metres
        float behind;  // further away than he is
    };
    static const std::array<Seat, 4> Company;

    struct Rival {
        engine::Ref<CharController> racer;
        engine::Ref<engine::SmoothMotion> figure;
        const Seat* seat = nullptr;  // none: one of the others
        engine::Vector3 moved;       // metres to the picture's right, up, and away from the camera
        float seconds = 0;           // since he gives way, or has a seat
        bool isInAir = false;        // when last seen
        bool hasLostTrails = false;  // they would hang where nobody is seen
    };
    // How the camera sees whom it watches.
    struct View {
        const engine::SceneObject& eye;
        float width;   // of half the picture, a metre before the eye
        float depth;   // metres to him
        float height;  // his, in the world
        bool isInAir;
    };
    void FindRivals();
    void Invite(Rival& rival, engine::Vector3 seen, const View& view);
    static engine::Vector3 WayOut(const Rival& rival, engine::Vector3 seen, const View& view);
    static engine::Vector3 WayAside(const Rival& rival, engine::Vector3 seen, const View& view);
    static engine::Quaternion TurnToCamera(const Rival& rival, const View& view);
    void GiveWay(Rival& rival, const View& view);

    std::vector<Rival> rivals;
};

}  // namespace flumeway
