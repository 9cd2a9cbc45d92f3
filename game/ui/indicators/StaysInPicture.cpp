#include "game/ui/indicators/StaysInPicture.h"

#include "engine/picture/Camera.h"

namespace flumeway {

using namespace engine;

FIELDS(StaysInPicture, lowest, highest)

void StaysInPicture::OnLateFrame() {
    Owner().SetLocalPosition(home);
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const Vector3 place = Owner().Position(), seen = camera->WorldToViewport(place);
    if (seen.z <= 0) return;  // behind the camera
    const Vector2 shown{Clamp(seen.x, lowest.x, highest.x), Clamp(seen.y, lowest.y, highest.y)};
    const Vector3 eye = camera->Owner().Position();
    Owner().SetPosition(eye + camera->ViewportRay(shown).direction * Distance(eye, place));
}

}  // namespace flumeway
