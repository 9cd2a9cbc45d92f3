/*
 * Keeps one effect camera in the stack of the last base camera that draws to the screen. Register
 * stores the camera and subscribes AboutToRender, which picks the owner anew before rendering and
 * moves the effect camera when the owner has changed. They share stackState, and Detach relies on
 * its two references still naming the old pair.
 */
#include "game/presentation/quality/UrpCameraSetup.h"

#include "engine/core/Static.h"
#include "engine/picture/Graphics.h"
#include "game/presentation/quality/RenderPipelineSwitch.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

struct StackState {
    std::vector<Camera*> SortedCameras;
    std::vector<bool> IsScreenBaseCamera;  // beside them
    Ref<Camera> _effectCamera, _stackOwner;
    bool _isSubscribed = false;
};
Static<StackState> stackState;

void Detach() {
    if (stackState->_stackOwner) std::erase(stackState->_stackOwner->stack, stackState->_effectCamera);
}

void AboutToRender() {
    if (!stackState->_effectCamera) return;
    std::vector<Camera*>& cameras = stackState->SortedCameras;
    cameras = Camera::Enabled();
    if (cameras.empty()) return;
    std::ranges::sort(cameras, [](const Camera* a, const Camera* b) {
        return UrpCameraStackRules::UrpCameraOrder(a->depth, b->depth) < 0;
    });
    // Filled after the sort, so that an index here means the same camera as in SortedCameras.
    stackState->IsScreenBaseCamera.clear();
    for (const Camera* const camera : cameras)
        stackState->IsScreenBaseCamera.push_back(!camera->target && camera->kind == CameraKind::Base);
    const int last = UrpCameraStackRules::LastScreenBaseCamera(stackState->IsScreenBaseCamera);
    const Ref<Camera> owner = last == UrpCameraStackRules::NoCamera ? nullptr : cameras[size_t(last)];
    if (owner == stackState->_stackOwner) return;
    Detach();
    if (owner && std::ranges::find(owner->stack, stackState->_effectCamera) == owner->stack.end())
        owner->stack.push_back(stackState->_effectCamera);
    stackState->_stackOwner = owner;
}

}  // namespace

int UrpCameraStackRules::LastScreenBaseCamera(const std::vector<bool>& isScreenBaseCamera) {
    // For {true, false, true, false} the reverse search stops at index 2: rend minus last is 3,
    // less 1 is 2. With no true it gives 0 - 1, which is NoCamera.
    const auto last = std::find(isScreenBaseCamera.rbegin(), isScreenBaseCamera.rend(), true);
    return int(isScreenBaseCamera.rend() - last) - 1;
}

void UrpCameraSetup::Register(Ref<Camera> effectCamera) {
    if (!effectCamera || (!RenderPipelineSwitch::IsUrpActive() && !RenderPipelineSwitch::Choice().UseUrp)) return;
    // Must come before the new camera is stored, or the former one would stay in its owner's
    // stack.
    Detach();
    stackState->_effectCamera = effectCamera;
    // With no owner noted, AboutToRender sees a change and adds the new camera.
    stackState->_stackOwner = nullptr;
    effectCamera->kind = CameraKind::Overlay;
    if (!std::exchange(stackState->_isSubscribed, true)) Graphics::AboutToRender().Add(&AboutToRender);
}

Ref<Camera> UrpCameraSetup::StackOwner() { return stackState->_stackOwner; }

}  // namespace flumeway
