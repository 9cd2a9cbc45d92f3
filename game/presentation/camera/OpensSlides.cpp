/*
 * Makes slides between the camera and a flying rider see-through close to the lens. OnLateFrame
 * notes where the lens is, and OnPhysicsStep probes from the rider and around that place. Each
 * slide it finds has its materials swapped for thinned copies, and gets the whole ones back when
 * it has not been found for a while. The opened list holds what is needed to restore them, and
 * OnDisable restores all.
 */
#include "game/presentation/camera/OpensSlides.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/picture/Renderer.h"
#include "engine/scene/Ownership.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/riders/CharController.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(OpensSlides)

namespace {

// The same, but for the pixels right before the camera.
Material& Thinned(const Ref<Material>& whole) {
    static Static<std::map<Ref<Material>::Key, Ref<Material>>> known;
    Ref<Material>& thinned = (*known)[whole.GetKey()];
    // One copy for each whole material, shared by all the parts that use it.
    if (!thinned) {
        thinned = &UntilRestart(Copy(*whole));
        thinned->SetShader(whole->Shader() + "_nearby");
    }
    thinned->Properties() = whole->Properties();  // each world paints its slides anew
    return *thinned;
}

LayerMask Slides() {
    static const LayerMask slides = LayerMask::Of({"tube", "tubeOuter"});
    return slides;
}

bool CanThin(const Ref<Material>& material) {
    // A thinned copy has another shader name, such as "slide_nearby", and is therefore not thinned
    // again.
    return material && (material->Shader() == "slide" || material->Shader() == "water");
}

}  // namespace

void OpensSlides::OnPhysicsStep() {
    constexpr float Passed = 0.5f;  // seconds until the camera is through
    const WatchedRider& rider = GetComponent<CameraController>()->Watched();
    // Counted before the probes, which set the clock of a slide they find back to zero. It thus
    // tells the time since a slide was last in the way.
    for (Slide& slide : opened) slide.seconds += Time::Delta();
    if (rider.HasBody() && !rider.characterController->IsOnTube()) {
        constexpr float Above = 7, Beside = 1.5f;  // metres; the camera flies lower
        const Vector3 body = rider.Body().Position();
        const auto openTowards = [&](Vector3 way, float metres) {
            constexpr float Leaving = 0.1f;  // metres: the slide that he just leaps off is below the camera
            RaceHit hit;
            if (RacePhysics::Raycast(body, way, hit, metres, Slides(), TriggerRule::Ignore) && hit.distance > Leaving)
                OpenSlideOf(*hit.collider);
        };
        openTowards(Vector3::Up(), Above);
        // Cast from the body to the lens, to find a slide that hides him.
        openTowards(lens - body, Distance(body, lens));
        // Catches slides beside the lens, which neither ray needs to meet.
        RacePhysics::OverlapSphere(lens, Beside, Slides(), TriggerRule::Ignore, touched);
        for (const Ref<Collider>& collider : touched) OpenSlideOf(*collider);
    }
    // Who has landed looks down onto the water: all that was open would show what lies below it.
    const bool isThrough = !opened.empty() && rider.HasBody() && rider.characterController->IsOnTube() &&
                           SeesFromLens(rider.Body().Position());
    // A slide is closed when its tube is gone, when it was not found for half a second, or at once
    // with all the others when the landed rider is in plain sight.
    std::erase_if(opened, [&](const Slide& slide) {
        if (slide.tube && slide.seconds < Passed && !isThrough) return false;
        Close(slide);
        return true;
    });
}

bool OpensSlides::SeesFromLens(Vector3 body) const {
    RaceHit hit;
    return !RacePhysics::Raycast(lens, body - lens, hit, Distance(lens, body), Slides(), TriggerRule::Ignore);
}

void OpensSlides::OnLateFrame() { lens = GetComponent<CameraController>()->camera->Owner().Position(); }

void OpensSlides::OnDisable() {
    // The list is emptied first, so nothing remains open in it when the component is enabled
    // again.
    for (const Slide& slide : std::exchange(opened, {})) Close(slide);
}

void OpensSlides::OpenSlideOf(const Collider& part) {
    const Ref<TubeSceneController> tube = part.Owner().FindAbove<TubeSceneController>();
    if (!tube || tube->ShouldUseClosedTubeMesh()) return;  // a clear roof: he flies into that slide
    // A slide that is open already only has its clock restarted. Its stored materials stay the
    // whole ones.
    const auto known = std::ranges::find(opened, tube, &Slide::tube);
    if (known == opened.end()) opened.push_back(Open(*tube));
    else known->seconds = 0;
}

OpensSlides::Slide OpensSlides::Open(TubeSceneController& tube) {
    Slide slide{&tube};
    for (const Ref<MeshRenderer>& renderer : tube.Owner().FindAllBelow<MeshRenderer>()) {
        // A part is thinned only if all of its materials can be. Empty ones need their own test,
        // since all_of is true for them.
        if (renderer->materials.empty() || !std::ranges::all_of(renderer->materials, CanThin)) continue;
        // Has to be stored before the next two lines change both, as Close puts back just this.
        slide.parts.push_back({renderer, renderer->materials, renderer->isGround});
        for (Ref<Material>& material : renderer->materials) material = &Thinned(material);
        renderer->isGround = false;  // one sees through it
    }
    return slide;
}

void OpensSlides::Close(const Slide& slide) {
    for (const Part& part : slide.parts) {
        // The renderer may have gone with its slide in the meantime.
        if (!part.renderer) continue;
        part.renderer->materials = part.whole;
        part.renderer->isGround = part.isGround;
    }
}

}  // namespace flumeway
