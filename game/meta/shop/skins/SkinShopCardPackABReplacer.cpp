/*
 * Hides one list of objects and then shows the other, so an object in both lists ends up shown.
 */
#include "game/meta/shop/skins/SkinShopCardPackABReplacer.h"

namespace flumeway {

using namespace engine;

FIELDS(SkinShopCardPackABReplacer, objectsToHide, objectsToShow)

void SkinShopCardPackABReplacer::OnStart() {
    for (const Ref<SceneObject>& object : objectsToHide) object->SetActive(false);
    for (const Ref<SceneObject>& object : objectsToShow) object->SetActive(true);
}

}  // namespace flumeway
