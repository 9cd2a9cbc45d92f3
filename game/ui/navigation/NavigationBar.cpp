#include "game/ui/navigation/NavigationBar.h"

#include "game/foundation/motion/Motions.h"
#include "game/foundation/texts/Localization.h"
#include "game/foundation/texts/PlainText.h"
#include "game/meta/cards/views/SkinMissionPreview.h"
#include "game/meta/shop/menu/MainMenuPlayButton.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/skins/NewSkinNotificationService.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/transitions/SimpleTransitions.h"
#include "game/ui/views/UIManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(NavigationSet, Name, ActivateOnStart, tab, screen)
FIELDS(NavigationBarSelection, Duration, FIELD_AS(EaseType, "Ease"), LeftArrow, RightArrow)
FIELDS(NavigationBar, navigationSets, selection, _skinMissionPreview)

namespace {

constexpr std::pair<std::string_view, std::string_view> navigationTabScreens[] = {
    {"Shop", "IAPShopScreen"},        {"Cards", "SkinShopScreen"},    {"Home", "MainMenuScreen"},
    {"Powers", "PowerUpsUIV2Screen"}, {"Missions", "MissionsScreen"},
};

std::string_view ScreenOfTab(std::string_view name) {
    for (const auto& [tab, screen] : navigationTabScreens)
        if (tab == name) return screen;
    return {};
}
std::string_view TabOfScreen(std::string_view type) {
    for (const auto& [tab, screen] : navigationTabScreens)
        if (screen == type) return tab;
    return {};
}

std::string TitleOf(const std::string& name) {
    std::string key = name;
    std::ranges::transform(key, key.begin(), [](char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; });
    const std::string translation = Localization::GetTranslation(key);
    return PlainText::IsBlank(translation) ? name : translation;
}

}  // namespace

void NavigationBarSelection::Animate(Ref<SceneObject> target, bool leftArrowEnabled, bool rightArrowEnabled) {
    // It runs while the bar is still hidden.
    UIManager::Instance()->StartRoutine(MoveTo(target, leftArrowEnabled, rightArrowEnabled));
}
Routine NavigationBarSelection::MoveTo(Ref<SceneObject> target, bool leftArrowEnabled, bool rightArrowEnabled) {
    co_await NextFrame();
    if (!IsAlive() || !target) co_return;
    _moveHandle.Cancel();
    const Ref<SceneObject> own = &Owner();
    _moveHandle =
        Tween(own->Position().x, target->Position().x, Duration, [=](float x) { SafeMotionBind::POSITION_X(x, own); })
            .Ease(EaseType)
            .Link(own)
            .Start();
    if (LeftArrow) LeftArrow->SetActive(leftArrowEnabled);
    if (RightArrow) RightArrow->SetActive(rightArrowEnabled);
}

void NavigationBar::OnCreate() {
    SingletonMB::OnCreate();
    if (IsDuplicateInstance()) return;
    for (const NavigationSet& set : navigationSets) {
        const Ref<Toggle> toggle = set.tab->GetToggle();
        if (!toggle->GetGroup()) toggle->SetGroup(GetComponent<ToggleGroup>());
        toggle->Changed.AddOwned(this, [this, tab = set.tab](bool value) { OnToggleValueChanged(tab, value); });
        set.tab->Initialize(TitleOf(set.Name), true);
    }
}

void NavigationBar::OnStart() {
    if (requests > 0) return;
    const auto first = std::ranges::find(navigationSets, true, &NavigationSet::ActivateOnStart);
    if (first == navigationSets.end() || !first->tab) return;
    Show();
    OnToggleValueChanged(first->tab, true);
}

void NavigationBar::Show() {
    constexpr float SecondsToAppear = 0.25f;  // as long as a screen that it lies over takes to fade
    SetInteractable(true);
    Owner().SetActive(true);
    GetComponent<Canvas>()->SetEnabled(true);
    const Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
    group->blocksRaycasts = group->interactable = true;
    appearing.Cancel();
    appearing =
        Tween(group->alpha, 1, SecondsToAppear, [group](float alpha) { group->alpha = alpha; }).Link(*this).Start();
    RefreshSkinMissionPreview();
    NewSkinNotificationService::Refresh();
}

void NavigationBar::Hide(bool clean) {
    appearing.Cancel();
    SetInteractable(false);
    if (clean) activeTab = nullptr;
    GetComponent<Canvas>()->SetEnabled(false);
    const Ref<CanvasGroup> group = GetComponent<CanvasGroup>();
    group->blocksRaycasts = group->interactable = false;
    group->alpha = 0;
    if (_skinMissionPreview) _skinMissionPreview->Hide();
    Owner().SetActive(false);
}

void NavigationBar::SetInteractable(bool active) {
    for (const NavigationSet& set : navigationSets)
        if (set.tab->IsUnlocked()) set.tab->GetToggle()->SetInteractable(active);
}

void NavigationBar::SetInputBlocked(bool blocked) {
    SetInteractable(!blocked);
    if (const Ref<CanvasGroup> group = PlayButtonCanvasGroup()) group->blocksRaycasts = !blocked;
}
Ref<CanvasGroup> NavigationBar::PlayButtonCanvasGroup() {
    if (_playButtonCanvasGroup) return _playButtonCanvasGroup;
    const Ref<MainMenuScreen> home = UIManager::Instance()->GetScreen<MainMenuScreen>();
    const Ref<MainMenuPlayButton> button = home ? home->Owner().FindBelow<MainMenuPlayButton>(true) : nullptr;
    if (!button) return nullptr;
    _playButtonCanvasGroup = button->GetComponent<CanvasGroup>();
    if (!_playButtonCanvasGroup) _playButtonCanvasGroup = &button->Owner().AddComponent<CanvasGroup>();
    return _playButtonCanvasGroup;
}

Ref<NavigationTab> NavigationBar::FindTab(std::string_view screenType) const {
    const Type* const type = Type::Find(screenType);
    for (const NavigationSet& set : navigationSets)
        if (type && set.screen && set.screen->GetType().Is(*type)) return set.tab;
    const std::string_view name = TabOfScreen(screenType);
    for (const NavigationSet& set : navigationSets)
        if (!name.empty() && set.Name == name) return set.tab;
    return nullptr;
}

void NavigationBar::OpenTab(std::string_view screenType) {
    const Tab tab = FindTab(screenType);
    if (!tab) return;
    Show();
    OnToggleValueChanged(tab, true);
}

void NavigationBar::SetUnlockedState(std::string_view screenType, bool isUnlocked) {
    const std::string_view name = TabOfScreen(screenType);
    for (const NavigationSet& set : navigationSets)
        if (!name.empty() && set.Name == name) return set.tab->SetUnlockedState(isUnlocked);
}

int NavigationBar::IndexOf(const Tab& tab) const {
    const auto found = tab ? std::ranges::find(navigationSets, tab, &NavigationSet::tab) : navigationSets.end();
    return found == navigationSets.end() ? -1 : int(found - navigationSets.begin());
}

void NavigationBar::OnToggleValueChanged(Tab tab, bool value) {
    if (!value || tab == activeTab) return;
    ++requests;
    for (const NavigationSet& set : navigationSets)
        if (set.tab != tab) set.tab->SetTabActive(false);
    if (const int index = IndexOf(tab); index >= 0) SwitchTo(index);
}

Task<> NavigationBar::SwitchTo(int index) {
    const int request = requests;
    const Type* const type = Type::Find(ScreenOfTab(navigationSets[size_t(index)].Name));
    if (type && !navigationSets[size_t(index)].screen) {
        const Task<Ref<UIScreen>> load = ScreenManager::Instance()->PreloadScreenAsync(type);
        const Ref<UIScreen> screen = co_await load;
        if (!IsAlive()) co_return;
        navigationSets[size_t(index)].screen = screen;
        if (!Owner().IsActive()) co_return;  // the player has left the tabs meanwhile, for a race perhaps
    }
    if (request != requests) co_return;
    if (navigationSets[size_t(index)].screen) ActivateTab(index);
    else Light(activeTab);  // the player stays where he is
}

void NavigationBar::Light(const Tab& tab) {
    for (const NavigationSet& set : navigationSets) {
        const Ref<Toggle> toggle = set.tab->GetToggle();
        if (set.tab != tab) set.tab->SetTabActive(false);
        else toggle->SetIsOnQuietly(true);  // else a press could not come back to a tab that code had opened
    }
    if (tab) tab->SetTabActive(true);
}

void NavigationBar::ActivateTab(int index) {
    const int previous = IndexOf(activeTab);
    const NavigationSet set = navigationSets[size_t(index)];
    activeTab = set.tab;
    Light(activeTab);
    UIManager::Instance()->OpenScreen(set.screen, std::make_shared<UISlideTransitionParams>(previous, index));
    if (selection) selection->Animate(&set.tab->Owner(), index > 0, index < int(navigationSets.size()) - 1);
    AnalyticsController::TrackNavigationTabSelected(set.tab->Owner().Name());
    RefreshSkinMissionPreview();
}

void NavigationBar::RefreshSkinMissionPreview() {
    if (!_skinMissionPreview) return;
    if (IndexOf(activeTab) == HOME_TAB_INDEX) _skinMissionPreview->Setup();
    else _skinMissionPreview->Hide();
}
Task<> NavigationBar::PlaySkinMissionCompletionRevealAsync() {
    return _skinMissionPreview ? _skinMissionPreview->PlayCompletionRevealAsync() : Task<>();
}

}  // namespace flumeway
