#include "game/debug/RaceGameplayUiDebugVisibility.h"

#include "game/debug/CheatsMenu.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/track/LevelManager.h"
#include "game/sdk/AudioAdPositionBehaviour.h"
#include "game/ui/Veil.h"
#include "game/ui/hud/InGameScreen.h"
#include "game/ui/hud/PlayerEmojiController.h"
#include "game/ui/notifications/InGameNotificationManager.h"
#include "game/ui/race/ReviveScreen.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

namespace {

struct UiHiding {
    bool _isSubscribedToScreenOpened = false;
    bool _normalCupDeathTransitionActive = false;
    // Only what was hidden here is shown again: views have their own reasons to be unseen.
    bool isRaceUiHidden = false;
    bool isDeathUiHidden = false;
};
Static<UiHiding> uiHiding;

Ref<ReviveScreen> GetActiveReviveScreen() {
    const Ref<UIManager> views = UIManager::Registered();
    const Ref<ReviveScreen> screen = views ? dynamic_cast<ReviveScreen*>(views->CurrentScreen().Get()) : nullptr;
    return screen && screen->Owner().IsActiveInTree() ? screen : nullptr;
}

bool HidesFalls() { return *CheatsMenu::HideNormalRaceDeathUi && LevelManager::IsNormalMode(); }

bool IsNormalDeathFlowUiSuppressed() {
    return HidesFalls() && (uiHiding->_normalCupDeathTransitionActive || GetActiveReviveScreen());
}

void ApplyCanvasGroupState(const Component* part, bool hidden) {
    if (part) SetVeiled(part->Owner(), hidden);
}

void SetRaceUiHidden(const UIManager& views, bool hidden) {
    if (const Ref<InGameScreen> screen = views.GetScreen<InGameScreen>()) {
        ApplyCanvasGroupState(screen.Get(), hidden);
        screen->SetDebugRaceOverlayHidden(hidden);
    }
    if (const auto messages = InGameNotificationManager::Registered())
        ApplyCanvasGroupState(messages->NotificationView().Get(), hidden);
    for (const auto& marker : Scenes::FindComponents<AudioAdPositionBehaviour>(true))
        ApplyCanvasGroupState(marker.Get(), hidden);
    for (const auto& emoji : Scenes::FindComponents<PlayerEmojiController>(true)) emoji->ApplyDebugRaceHidden(hidden);
}

void RefreshDeathUi(const UIManager& views, bool hidden) {
    const Ref<ReviveScreen> active = GetActiveReviveScreen();
    const bool wasHidden = std::exchange(uiHiding->isDeathUiHidden, hidden);
    const Ref<ReviveScreen> screen = hidden ? active : wasHidden ? views.GetScreen<ReviveScreen>() : nullptr;
    if (screen) {
        ApplyCanvasGroupState(screen.Get(), hidden);
        screen->SetDebugDeathOverlayHidden(hidden);
    }
    const Ref<CurrencyHUD> bar = CurrencyHUD::Registered();
    if (bar && hidden) bar->Hide();
    else if (bar && active) bar->Show(CurrencyHUD::Layout::NoButtons, false);
}

}  // namespace

void RaceGameplayUiDebugVisibility::Refresh() {
    const Ref<UIManager> views = UIManager::Registered();
    if (!views) return;
    if (!std::exchange(uiHiding->_isSubscribedToScreenOpened, true))
        views->OnScreenOpened.Add([](Ref<UIScreen>) { Refresh(); });
    const bool hidesDeath = IsNormalDeathFlowUiSuppressed();
    const bool hidesRace = hidesDeath || IsHidingActive();
    if (std::exchange(uiHiding->isRaceUiHidden, hidesRace) || hidesRace) SetRaceUiHidden(*views, hidesRace);
    RefreshDeathUi(*views, hidesDeath);
    if (!hidesRace) return AccessProcess::CheckInstantiateButton();
    Debugger::TryClose();
    if (AccessProcess::ButtonInstance()) AccessProcess::DisposeAccessButton.Raise();
}

void RaceGameplayUiDebugVisibility::NotifyNormalCupDeathStarted() {
    if (HidesFalls()) uiHiding->_normalCupDeathTransitionActive = true;
}

void RaceGameplayUiDebugVisibility::ClearNormalCupDeathTransition() {
    uiHiding->_normalCupDeathTransitionActive = false;
}

bool RaceGameplayUiDebugVisibility::IsHidingActive() {
    return *CheatsMenu::HideNormalRaceGameplayUi && LevelManager::IsNormalMode() && GameManager::GameStarted();
}

bool RaceGameplayUiDebugVisibility::IsHidingDeathUiActive() { return HidesFalls() && GetActiveReviveScreen(); }

}  // namespace flumeway
