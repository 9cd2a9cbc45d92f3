// One slot of the upgrade page: a power-up with its level, or a padlock, in one of three frames.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/features/powerups/PowerUpType.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

class PowerUpUIV2Widget : public engine::Component {
    COMPONENT_TYPE(PowerUpUIV2Widget, engine::Component)

public:
    static constexpr float BUMP_SCALE = 0.1f;
    enum class SelectionState { None = 0, Selected = 1, SelectedFinal = 2 };

    engine::Ref<engine::Button> button;
    engine::Ref<engine::SceneObject> root;  // that bumps
    engine::Ref<engine::Image> iconImage;
    engine::Ref<engine::Label> nameText;
    engine::Ref<engine::Label> levelText;
    engine::Ref<engine::SceneObject> fillBarObject;
    engine::Ref<engine::Image> fillBarFillImage;
    engine::Ref<engine::SceneObject> lockObject;
    engine::Ref<engine::Sprite> lockedIconSprite;
    engine::Ref<engine::SceneObject> baseFrameObject;
    engine::Ref<engine::SceneObject> selectionFrameObject;
    engine::Ref<engine::SceneObject> selectionFinalFrameObject;

    // It shows the stored level, and keeps that look until it is told of another.
    void Initialize(PowerUpType type, engine::Ref<engine::Sprite> icon,
                    std::function<void(PowerUpUIV2Widget&)> onClicked);
    PowerUpType PowerUp() const { return type; }
    void SetLockState();
    void UnlockPowerUp();
    void RefreshLevelTextAndFillbar(bool animate);
    void SetSelectionState(SelectionState state, bool animated);
    void Blink();  // three times, then the final frame stays
    void Wiggle();

protected:
    void OnCreate() override;

private:
    void SetLocked(bool isLocked);
    void Bump(float seconds);

    PowerUpType type{};
    engine::Ref<engine::Sprite> iconSprite;
    std::function<void(PowerUpUIV2Widget&)> clicked;
    engine::TweenHandle bump;
    engine::TweenHandle wiggle;
    MotionGroup levelMotions;
};

}  // namespace flumeway
