#include "game/presentation/quality/UrpCameraSetup.h"

#include "engine/core/Static.h"
#include "engine/picture/Graphics.h"
#include "game/presentation/quality/RenderPipelineSwitch.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

struct State {
    std::vector<Camera*> SortedCameras;
    std::vector<bool> IsScreenBaseCamera;  // beside them
    Ref<Camera> _effectCamera, _stackOwner;
    bool _isSubscribed = false;
};
Static<State> state;

void Detach() {
    if (state->_stackOwner) std::erase(state->_stackOwner->stack, state->_effectCamera);
}

void AboutToRender() {
    if (!state->_effectCamera) return;
    std::vector<Camera*>& cameras = state->SortedCameras;
    cameras = Camera::Enabled();
    if (cameras.empty()) return;
    std::ranges::sort(cameras, [](const Camera* a, const Camera* b) {
        return UrpCameraStackRules::UrpCameraOrder(a->depth, b->depth) < 0;
    });
    state->IsScreenBaseCamera.clear();
    for (const Camera* const camera : cameras)
        state->IsScreenBaseCamera.push_back(!camera->target && camera->kind == CameraKind::Base);
    const int last = UrpCameraStackRules::LastScreenBaseCamera(state->IsScreenBaseCamera);
    const Ref<Camera> owner = last == UrpCameraStackRules::NoCamera ? nullptr : cameras[size_t(last)];
    if (owner == state->_stackOwner) return;
    Detach();
    if (owner && std::ranges::find(owner->stack, state->_effectCamera) == owner->stack.end())
        owner->stack.push_back(state->_effectCamera);
    state->_stackOwner = owner;
}

}  // namespace

int UrpCameraStackRules::LastScreenBaseCamera(const std::vector<bool>& isScreenBaseCamera) {
    const auto last = std::find(isScreenBaseCamera.rbegin(), isScreenBaseCamera.rend(), true);
    return int(isScreenBaseCamera.rend() - last) - 1;
}

void UrpCameraSetup::Register(Ref<Camera> effectCamera) {
    if (!effectCamera || (!RenderPipelineSwitch::IsUrpActive() && !RenderPipelineSwitch::Choice().UseUrp)) return;
    Detach();
    state->_effectCamera = effectCamera;
    state->_stackOwner = nullptr;
    effectCamera->kind = CameraKind::Overlay;
    if (!std::exchange(state->_isSubscribed, true)) Graphics::AboutToRender().Add(&AboutToRender);
}

Ref<Camera> UrpCameraSetup::StackOwner() { return state->_stackOwner; }

}  // namespace flumeway
