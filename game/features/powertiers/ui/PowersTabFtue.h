// Leads the player to the powers' tab: its icon, its badge, and once a hint that dims all else.
#pragma once

#include "engine/async/Routine.h"
#include "engine/async/Tween.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/EventSystem.h"
#include "engine/picture/Sprite.h"

namespace flumeway {

class NavigationTab;
class UIScreen;

// On the tab while it is lifted.
class PowersTabFtuePress : public engine::Component,
                           public engine::PointerDownHandler,
                           public engine::PointerUpHandler {
    COMPONENT_TYPE(PowersTabFtuePress, engine::Component)

public:
    engine::Event<> Pressed;
    engine::Event<> Released;

    void OnPointerDown(engine::PointerEvent&) override { Pressed.Raise(); }
    void OnPointerUp(engine::PointerEvent&) override { Released.Raise(); }
};

// The hint: a dim over everything, above which the tab pulses, with a hand that points at it, and can be touched.
class PowersTabFtue : public engine::Component {
    COMPONENT_TYPE(PowersTabFtue, engine::Component)

public:
    static PowersTabFtue& Create(engine::Canvas& root);
    void Show(NavigationTab& tab, std::function<void()> onTapped);  // nothing while it shows
    void Hide();
    bool IsShowing() const { return bool(_tab); }

    engine::Ref<engine::Sprite> handIcon;  // points upwards

protected:
    void OnDestroy() override { GiveTabBack(); }

private:
    void PointAtTab();
    void Pulse(float delay);
    void Fade(float alpha);
    void OnTabToggled(bool isOn);
    void GiveTabBack();

    engine::Ref<NavigationTab> _tab;
    engine::Ref<engine::Canvas> _tabCanvas;
    engine::Ref<PowersTabFtuePress> _press;
    engine::Ref<engine::SceneObject> _hand;
    float _tabScale = 1;
    std::function<void()> _onTapped;
    engine::TweenHandle _fadeHandle;
    engine::TweenHandle _pulseHandle;
};

// Stands beside PowerTiersRuntime, and follows the menus.
class PowersTabGuide : public engine::Component {
    COMPONENT_TYPE(PowersTabGuide, engine::Component)

public:
    static constexpr float TabFtueClearSeconds = 1.5f;  // for which nothing else must have asked for the player

    engine::Ref<engine::Sprite> powersTabIcon;  // with power levels
    engine::Ref<engine::Sprite> handIcon;

    static bool IsTabFtueCupReached(int cupsFinished, int fromCup) {
        return cupsFinished >= fromCup || cupsFinished < 0 || fromCup < 1;
    }

protected:
    void OnStart() override;

private:
    void OnScreenOpened(engine::Ref<UIScreen> screen);
    void ApplyPowersTabLook(bool hasPowerLevels);
    void MarkPowersTabFtueDone();
    bool ShouldShowPowersTabFtue() const;
    static bool IsMenuClear(engine::Ref<NavigationTab> tab);
    engine::Routine RunPowersTabFtue();

    engine::Ref<engine::Sprite> _powersTabDefaultIcon;
    engine::Ref<PowersTabFtue> _tabFtue;
    engine::RoutineHandle hint;
    bool _isTabFtueTapped = false;  // in this visit to the menu
};

}  // namespace flumeway
