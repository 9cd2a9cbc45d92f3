// A face that pops up above the player's rider for a knock-out, a perfect landing or a start boost. One at a time:
// what happens meanwhile gets none.
#pragma once

#include "engine/picture/Sprite.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

class CharController;
class PlayerController;

class PlayerEmojiController : public engine::Component {
    COMPONENT_TYPE(PlayerEmojiController, engine::Component)

public:
    engine::Ref<engine::SpriteRenderer> _emojiSpriteRenderer;
    engine::Ref<engine::Sprite> _killEmoji;
    engine::Ref<engine::Sprite> _perfectStartEmoji;
    engine::Ref<engine::Sprite> _perfectLandingEmoji;
    engine::Ref<CharController> _characterController;  // may be missing, as the next
    engine::Ref<PlayerController> _playerController;

    void ApplyDebugRaceHidden(bool hidden);

protected:
    void OnStart() override;
    void OnLateFrame() override;

private:
    void HandlePlayerKill(int, engine::Ref<CharController>) { ShowEmoji(_killEmoji); }
    void HandlePerfectLanding() { ShowEmoji(_perfectLandingEmoji); }
    void HandleStartBoostSucceed() { ShowEmoji(_perfectStartEmoji); }
    void ShowEmoji(engine::Ref<engine::Sprite> sprite);
    void End();

    engine::Ref<engine::SceneObject> _mainCameraTransform;
    bool _isEmojiActive = false;
    MotionGroup _animationMotions;
};

}  // namespace flumeway
