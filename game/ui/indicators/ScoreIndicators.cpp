/*
 * Keeps a score label readable at a distance by setting its scale in each late frame, and drives
 * the knock-out gauge with its animator flag.
 */
#include "game/ui/indicators/ScoreIndicators.h"

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/picture/Animator.h"
#include "game/foundation/interface/SceneDecorations.h"

namespace flumeway {

using namespace engine;

FIELDS(TargetModeScoreIndicator, label)
FIELDS(KillStreakPanel, anim, _fillImage)

const std::string& TargetModeScoreIndicator::Text() const { return label->Text(); }
void TargetModeScoreIndicator::SetText(std::string value) { label->SetText(std::move(value)); }
void TargetModeScoreIndicator::Show() {
    Owner().SetActive(true);
    SetEnabled(true);
}
void TargetModeScoreIndicator::Hide() {
    Owner().SetActive(false);
    SetEnabled(false);
}

void TargetModeScoreIndicator::OnLateFrame() {
    if (!mainCameraTransform) mainCameraTransform = CameraUtils::TryGetMainCameraTransform();
    if (!mainCameraTransform) return;
    SceneObject& own = Owner();
    // At a distance of 25 the size is 5, at 100 it is 10.
    const float size = Sqrt(Distance(mainCameraTransform->Position(), own.Position()));
    // Whatever scales it from above is taken out.
    const Quaternion rotation = own.Rotation();
    // With its own rotation and scale neutral, the world matrix holds only what the parents add:
    // under a parent scaled by 2, a size of 5 becomes a local scale of 2.5.
    own.SetRotation({});
    own.SetLocalScale(Vector3::One());
    own.SetLocalScale(own.World().AffineInverse().Direction(Vector3::One() * size));
    own.SetRotation(rotation);
}

void KillStreakPanel::UpdateFillAmount(float share) {
    _fillImage->SetFillAmount(share);
    anim->SetBool("Frenzy", true);
}
void KillStreakPanel::Reset() {
    UpdateFillAmount(0);
    // Must follow UpdateFillAmount, which raises the flag for any share, even 0.
    anim->SetBool("Frenzy", false);
}

}  // namespace flumeway
