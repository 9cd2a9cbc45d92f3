/*
 * Repaints materials from outside the world while a WorldLook is enabled, and puts their earlier
 * colours back when it is disabled. The look enabled last is held in one static reference, which
 * WorldBackdrop compares with its own late in the frame to know when to swap its copy. Colours
 * change only through Repaint, which notes the old value in coats first, as OnDisable works from
 * that list alone. Weather uses none of this and follows the main camera.
 */
#include "game/presentation/world/WorldLook.h"

#include "engine/core/Static.h"
#include "engine/picture/Camera.h"
#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/PoolController.h"

namespace flumeway {

using namespace engine;

FIELDS(WorldLook, slides, water, backdrop)
FIELDS(WorldBackdrop, otherwise)
FIELDS(Weather, ahead)

namespace {
Static<Ref<WorldLook>> currentLook;
}

Ref<WorldLook> WorldLook::Current() { return *currentLook; }

void WorldLook::OnEnable() {
    currentLook = this;
    const Ref<ColorManager> colors = ColorManager::Registered();
    if (!colors) return;
    // The test for an empty list also keeps the modulo from dividing by zero. With 2 paints and 5
    // materials the paints go 0, 1, 0, 1, 0.
    for (size_t i = 0; i < colors->newTubeMaterials.size() && !slides.empty(); ++i)
        Repaint(colors->newTubeMaterials[i], slides[i % slides.size()]);
    Repaint(colors->WaterMaterial, water);
}

void WorldLook::OnDisable() {
    // A look enabled later has already taken this place and must stay current when the older one
    // goes.
    if (*currentLook == Ref(this)) currentLook = nullptr;
    for (const Coat& coat : std::exchange(coats, {})) {
        if (!coat.target) continue;
        if (coat.before) coat.target->SetColor(coat.name, *coat.before);
        else coat.target->Properties().Remove(coat.name);
    }
}

void WorldLook::Repaint(const Ref<Material>& target, const Paint& paint) {
    if (!target || !paint) return;
    for (const PropertyBlock::Value& value : paint->Properties().Values()) {
        if (value.kind != PropertyBlock::Value::Kind::Color) continue;
        // Asked before SetColor: afterwards the value is there either way, and OnDisable could not
        // tell whether to restore or remove it.
        const bool isSet = target->Properties().Has(value.name);
        coats.push_back({target, value.name, isSet ? std::optional(target->GetColor(value.name)) : std::nullopt});
        target->SetColor(value.name, paint->GetColor(value.name));
    }
}

// A stage that opens shows its backdrop in the first picture.
void WorldBackdrop::OnEnable() {
    if (WorldLook::Current()) OnLateFrame();
}

// Between two worlds the last one's stays.
void WorldBackdrop::OnLateFrame() {
    const Ref<WorldLook> current = WorldLook::Current();
    // With nothing shown yet it goes on even without a world, so that otherwise gets its turn.
    if (shown && (!current || current == world)) return;
    world = current;
    Destroy(shown);
    const Ref<SceneObject> wanted = world && world->backdrop ? world->backdrop : otherwise;
    if (!wanted) return;
    shown = &Copy(*wanted, &Owner());
    shown->SetLayerOfTree(Owner().Layer());
}

void Weather::OnLateFrame() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera) return;
    const Vector3 eye = camera->Owner().Position();
    const Ref<GameManager> game = GameManager::Registered();
    const Ref<PoolController> pool = game ? game->poolController : nullptr;
    GetComponent<Renderer>()->forceOff = pool && eye.y < pool->WaterHeightAt(eye);
    Owner().SetPosition(eye + camera->Owner().Forward() * ahead);
}

}  // namespace flumeway
