#include "game/ui/widgets/TabBarView.h"

#include "game/ui/animation/ScaleTweens.h"
#include "game/ui/views/UIManager.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(TabView, scaleTime, maxScale, view, selection, notification)
FIELDS(TabBarSet, Tab, Target)
FIELDS(TabBarView, tabBarSets)

namespace {

// A frame later, when the panel's layout has settled at its full size.
Routine ScalePanelIn(Ref<SceneObject> panel) {
    constexpr float SCALE_IN_FROM = 0.8f, SCALE_IN_DURATION = 0.15f;
    co_await NextFrame();
    if (!panel) co_return;
    const auto scale = [panel](float size) { panel->SetLocalScale(Vector3::One() * size); };
    scale(SCALE_IN_FROM);
    Tween(SCALE_IN_FROM, 1.0f, SCALE_IN_DURATION, scale).Ease(Ease::OutSine).Link(panel).Start();
}

}  // namespace

// A tab.

void TabView::OnCreate() {
    GetToggle()->Changed.Add(this, &TabView::OnToggled);
    UpdateNotification();
    selection->SetActive(false);
}

void TabView::OnToggled(bool isOn) {
    isActive = isOn;
    if (isOn) Activate();
    else Deactivate();
    UpdateNotification();
}

void TabView::SetNotificationActive(bool active) {
    isNotificationActive = active;
    UpdateNotification();
}

void TabView::UpdateNotification() {
    if (notification) notification->SetActive(isNotificationActive && !isActive);
}

void TabView::Activate() {
    selection->SetActive(true);
    ScaleTo(maxScale);
}

void TabView::Deactivate() {
    selection->SetActive(false);
    ScaleTo(1);
}

void TabView::ScaleTo(float scale) {
    _scaleHandle.Cancel();
    _scaleHandle = flumeway::ScaleTo(*view, scale, scaleTime).Start();
}

// The bar.

void TabBarView::OnStart() {
    const Ref<ToggleGroup> toggleGroup = GetComponent<ToggleGroup>();
    for (const TabBarSet& set : tabBarSets) {
        const Ref<Toggle> toggle = set.Tab->GetToggle();
        if (!toggle->GetGroup()) toggle->SetGroup(toggleGroup);
        toggle->Changed.Add([bar = Ref<TabBarView>(this), tab = set.Tab](bool value) {
            if (bar) bar->OnToggleValueChanged(tab, value);
        });
    }
    SetActiveTab(0);
    if (!activeTab) OnToggleValueChanged(GetTab(0), true);  // a toggle that was on already tells nobody
}

int TabBarView::GetActiveTabIndex() const {
    const auto found = std::ranges::find(tabBarSets, activeTab, &TabBarSet::Tab);
    return activeTab && found != tabBarSets.end() ? int(found - tabBarSets.begin()) : -1;
}

Ref<TabView> TabBarView::GetTab(int tabIndex) const {
    return tabIndex >= 0 && tabIndex < int(tabBarSets.size()) ? tabBarSets[size_t(tabIndex)].Tab : nullptr;
}

void TabBarView::SetActiveTab(int tabIndex) const {
    if (const Ref<TabView> tab = GetTab(tabIndex)) tab->GetToggle()->SetIsOn(true);
}

void TabBarView::SetNotificationActive(int index, bool value) const {
    if (const Ref<TabView> tab = GetTab(index)) tab->SetNotificationActive(value);
}

void TabBarView::OnToggleValueChanged(Ref<TabView> tab, bool value) {
    if (!value || tab == activeTab) return;
    for (TabBarSet& set : tabBarSets)
        if (set.Tab != tab && set.Target) HidePanel(set);
    activeTab = tab;
    const int index = GetActiveTabIndex();
    if (TabBarSet& set = tabBarSets[size_t(index)]; set.Target) ShowPanel(set);
    OnTabActivated.Raise(index);
}

void TabBarView::HidePanel(TabBarSet& set) {
    set.fadeHandle.Cancel();
    set.Target->alpha = 0;
    set.Target->interactable = set.Target->blocksRaycasts = false;
    set.Target->Owner().SetActive(false);
}

void TabBarView::ShowPanel(TabBarSet& set) {
    constexpr float FADE_DURATION = 0.15f;
    const Ref<CanvasGroup> panel = set.Target;
    set.fadeHandle.Cancel();
    panel->alpha = 0;
    panel->interactable = panel->blocksRaycasts = true;
    panel->Owner().SetActive(true);
    const auto fade = [panel](float alpha) { panel->alpha = alpha; };
    set.fadeHandle = Tween(0.0f, 1.0f, FADE_DURATION, fade).Ease(Ease::InSine).Link(panel).Start();
    UIManager::Instance()->StartRoutine(ScalePanelIn(&panel->Owner()));
}

}  // namespace flumeway
