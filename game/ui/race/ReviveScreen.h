// Offers a fallen player the ways back into the race: an advertisement, gems, or for nothing in the first races;
// there it may also happen by itself. A bar runs down beside the offer; when it is empty, or refused, the race is
// over. It only shows and asks: ReviveOffer decides and pays.
//
// One press revives or leaves. What fails (no advertisement, no purchase) brings the offer back with a full bar.
#pragma once

#include "game/ui/race/ReviveOffer.h"
#include "game/ui/views/UIView.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace flumeway {

class ProgressBarView;
class QualificationPopUp;

// Swells and shrinks while it is enabled.
class UIScaleWave : public engine::Component {
    COMPONENT_TYPE(UIScaleWave, engine::Component)

public:
    float size = 0.05f;    // share of the scale at rest
    float seconds = 0.8f;  // there and back

protected:
    void OnFrame() override;
    void OnDisable() override;

private:
    float time = 0;
};

class ReviveScreen : public UIScreen {
    COMPONENT_TYPE(ReviveScreen, UIScreen)

public:
    using Part = engine::Ref<engine::SceneObject>;

    Part inputBlocker;  // while gems are bought
    engine::Ref<ProgressBarView> reviveCountDown, _autoReviveCountDown;
    engine::Ref<engine::Label> bonusCoinsText, loseText;  // what would be lost; the first one's object holds the line
    Part cupHUD;
    engine::Ref<UIScaleWave> reviveScaleWave;
    engine::Ref<engine::Button> rvReviveButton, gemReviveButton, freeReviveButton;  // at most one is shown
    engine::Ref<engine::Label> gemReviveCostText;
    engine::Ref<QualificationPopUp> qualificationPopUp;
    Part _autoReviveInfo, _noThanksButton;

    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void ShowGemRevive(bool forceShowGemRevive);  // forced: anew, after an advertisement that didn't come to its end
    bool AwaitsVideo() const { return offer.AwaitsVideo(); }
    void SetDebugDeathOverlayHidden(bool hidden);

    void Callback_OnReviveButtonClicked();
    void Callback_OnGemReviveButtonClicked();
    void Callback_OnFreeReviveButtonClicked();
    void Callback_OnRestartButtonClicked() { Exit(); }

protected:
    void OnOpened() override;

private:
    using Way = ReviveOffer::Way;
    void ShowWay(Way way);
    void ShowLostCoins();
    void HideQualification();
    void RestartCountDown();
    void StopCountDown();
    void OfferAgain();
    void ReviveWithLoading();
    void BuyGems();
    void OnGemsBought(bool success);
    void Exit();

    ReviveOffer offer;
};

}  // namespace flumeway
