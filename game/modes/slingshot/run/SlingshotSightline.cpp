/*
 * Clears the view of a rider who has landed. When enabled, it gives each island an opening near
 * the camera; on landing, it gathers the scenery, tests each thing against lines of sight from the
 * rider's head, and swaps the materials of those in the way for one that fades out. The old
 * materials wait in a list until the idle phase or disabling puts them back.
 */
#include "game/modes/slingshot/run/SlingshotSightline.h"

#include "engine/picture/Camera.h"
#include "engine/picture/Model.h"
#include "engine/scene/Scene.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/modes/slingshot/run/SeenSurface.h"
#include "game/presentation/camera/CameraController.h"
#include "game/presentation/camera/ThinsNearby.h"
#include "game/presentation/world/EnvironmentController.h"
#include "game/presentation/world/Surroundings.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

FIELDS(SlingshotSightline)

namespace {

// Of a figure that moves only the bounds are known.
bool IsCrossed(const Bounds& figure, Vector3 from, Vector3 to) {
    // Takes the point of the line nearest to the figure's centre and asks whether the bounds
    // contain it. With the centre 4 along a line of 10 that point lies at 0.4 of the way; the
    // clamp keeps it between the two ends.
    const Vector3 way = to - from;
    return figure.Contains(from + way * Clamp01(Dot(figure.center - from, way) / way.LengthSquared()));
}

// Also where it is close beside the camera, and where both ends are inside it: then it is over the rider's head.
bool BlocksSight(const SceneObject& thing, const SceneObject& camera, Vector3 rider) {
    constexpr float Overhead = 60, Aside = 2;  // metres; clouds and balloons are higher
    const Vector3 eye = camera.Position(), aside = camera.Right() * Aside;
    for (const Ref<MeshRenderer>& renderer : thing.FindAllBelow<MeshRenderer>()) {
        // Leaves out, before a surface is built for it, a mesh whose bounds are farther from the
        // rider than the camera is.
        if (!renderer->mesh || renderer->WorldBounds().DistanceSquared(rider) > (eye - rider).LengthSquared()) continue;
        const SeenSurface surface(*renderer);
        for (const Vector3 end : {eye, eye - aside, eye + aside, rider + Vector3::Up() * Overhead})
            if (surface.Hides(rider, end)) return true;
    }
    return std::ranges::any_of(thing.FindAllBelow<SkinnedMeshRenderer>(), [&](const Ref<SkinnedMeshRenderer>& figure) {
        return IsCrossed(figure->WorldBounds(), rider, eye);
    });
}

}  // namespace

void SlingshotSightline::OnEnable() {
    constexpr float IslandReach = 250;  // metres from the camera
    Listen(SlingshotModeManager::Instance()->OnPhaseChanged, &SlingshotSightline::OnPhaseChanged);
    for (const Ref<EnvironmentController>& island : Scenes::FindComponents<EnvironmentController>()) {
        ThinsNearby& opening = island->Owner().AddComponent<ThinsNearby>();
        opening.nearby = IslandReach;
        opening.withoutFoam = 0;
        // The island that this component belongs to gets the shore shader, the others the land
        // one.
        opening.shader = Owner().IsBelow(island->Owner()) ? "shore_flown_through" : "land_flown_through";
        openings.emplace_back(&opening);
    }
}

void SlingshotSightline::OnDisable() {
    Restore();
    // The openings were added to other objects, so they don't go with this component and are
    // destroyed here.
    for (const Ref<ThinsNearby>& opening : std::exchange(openings, {})) Destroy(opening);
}

// The world's decor, and what stands or dances on the island and round the pool. The island itself is the first of its
// land.
std::vector<SceneObject*> SlingshotSightline::Scenery() const {
    std::vector<SceneObject*> scenery;
    for (const Ref<Surroundings>& decor : Scenes::FindComponents<Surroundings>())
        if (const Ref<SceneObject> things = decor->Things())
            for (SceneObject* const thing : things->Children()) scenery.push_back(thing);
    for (SceneObject* const land : Owner().Parent()->FindBelow("Land")->Children())
        for (SceneObject* const thing : land->Children())
            if (thing != land->Children().front()) scenery.push_back(thing);
    // Finds the podium first and then goes through its siblings, since stands and arches are
    // picked by name from the same parent.
    for (SceneObject* const thing : Owner().Parent()->FindBelow("Podium")->Parent()->Children())
        if (thing->Name() == "Podium" || thing->Name() == "Stand" || thing->Name() == "Arch") scenery.push_back(thing);
    for (SceneObject* const dancer : Owner().Parent()->FindBelow("Dancers")->Find("Near")->Children())
        scenery.push_back(dancer);
    return scenery;
}

void SlingshotSightline::OnPhaseChanged(SlingshotPhase phase) {
    constexpr float VanishSeconds = 0.2f;
    constexpr float HeadHeight = 1.5f;  // metres; clear of the foam on the water
    if (phase == SlingshotPhase::Idle) return Restore();
    // A second landing before the restore must not get through: it would store the vanishing
    // material as the one to put back.
    if (phase != SlingshotPhase::Landed || !vanished.empty()) return;
    const SceneObject& camera = CameraController::Instance()->MainCamera()->Owner();
    const Vector3 head = PlayerController::Rider()->CharVisualContainer->Position() + Vector3::Up() * HeadHeight;
    // All vanishing things share this one material, so a single tween of its value fades them
    // together.
    Material& vanishing = SharedMaterial("vanishing");
    for (const SceneObject* const thing : Scenery()) {
        if (!BlocksSight(*thing, camera, head)) continue;
        for (const Ref<Renderer>& renderer : thing->FindAllBelow<Renderer>()) {
            const Ref<Material> surface = renderer->GetMaterial();
            std::vector<Ref<Material>> left;  // clouds, and the foam round an island's foot, go at once
            if (surface && surface->Shader() != "cloud") left.emplace_back(&vanishing);
            // The exchange stores the old list and puts in the new one in one step. An empty new
            // list leaves the renderer with no material at all.
            vanished.push_back({renderer, std::exchange(renderer->materials, left)});
        }
    }
    motions.Track(Tween(1.0f, 0.0f, VanishSeconds, [&vanishing](float left) { vanishing.SetFloat("_Left", left); })
                      .Link(Owner())
                      .Start());
}

void SlingshotSightline::Restore() {
    // The fade is stopped before the materials go back. Renderers that have gone in the meantime
    // are passed over.
    motions.Kill();
    for (Vanished& one : std::exchange(vanished, {}))
        if (one.renderer) one.renderer->materials = std::move(one.materials);
}

}  // namespace flumeway
