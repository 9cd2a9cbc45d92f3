#include "game/features/powerups/rider/SharkPassenger.h"

#include "engine/async/Tween.h"
#include "engine/picture/Animator.h"
#include "engine/picture/Renderer.h"
#include "game/meta/shop/transports/Transports.h"
#include "game/race/riders/HumanoidController.h"
#include "game/ui/indicators/LeaderCrownView.h"

namespace flumeway {

using namespace engine;

SceneObject& SharkPassenger::CopyOf(const SceneObject& figure, SceneObject* parent) {
    SceneObject& passenger = SceneObject::CreateInactive("Passenger", parent);  // so nothing wakes in the copy
    SceneObject& copy = Copy(figure, &passenger);
    copy.SetLocalPlace({}, {});
    copy.SetActive(true);
    for (const Ref<Component>& part : copy.FindAllBelow<Component>(true)) {
        if (dynamic_cast<TransportModel*>(part.Get()) || dynamic_cast<LeaderCrownView*>(part.Get()))
            part->Owner().SetActive(false);
        if (!dynamic_cast<Animator*>(part.Get()) && !dynamic_cast<Renderer*>(part.Get())) Destroy(part);
    }
    return passenger;
}

SceneObject& SharkPassenger::CopyOfRing(const SceneObject& ring, const SceneObject& passenger) {
    SceneObject& copy = CopyOf(ring, passenger.FindBelow("Seat").Get());
    copy.Child(0)->SetActive(true);
    for (const Ref<Renderer>& part : copy.FindAllBelow<Renderer>(true)) part->SetEnabled(true);  // he may have flown
    return copy;
}

void SharkPassenger::HopOff(SceneObject& passenger, Ref<SceneObject> ring, const Pose& from, float share) {
    constexpr float Height = 1.25f, RingFrom = 0.08f, RingUntil = 0.5f, LeastRing = 0.5f;
    const float rise = 4 * Height * share * (1 - share);
    passenger.SetLocalPlace(Lerp(from.position, {}, share) + Vector3::Up() * rise,
                            Slerp(from.rotation, {}, SmoothStep(0, 1, share)));
    if (!ring) return;
    ring->SetActive(share > RingFrom);
    const float swollen = Eased(Ease::OutBack, Clamp01(InverseLerp(RingFrom, RingUntil, share)));
    ring->SetLocalScale(Vector3::One() * (LeastRing + (1 - LeastRing) * swollen));
}

void SharkPassenger::ShowAgain(Ref<SceneObject> figure) {
    if (!figure || figure->IsActive()) return;
    figure->SetActive(true);
    if (const Ref<HumanoidController> humanoid = figure->GetComponent<HumanoidController>()) humanoid->CatchUp();
}

void SharkPassenger::Surface(Animator& shark) {
    shark.Play("Exit");  // swimming leaves alone what the dive has moved
    shark.Advance(0);
    shark.Rebind();
}

}  // namespace flumeway
