// A column of items that come and go: a new one enters at one end, the others make room, and the oldest leaves when
// there are too many. Items are made from templates, one for each key, and kept for the next time. Each brings a
// component Item, by which its owner knows it, and an ILayoutItemAnimator, that moves it in and out.
#pragma once

#include "game/ui/notifications/GameplayNotification.h"
#include "game/ui/notifications/LayoutItemAnimators.h"
#include "game/ui/notifications/SequenceEffects.h"

#include <deque>
#include <map>

namespace flumeway {

enum class NewItemPosition { Top = 0, Bottom = 1 };
ENUM_NAMES(NewItemPosition, Top, Bottom)

template <class Key, class Item>
class AnimatedVerticalLayout : public engine::Component {
public:
    using Base = engine::Component;
    using Object = engine::Ref<engine::SceneObject>;

    std::vector<engine::Ref<SequentialEffectController>> _effects;  // played for each new item
    bool _hideAllPushedElements = false;                            // only the newest stays
    int maxItems = 5;
    float spacing = 10;
    NewItemPosition newItemPosition = NewItemPosition::Top;
    float moveAnimationDuration = 0.5f;  // seconds, to make room. At least the items' way in, or two at once overlap

    std::vector<std::pair<engine::Ref<Item>, Key>> ActiveItems;  // from the top

    void Init();
    // The item's object, for its owner to fill; none where it cannot be shown. There is only one of a persistent kind:
    // it is shown again.
    Object AddNewItem(Object itemTemplate, Key key, bool isPersistent);
    void Clear();  // at once

private:
    Object GetItemFromPool(Key key, const Object& itemTemplate);
    void ReturnItemToPool(const Object& item, Key key, bool isPersistent);
    void HandleLayoutLimit();
    void RepositionAllItems();
    void TryHideOnMove(const engine::Ref<Item>& item);
    void ForgetDestroyed();

    std::map<Key, std::deque<Object>> _poolDictionary;
    MotionGroup _layoutMotions;  // of those that make room
    int _counter = 0;            // of the objects made so far, for their names
};

class AnimatedToastersVerticalLayout : public AnimatedVerticalLayout<NotificationType, GameplayNotification> {
    COMPONENT_TYPE(AnimatedToastersVerticalLayout, AnimatedVerticalLayout)
};

}  // namespace flumeway
