#include "game/presentation/camera/UnderwaterView.h"

#include "engine/picture/Camera.h"

namespace flumeway {

using namespace engine;

FIELDS(UnderwaterView, surface, swimmers, scenery, deep, middle, light, sight)

// Water is as bright as the light that falls into it.
static Color Lit(Color color, Vector3 sun) {
    const auto part = [](float light) { return Sqrt(Clamp(light, 0.0f, 1.0f)); };
    return {color.r * part(sun.x), color.g * part(sun.y), color.b * part(sun.z), color.a};
}

// Where the scenery's garden leaves the wall free, seen from its middle: behind whom the camera watches as he turns round.
static Quaternion ClearBehind(const SceneObject& camera, Vector3 middle) {
    constexpr float GARDEN = 16.7f, CAMERA_GOES_ON = -9;  // metres from the middle; degrees
    const Vector3 from = camera.Position() - middle, ahead = camera.Forward();
    const Vector2 eye = from.XZ(), sight = ahead.XZ().Normalized();
    const float nearest = -Dot(eye, sight);
    const Vector2 wall = eye + sight * (nearest + Sqrt(Max(0.0f, GARDEN * GARDEN + nearest * nearest - Dot(eye, eye))));
    return Quaternion::LookRotation({wall.x, 0, wall.y}) * Quaternion::Euler(0, CAMERA_GOES_ON, 0);
}

void UnderwaterView::OnLateFrame() {
    const Ref<Camera> camera = Camera::Main();
    const bool below = camera && surface && camera->Owner().Position().y < surface->Position().y;
    if (below == isBelow) return;
    if (!below) return Leave();
    isBelow = true;
    if (swimmers) swimmers->SetEnabled(true);
    if (scenery) {
        scenery->SetRotation(ClearBehind(camera->Owner(), scenery->Position()));
        scenery->SetActive(true);
    }
    EnvironmentSettings& place = Environment::Current();
    above = place;
    place.fog = true;
    water = place.fogColor = place.skyLow = Lit(deep, above.sun);
    place.fogStart = 2;
    place.fogEnd = sight;
    place.fogMaximum = 1;
    place.skyMiddle = Lit(middle, above.sun);
    place.skyTop = Lit(light, above.sun);
}

void UnderwaterView::Leave() {
    if (!std::exchange(isBelow, false)) return;
    if (Environment::Current().fogColor == water) Environment::Apply(above);  // else the place has changed meanwhile
    if (swimmers) swimmers->SetEnabled(false);
    if (scenery) scenery->SetActive(false);
}

}  // namespace flumeway
