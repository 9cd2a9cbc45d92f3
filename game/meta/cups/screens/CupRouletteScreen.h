// The roulette before a new cup: the worlds' cards run from left to right, ever more slowly, and land on the cup's
// own. A second later the race takes the screen's place.
#pragma once

#include "engine/interface/Label.h"
#include "game/meta/cups/screens/CupRouletteWidget.h"
#include "game/ui/views/UIView.h"

#include <map>

namespace flumeway {

class CupRouletteScreen : public UIScreen {
    COMPONENT_TYPE(CupRouletteScreen, UIScreen)

public:
    using Part = engine::Ref<engine::SceneObject>;
    using Widget = engine::Ref<CupRouletteWidget>;

    Part widgetsParent;
    Widget widgetPrefab;
    Part cupHudObject;
    engine::Ref<engine::Label> choosingCupText;
    Part topArrow;
    Part botArrow;
    Part finalSelectionFxObject;       // may be none
    float marginBetweenWidgets = 100;  // units of the canvas

    void SetupData() override;
    // Over once it spins. `onComplete`, where there is one, runs in place of the race's start.
    engine::Task<> StartRouletteAsync(std::function<void()> onComplete);
    Widget GetCupIdToLoadWidget() const;  // the current cup's; the first where it has none
    // At once: the scene behind it is being taken down.
    void Open(bool, TransitionParams transitionParams = nullptr) override { UIScreen::Open(false, transitionParams); }

protected:
    void OnFrame() override;
    void OnClosed() override;

private:
    engine::Task<> PrepareCupRouletteWidgetsAsync(engine::CancelToken life);
    engine::Task<> RefreshWidgetSpritesAsync(engine::CancelToken life);
    engine::Task<> LoadWidgetSpriteAsync(Widget widget, std::string imageWorldId, engine::CancelToken life);
    float SetWidgetsPositions();  // gives the x of the last
    void OnWidgetHasReachedTargetPosition(Widget widget);
    void OnFinishingWidgetFinishedFinalMovement(Widget widget);
    void BumpScaleCupHud();

    std::vector<Widget> widgets;
    Widget leftMostWidget;
    std::map<std::string, std::string> _imageWorldIds;  // by a card's world: whose picture it shows
    engine::Task<> widgetsReady;
    bool canRoulette = false;
    float rouletteTimer = 0;  // seconds
    std::vector<engine::TweenHandle> landing;
};

}  // namespace flumeway
