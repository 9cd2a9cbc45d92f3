// The screen after every round: the place and a banner, then the showcase, then the coins and the buttons that lead on.
// It only shows and asks; RoundRewards pays, and RoundExits knows the ways.
//
// One press counts (ResultPress). Delayed steps run in real seconds and stop
// once the player has left the round.
#pragma once

#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/motion/MotionGroup.h"
#include "game/meta/cups/results/ResultPress.h"
#include "game/ui/views/UIView.h"

namespace engine {
class ParticleSystem;
}

namespace flumeway {

class CupHUD;
class ProgressionMapInGameHud;
class RVMeterController;
class RemainPopUp;
class RoundScoreView;

class EliminationRaceScreen : public UIScreen {
    COMPONENT_TYPE(EliminationRaceScreen, UIScreen)

public:
    using Part = engine::Ref<engine::SceneObject>;
    using Text = engine::Ref<engine::Label>;
    using Button = engine::Ref<engine::Button>;
    static constexpr int RV_COIN_MULTIPLIER = 2;  // without the meter

    // The place and the banner.
    Part rankGroup;
    Part rankParentRectTransform;
    std::vector<engine::Ref<engine::Sprite>> rankSprites;  // the medals
    engine::Ref<engine::Image> rankImage;
    Part rankRays;  // for those who go on
    Text rankText;
    Part bannersGroup;
    Part qualifiedBanner;
    Part eliminatedBanner;
    Text qualifiedTextObject;
    Text eliminatedTextObject;

    // Over the showcase.
    Part commonGroup;
    engine::Ref<RemainPopUp> remainPopUp;
    engine::Ref<CupHUD> cupHUD;
    engine::Ref<ProgressionMapInGameHud> progressionMapInGameHud;  // may be none
    engine::Ref<engine::Graphic> fadeBg;
    engine::Ref<engine::ParticleSystem> ConfettisEffect;
    engine::Ref<RoundScoreView> scoreGroup;

    // The buttons.
    Part buttonGroup;
    Button DoubleRewardButton;
    Button NextRaceButton;
    Button RestartButton;
    Button ClaimCardPackButton;
    Button ContinueButton;  // may be none
    Text doubleRewardAmount;
    Text NextRaceButtonText;

    // Those that take their places where there is a meter.
    Part rvMeterGroup;
    engine::Ref<RVMeterController> rvMeterController;
    Button DoubleRewardButtonRVMeter;
    Button NextRaceButtonRVMeter;
    Button RestartButtonRVMeter;
    Button ClaimCardPackButtonRVMeter;
    Text RewardButtonTextRVMeter;
    Text rvMeterNextRaceButtonText;

    // Seconds.
    float waitBeforeFS = 2;  // from the arrival to the place
    float bannerScreenDuration = 2;
    float delayBeforeInterstitialAfterAppRater = 1;
    float durationBeforeLeavingScreen = 1.5f;  // while the coins fly

    void Show(bool isQualified, int playerPosition, bool forceShow);  // the place counts from 0; forced: at once
    void Close(bool useTransition, TransitionParams transitionParams = nullptr) override;

    // For the showcase.
    engine::Ref<engine::Sprite> GetBadge(int place) const;
    void UpdateRemainCount(int count, int target);
    void ShowScoreAndButtons(bool shown);

    void Callback_OnDoubleRewardButtonClicked();
    void Callback_OnNextButtonClicked();
    void Callback_OnRestartButtonClicked();
    void Callback_OnClaimCardPackButtonClicked();
    void Callback_OnContinueButtonClicked();

protected:
    void OnCreate() override;
    void OnClosed() override;

private:
    using Step = void (EliminationRaceScreen::*)();
    static bool HasPlayerLeftRace();
    static bool IsRvMeterEnabled();
    int RvMultiplier() const { return IsRvMeterEnabled() ? rvMeterMultiplier : RV_COIN_MULTIPLIER; }
    int CoinsForVideo() const;
    std::function<void()> WhileInRound(Step step);
    void DelayedCall(float delay, std::function<void()> callback);
    void HandleRvMeterAbTest();
    void OnRVMeterMultiplierChanged(int multiplier);
    void ResetState();
    void Hide();

    void ShowSequence();
    void WinSequence();
    void ShowFailSequence();
    void ShowInterstitialThenShowcase();
    void ShowRank();
    void ShowBanner();
    void BannerAnimation(engine::SceneObject& banner, engine::Label& label, const std::string& text);
    void ShowEliminationEnvironment();
    void ShowCommonGroup(bool shown);
    void FadeBackground(bool shown);
    void StartAnimateEarnedCoinsSequence();
    void ShowExitButton();
    void HideExitButtons();
    void HideButtons();
    void EnableAndAnimateCupHud();

    bool TakeClickAndPay();  // false: another press came first
    Part CoinsOrigin() const;
    void AfterCoinsHaveFlown(std::function<void()> then);
    void ShowAd();
    void OnRVWatched(bool success);
    void NextButtonClicked();
    void ContinueEndScreen();
    void FinishCupCompleteFlow(bool skipInterstitial, bool awardCardPack);

    int totalRaceCoinAmount = 0;
    int rvMeterMultiplier = 1;
    int _playerPosition = 0;
    bool _isQualified = false;
    ResultPress press;
    bool leavesCup = false;  // through a cup that was won
    MotionGroup _motions;
};

}  // namespace flumeway
