/*
 * Keeps an object inside a rectangle of the camera's picture, no closer than a set distance and,
 * if asked, above the rider.
 */
#include "game/ui/indicators/StaysInPicture.h"

#include "engine/interface/RectTransform.h"
#include "engine/picture/Camera.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

FIELDS(StaysInPicture, lowest, highest, nearest, overRider)

void StaysInPicture::OnLateFrame() {
    // Starts from its home each frame, so that corrections don't add up.
    Owner().SetLocalPosition(home);
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const Vector3 eye = camera->Owner().Position(), towards = Owner().Position() - eye;
    const Vector3 seen = camera->WorldToViewport(eye + towards);
    if (seen.z <= 0) return;  // behind the camera
    const float away = Max(towards.Length(), nearest);
    // Moved to its final distance first, since the lower edge is measured there.
    Owner().SetPosition(eye + towards.Normalized() * away);
    float floor = lowest.y;
    if (const Ref<CharController> rider = overRider > 0 ? PlayerController::Rider() : nullptr) {
        const Vector3 top = rider->CharVisualContainer->Position() + Vector3::Up() * overRider;
        const Vector3 lowerEdge = RectTransform::Of(Owner())->WorldCorners()[0];
        // If the rider's top is at 0.5 and the edge lies 0.1 below the object's point, the floor
        // is 0.6.
        floor = Max(floor, camera->WorldToViewport(top).y + seen.y - camera->WorldToViewport(lowerEdge).y);
    }
    // The upper limit wins over the rider, which keeps the range in order.
    const Vector2 shown{Clamp(seen.x, lowest.x, highest.x), Clamp(seen.y, Min(floor, highest.y), highest.y)};
    Owner().SetPosition(eye + camera->ViewportRay(shown).direction * away);
}

}  // namespace flumeway
