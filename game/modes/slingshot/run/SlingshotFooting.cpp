/*
 * Waits for the landed phase and moves the rider's body up or down onto the nearest visible land.
 * Every active mesh is tested for a land shader and for its distance, and the height of its seen
 * surface is compared with that of the body.
 */
#include "game/modes/slingshot/run/SlingshotFooting.h"

#include "engine/picture/Environment.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/modes/slingshot/run/SeenSurface.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotFooting)

namespace {

// The suffix also takes in the shader names that SlingshotSightline gives to its openings, so
// islands that open before the camera still count as land.
bool IsLand(const Renderer& renderer) {
    const Ref<Material> material = renderer.GetMaterial();
    return material && (material->Shader() == "toy" || material->Shader().ends_with("flown_through"));
}

// Under the sea there is none, nor where only the shallows' foam lies on it.
std::optional<float> GroundNear(Vector3 place) {
    constexpr float Reach = 3, Shallows = 0.5f;  // metres; what grows is higher
    std::optional<float> nearest;
    for (Renderer* const any : Renderer::Active()) {
        const auto* const renderer = dynamic_cast<MeshRenderer*>(any);
        // Meshes below a CharController are left out, or a rider could be set on a figure. The
        // test of the bounds comes before the costlier search of the surface.
        if (!renderer || !renderer->mesh || !IsLand(*renderer) || renderer->Owner().FindAbove<CharController>() ||
            renderer->WorldBounds().DistanceSquared(place) > Reach * Reach)
            continue;
        const std::optional<float> height = SeenSurface(*renderer).HeightNear(place, Reach);
        // Of several heights the one with the least vertical step wins: for a body at 10, ground
        // at 9.2 beats ground at 11.
        if (height && *height > Environment::Current().seaLevel + Shallows &&
            (!nearest || Abs(*height - place.y) < Abs(*nearest - place.y)))
            nearest = height;
    }
    return nearest;
}

}  // namespace

void SlingshotFooting::OnEnable() {
    Listen(SlingshotModeManager::Instance()->OnPhaseChanged, &SlingshotFooting::OnPhaseChanged);
}

void SlingshotFooting::OnPhaseChanged(SlingshotPhase phase) {
    const CharController& rider = *PlayerController::Rider();
    if (phase != SlingshotPhase::Landed || rider.enteredPool()) return;
    SceneObject& body = *rider.charRigidContainer;
    const Vector3 place = body.Position();
    if (const std::optional<float> ground = GroundNear(place)) body.SetPosition({place.x, *ground, place.z});
}

}  // namespace flumeway
