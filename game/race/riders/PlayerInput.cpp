#include "game/race/riders/PlayerInput.h"

#include "engine/input/Screen.h"
#include "engine/picture/Graphics.h"
#include "game/race/riders/GameInputManager.h"
#include "game/race/riders/PlayerInputSettings.h"

namespace flumeway {

using namespace engine;

FIELDS(PlayerInputSettings, minRadius, maxRadius, followRadius, circleTexture, visualise, characterTiltAnimationSpeed)
FIELDS(PlayerInput, inputSettings)

void PlayerInput::OnLateFrame() {
    const Ref<GameInputManager> input = GameInputManager::Registered();
    if (!inputSettings || !inputSettings->visualise || !input || !input->PointerHeld || !Graphics::HasDevice()) return;
    GetCurrentInput();  // moves the origin, also while nobody else asks
    const auto circle = [&](Vector2 centre, float inches, Color32 color) {
        constexpr uint16_t Indices[] = {0, 1, 2, 2, 1, 3};
        FlatVertex corners[4];
        for (int i = 0; i < 4; ++i) {
            const Vector2 uv{float(i % 2), float(i / 2)};
            const Vector2 place = centre + (uv * 2 - Vector2(1, 1)) * (inches * Screen::DotsPerInch());
            corners[i] = {{place.x, place.y, 0}, uv, color};
        }
        Graphics::DrawOverScreen({.vertices = corners, .indices = Indices, .texture = inputSettings->circleTexture});
    };
    circle(startInput, inputSettings->maxRadius, {0, 255, 0, 255});
    circle(startInput, inputSettings->minRadius, {0, 0, 0, 255});
    circle(input->PointerPosition, 0.1f, {255, 0, 0, 255});
}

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
