// The messages that pop up during a race: one with a text and an amount that may grow while it is there, and one that
// escalates, with another text and one more icon each time. Their templates stand in content/ui/notifications; a layout
// makes them, keeps them for the next time and moves them in and out.
#pragma once

#include "engine/async/Tween.h"
#include "engine/scene/Component.h"
#include "game/ui/notifications/NotifInfo.h"

namespace engine {
class Image;
class Label;
class RectTransform;
}  // namespace engine

namespace flumeway {

class GameplayNotification : public engine::Component {
    COMPONENT_TYPE(GameplayNotification, engine::Component)

public:
    bool _isPersistent = false;                      // there is one of its kind, which is shown again
    NotificationType Type = NotificationType::None;  // that was shown last

    virtual void Show(const NotifInfo& info) { Type = info.Type; }
    virtual void Merge(int) {}  // adds to the amount, where there is one
};

class NotificationText : public GameplayNotification {
    COMPONENT_TYPE(NotificationText, GameplayNotification)

public:
    static constexpr std::string_view PLUS_PREFIX = "+";
    engine::Ref<engine::Label> _titleText;   // keeps its own text where a message brings none
    engine::Ref<engine::Label> _rewardText;  // these two may be missing
    engine::Ref<engine::Image> _icon;
    std::vector<engine::Ref<engine::Sprite>> _iconSprites;  // by the messages' icon numbers

    void Show(const NotifInfo& info) override;
    void Show(NotificationType type, const std::string& text, int amount, engine::Ref<engine::Sprite> sprite);
    void Merge(int delta) override { AddAmount(delta); }
    void AddAmount(int delta);

private:
    engine::Ref<engine::Sprite> GetIconSprite(int id) const;
    int _amount = 0;
};

class NotificationTextWithCounter : public GameplayNotification {
    COMPONENT_TYPE(NotificationTextWithCounter, GameplayNotification)

public:
    std::vector<std::string> _textSequence;  // the last one repeats
    bool _translateText = false;             // they are keys
    engine::Ref<engine::Label> _titleText;
    engine::Ref<engine::SceneObject> _IconPrefab;
    engine::Ref<engine::RectTransform> _container;       // of the icons; it shrinks as it fills
    engine::Curve _scaleAnimationCurve;                  // of an icon's appearance
    float _scaleAnimationDuration = 0.3f;                // seconds
    float _maxContainerSize = 1, _minContainerSize = 1;  // its scale, with as many icons as follow
    float _minContainerCapacityForSize = 0, _maxContainerCapacityForSize = 0;

    void Show(const NotifInfo& info) override;
    void ResetCounter();

private:
    void AddIcon();
    int _counter = 0;
};

}  // namespace flumeway
