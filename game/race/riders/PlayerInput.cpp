#include "game/race/riders/PlayerInput.h"

#include "engine/input/Screen.h"
#include "game/race/riders/GameInputManager.h"
#include "game/race/riders/PlayerInputSettings.h"

namespace flumeway {

using namespace engine;

FIELDS(PlayerInputSettings, minRadius, maxRadius, followRadius, circleTexture, visualise, characterTiltAnimationSpeed)
FIELDS(PlayerInput, inputSettings)

Vector3 PlayerInput::GetCurrentInput() {
    const Ref<GameInputManager> input = GameInputManager::Registered();
    if (!isInputEnabled || !input || !inputSettings) return {};
    Vector2 direction;
    if (input->PointerDown) startInput = input->PointerPosition;
    if (input->PointerHeld) {
        const float dotsPerInch = Screen::DotsPerInch();
        const Vector2 drag = (input->PointerPosition - startInput) / dotsPerInch, unit = drag.Normalized();
        direction = unit * InverseLerp(inputSettings->minRadius, inputSettings->maxRadius, drag.Length());
        if (drag.Length() > inputSettings->followRadius)
            startInput = input->PointerPosition - unit * (inputSettings->followRadius * dotsPerInch);
    }
    const auto held = [](Key key, Key arrow) {
        return float(GameInputManager::GetKey(key) || GameInputManager::GetKey(arrow));
    };
    direction.x += held(Key::D, Key::RightArrow) - held(Key::A, Key::LeftArrow);
    direction.y += held(Key::W, Key::UpArrow) - held(Key::S, Key::DownArrow);
    const Vector3 result{direction.x, 0, direction.y};
    return result.LengthSquared() > 1 ? result.Normalized() : result;
}

}  // namespace flumeway
