// Turns a type of popup into the live one: made from the template of that name in content/ui/popups, then kept. Those
// that stand in the interface scene register themselves. Templates are authored inactive: one that is only preloaded
// keeps its state. Requests that overlap each make one, and the last stays.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/ui/views/ViewStore.h"

namespace flumeway {

class AddressablePopupInstance : public engine::Component {  // marks what was made from an address
    COMPONENT_TYPE(AddressablePopupInstance, engine::Component)
};

class PopupManager : public SingletonMB<PopupManager> {
    COMPONENT_TYPE(PopupManager, SingletonMB<PopupManager>)

public:
    using Type = engine::Type;
    using Popup = engine::Ref<UIPopup>;
    using PopupTask = engine::Task<Popup>;
    engine::Ref<engine::SceneObject> _popupRoot;  // new popups stand below it; none: the child "Popups"

    PopupManager();

    void RegisterPopupInCache(Popup popup, const Type* cacheKeyType);
    template <class T>
    void RegisterPopupInCache(engine::Ref<T> popup) {
        if (popup) store->Put(engine::TypeOf<T>(), popup);
    }
    template <class T>
    engine::Ref<T> GetPopup() const {  // never loads
        return ViewAs<T>(store->Find(engine::TypeOf<T>()));
    }
    bool HasCachedPopup(const Type& popupType) const { return bool(store->Find(popupType)); }
    bool IsOpening() const { return !loading.IsOver(); }  // one will be shown as soon as it has loaded

    // None, after a report, where it cannot be had.
    PopupTask PreloadPopupAsync(const Type* popupType);
    // Also opens it; `onShown` comes when it has opened. None where the main menu was left or entered while it loaded.
    PopupTask ShowPopupAsync(const Type* popupType, std::function<void(UIPopup&)> onShown = nullptr,
                             TransitionParams transitionParams = nullptr);
    template <class T>
    engine::Task<engine::Ref<T>> PreloadPopupAsync() {
        const PopupTask load = PreloadPopupAsync(&engine::TypeOf<T>());
        const Popup popup = co_await load;
        co_return ViewAs<T>(popup);
    }
    template <class T>
    engine::Task<engine::Ref<T>> ShowPopupAsync(std::function<void(T&)> onShown = nullptr,
                                                TransitionParams transitionParams = nullptr) {
        std::function<void(UIPopup&)> then;
        if (onShown) then = [onShown](UIPopup& popup) { onShown(dynamic_cast<T&>(popup)); };
        const PopupTask show = ShowPopupAsync(&engine::TypeOf<T>(), std::move(then), std::move(transitionParams));
        const Popup popup = co_await show;
        co_return ViewAs<T>(popup);
    }

    // For the page of cheats: opens only what is loaded.
    static std::vector<const Type*> GetCheatTestableRegisteredPopupTypes();
    static bool TryOpenRegisteredPopupForCheat(const Type* popupType, TransitionParams transitionParams = nullptr);

protected:
    void OnCreate() override;
    void OnDestroy() override { store->Clear(); }

private:
    std::shared_ptr<ViewStore> store;
    PopupTask loading;  // what is to be shown
};

}  // namespace flumeway
