#include "game/ui/views/PopupManager.h"

#include "game/race/flow/phases/GameManager.h"
#include "game/ui/views/UIManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(AddressablePopupInstance)
FIELDS(PopupManager, _popupRoot)

namespace {

constexpr std::string_view _popupsMap[] = {"SlingshotNotEnoughTicketsPopup",
                                           "SlingshotEndOfEventPopup",
                                           "SlingshotEventInfoPopup",
                                           "SpecialOfferPromptPopup",
                                           "SettingsPopup",
                                           "ProfilePopup",
                                           "LeagueUpOverlayPopup",
                                           "PowerTierUnlockPopup",
                                           "ChestRoomPopup",
                                           "LoadingView",
                                           "TiredOfAdsPopup",
                                           "MultistepTiredOfAdsPopup",
                                           "ShopPromptPopup",
                                           "NoAdsOfferPopup",
                                           "FlumewayChromePromotionBanner",
                                           "FlumewayGoogleChromePromotionScreen",
                                           "FlumewayGoogleChromePromotionClaimingRewardScreen",
                                           "FlumewayGoogleChromePromotionNotDefaultBrowserScreen",
                                           "FlumewayGoogleChromePromotionRewardScreen"};
constexpr std::string_view CheatMenuExcludedPopupTypes[] = {"SlingshotEndOfEventPopup",
                                                            "SettingsPopup",
                                                            "ProfilePopup",
                                                            "NoAdsOfferPopup",
                                                            "FlumewayChromePromotionBanner",
                                                            "FlumewayGoogleChromePromotionScreen",
                                                            "FlumewayGoogleChromePromotionClaimingRewardScreen",
                                                            "FlumewayGoogleChromePromotionNotDefaultBrowserScreen",
                                                            "FlumewayGoogleChromePromotionRewardScreen"};

}  // namespace

PopupManager::PopupManager()
    : store(std::make_shared<ViewStore>(ViewStore::Kind{"PopupManager", "_popupsMap", "popup", "ui/popups", _popupsMap,
                                                        TypeOf<UIPopup>(), TypeOf<AddressablePopupInstance>()})) {}

void PopupManager::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    if (!_popupRoot) _popupRoot = Owner().Find("Popups");
    store->root = _popupRoot;
}

void PopupManager::RegisterPopupInCache(Popup popup, const Type* cacheKeyType) {
    store->Register(popup, cacheKeyType, "RegisterPopupInCache");
}

PopupManager::PopupTask PopupManager::PreloadPopupAsync(const Type* popupType) {
    if (!store->IsOfKind(popupType, "PreloadPopupAsync")) co_return nullptr;
    if (const Ref<UIView> cached = store->Find(*popupType)) co_return ViewAs<UIPopup>(cached);
    const Task<Ref<UIView>> creation = ViewStore::Create(store, popupType, popupType, false);
    const Ref<UIView> view = co_await creation;
    co_return ViewAs<UIPopup>(view);
}

PopupManager::PopupTask PopupManager::ShowPopupAsync(const Type* popupType, std::function<void(UIPopup&)> onShown,
                                                     TransitionParams transitionParams) {
    if (!store->IsOfKind(popupType, "ShowPopupAsync")) co_return nullptr;
    const int session = GameManager::MainMenuSessionId();
    const PopupTask load = loading = PreloadPopupAsync(popupType);
    const Popup popup = co_await load;
    const Ref<UIManager> manager = UIManager::Registered();
    if (!popup || !manager || session != GameManager::MainMenuSessionId()) co_return nullptr;  // it would cover a race
    popup->SetShowCallback(std::move(onShown));
    co_return manager->OpenPopup(popup, std::move(transitionParams));
}

std::vector<const Type*> PopupManager::GetCheatTestableRegisteredPopupTypes() {
    return ViewStore::RegisteredTypes(_popupsMap, CheatMenuExcludedPopupTypes);
}
bool PopupManager::TryOpenRegisteredPopupForCheat(const Type* popupType, TransitionParams transitionParams) {
    const Ref<UIManager> manager = UIManager::Registered();
    const Ref<PopupManager> popups = Registered();
    if (!manager || !popups)
        return Log::Warning("[PopupManager] TryOpenRegisteredPopupForCheat: UIManager or PopupManager is missing."),
               false;
    if (!popupType || std::ranges::count(CheatMenuExcludedPopupTypes, popupType->name) ||
        !popups->store->IsRegistered(*popupType))
        return false;
    const Popup popup = ViewAs<UIPopup>(popups->store->Find(*popupType));
    return popup && manager->OpenPopup(popup, std::move(transitionParams));
}

}  // namespace flumeway
