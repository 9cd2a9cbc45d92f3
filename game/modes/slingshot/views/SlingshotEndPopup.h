// The result of a shot, inside the slingshot's screen: the pool's rewards first, then what the run pays, with a meter
// that multiplies it for a video.
#pragma once

#include "engine/interface/Canvas.h"
#include "engine/interface/Image.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "engine/scene/Component.h"
#include "game/foundation/motion/MotionGroup.h"

namespace flumeway {

class BarWithAmount;
class RVMeterController;
class SlingshotPoolRewardsView;

class SlingshotEndPopup : public engine::Component {
    COMPONENT_TYPE(SlingshotEndPopup, engine::Component)

public:
    using Action = std::function<void()>;

    void Setup(Action onRestart) { _onRestart = std::move(onRestart); }
    void Show(Action onComplete);  // which comes when it takes presses
    void Hide();
    void OnClosed();
    void TryClose(Action callback);  // pays first; refused once it is closing

    void OnRVMeterButtonClicked();
    void OnRestartButtonClicked();

protected:
    void OnDisable() override { motions.Kill(); }

private:
    using Part = engine::Ref<engine::SceneObject>;
    enum class State { Open, InVideo, Closing };

    void SetupPopup();
    void SetupPopupButtons();
    void PlayPopupOpeningSequence(Action onComplete);
    static void ExplainEvent(const Action& then);
    void SetMeterRunning(bool isRunning);
    void OnRVMeterMultiplierChanged(int multiplier);
    void ShowAd();
    void OnRVWatched(bool success);
    void GiveCurrency();

    Part _slingshotEndUI;
    engine::Ref<SlingshotPoolRewardsView> _slingshotRewardUI;
    engine::Ref<engine::Image> _popupBackground;
    engine::Ref<engine::Sprite> _popupBaseReachedSprite, _popupBaseFailSprite;
    Part _popupPoolReachedHeader, _popupPoolMissedHeader;
    engine::Ref<engine::Image> _poolReachedIcon;
    engine::Ref<engine::Sprite> _chestClosedIcon, _chestOpenIcon;
    engine::Ref<engine::Label> _popupDistanceText, _positionText;
    engine::Ref<BarWithAmount> _objectiveBar;
    Part _percentageBubble;
    engine::Ref<engine::Image> _coinRewardIcon;
    engine::Ref<engine::Label> _scoreText, _multiplierText;
    Part _multiplierPanel;
    Part _newBestPanel;  // names the bonus for it
    engine::Ref<engine::Label> _newBestText;
    engine::Ref<RVMeterController> _rvMeterController;
    engine::Ref<engine::Button> _rvButton;
    engine::Ref<engine::Image> _rvButtonCurrencyIcon;
    engine::Ref<engine::Sprite> _doubleSlingCoinIcon;
    engine::Ref<engine::Label> _rvMeterText;
    engine::Ref<engine::CanvasGroup> _endButtonsPanel;
    engine::Ref<engine::Button> _restartButton;
    engine::Ref<engine::Label> _restartButtonText;

    Action _onRestart;
    State state = State::Open;
    MotionGroup motions;
    engine::TweenHandle videoRequest;
};

}  // namespace flumeway
