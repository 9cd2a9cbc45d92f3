#include "game/meta/cups/rounds/SharksManager.h"

#include "engine/core/Log.h"

namespace flumeway {

using namespace engine;

FIELDS(SharkFinMovement, startingPoint, moveDuration, targetTransforms)
FIELDS(SharksManager, sharks)

void SharkFinMovement::Show() {
    if (targetTransforms.empty()) return Log::Warning("No target transforms specified.");
    currentTargetIndex = size_t(Max(0, startingPoint + 1)) % targetTransforms.size();
    Owner().SetPosition(targetTransforms[currentTargetIndex]->Position());
    Owner().LookAt(targetTransforms[(currentTargetIndex + 1) % targetTransforms.size()]->Position());  // it rests first
    Owner().SetActive(true);
    MoveOn();
}

Tween SharkFinMovement::MoveTo(Vector3 place, float seconds) {
    _moveHandle.Cancel();
    return Tween(Owner().Position(), place, seconds, [this](Vector3 at) { Owner().SetPosition(at); }).Link(*this);
}

void SharkFinMovement::MoveOn() {
    const auto arrived = [this] {
        currentTargetIndex = (currentTargetIndex + 1) % targetTransforms.size();
        MoveOn();
    };
    _moveHandle = MoveTo(targetTransforms[currentTargetIndex]->Position(), moveDuration).OnComplete(arrived).Start();
}

void SharkFinMovement::Hide() {
    const Vector3 below = Owner().Position() - Vector3::Up() * HIDE_DISTANCE;
    _moveHandle = MoveTo(below, HIDE_DURATION).OnComplete([this] { Owner().SetActive(false); }).Start();
}

void SharkFinMovement::OnFrame() {
    constexpr float There = 0.0001f;  // square metres
    if (targetTransforms.empty()) return;
    const Vector3 target = targetTransforms[currentTargetIndex]->Position();
    if ((target - Owner().Position()).LengthSquared() > There) Owner().LookAt(target);
}

void SharksManager::ShowAllSharks() {
    for (const Ref<SharkFinMovement>& shark : sharks) shark->Show();
}
void SharksManager::HideAllSharks() {
    for (const Ref<SharkFinMovement>& shark : sharks) shark->Hide();
}

}  // namespace flumeway
