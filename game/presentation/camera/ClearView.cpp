#include "game/presentation/camera/ClearView.h"

#include "engine/core/Time.h"
#include "engine/picture/Camera.h"
#include "engine/scene/SmoothMotion.h"
#include "game/presentation/camera/WatchedRider.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/CharRigidController.h"
#include "game/race/rivals/BotCharController.h"
#include "game/race/rivals/BotController.h"
#include "game/race/rivals/BotManager.h"

namespace flumeway {

using namespace engine;

void ClearView::FindRivals() {
    for (const Ref<BotController>& bot : BotManager::Instance()->Bots) {
        CharController& racer = *bot->characterController;
        rivals.push_back({&racer, racer.CharVisualContainer->GetComponent<SmoothMotion>()});
    }
}

void ClearView::Keep(const Camera& camera, const WatchedRider& rider) {
    constexpr float Slow = 0.15f, Quick = 0.02f, Start = 0.4f;  // seconds: at first softly, then at once
    if (!SmoothMotion::IsShown()) return;
    if (rivals.empty()) FindRivals();
    seconds += Time::Delta();
    const SceneObject& eye = camera.Owner();
    const float width = Tan(camera.fieldOfView * 0.5f * DegreesToRadians) * camera.Aspect();
    const float depth = eye.ToLocal(rider.Body().Position()).z;
    const float share = 1 - Exp(-Time::Delta() / Lerp(Slow, Quick, seconds / Start));
    for (Rival& rival : rivals)
        if (rival.racer && rival.figure && !rival.racer->IsOnTube()) GiveWay(rival, eye, width, depth, share);
}

// `width`: of half the picture, a metre before the eye. `depth`:
// where the rider is. `share`: of the way, in this frame.
void ClearView::GiveWay(Rival& rival, const SceneObject& eye, float width, float depth, float share) {
    constexpr float Size = 1.6f, Behind = 4, Beyond = 2.5f;  // metres: round a rival, the camera, the rider
    const Vector3 seen = eye.ToLocal(rival.racer->GetCurrentPosition());
    const float outside = Max(seen.z, 0.0f) * width + Size;
    const bool isNear = seen.z > -Behind && (rival.aside != 0 || Abs(seen.x) < outside);
    const float before = isNear ? 1 - SmoothStep(0, 1, (seen.z - depth) / Beyond) : 0;
    const float side = Sign(rival.aside != 0 ? rival.aside : seen.x);
    const float missing = Max(outside - side * seen.x, 0.0f) * before;
    rival.aside = Lerp(rival.aside, side * missing, share);
    if (Abs(rival.aside) < 0.01f) rival.aside = 0;
    rival.figure->aside = rival.racer->charRigidContainer->DirectionToLocal(eye.Right() * rival.aside);
    const Ref<SceneObject> splash = rival.racer->charRigidController->PoolWaterEffects;
    if (before > 0.5f && splash) splash->SetActive(false);
}

void ClearView::End() {
    for (const Rival& rival : rivals)
        if (rival.figure) rival.figure->aside = {};
    rivals.clear();
    seconds = 0;
}

}  // namespace flumeway
