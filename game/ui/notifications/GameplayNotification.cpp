/*
 * Fills the widgets of a message from its data. NotificationText writes title, icon and a running
 * amount, which Merge can raise while the message is up. NotificationTextWithCounter ignores the
 * data and moves one text and one icon further with each Show, until ResetCounter takes it back to
 * the start. Both keep state between calls, since the same object can be shown again.
 */
#include "game/ui/notifications/GameplayNotification.h"

#include "engine/core/Log.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "game/foundation/motion/Motions.h"
#include "game/foundation/texts/Localization.h"

namespace flumeway {

using namespace engine;

FIELDS(GameplayNotification, _isPersistent)
FIELDS(NotificationText, _titleText, _rewardText, _icon, _iconSprites)
FIELDS(NotificationTextWithCounter, _textSequence, _translateText, _titleText, _IconPrefab, _container,
       _scaleAnimationCurve, _scaleAnimationDuration, _maxContainerSize, _minContainerSize,
       _minContainerCapacityForSize, _maxContainerCapacityForSize)
METHODS(NotificationTextWithCounter, ResetCounter)

void NotificationText::Show(const NotifInfo& info) {
    Show(info.Type, info.TitleText(), info.Amount(), GetIconSprite(info.IconID()));
}

void NotificationText::Show(NotificationType type, const std::string& text, int amount, Ref<Sprite> sprite) {
    Type = type;
    // The object may have been shown before, so the sum starts again and AddAmount below sets the
    // first value.
    _amount = 0;
    if (_icon) {
        _icon->SetSprite(sprite);
        // Without a sprite the whole icon object is switched off.
        _icon->Owner().SetActive(bool(sprite));
    }
    if (_rewardText) _rewardText->Owner().SetActive(amount > 0);
    Owner().SetActive(true);
    if (!text.empty()) _titleText->SetText(text);
    AddAmount(amount);
}

void NotificationText::AddAmount(int delta) {
    _amount += delta;
    // Writes the sum, not the step: 5 and then 3 more reads "+8".
    if (_rewardText) _rewardText->SetText(std::string(PLUS_PREFIX) + std::to_string(_amount));
}

Ref<Sprite> NotificationText::GetIconSprite(int id) const {
    // A number outside the list gives no sprite, and Show then hides the icon.
    return id >= 0 && id < int(_iconSprites.size()) ? _iconSprites[size_t(id)] : nullptr;
}

void NotificationTextWithCounter::Show(const NotifInfo&) {
    if (_textSequence.empty()) return Log::Error("There is no text to show for notification");
    // With three texts, successive calls take 0, 1, 2, 2 and so on.
    const std::string& text = _textSequence[size_t(Min(_counter, int(_textSequence.size()) - 1))];
    _titleText->SetText(_translateText ? Localization::GetTranslation(text) : text);
    ++_counter;
    AddIcon();
    Owner().SetActive(true);
}

void NotificationTextWithCounter::AddIcon() {
    const Ref<SceneObject> icon = &Copy(*_IconPrefab, &_container->Owner());
    // Read before the scale is set to zero, as it is the goal of the tween.
    const Vector3 scale = icon->LocalScale();
    icon->SetLocalScale({});
    Tween(Vector3(), scale, _scaleAnimationDuration,
          [icon](Vector3 value) { SafeMotionBind::LOCAL_SCALE(value, icon); })
        .Ease(_scaleAnimationCurve)
        .Link(icon)
        .OnComplete([row = _container] {
            // The row is laid out again once the icon has its full size. It may be gone by then,
            // hence the check.
            if (row) Layout::RebuildNow(*row);
        })
        .Start();
    // The new icon is already counted. With capacities 3 and 7, five icons give a fill of 0.5,
    // halfway between the largest and the smallest scale.
    const float icons = float(_container->Owner().ChildCount());
    const float fill = InverseLerp(_minContainerCapacityForSize, _maxContainerCapacityForSize, icons);
    _container->Owner().SetLocalScale(Vector3::One() * Lerp(_maxContainerSize, _minContainerSize, fill));
}

void NotificationTextWithCounter::ResetCounter() {
    _counter = 0;
    // The loop ends by the child count, so it depends on Destroy taking the child out of the row
    // at once.
    for (SceneObject& row = _container->Owner(); row.ChildCount() > 0;) Destroy(row.Child(row.ChildCount() - 1));
}

}  // namespace flumeway
