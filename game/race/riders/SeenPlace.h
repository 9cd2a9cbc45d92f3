// Where a rider is seen. It is put onto its place on the slide when it lands, or where a wall ends; what is seen of it
// gets there a little later, with a small hop. Only then does it splash and leave its trails on the water.
#pragma once

#include "engine/core/Maths.h"

#include <optional>

namespace engine {
class SceneObject;
}

namespace flumeway {

class CharController;

class SeenPlace {
public:
    void BeginOnSlide() { wasOnTube = true; }  // or who flew when his last race ended would land on the grid
    void Follow(const CharController& rider, engine::SceneObject& model);  // in every frame
    bool IsAside() const {
        return !wasOnTube || (settling && (settling->isFromBelow || settling->left.Length() > 0.4f));
    }

private:
    void SettlePlayer(const CharController& player, engine::Vector3 moved, bool hasLanded,
                      const engine::SceneObject& model);
    void SettleRival(const CharController& rival, engine::Vector3 moved, const engine::SceneObject& model);
    static void SplashAtOnce(const CharController& player);
    static bool IsBelowSlide(const CharController& rider, engine::Vector3 place);
    static void KeepFromWall(const CharController& player);
    void Settle(engine::Vector3 aside, const engine::SceneObject& model);
    void Move(const CharController& rider, engine::SceneObject& model);

    struct Settling {
        engine::Vector3 aside;  // in the world, from the rider's place to where it was seen
        engine::Vector3 left;   // of it, in the last frame
        engine::Vector3 modelPlace;
        double since = 0;
        bool isFromBelow = false;  // he vanishes in a splash and leaps out of the water, as a dolphin does
    };
    std::optional<Settling> settling;
    engine::Vector3 lastSeen;
    engine::Vector3 inView, settledFrom;  // the player's places, as the camera sees them
    bool wasOnTube = true;
    bool isLanding = false;  // on the slide, and not yet seen there
    double landed = -1;      // when
};

}  // namespace flumeway
