// The tabs below the menus. A press, or OpenTab in code, loads the tab's screen the first time, slides it in and moves
// the highlight; the last request wins. Screens are named by their class, which needs no more than a declaration:
//
//     class IAPShopScreen;
//     NavigationBar::Instance()->OpenTab<IAPShopScreen>();
//
// Whoever leaves the menus hides the bar.
#pragma once

#include "game/foundation/SingletonMB.h"
#include "game/ui/navigation/NavigationTab.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class SkinMissionPreview;

struct NavigationSet {
    std::string Name;  // in capitals: the key of its title
    bool ActivateOnStart = false;
    engine::Ref<NavigationTab> tab;
    engine::Ref<UIScreen> screen;  // none until it is first shown
    static const engine::FieldTable& Fields();
};

// The tile under the active tab.
class NavigationBarSelection : public engine::Component {
    COMPONENT_TYPE(NavigationBarSelection, engine::Component)

public:
    float Duration = 0.25f;
    engine::Ease EaseType = engine::Ease::OutCubic;
    engine::Ref<engine::SceneObject> LeftArrow, RightArrow;  // whether there are more tabs on that side

    void Animate(engine::Ref<engine::SceneObject> targetTransform, bool leftArrowEnabled, bool rightArrowEnabled);

private:
    engine::Routine MoveTo(engine::Ref<engine::SceneObject> target, bool leftArrowEnabled, bool rightArrowEnabled);
    engine::TweenHandle _moveHandle;
};

class NavigationBar : public SingletonMB<NavigationBar> {
    COMPONENT_TYPE(NavigationBar, SingletonMB<NavigationBar>)

public:
    static constexpr int SHOP_TAB_INDEX = 0, CARDS_TAB_INDEX = 1, HOME_TAB_INDEX = 2;

    std::vector<NavigationSet> navigationSets;  // from the left
    engine::Ref<NavigationBarSelection> selection;
    engine::Ref<SkinMissionPreview> _skinMissionPreview;  // may be none

    void Show();
    void Hide(bool clean);               // clean: no tab is the active one any more
    void SetInteractable(bool active);   // locked tabs stay as they are
    void SetInputBlocked(bool blocked);  // the play button too
    engine::Task<> PlaySkinMissionCompletionRevealAsync();

    template <class T>
    engine::Ref<NavigationTab> FindTab() const {
        return FindTab(engine::TypeName<T>());
    }
    template <class T>
    void OpenTab() {
        OpenTab(engine::TypeName<T>());
    }
    template <class T>
    void SetNotificationActive(bool active) {
        if (const engine::Ref<NavigationTab> tab = FindTab<T>()) tab->SetNotificationActive(active);
    }
    template <class T>
    void SetUnlockedState(bool isUnlocked) {
        SetUnlockedState(engine::TypeName<T>(), isUnlocked);
    }

    engine::Ref<NavigationTab> ActiveTab() const { return activeTab; }

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    using Tab = engine::Ref<NavigationTab>;
    Tab FindTab(std::string_view screenType) const;
    void OpenTab(std::string_view screenType);
    void SetUnlockedState(std::string_view screenType, bool isUnlocked);
    int IndexOf(const Tab& tab) const;  // -1: none

    void OnToggleValueChanged(Tab tab, bool value);
    engine::Task<> SwitchTo(int index);
    void Light(const Tab& tab);  // it alone looks active
    void ActivateTab(int index);
    void RefreshSkinMissionPreview();
    engine::Ref<engine::CanvasGroup> PlayButtonCanvasGroup();

    Tab activeTab;
    int requests = 0;  // a switch whose number is no longer the last one ends itself
    engine::TweenHandle appearing;
    engine::Ref<engine::CanvasGroup> _playButtonCanvasGroup;
};

}  // namespace flumeway
