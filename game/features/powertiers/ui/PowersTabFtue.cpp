#include "game/features/powertiers/ui/PowersTabFtue.h"

#include "engine/core/Time.h"
#include "engine/interface/Selectable.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/features/powertiers/ui/BuiltParts.h"
#include "game/features/powerups/upgrades/PowerUpsUIV2Screen.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/meta/shop/menu/MainMenuScreen.h"
#include "game/meta/shop/menu/MainMenuTurns.h"
#include "game/race/flow/EventBus.h"
#include "game/ui/animation/PartMotions.h"
#include "game/ui/navigation/NavigationBar.h"
#include "game/ui/navigation/NavigationTab.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(PowersTabFtuePress)
FIELDS(PowersTabFtue)
FIELDS(PowersTabGuide, powersTabIcon, handIcon)

PowersTabFtue& PowersTabFtue::Create(Canvas& root) {
    constexpr float DimAlpha = 0.7f;
    return BuiltParts::NewDim("PowersTabFtueDim", root.Owner(), Color::Black().WithAlpha(DimAlpha))
        .Owner()
        .AddComponent<PowersTabFtue>();
}

void PowersTabFtue::Show(NavigationTab& tab, std::function<void()> onTapped) {
    constexpr float PulseRestartDelay = 0.35f;
    if (IsShowing()) return;
    _tab = &tab;
    _onTapped = std::move(onTapped);
    Owner().SetActive(true);
    Fade(1);
    _tabCanvas = &BuiltParts::Lift(tab.Owner());
    _tabScale = tab.Owner().LocalScale().x;
    _press = &tab.Owner().AddComponent<PowersTabFtuePress>();
    _press->Pressed.AddOwned(this, [this] { _pulseHandle.Cancel(); });
    _press->Released.AddOwned(this, [this] { Pulse(PulseRestartDelay); });
    tab.GetToggle()->Changed.Add(this, &PowersTabFtue::OnTabToggled);
    PointAtTab();
    Pulse(0);
}

// From above; as a part of the tab it moves with its pulse.
void PowersTabFtue::PointAtTab() {
    constexpr float Size = 150, AboveTab = 110;
    Image& hand = BuiltParts::NewImage("Hand", _tab->Owner(), {0.5f, 1}, {0.5f, 1});
    hand.SetSprite(handIcon);
    RectTransform& rect = *RectTransform::Of(hand.Owner());
    rect.SetSizeDelta({Size, Size});
    rect.SetAnchoredPosition({0, AboveTab});
    hand.Owner().SetLocalRotation(Quaternion::Euler(0, 0, 180));
    _hand = &hand.Owner();
}

void PowersTabFtue::Pulse(float delay) {
    constexpr float PulseScale = 1.15f, PulseSeconds = 0.4f;
    _pulseHandle.Cancel();
    _pulseHandle = PartMotions::Scale(&_tab->Owner(), _tabScale, _tabScale * PulseScale, PulseSeconds)
                       .Ease(Ease::InOutSine)
                       .Loops(-1, LoopType::Yoyo)
                       .Delay(delay)
                       .Unscaled()
                       .Start();
}

void PowersTabFtue::Fade(float alpha) {
    constexpr float FadeSeconds = 0.25f;
    const Ref<CanvasGroup> dim = GetComponent<CanvasGroup>();
    dim->blocksRaycasts = alpha > 0;
    _fadeHandle.Cancel();
    _fadeHandle = PartMotions::Fade(dim, dim->alpha, alpha, FadeSeconds)
                      .Unscaled()
                      .OnComplete([=] { dim->Owner().SetActive(alpha > 0); })
                      .Start();
}

void PowersTabFtue::OnTabToggled(bool isOn) {
    if (!isOn || !IsShowing()) return;
    const std::function<void()> tapped = _onTapped;
    Hide();
    tapped();
}

void PowersTabFtue::Hide() {
    if (!IsShowing()) return;
    Fade(0);
    GiveTabBack();
}

void PowersTabFtue::GiveTabBack() {
    const Ref<NavigationTab> tab = std::exchange(_tab, nullptr);
    _pulseHandle.Cancel();
    if (!tab) return;
    tab->GetToggle()->Changed.Remove(this, &PowersTabFtue::OnTabToggled);
    tab->Owner().SetLocalScale(Vector3::One() * _tabScale);
    Destroy(_hand);
    Destroy(_press);
    Destroy(_tabCanvas);
}

// When it shows.

namespace {

bool IsMainMenu(Ref<UIScreen> screen) { return dynamic_cast<MainMenuScreen*>(screen.Get()) != nullptr; }

}  // namespace

void PowersTabGuide::OnStart() {
    UIManager::Instance()->OnScreenOpened.Add(this, &PowersTabGuide::OnScreenOpened);
    CurrencyManager::Instance()->CurrencyBalanceChanged.AddOwned(
        this, [](CurrencyType, int, Ref<SceneObject>) { PowerTiersRuntime::Instance()->RefreshPowersBadge(); });
    EventBus::OnLevelNumberChanged.AddOwned(this, [](int) {
        NavigationBar::Instance()->SetUnlockedState<PowerUpsUIV2Screen>(PowerUpsUIV2Screen::IsTabUnlocked());
    });
}

void PowersTabGuide::OnScreenOpened(Ref<UIScreen> screen) {
    const bool hasPowerLevels = PowerTiersRuntime::IsPowerLevelEnabled();
    if (hasPowerLevels && dynamic_cast<PowerUpsUIV2Screen*>(screen.Get())) MarkPowersTabFtueDone();
    if (!IsMainMenu(screen)) return;
    ApplyPowersTabLook(hasPowerLevels);
    PowerTiersRuntime::Instance()->RefreshPowersBadge();
    _isTabFtueTapped = false;
    if (!hint.IsRunning()) hint = StartRoutine(RunPowersTabFtue());
}

void PowersTabGuide::ApplyPowersTabLook(bool hasPowerLevels) {
    Image& icon = *NavigationBar::Instance()->FindTab<PowerUpsUIV2Screen>()->image;
    if (!_powersTabDefaultIcon) _powersTabDefaultIcon = icon.GetSprite();
    icon.SetSprite(hasPowerLevels ? powersTabIcon : _powersTabDefaultIcon);
}

void PowersTabGuide::MarkPowersTabFtueDone() {
    PowerTiersRuntime& runtime = *PowerTiersRuntime::Instance();
    if (_tabFtue) _tabFtue->Hide();
    if (!std::exchange(runtime.Progress().Data.TabFtueDone, true)) runtime.SaveProgress();
}

bool PowersTabGuide::ShouldShowPowersTabFtue() const {
    const Ref<CupManager> cups = CupManager::Registered();
    const PowerTiersRemoteConfig& config = PowerTiersRuntime::Config();
    return PowerTiersRuntime::IsPowerLevelEnabled() && config.PowersTabFtueEnabled && !_isTabFtueTapped &&
           !PowerTiersRuntime::Instance()->Progress().Data.TabFtueDone && PowerUpsUIV2Screen::IsTabUnlocked() &&
           IsTabFtueCupReached(cups ? cups->CurrentCupNumber() - 1 : -1, config.PowersTabFtueFromCup);
}

bool PowersTabGuide::IsMenuClear(Ref<NavigationTab> tab) {
    return MainMenuTurns::Instance()->IsFree() && tab->IsActiveAndEnabled() && tab->GetToggle()->IsInteractable();
}

Routine PowersTabGuide::RunPowersTabFtue() {
    const Ref<NavigationTab> tab = NavigationBar::Instance()->FindTab<PowerUpsUIV2Screen>();
    float clearSeconds = 0;
    while (ShouldShowPowersTabFtue() && IsMainMenu(UIManager::Instance()->CurrentScreen())) {
        if (!_tabFtue) {
            _tabFtue = &PowersTabFtue::Create(*tab->FindAbove<Canvas>()->Root());
            _tabFtue->handIcon = handIcon;
        }
        clearSeconds = IsMenuClear(tab) ? clearSeconds + Time::UnscaledDelta() : 0;
        if (clearSeconds >= TabFtueClearSeconds) _tabFtue->Show(*tab, [this] { _isTabFtueTapped = true; });
        else _tabFtue->Hide();
        co_await NextFrame();
    }
    if (_tabFtue) _tabFtue->Hide();
}

}  // namespace flumeway
