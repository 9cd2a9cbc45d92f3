// Whoever rides a shark is a copy of the rider's figure that only looks: the figure itself is hidden meanwhile.
#pragma once

#include "engine/scene/SceneObject.h"

namespace engine {
class Animator;
}

namespace flumeway {

struct SharkPassenger {
    static constexpr std::string_view RiderAnchorName = "CharAnchor";  // in the shark's model

    static engine::SceneObject& CopyOf(const engine::SceneObject& figure,
                                       engine::SceneObject* parent);  // inactive; without ring and glider
    static engine::SceneObject& CopyOfRing(const engine::SceneObject& ring,
                                           const engine::SceneObject& passenger);  // round him; inactive
    static void Seat(engine::SceneObject& passenger, const engine::SceneObject& anchor) {
        passenger.SetPlace(anchor.Position(), anchor.Rotation());
    }
    // When the shark leaves, it dives on below him: he hops off its back, his ring swells round him on the way, and he
    // comes down in it. `from`: where he sat; `share`: of the hop.
    static void HopOff(engine::SceneObject& passenger, engine::Ref<engine::SceneObject> ring, const engine::Pose& from,
                       float share);
    static void ShowAgain(
        engine::Ref<engine::SceneObject> figure);  // with what carries it now; nothing for none, or one that shows
    static void Surface(engine::Animator& shark);  // undoes the dive with which a ride ends
};

}  // namespace flumeway
