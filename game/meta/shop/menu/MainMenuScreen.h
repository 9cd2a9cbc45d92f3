// The hub between races. Opening it settles what the player's progress unlocks and hands over what waits for him, in a
// fixed order; screens and popups that open by themselves follow a moment later.
#pragma once

#include "game/services/GooglePromotionController.h"
#include "game/ui/views/UIView.h"

namespace flumeway {

class LoopingSfx;
class SpecialMissionsWidget;

class MainMenuScreen : public UIScreen {
    COMPONENT_TYPE(MainMenuScreen, UIScreen)

public:
    static constexpr const char* FTUE_CARDS_SCREEN_COINS_ADJUSTED_KEY = "FTUE_CARDS_SCREEN_COINS_ADJUSTED";
    static constexpr float OpenScreenDelay = 0.3f;  // seconds at rest until something else opens by itself

    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void Close(bool useTransition, TransitionParams transitionParams = nullptr) override;
    virtual void EnsureVisibleForReturn();  // when another screen closes onto it
    virtual void ApplyMaiunMenuCameraView();
    engine::Vector3 CameraLocalPosition() const { return _highCameraLocalPosition; }

    static void StartRace();
    void Callback_OnPlayButtonClicked() { StartRace(); }
    void Callback_OnPlayWithBoosterButtonClicked();
    void Callback_OnCupHUDButtonClicked() {}  // it only shows

    flumeway::GooglePromotionController& GooglePromotionController() { return _googlePromotionController; }
    void TryOpenGoogleChromePromotion() { _googlePromotionController.TryShow(); }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnApplicationPause(bool paused) override;
    void SetupCamera();

private:
    using Object = engine::Ref<engine::SceneObject>;

    void RefreshSpecialMissionsWidget() const;
    void StartWaterLoop();
    void Slide(const TransitionParams& transitionParams, bool isIn) const;
    void ApplyFlowLevel();
    void TopOffCoinsForCards();
    void AskForTurns();
    engine::Task<> PreloadSkinShopScreenAsync(engine::CancelToken life);
    void OnMainMenuReady(int session);

    // From the scene; widgets may be none.
    Object CupHUD, ProgressionMapHud, LeaguesWidget;
    engine::Ref<SpecialMissionsWidget> _specialMissionsWidget;
    engine::Vector3 _highCameraLocalPosition;
    engine::Ref<LoopingSfx> _waterLoop;
    float _waterLoopVolume = 0.08f;

    flumeway::GooglePromotionController _googlePromotionController;
};

// With the player's figure in front, which a camera of its own draws; both share one place among the screens.
class NewMainMenuScreen : public MainMenuScreen {
    COMPONENT_TYPE(NewMainMenuScreen, MainMenuScreen)

public:
    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void EnsureVisibleForReturn() override;
    void ApplyMaiunMenuCameraView() override;

protected:
    void OnClosed() override;
};

}  // namespace flumeway
