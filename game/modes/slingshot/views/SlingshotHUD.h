// The screen over the slingshot: the aim and the upgrades before a shot, the way to the pool during it, and the result
// after it.
#pragma once

#include "engine/interface/Label.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/modes/slingshot/SlingshotModeManager.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class SlingshotEndPopup;
class SlingshotStatsCard;

class SlingshotHUD : public UIScreen {
    COMPONENT_TYPE(SlingshotHUD, UIScreen)

public:
    using Action = std::function<void()>;

    using UIScreen::Open;
    void Open(SlingshotPhase phase, Action onClose, Action onRestart);  // it follows the phases from here on
    void EnterFlight();                                                 // until here
    void PreOpen() override;
    void Close(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void HideEndPopup();
    engine::Ref<PlayerDistanceCompletionTracker> DistanceTracker() const {
        return verticalPlayerDistanceProgressTracker;
    }

    void OnBackButtonClicked();
    void OnInfoButtonClicked();

protected:
    void OnFrame() override;

private:
    using Part = engine::Ref<engine::SceneObject>;

    std::array<engine::Ref<SlingshotStatsCard>, 3> Cards() const {
        return {velocityCard, heightCard, scoreMultiplierCard};
    }
    void Initialize();
    void Unsubscribe();
    void OnSlingshotModeUpdated(SlingshotPhase phase);
    void OnFtueStepChanged();
    void RefreshView(SlingshotPhase phase);
    void RefreshDistancePanel();
    static std::string GoalText();
    void RefreshCards(bool areShown);
    void RefreshAvailability();
    void RefreshFtuePanel();
    void BobHands();
    void DismissUpgradeFtue();

    Part _overlay, _backButton, _infoButton, _distancePanel, _statsPanel, _celebrationFX;
    engine::Ref<SlingshotStatsCard> velocityCard, heightCard, scoreMultiplierCard;
    engine::Ref<engine::Label> _distanceText;
    engine::Ref<PlayerDistanceCompletionTracker> verticalPlayerDistanceProgressTracker;
    engine::Ref<engine::CanvasGroup> _ftueObjectiveIndicator, _ftueUpgradeIndicator;
    std::vector<Part> _ftueUpgradeHands;
    engine::Vector2 _upgradeHandOffset;  // from the top of its card
    engine::Ref<SlingshotEndPopup> _slingshotEndPopup;

    MotionGroup _ftueMotions, _cardMotions;
    SlingshotPhase _currentPhase = SlingshotPhase::Disabled;
    bool _initialized = false;
    bool areCardsShown = false;
    bool _isUpgradeFtueDismissed = false;
    Action _onClosed;
};

}  // namespace flumeway
