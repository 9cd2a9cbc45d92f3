/*
 * A tween writes the wanted offset, and Apply and TakeBack bring it into the lens's local
 * position. They remember what they added, so the pose beneath the shake can be had back.
 */
#include "game/presentation/camera/ImpactShake.h"

#include "engine/scene/Component.h"

namespace flumeway {

using namespace engine;

void ImpactShake::Start(Component& owner, float duration, float strength, int vibrato) {
    // A shake without length or strength is ignored and leaves a running one alone.
    if (duration <= 0 || strength <= 0) return;
    _impactShakeHandle.Cancel();
    _impactShakeOffset = {};
    const auto clear = [this] { _impactShakeOffset = {}; };
    _impactShakeHandle = Tween::Shake({strength, strength, strength}, duration, float(Max(vibrato, 1)),
                                      [this](Vector3 offset) { _impactShakeOffset = offset; })
                             .Link(owner)
                             .OnComplete(clear)
                             .OnCancel(clear)
                             .Start();
}

void ImpactShake::Apply(SceneObject& lens) {
    // Both are tested, as a shake that has ended may still be part of the position.
    if (NearlyEqual(_impactShakeOffset, Vector3()) && NearlyEqual(_impactShakeOffsetApplied, Vector3())) return;
    // Replaces the old offset: from 0.2 to 0.5 the lens moves 0.3.
    lens.SetLocalPosition(lens.LocalPosition() - _impactShakeOffsetApplied + _impactShakeOffset);
    _impactShakeOffsetApplied = _impactShakeOffset;
}

void ImpactShake::TakeBack(SceneObject& lens) {
    if (NearlyEqual(_impactShakeOffsetApplied, Vector3())) return;
    lens.SetLocalPosition(lens.LocalPosition() - _impactShakeOffsetApplied);
    _impactShakeOffsetApplied = {};
}

}  // namespace flumeway
