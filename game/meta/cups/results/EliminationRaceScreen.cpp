// What the screen shows, up to its buttons.
#include "game/meta/cups/results/EliminationRaceScreen.h"

#include "engine/core/FormatCulture.h"
#include "engine/picture/ParticleSystem.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/motion/Vibration.h"
#include "game/foundation/records/ServiceRecords.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/map/ProgressionMapInGameHud.h"
#include "game/meta/cups/results/RoundExits.h"
#include "game/meta/cups/results/RoundScoreView.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/cups/rounds/QualificationPopUp.h"
#include "game/meta/cups/screens/CupHUD.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/meta/shop/meter/RVMeterController.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/ShowPart.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(EliminationRaceScreen, rankGroup, rankParentRectTransform, rankSprites, rankImage, rankRays, rankText,
       bannersGroup, qualifiedBanner, eliminatedBanner, qualifiedTextObject, eliminatedTextObject, commonGroup,
       remainPopUp, cupHUD, progressionMapInGameHud, fadeBg, ConfettisEffect, scoreGroup, buttonGroup,
       DoubleRewardButton, NextRaceButton, RestartButton, ClaimCardPackButton, ContinueButton, doubleRewardAmount,
       NextRaceButtonText, rvMeterGroup, rvMeterController, DoubleRewardButtonRVMeter, NextRaceButtonRVMeter,
       RestartButtonRVMeter, ClaimCardPackButtonRVMeter, RewardButtonTextRVMeter, rvMeterNextRaceButtonText,
       waitBeforeFS, bannerScreenDuration, delayBeforeInterstitialAfterAppRater, durationBeforeLeavingScreen)
METHODS(EliminationRaceScreen, Callback_OnDoubleRewardButtonClicked, Callback_OnNextButtonClicked,
        Callback_OnRestartButtonClicked, Callback_OnClaimCardPackButtonClicked, Callback_OnContinueButtonClicked)

// Its life.

void EliminationRaceScreen::OnCreate() {
    // The same two calls as in Close, so the first round starts from the same look as later ones.
    UIScreen::OnCreate();
    ResetState();
    Hide();
}

void EliminationRaceScreen::Show(bool isQualified, int playerPosition, bool forceShow) {
    const EliminationRaceManager& rounds = *EliminationRaceManager::Instance();
    const bool isArea = CupManager::IsAreasActive();
    _playerPosition = playerPosition;
    _isQualified = isQualified;
    press.Reset();
    ShowPart(progressionMapInGameHud, false);  // before there is something on it
    ShowPart(cupHUD, !isArea);
    // The last race is left out: EnableAndAnimateCupHud sets the completed state for it instead.
    if (!isArea && isQualified && !rounds.JustCompletedLastRace())
        cupHUD->SetPendingCompletedRace(rounds.LastCompletedRaceLevel());
    commonGroup->SetActive(false);
    // The buttons have to be swapped before the sequence, which with forceShow starts inside this
    // very call.
    HandleRvMeterAbTest();
    DelayedCall(forceShow ? 0 : waitBeforeFS, WhileInRound(&EliminationRaceScreen::ShowSequence));
}

void EliminationRaceScreen::Close(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Close(useTransition, std::move(transitionParams));
    ResetState();
    Hide();
}

// The showcase stays behind the last page until something covers both; other ways out put it away themselves.
void EliminationRaceScreen::OnClosed() {
    UIScreen::OnClosed();
    // The flag is taken and cleared in one go, so it counts for this close alone, whether or not
    // the player is still in the round.
    if (std::exchange(leavesCup, false) && !HasPlayerLeftRace())
        EliminationRaceManager::Instance()->HideEliminationEnvironment();
}

void EliminationRaceScreen::ResetState() {
    press.Reset();
    totalRaceCoinAmount = 0;
    HideButtons();
    ShowPart(qualifiedBanner, false);
    ShowPart(eliminatedBanner, false);
    rvMeterController->ResumeMovement();
    SetScale(*rankParentRectTransform, 1);
}

void EliminationRaceScreen::Hide() {
    // Waiting steps from DelayedCall are tracked here too, so this drops them along with the
    // tweens.
    _motions.Kill();
    scoreGroup->Stop();
    cupHUD->ClearPendingCompletedRace();
    if (progressionMapInGameHud) progressionMapInGameHud->Stop();
    bannersGroup->SetActive(false);
    rankGroup->SetActive(false);
    ShowScoreAndButtons(false);
    ShowCommonGroup(false);
    // The counterpart of Add in HandleRvMeterAbTest. It does not ask whether the meter is on, so
    // the listener goes even if the feature was switched off meanwhile.
    rvMeterController->OnMultiplierChanged.Remove(this, &EliminationRaceScreen::OnRVMeterMultiplierChanged);
}

// Asked when a delayed step runs, not when it is planned.
bool EliminationRaceScreen::HasPlayerLeftRace() { return !EliminationRaceManager::Instance()->QualificationEnded(); }

// Wraps a step so that it tests the screen and the round at the moment of the call. Timers and ads
// can hold the result and call it late; it then does nothing.
std::function<void()> EliminationRaceScreen::WhileInRound(Step step) {
    return [self = Ref(this), step] {
        if (self && !HasPlayerLeftRace()) (self.Get()->*step)();
    };
}

void EliminationRaceScreen::DelayedCall(float delay, std::function<void()> callback) {
    // Without a delay the callback runs before this method returns, so a caller must have prepared
    // beforehand whatever it needs.
    if (delay <= 0) return callback();
    _motions.Track(After(delay, *this, std::move(callback), TweenClock::Unscaled));
}

// The meter.

bool EliminationRaceScreen::IsRvMeterEnabled() {
    return FeatureManager::IsOn(&FeatureConfiguration::rvMeterRemoteConfig);
}

void EliminationRaceScreen::HandleRvMeterAbTest() {
    if (!IsRvMeterEnabled()) return;
    // The fields themselves are overwritten, so the rest of the screen handles one set of buttons
    // and need not ask which. ContinueButton has no counterpart and stays.
    DoubleRewardButton = DoubleRewardButtonRVMeter;
    NextRaceButton = NextRaceButtonRVMeter;
    RestartButton = RestartButtonRVMeter;
    ClaimCardPackButton = ClaimCardPackButtonRVMeter;
    rvMeterMultiplier = Max(1, rvMeterController->CurrentMultiplier());  // its arrow went on since the last round
    rvMeterController->OnMultiplierChanged.Add(this, &EliminationRaceScreen::OnRVMeterMultiplierChanged);
}

// The multiplier is the meter's last value where there is a meter, and RV_COIN_MULTIPLIER
// otherwise.
int EliminationRaceScreen::CoinsForVideo() const {
    return EliminationRaceManager::Instance()->Rewards().CoinsForVideo(RvMultiplier());
}

void EliminationRaceScreen::OnRVMeterMultiplierChanged(int multiplier) {
    rvMeterMultiplier = multiplier;
    RewardButtonTextRVMeter->SetText(std::to_string(CoinsForVideo()));
}

// The place and the banner.

void EliminationRaceScreen::ShowSequence() {
    constexpr float BannerBeforeAd = 5;  // seconds
    if (!_isQualified) return ShowFailSequence();
    const AdsConfig& ads = FeatureManager::Configuration().adsConfig.Config();
    // With AdAfterPlacement the place comes first, the ad 5 seconds later, then the showcase.
    // Without it the ad comes at once and the place follows. AdAfterNext leaves out this ad and
    // goes straight to the next step.
    const auto next = WhileInRound(ads.AdAfterPlacement ? &EliminationRaceScreen::ShowEliminationEnvironment
                                                        : &EliminationRaceScreen::WinSequence);
    if (ads.AdAfterPlacement) WinSequence();
    DelayedCall(ads.AdAfterPlacement ? BannerBeforeAd : 0, [next, isAdLater = ads.AdAfterNext] {
        // The next step tests this for itself; the test here keeps the ad away from a player who
        // has left.
        if (HasPlayerLeftRace()) return;
        if (isAdLater) next();
        else RoundExits::ShowInterstitial(true, next);
    });
}

void EliminationRaceScreen::WinSequence() {
    ShowRank();
    SoundEffect::Play_WinJingle();
    // With AdAfterPlacement, ShowSequence already leads on to the showcase, and a second timer
    // here would open it twice.
    if (!FeatureManager::Configuration().adsConfig.Config().AdAfterPlacement)
        DelayedCall(bannerScreenDuration, WhileInRound(&EliminationRaceScreen::ShowEliminationEnvironment));
}

void EliminationRaceScreen::ShowFailSequence() {
    ShowRank();
    SoundEffect::Play_Lose();
    // Counts from the place, not from the banner: with 2 seconds here and the banner 1 second
    // late, the banner stands for about 1 second before the ad. The two ad settings of a won round
    // play no part.
    DelayedCall(bannerScreenDuration, WhileInRound(&EliminationRaceScreen::ShowInterstitialThenShowcase));
}

void EliminationRaceScreen::ShowInterstitialThenShowcase() {
    RoundExits::ShowInterstitial(false, WhileInRound(&EliminationRaceScreen::ShowEliminationEnvironment));
}

Ref<Sprite> EliminationRaceScreen::GetBadge(int place) const {
    // Places beyond the list get its last badge: with 3 sprites, place 7 gives index 2. There must
    // be at least one sprite, as at() throws on an empty list.
    return rankSprites.at(size_t(Clamp(place, 0, int(rankSprites.size()) - 1)));
}

// The banner follows it.
void EliminationRaceScreen::ShowRank() {
    constexpr int Medals = 3;
    constexpr float RANK_SCALE_DURATION = 0.25f, BANNER_SHOW_DELAY = 1;
    // The position counts from 0 and the place from 1: positions 0 to 2 show a medal, while
    // position 3 shows the number 4 with a smaller postfix.
    const int place = _playerPosition + 1;
    rankGroup->SetActive(true);
    ShowPart(rankRays, _isQualified);
    ShowPart(rankImage, place <= Medals);
    ShowPart(rankText, place > Medals);
    rankImage->SetSprite(GetBadge(_playerPosition));
    rankText->SetText(Format("{0}<size=50%>{1}", place, GameManager::GetOrdinalPostfix(place)));
    // Runs when the place has finished growing, not when it appears.
    const auto pay = [this] { EliminationRaceManager::Instance()->Rewards().GiveXPforRank(&rankImage->Owner()); };
    _motions.Track(
        ScaleIn(*rankParentRectTransform, RANK_SCALE_DURATION).Ease(Ease::OutBounce).OnComplete(pay).Start());
    DelayedCall(BANNER_SHOW_DELAY, WhileInRound(&EliminationRaceScreen::ShowBanner));
}

void EliminationRaceScreen::ShowBanner() {
    const EliminationRaceManager& rounds = *EliminationRaceManager::Instance();
    bannersGroup->SetActive(true);
    if (!_isQualified) {
        BannerAnimation(*eliminatedBanner, *eliminatedTextObject,
                        Localization::TranslationOr("ELIMINATED_EXCLAM_MARK", "Eliminated!"));
    } else {
        // Winners and qualified players share one banner; only the words differ.
        const bool isWinner = rounds.JustCompletedLastRace() || rounds.UseWinnerBannerForQualified();
        BannerAnimation(*qualifiedBanner, *qualifiedTextObject,
                        isWinner ? Localization::TranslationOr("WINNER_EXCLAM_MARK", "Winner!")
                                 : Localization::TranslationOr("QUALIFIED_EXCLAM_MARK", "Qualified!"));
    }
    HapticManager::Apply(HapticEvent::ButtonUI);
}

void EliminationRaceScreen::BannerAnimation(SceneObject& banner, Label& label, const std::string& text) {
    constexpr float BANNER_SCALE_DURATION = 0.25f, BANNER_TEXT_DELAY = 0.2f;
    constexpr float BANNER_BUMP = 0.2f, BANNER_BUMP_DURATION = 0.2f;
    label.SetText(text);
    // Flattened before it is switched on, so it does not flash at full height before the tween
    // unfolds it.
    banner.SetLocalScale({1, 0, 1});
    banner.SetActive(true);
    const auto bump = [this, banner = Ref(&banner)] {
        _motions.Track(Vibration::BumpScale(banner, BANNER_BUMP, BANNER_BUMP_DURATION, Ease::OutBounce));
    };
    _motions.Track(ScaleTo(banner, 1, BANNER_SCALE_DURATION).Ease(Ease::OutBounce).Start());
    // The words start after 0.2 seconds and take 0.25, so the bump comes at about 0.45. The
    // banner's own tween has ended at 0.25 by then, and the two do not pull at the same scale.
    Tween words = ScaleIn(label.Owner(), BANNER_SCALE_DURATION).Ease(Ease::OutBounce).Delay(BANNER_TEXT_DELAY);
    _motions.Track(words.OnComplete(bump).Start());
}

// The showcase.

void EliminationRaceScreen::ShowEliminationEnvironment() {
    EventBus::OnEliminationRaceScreenShown.Raise();
    CurrencyHUD::Instance()->Show(CurrencyHUD::Layout::NoButtons, false);
    bannersGroup->SetActive(false);
    rankGroup->SetActive(false);
    ShowCommonGroup(true);
    // Control passes to the showcase here: the screen plans no further step of its own until
    // ShowScoreAndButtons is called.
    EliminationRaceManager::Instance()->ShowEliminationEnvironment(_playerPosition);
}

void EliminationRaceScreen::ShowCommonGroup(bool shown) {
    commonGroup->SetActive(shown);
    if (shown) remainPopUp->Show();
    else remainPopUp->Close(false);
}

void EliminationRaceScreen::UpdateRemainCount(int count, int target) { remainPopUp->UpdateView(count, target); }

// The score.

void EliminationRaceScreen::ShowScoreAndButtons(bool shown) {
    FadeBackground(shown);
    // False when hiding, so both button groups go off, whichever was in use.
    const bool hasMeter = shown && IsRvMeterEnabled();
    ShowPart(scoreGroup, shown && !hasMeter);
    buttonGroup->SetActive(shown && !hasMeter);
    rvMeterGroup->SetActive(hasMeter);
    // Hiding ends here; what follows pays coins and starts timers, and belongs to showing only.
    if (!shown) return;
    // The meter's buttons may have taken over the fields since ResetState hid the earlier set, so
    // hide again what the fields hold now.
    HideExitButtons();
    // Has to come before the next call, which takes this button away again if there are no coins.
    ShowPart(DoubleRewardButton, true);
    StartAnimateEarnedCoinsSequence();

    const RVMeterRemoteConfig& meter = FeatureManager::Configuration().rvMeterRemoteConfig.Config();
    const bool holdsBack = hasMeter && FeatureManager::CurrentLevel() <= meter.DelayActiveUntilCup;
    // The way out waits for the total to finish counting. With a meter, and a level up to and
    // including DelayActiveUntilCup, SkipDelay is added: 2 seconds of counting and a SkipDelay of
    // 3 make 5.
    DelayedCall(scoreGroup->totalRewardAnimationDuration + (holdsBack ? meter.SkipDelay : 0),
                WhileInRound(&EliminationRaceScreen::ShowExitButton));
    EnableAndAnimateCupHud();
    if (!_isQualified) return;
    ConfettisEffect->Play();
    SoundEffect::Play_Cheering();
}

void EliminationRaceScreen::FadeBackground(bool shown) {
    constexpr float FADE_BG_ALPHA = 0.7f, FADE_BG_DURATION = 0.5f;
    // Hiding is immediate. Showing starts from the present alpha, so a repeated call does not jump
    // back to clear.
    if (!shown) return fadeBg->SetAlpha(0);
    const auto fade = [this](float alpha) { fadeBg->SetAlpha(alpha); };
    _motions.Track(Tween(fadeBg->GetColor().a, FADE_BG_ALPHA, FADE_BG_DURATION, fade).Link(*this).Start());
}

void EliminationRaceScreen::StartAnimateEarnedCoinsSequence() {
    RoundRewards& rewards = EliminationRaceManager::Instance()->Rewards();
    // Picked-up coins are paid as soon as the score is shown, without waiting for a button.
    rewards.PayPickedUpCoins(CoinsOrigin());
    totalRaceCoinAmount = rewards.Coins();
    doubleRewardAmount->SetText(std::to_string(CoinsForVideo()));
    // Called by hand because the arrow may not have changed since Show, and the meter's label
    // would then lack the amount for this round.
    OnRVMeterMultiplierChanged(rvMeterMultiplier);
    rvMeterNextRaceButtonText->SetText(
        FormatFor(Culture::Current(), Localization::GetTranslation("X_IS_ENOUGH"), totalRaceCoinAmount));
    // Without coins there is nothing to multiply, so the offer and the score both go. The way out
    // still appears by its own timer.
    if (totalRaceCoinAmount >= 1) return scoreGroup->ShowBreakdown(_playerPosition);
    ShowPart(DoubleRewardButton, false);
    ShowPart(scoreGroup, false);
}

// Shows one button, and the first case that fits wins: a lost round offers a restart, a complete
// area or cup its card pack, then the way to the menu if that button exists, and otherwise the
// next race.
void EliminationRaceScreen::ShowExitButton() {
    if (!_isQualified) return ShowPart(RestartButton, true);
    if (EliminationRaceManager::Instance()->IsAreaOrCupComplete()) return ShowPart(ClaimCardPackButton, true);
    if (ContinueButton && CupManager::ReturnToMenuAfterEachRace()) return ShowPart(ContinueButton, true);
    NextRaceButtonText->SetText(Localization::GetTranslation(CupManager::IsAreasActive() ? "NEXT_RACE" : "NEXT_ROUND"));
    ShowPart(NextRaceButton, true);
}

void EliminationRaceScreen::HideExitButtons() {
    for (const Button& button : {NextRaceButton, RestartButton, ClaimCardPackButton, ContinueButton})
        ShowPart(button, false);
}

void EliminationRaceScreen::HideButtons() {
    HideExitButtons();
    ShowPart(DoubleRewardButton, false);
}

void EliminationRaceScreen::EnableAndAnimateCupHud() {
    constexpr float CUP_HUD_SCALE = 0.2f, CUP_HUD_DURATION = 0.25f;
    EliminationRaceManager& rounds = *EliminationRaceManager::Instance();
    // Comes before the test for a qualified player, so in areas a lost round shows its stars as
    // well.
    if (CupManager::IsAreasActive()) {
        if (!progressionMapInGameHud) return;
        ShowPart(progressionMapInGameHud, true);
        progressionMapInGameHud->ShowResult(rounds.RaceStarsDelta(), rounds.RaceStarsGained(), rounds.RaceAreaName());
        return rounds.Rewards().GiveXPforCupComplete(&progressionMapInGameHud->Owner());
    }
    if (!_isQualified) return;
    if (rounds.JustCompletedLastRace()) {
        cupHUD->ForceSetCompletedState();
        rounds.Rewards().GiveXPforCupComplete(&cupHUD->Owner());
    } else {
        // The same race that Show had set as pending.
        cupHUD->ForceSetCompletedDotForRace(rounds.LastCompletedRaceLevel());
    }
    // Back to full size first, so the bump does not start from whatever scale an earlier motion
    // left.
    SetScale(cupHUD->Owner(), 1);
    _motions.Track(Vibration::BumpScale(&cupHUD->Owner(), CUP_HUD_SCALE, CUP_HUD_DURATION, Ease::OutSine));
}

}  // namespace flumeway
