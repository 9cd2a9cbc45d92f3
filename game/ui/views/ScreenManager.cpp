#include "game/ui/views/ScreenManager.h"

#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/ui/views/UIManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(AddressableScreenInstance)
FIELDS(ScreenManager, _screenRoot)

namespace {

constexpr std::string_view _screensMap[] = {"NewMainMenuScreen",     "WorldwideLeaderboardScreen",
                                            "PreRunScreen",          "SkinShopScreen",
                                            "PowerUpsUIV2Screen",    "ProgressionMapScreen",
                                            "EliminationRaceScreen", "IAPShopScreen",
                                            "InGameScreen",          "MissionsScreen",
                                            "LeaguesScreen",         "SpecialMissionsScreen",
                                            "CupRouletteScreen",     "CupUnlockScreen",
                                            "ReviveScreen",          "SlingshotHUD",
                                            "CardPackScreen",        "CupScreen",
                                            "PowerUpsScreen"};
constexpr std::string_view CheatMenuExcludedScreenTypes[] = {"MainMenuScreen", "NewMainMenuScreen"};

const Type& CacheKeyOf(const Type& type) { return type.Is(TypeOf<MainMenuScreen>()) ? TypeOf<MainMenuScreen>() : type; }
const Type& LoadTypeOf(const Type& type) {
    return type.Is(TypeOf<MainMenuScreen>()) ? TypeOf<NewMainMenuScreen>() : type;
}

}  // namespace

ScreenManager::ScreenManager()
    : store(std::make_shared<ViewStore>(ViewStore::Kind{"ScreenManager", "_screensMap", "screen", "ui/screens",
                                                        _screensMap, TypeOf<UIScreen>(),
                                                        TypeOf<AddressableScreenInstance>()})) {}

void ScreenManager::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    if (!_screenRoot) _screenRoot = Owner().Find("Screens");
    store->root = _screenRoot;
    PreloadScreenAsync<MainMenuScreen>();
}

void ScreenManager::RegisterScreenInCache(Screen screen, const Type* cacheKeyType) {
    store->Register(screen, cacheKeyType, "RegisterScreenInCache");
}

ScreenManager::ScreenTask ScreenManager::Create(std::shared_ptr<ViewStore> store, const Type* key, const Type* type) {
    const Task<Ref<UIView>> creation = ViewStore::Create(std::move(store), key, type, true);
    const Ref<UIView> view = co_await creation;
    co_return ViewAs<UIScreen>(view);
}
ScreenManager::ScreenTask ScreenManager::Load(const Type& screenType) {
    const Type& key = CacheKeyOf(screenType);
    std::erase_if(_pendingScreenLoads, [](const auto& pending) { return pending.second.IsOver(); });
    const auto found = _pendingScreenLoads.find(&key);
    if (found != _pendingScreenLoads.end()) return found->second;
    const ScreenTask task = Create(store, &key, &LoadTypeOf(screenType));
    if (!task.IsOver()) _pendingScreenLoads[&key] = task;
    return task;
}

ScreenManager::ScreenTask ScreenManager::PreloadScreenAsync(const Type* screenType) {
    if (!store->IsOfKind(screenType, "PreloadScreenAsync")) co_return nullptr;
    if (const Ref<UIView> cached = store->Find(CacheKeyOf(*screenType))) co_return ViewAs<UIScreen>(cached);
    if (!store->IsRegistered(LoadTypeOf(*screenType))) {
        Log::Error("[ScreenManager] PreloadScreenAsync: {0} is not registered in _screensMap.", screenType->name);
        co_return nullptr;
    }
    const ScreenTask load = Load(*screenType);
    const Screen screen = co_await load;
    co_return screen;
}

ScreenManager::ScreenTask ScreenManager::ShowScreenAsync(const Type* screenType, std::function<void(UIScreen&)> onShown,
                                                         TransitionParams transitionParams) {
    if (!store->IsOfKind(screenType, "ShowScreenAsync")) co_return nullptr;
    if (!UIManager::Registered()) {
        Log::Error("[ScreenManager] ShowScreenAsync: UIManager is missing.");
        co_return nullptr;
    }
    Screen screen = ViewAs<UIScreen>(store->Find(CacheKeyOf(*screenType)));
    if (!screen) {
        if (!store->IsRegistered(LoadTypeOf(*screenType))) {
            Log::Error("[ScreenManager] ShowScreenAsync: {0} is not registered in _screensMap.", screenType->name);
            co_return nullptr;
        }
        const ScreenTask load = Load(*screenType);
        const Screen loaded = co_await load;
        screen = loaded;
    }
    const Ref<UIManager> manager = UIManager::Registered();
    if (!screen || !manager) co_return nullptr;
    manager->OpenScreen(screen, std::move(transitionParams));
    if (onShown) onShown(*screen);
    co_return screen;
}

std::vector<const Type*> ScreenManager::GetCheatTestableRegisteredScreenTypes() {
    return ViewStore::RegisteredTypes(_screensMap, CheatMenuExcludedScreenTypes);
}
bool ScreenManager::TryOpenRegisteredScreenForCheat(const Type* screenType, TransitionParams transitionParams) {
    const Ref<UIManager> manager = UIManager::Registered();
    const Ref<ScreenManager> screens = Registered();
    if (!manager || !screens)
        return Log::Warning("[ScreenManager] TryOpenRegisteredScreenForCheat: UIManager or ScreenManager is missing."),
               false;
    if (!screenType || std::ranges::count(CheatMenuExcludedScreenTypes, screenType->name) ||
        !screens->store->IsRegistered(*screenType))
        return false;
    const Screen screen = ViewAs<UIScreen>(screens->store->Find(*screenType));
    return screen && manager->OpenScreen(screen, std::move(transitionParams));
}

}  // namespace flumeway
