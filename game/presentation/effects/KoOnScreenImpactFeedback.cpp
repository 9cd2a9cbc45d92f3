/*
 * Gives the player the feel of a knock-out against the lens: haptics with a camera shake, and a
 * crack placed on the glass, faded out and removed. Initialize must come first, because fading
 * uses the motion group it stores. The camera is looked up at each call, so a missing one costs
 * the shake or the crack but nothing else. The last method turns the current shake into the
 * camera's own space for whatever has to stay in place on the glass.
 */
#include "game/presentation/effects/KoOnScreenImpactFeedback.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Sprite.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/camera/CameraController.h"

namespace flumeway {

using namespace engine;

FIELDS(ScreenCrack, _screenCrackImage)

void KoOnScreenImpactFeedback::Initialize(MotionGroup& motionGroup, std::function<void(std::string)> logDebug,
                                          Glass itsGlass, KoImpactShake launch, KoImpactShake lensHit) {
    // Only the address is stored, so the group has to outlive this object's use of it.
    _motionGroup = &motionGroup;
    _logDebug = std::move(logDebug);
    glass = itsGlass;
    const Ref<Image> image = glass.crack ? glass.crack->_screenCrackImage : nullptr;
    if (Graphics::HasDevice() && image && image->GetSprite() && image->GetSprite()->texture)
        image->GetSprite()->texture->OnDevice();  // 4 MB: behind the loading view, not when the glass breaks
    launchShake = launch;
    lensHitShake = lensHit;
}

void KoOnScreenImpactFeedback::PlayImpact(HapticEvent event, const KoImpactShake& shake) const {
    const Ref<CameraController> rig = CameraController::Registered();
    // The vibration does not depend on the camera; only the shake is left out when there is none.
    HapticManager::Apply(event);
    if (_logDebug)
        _logDebug(Format("PlayKoImpactFeedback — {0} duration={1}, strength={2}, vibrato={3}, cameraFound={4}.",
                         EnumName(event), shake.duration, shake.strength, shake.vibrato, bool(rig)));
    if (rig) rig->ShakeCameraOnImpact(shake.duration, shake.strength, shake.vibrato);
}
void KoOnScreenImpactFeedback::PlayLaunchFeedback() const { PlayImpact(HapticEvent::SpecialKoLaunch, launchShake); }
void KoOnScreenImpactFeedback::PlayLensHitFeedback() const { PlayImpact(HapticEvent::SpecialKoLensHit, lensHitShake); }

Ref<ScreenCrack> KoOnScreenImpactFeedback::TrySpawnScreenCrack(const SceneObject& lensVisual) const {
    const Ref<CameraController> rig = CameraController::Registered();
    if (!glass.crack || !glass.rect || !rig || !rig->camera) return nullptr;
    const Vector3 screen = rig->camera->WorldToScreen(lensVisual.Position());
    // A depth of zero or less lies behind the camera, where the projected point means nothing. The
    // test comes before the copy, so no unplaced crack is left over.
    if (screen.z <= 0) return nullptr;
    const Ref<ScreenCrack> crack = Copy(glass.crack->Owner(), &glass.rect->Owner()).GetComponent<ScreenCrack>();
    Vector2 local;
    RectTransform* const place = RectTransform::Of(crack->Owner());
    // If the point can't be converted, the crack stays where the template puts it.
    if (place && glass.rect->ScreenToLocal(screen.XY(), local)) place->SetAnchoredPosition(local);
    // The crack is only to be seen; as a raycast target it would catch touches meant for what lies
    // beneath.
    if (crack->_screenCrackImage) crack->_screenCrackImage->SetRaycastTarget(false);
    return crack;
}

void KoOnScreenImpactFeedback::FadeOutScreenCrack(Ref<ScreenCrack> crack, float seconds,
                                                  std::function<bool()> isCurrent) const {
    if (!crack) return;
    const Ref<Image> image = crack->_screenCrackImage;
    // With no time or no image there is nothing to fade, and the crack goes at once without asking
    // isCurrent.
    if (seconds <= 0 || !image) return DestroyScreenCrack(crack);
    // The fade starts from the present alpha and speeds up: from 1, half the time brings it only
    // to 0.75. Tracking it in the group lets the owner kill it with the rest of the show.
    _motionGroup->Track(Tween(image->GetColor().a, 0, seconds, [=](float alpha) { image->SetAlpha(alpha); })
                            .Ease(Ease::InQuad)
                            .Link(crack)
                            .OnComplete([=] {
                                // This is asked when the fade ends, not when it begins. A show
                                // broken off in between leaves the crack to whoever clears up
                                // after it.
                                if (isCurrent()) DestroyScreenCrack(crack);
                            })
                            .Start());
}

void KoOnScreenImpactFeedback::DestroyScreenCrack(Ref<ScreenCrack> crack) {
    // The whole object goes, not just the component on it.
    if (crack) Destroy(&crack->Owner());
}

Vector3 KoOnScreenImpactFeedback::GetLensShakeCompensationLocalOffset(const SceneObject& camera) {
    const Ref<CameraController> rig = CameraController::Registered();
    const Vector3 shake = rig ? rig->impactShakeOffset() : Vector3();
    if (NearlyEqual(shake, {})) return {};
    const Ref<SceneObject> parent = camera.Parent();
    // The shake is given in the space of the camera's parent, so it goes to the world first and
    // from there into the camera. With an unturned parent and a camera turned half round about the
    // vertical, a shake of 0.1 to the right becomes -0.1.
    return camera.DirectionToLocal(parent ? parent->DirectionToWorld(shake) : shake);
}

}  // namespace flumeway
