// Turns a type of screen into the live one: made from the template of that name in content/ui/screens at the first
// wish, then kept. Those that stand in the interface scene register themselves. The main menu exists in two classes
// that share one place.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/ui/views/ViewStore.h"

namespace flumeway {

class AddressableScreenInstance : public engine::Component {  // marks what was made from an address
    COMPONENT_TYPE(AddressableScreenInstance, engine::Component)
};

class ScreenManager : public SingletonMB<ScreenManager> {
    COMPONENT_TYPE(ScreenManager, SingletonMB<ScreenManager>)

public:
    using Type = engine::Type;
    using Screen = engine::Ref<UIScreen>;
    using ScreenTask = engine::Task<Screen>;
    engine::Ref<engine::SceneObject> _screenRoot;  // new screens stand below it; none: the child "Screens"

    ScreenManager();

    void RegisterScreenInCache(Screen screen, const Type* cacheKeyType);
    template <class T>
    void RegisterScreenInCache(engine::Ref<T> screen) {
        if (screen) store->Put(engine::TypeOf<T>(), screen);
    }
    template <class T>
    engine::Ref<T> GetScreen() const {  // never loads
        return ViewAs<T>(store->Find(engine::TypeOf<T>()));
    }
    bool HasCachedScreen(const Type& screenType) const { return bool(store->Find(screenType)); }

    // None, after a report, where it cannot be had. Requests that overlap share one load.
    ScreenTask PreloadScreenAsync(const Type* screenType);
    // Also opens it; `onShown` comes right after that was begun.
    ScreenTask ShowScreenAsync(const Type* screenType, std::function<void(UIScreen&)> onShown = nullptr,
                               TransitionParams transitionParams = nullptr);
    template <class T>
    engine::Task<engine::Ref<T>> PreloadScreenAsync() {
        const ScreenTask load = PreloadScreenAsync(&engine::TypeOf<T>());
        const Screen screen = co_await load;
        co_return ViewAs<T>(screen);
    }
    template <class T>
    engine::Task<engine::Ref<T>> ShowScreenAsync(std::function<void(T&)> onShown = nullptr,
                                                 TransitionParams transitionParams = nullptr) {
        std::function<void(UIScreen&)> then;
        if (onShown) then = [onShown](UIScreen& screen) { onShown(dynamic_cast<T&>(screen)); };
        const ScreenTask show = ShowScreenAsync(&engine::TypeOf<T>(), std::move(then), std::move(transitionParams));
        const Screen screen = co_await show;
        co_return ViewAs<T>(screen);
    }

    // For the page of cheats: opens only what is loaded.
    static std::vector<const Type*> GetCheatTestableRegisteredScreenTypes();
    static bool TryOpenRegisteredScreenForCheat(const Type* screenType, TransitionParams transitionParams = nullptr);

protected:
    void OnCreate() override;
    void OnDestroy() override { store->Clear(); }

private:
    ScreenTask Load(const Type& screenType);
    static ScreenTask Create(std::shared_ptr<ViewStore> store, const Type* key, const Type* type);
    std::shared_ptr<ViewStore> store;
    std::map<const Type*, ScreenTask> _pendingScreenLoads;  // those that are over are forgotten at the next request
};

}  // namespace flumeway
