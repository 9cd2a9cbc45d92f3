#include "game/ui/notifications/AnimatedVerticalLayout.h"

#include "engine/core/Log.h"
#include "engine/interface/RectTransform.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(AnimatedToastersVerticalLayout, _effects, _hideAllPushedElements, maxItems, spacing, newItemPosition,
       moveAnimationDuration)

template <class Key, class Item>
void AnimatedVerticalLayout<Key, Item>::Init() {
    for (const Ref<SequentialEffectController>& effect : _effects) effect->ResetSequence();
}

template <class Key, class Item>
Ref<SceneObject> AnimatedVerticalLayout<Key, Item>::AddNewItem(Object itemTemplate, Key key, bool isPersistent) {
    const Object object = GetItemFromPool(key, itemTemplate);
    if (!object) return nullptr;
    const Ref<RectTransform> rect = RectTransform::Of(*object);
    const Ref<ILayoutItemAnimator> animator = object->GetComponent<ILayoutItemAnimator>();
    if (!rect || !animator) {
        Log::Error("Item template {0} must have a RectTransform and a component that implements ILayoutItemAnimator",
                   itemTemplate->Name());
        ReturnItemToPool(object, key, isPersistent);
        return nullptr;
    }
    animator->Setup([self = Ref(this), object, key, isPersistent] {
        if (self) self->ReturnItemToPool(object, key, isPersistent);
    });
    if (isPersistent) ReturnItemToPool(object, key, true);  // the next message of its kind finds it there
    HandleLayoutLimit();
    const auto place = newItemPosition == NewItemPosition::Bottom ? ActiveItems.end() : ActiveItems.begin();
    ActiveItems.insert(place, {object->GetComponent<Item>(), key});
    if (isPersistent) animator->ResetHide(rect);
    RepositionAllItems();
    for (const Ref<SequentialEffectController>& effect : _effects) effect->PlayEffect();
    return object;
}

template <class Key, class Item>
void AnimatedVerticalLayout<Key, Item>::RepositionAllItems() {
    ForgetDestroyed();
    if (ActiveItems.empty()) return;
    _layoutMotions.Kill();
    if (ActiveItems.size() == 1) Init();  // a new run of messages begins
    const bool isAtBottom = newItemPosition == NewItemPosition::Bottom;
    const size_t newest = isAtBottom ? ActiveItems.size() - 1 : 0;
    float cursor = 0;
    const RectTransform* const own = RectTransform::Of(Owner());
    if (isAtBottom && own) {
        cursor = spacing * float(ActiveItems.size() - 1) - own->Height();
        for (const auto& [item, key] : ActiveItems)
            if (const RectTransform* const rect = RectTransform::Of(item->Owner())) cursor += rect->Height();
    }
    for (size_t i = 0; i < ActiveItems.size(); ++i) {
        const Ref<Item> item = ActiveItems[i].first;
        const Ref<RectTransform> rect = RectTransform::Of(item->Owner());
        if (!rect) continue;
        const Vector2 target{0, cursor - rect->Height() * (1 - rect->Pivot().y)};
        cursor -= rect->Height() + spacing;
        const Ref<ILayoutItemAnimator> animator = item->template GetComponent<ILayoutItemAnimator>();
        if (!animator) continue;
        if (i == newest) animator->AnimateIn(rect, target);
        else if (!animator->IsHiding())
            _layoutMotions.Track(Tween(rect->AnchoredPosition(), target, moveAnimationDuration,
                                       [rect](Vector2 at) { rect->SetAnchoredPosition(at); })
                                     .Ease(Ease::OutQuad)
                                     .Link(item)
                                     .OnComplete([this, item] { TryHideOnMove(item); })
                                     .Start());
    }
}

template <class Key, class Item>
void AnimatedVerticalLayout<Key, Item>::TryHideOnMove(const Ref<Item>& item) {
    const Ref<ILayoutItemAnimator> animator = item ? item->template GetComponent<ILayoutItemAnimator>() : nullptr;
    if (_hideAllPushedElements && animator && !animator->IsHiding())
        animator->AnimateOut(RectTransform::Of(item->Owner()));
}

// Leaves room for one more.
template <class Key, class Item>
void AnimatedVerticalLayout<Key, Item>::HandleLayoutLimit() {
    ForgetDestroyed();
    while (!ActiveItems.empty() && int(ActiveItems.size()) >= maxItems) {
        const auto oldest =
            newItemPosition == NewItemPosition::Bottom ? ActiveItems.begin() : std::prev(ActiveItems.end());
        const Ref<Item> item = oldest->first;
        ActiveItems.erase(oldest);
        const Ref<ILayoutItemAnimator> animator = item->template GetComponent<ILayoutItemAnimator>();
        if (animator && !animator->IsHiding()) animator->AnimateOut(RectTransform::Of(item->Owner()));
    }
}

template <class Key, class Item>
void AnimatedVerticalLayout<Key, Item>::ForgetDestroyed() {
    std::erase_if(ActiveItems, [](const auto& one) { return !one.first; });
}

template <class Key, class Item>
Ref<SceneObject> AnimatedVerticalLayout<Key, Item>::GetItemFromPool(Key key, const Object& itemTemplate) {
    constexpr std::string_view CloneSuffix = "(Clone)";
    std::deque<Object>& pool = _poolDictionary[key];
    if (pool.empty()) {
        SceneObject& made = Copy(*itemTemplate, &Owner());
        std::string name = made.Name();
        if (const size_t suffix = name.find(CloneSuffix); suffix != std::string::npos)
            name.replace(suffix, CloneSuffix.size(), std::to_string(++_counter));
        made.SetName(std::move(name));
        return &made;
    }
    const Object object = pool.front();
    pool.pop_front();
    if (!object) return nullptr;
    object->SetParent(&Owner(), false);
    object->SetActive(true);
    return object;
}

template <class Key, class Item>
void AnimatedVerticalLayout<Key, Item>::ReturnItemToPool(const Object& item, Key key, bool isPersistent) {
    if (!item) return;
    if (!item->template GetComponent<ILayoutItemAnimator>()) {
        Log::Warning("Returned item has no ILayoutItemAnimator component. Destroying it.");
        return Destroy(item);
    }
    const auto listed = std::ranges::find(ActiveItems, std::pair(item->template GetComponent<Item>(), key));
    if (listed != ActiveItems.end()) ActiveItems.erase(listed);
    if (!isPersistent) {
        item->SetActive(false);
        item->SetParent(nullptr, false);
    }
    std::deque<Object>& pool = _poolDictionary[key];
    if (std::ranges::find(pool, item) == pool.end()) pool.push_back(item);  // a persistent one waits there already
}

template <class Key, class Item>
void AnimatedVerticalLayout<Key, Item>::Clear() {
    _layoutMotions.Kill();
    ActiveItems.clear();
    for (const auto& [key, pool] : _poolDictionary)
        for (const Object& object : pool) Destroy(object);  // they stand outside
    _poolDictionary.clear();
    while (Owner().ChildCount() > 0) Destroy(Owner().Child(0));
}

template class AnimatedVerticalLayout<NotificationType, GameplayNotification>;

}  // namespace flumeway
