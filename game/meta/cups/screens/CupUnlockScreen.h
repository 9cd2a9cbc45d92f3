// The ceremony between a completed cup and the one that it unlocked: each one's card and panel, one after the other.
#pragma once

#include "game/meta/cups/cups/CupData.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class CupHUD;
class CupRouletteWidget;

class CupUnlockScreen : public UIScreen {
    COMPONENT_TYPE(CupUnlockScreen, UIScreen)

public:
    using Part = engine::Ref<engine::SceneObject>;
    using Widget = engine::Ref<CupRouletteWidget>;

    Part widgetsParent;
    Widget widgetPrefab;
    engine::Ref<CupHUD> cupHudObject;
    Part choosingCupTextObject;  // announces the new one
    Part finalSelectionFxObject;

    // `onComplete` comes at the end, and after a failure; never after another start, or once the screen is hidden.
    void StartUnlock(const CupData& completed, const CupData& unlocked, std::function<void()> onComplete);
    // At once: the scene behind it is being taken down.
    void Open(bool, TransitionParams transitionParams = nullptr) override { UIScreen::Open(false, transitionParams); }

protected:
    void OnCreate() override;
    void OnDisable() override { CancelSequence(); }

private:
    void CancelSequence() { _sequenceCancellation.Cancel(); }
    void ClearWidgets();
    engine::Task<> PlaySequenceAsync(CupData completed, CupData unlocked, std::function<void()> onComplete,
                                     engine::CancelToken token);
    engine::Task<> ShowCompletedAsync(CupData cup, engine::CancelToken token);
    engine::Task<> ShowUnlockedAsync(CupData cup, engine::CancelToken token);
    engine::Task<Widget> CreateWidgetAsync(std::string worldId, engine::CancelToken token);
    void ShowHud(const CupData& cup, bool withReward);
    void PlaySelectionFx();

    Widget _completedCupWidget;
    Widget _unlockedCupWidget;
    engine::CancelSource _sequenceCancellation;
};

}  // namespace flumeway
