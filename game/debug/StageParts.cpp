#include "game/debug/StageParts.h"

#include "engine/core/Static.h"
#include "engine/data/Assets.h"
#include "engine/picture/Animator.h"
#include "engine/picture/Camera.h"
#include "engine/scene/Ownership.h"
#include "engine/scene/Scene.h"
#include "game/presentation/effects/FxObjectPool.h"

namespace flumeway {

using namespace engine;

static AnimatorController& EveryClip() {
    static Static<Ref<AnimatorController>> known;
    if (*known) return **known;
    auto* const controller = &UntilRestart(*new AnimatorController);
    *known = controller;
    const Ref<ClipSet> clips = Assets::Get<ClipSet>("models/rider_clips");
    controller->clips = {clips};
    AnimatorLayer& layer = controller->layers.emplace_back();
    for (const auto& clip : clips->clips) {
        AnimatorState& state = layer.states.emplace_back();
        state.name = state.clip = clip->Name();
    }
    return *controller;
}

SceneObject& PutRider(SceneObject& parent, const std::string& name, const std::string& ring, const std::string& pose) {
    SceneObject& rider = Copy(*Assets::Template("models/rider_" + name), &parent);
    Animator& animator = rider.AddComponent<Animator>();
    animator.SetController(&EveryClip());
    animator.Play(pose);
    Copy(*Assets::Template("models/ring_" + ring), rider.FindBelow("Seat").Get()).SetLocalPlace({}, {});
    return rider;
}

Camera& PutCamera(SceneObject& parent, float fieldOfView) {
    SceneObject& object = SceneObject::Create("Camera", &parent);
    object.SetTag("MainCamera");
    Camera& camera = object.AddComponent<Camera>();
    camera.fieldOfView = fieldOfView;
    camera.farPlane = 16000;
    return camera;
}

void HideAllBut(const SceneObject& stage) {
    for (const Scene* const scene : Scenes::All()) {
        const std::vector<SceneObject*> roots(scene->Roots().begin(), scene->Roots().end());
        for (SceneObject* const root : roots)
            if (root != &stage && root != FxObjectPool::PoolContainer().Get()) root->SetActive(false);
    }
}

}  // namespace flumeway
