#include "game/features/powerups/rider/SharkPassenger.h"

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
