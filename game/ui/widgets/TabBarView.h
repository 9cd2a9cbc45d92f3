// A row of tabs inside a screen, each with a panel that shows while it is chosen. The bar's object carries a
// ToggleGroup, each tab's a Toggle. The first tab is chosen at the start.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/Selectable.h"

namespace flumeway {

class TabView : public engine::Component {
    COMPONENT_TYPE(TabView, engine::Component)

public:
    float scaleTime = 0.2f;                         // seconds
    float maxScale = 1.1f;                          // while it is chosen
    engine::Ref<engine::SceneObject> view;          // what grows
    engine::Ref<engine::SceneObject> selection;     // shown while it is chosen
    engine::Ref<engine::SceneObject> notification;  // a badge, never shown while it is chosen; may be missing

    engine::Ref<engine::Toggle> GetToggle() const { return GetComponent<engine::Toggle>(); }
    void SetNotificationActive(bool active);
    void UpdateNotification();
    void Activate();
    void Deactivate();

protected:
    void OnCreate() override;

private:
    void OnToggled(bool isOn);
    void ScaleTo(float scale);

    bool isActive = false;
    bool isNotificationActive = false;
    engine::TweenHandle _scaleHandle;
};

struct TabBarSet {
    engine::Ref<TabView> Tab;
    engine::Ref<engine::CanvasGroup> Target;  // its panel; may be missing
    engine::TweenHandle fadeHandle;
    static const engine::FieldTable& Fields();
};

class TabBarView : public engine::Component {
    COMPONENT_TYPE(TabBarView, engine::Component)

public:
    std::vector<TabBarSet> tabBarSets;
    engine::Event<int> OnTabActivated;  // never twice for the same tab in a row

    int GetActiveTabIndex() const;                    // -1 before the first
    engine::Ref<TabView> GetTab(int tabIndex) const;  // none outside the list
    void SetActiveTab(int tabIndex) const;
    void SetNotificationActive(int index, bool value) const;

protected:
    void OnStart() override;

private:
    void OnToggleValueChanged(engine::Ref<TabView> tab, bool value);
    static void HidePanel(TabBarSet& set);
    static void ShowPanel(TabBarSet& set);

    engine::Ref<TabView> activeTab;
};

}  // namespace flumeway
