#include "game/ui/hud/PlayerEmojiController.h"

#include "engine/picture/Camera.h"
#include "game/debug/RaceGameplayUiDebugVisibility.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"

namespace flumeway {

using namespace engine;

FIELDS(PlayerEmojiController, _emojiSpriteRenderer, _killEmoji, _perfectStartEmoji, _perfectLandingEmoji,
       _characterController, _playerController)

void PlayerEmojiController::OnStart() {
    Owner().SetActive(false);
    if (const Ref<Camera> camera = Camera::Main()) _mainCameraTransform = &camera->Owner();
    EventBus::OnPlayerKill.Add(this, &PlayerEmojiController::HandlePlayerKill);
    if (_characterController)
        _characterController->StartBoostSucceed.Add(this, &PlayerEmojiController::HandleStartBoostSucceed);
    if (_playerController) _playerController->OnPerfectLanding.Add(this, &PlayerEmojiController::HandlePerfectLanding);
}

void PlayerEmojiController::OnLateFrame() {
    if (const Ref<Camera> camera = _mainCameraTransform ? nullptr : Camera::Main())
        _mainCameraTransform = &camera->Owner();  // at the boot another camera, or none, was the main one
    if (_mainCameraTransform) Owner().SetRotation(Quaternion::LookRotation(_mainCameraTransform->Forward()));
}

void PlayerEmojiController::ShowEmoji(Ref<Sprite> sprite) {
    constexpr float SHOW_DURATION = 1, FADE_IN_DURATION = 0.1f, FADE_OUT_DURATION = 0.1f;
    constexpr float SCALE_IN_DURATION = 0.15f, SCALE_OUT_DURATION = 0.1f;
    constexpr float MAX_SCALE = 2.5f, SHOWED_SCALE = 1.75f, FADE_IN_ALPHA = 1, FADE_OUT_ALPHA = 0;
    if (RaceGameplayUiDebugVisibility::IsHidingActive() || std::exchange(_isEmojiActive, true)) return;
    const auto scale = [this](float size) { Owner().SetLocalScale(Vector3::One() * size); };
    const auto fade = [this](float alpha) { _emojiSpriteRenderer->color = Color::White().WithAlpha(alpha); };
    _emojiSpriteRenderer->sprite = sprite;
    Owner().SetActive(true);
    _animationMotions.Kill();
    scale(0);
    fade(0);
    _animationMotions.Track(Sequence()
                                .Append(Tween(0.0f, MAX_SCALE, SCALE_IN_DURATION, scale).Ease(Ease::OutBack))
                                .Join(Tween(0.0f, FADE_IN_ALPHA, FADE_IN_DURATION, fade))
                                .Append(Tween(MAX_SCALE, SHOWED_SCALE, SCALE_IN_DURATION, scale).Ease(Ease::InOutQuad))
                                .Interval(SHOW_DURATION)
                                .Append(Tween(SHOWED_SCALE, 0.0f, SCALE_OUT_DURATION, scale).Ease(Ease::InBack))
                                .Join(Tween(FADE_IN_ALPHA, FADE_OUT_ALPHA, FADE_OUT_DURATION, fade))
                                .OnComplete([this] { End(); })
                                .Link(*this)
                                .Start());
}

void PlayerEmojiController::End() {
    _isEmojiActive = false;
    Owner().SetActive(false);
}

void PlayerEmojiController::ApplyDebugRaceHidden(bool hidden) {
    if (!hidden) return;
    _animationMotions.Kill();
    End();
}

}  // namespace flumeway
