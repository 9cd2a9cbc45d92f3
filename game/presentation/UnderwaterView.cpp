/*
 * Compares the main camera's height with the surface each late frame and acts only on a crossing.
 * Going below saves the environment, then sets fog and sky colours and enables the swimmers;
 * coming up puts the saved one back.
 */
#include "game/presentation/UnderwaterView.h"

#include "engine/picture/Camera.h"

namespace flumeway {

using namespace engine;

FIELDS(UnderwaterView, surface, swimmers, deep, middle, light, sight)

void UnderwaterView::OnLateFrame() {
    const Ref<Camera> camera = Camera::Main();
    const bool below = camera && surface && camera->Owner().Position().y < surface->Position().y;
    if (below == isBelow) return;
    if (!below) return Leave();
    isBelow = true;
    if (swimmers) swimmers->SetEnabled(true);
    EnvironmentSettings& place = Environment::Current();
    // Must come before the first change, as Leave() restores from it.
    above = place;
    place.fog = true;
    place.fogColor = place.skyLow = deep;
    place.fogStart = 2;
    place.fogEnd = sight;
    place.fogMaximum = 1;
    place.skyMiddle = middle;
    place.skyTop = light;
}

void UnderwaterView::Leave() {
    if (!std::exchange(isBelow, false)) return;
    Environment::Apply(above);
    if (swimmers) swimmers->SetEnabled(false);
}

}  // namespace flumeway
