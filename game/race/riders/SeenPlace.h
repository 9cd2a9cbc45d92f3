// Where a rider is seen. It is put onto its place on the slide when it lands, or where a wall ends; what is seen of it
// gets there a little later, with a small hop. A splash tells where it has landed.
#pragma once

#include "engine/core/Maths.h"

namespace engine {
class SceneObject;
}

namespace flumeway {

class CharController;

class SeenPlace {
public:
    void Follow(const CharController& rider, engine::SceneObject& model);  // in every frame

private:
    engine::Vector3 WayPutAside(const CharController& rider);  // since the last frame, back to where it was seen
    void Settle(engine::Vector3 aside, float kept, const engine::SceneObject& model);
    void Move(const CharController& rider, engine::SceneObject& model);

    struct Settling {
        engine::Vector3 aside;  // in the world, from the rider's place to where it was seen
        engine::Vector3 left;   // of it, in the last frame
        engine::Vector3 modelPlace;
        double since = 0;
    };
    std::optional<Settling> settling;
    engine::Vector3 lastSeen;
    bool wasOnTube = true;
    double landed = -1, leapt = -1;  // when
};

}  // namespace flumeway
