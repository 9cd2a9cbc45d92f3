// The bubble that drifts over the main menu and gives gems for a video. After that it stays away for some levels.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Label.h"
#include "game/foundation/SingletonMB.h"
#include "game/foundation/data/PlayerPrefsVar.h"

namespace flumeway {

class FloatingRewardBubble : public engine::Component {
    COMPONENT_TYPE(FloatingRewardBubble, engine::Component)
public:
    engine::Event<> Popped;  // the reward was earned

    bool IsShowing() const { return Owner().IsActive(); }
    void Show(int value);
    void Hide();
    void TriggerRV();
    void Pop();
    void Move(engine::Vector2 towards);

protected:
    void OnFrame() override;

private:
    engine::Vector2 Reach() const;  // from the middle of its bounds

    engine::Ref<engine::Label> valueText;
    engine::Ref<engine::RectTransform> bounds;  // its parent
    float radius = 98;
    float speed = 70;  // units a second
    float minMovingDuration = 2, maxMovingDuration = 4;

    engine::TweenHandle appearing;
    engine::Vector2 direction, lastDirection;
    double turnsAt = 0;  // game time
};

class RewardBubbleController : public SingletonMB<RewardBubbleController> {
    COMPONENT_TYPE(RewardBubbleController, SingletonMB<RewardBubbleController>)
public:
    void Initialize(int firstTimeAppearLevel, int appearLevelInterval);
    void TryShow();  // as it is configured, at the player's level
    void TryShow(int level);
    bool CanShow(int level);
    static int GetValue();  // gems
    void Hide() { floatingRewardBubble->Hide(); }

protected:
    void OnCreate() override;

private:
    void OnBubblePopped();

    engine::Ref<FloatingRewardBubble> floatingRewardBubble;
    engine::Ref<engine::SceneObject> confettiParticle;  // may be none
    PlayerPrefsBool IsActive{"RewardBubbleIsActive"};
    PlayerPrefsInt LastAppearLevel{"RewardBubbleLastAppearLevel"};  // of the last claim
    int FirstTimeAppearLevel = 0;
    int AppearLevelInterval = 0;
};

}  // namespace flumeway
