// What a player reads while racing: the place, the way to the finish, the messages, and the way home. It follows the
// race and decides nothing about it.
//
// Under a shark's bar across the top, the place and the messages in the middle move down; they stay there until the
// screen opens again.
#pragma once

#include "game/ui/hud/CalmPlace.h"
#include "game/ui/views/UIView.h"

namespace engine {
class Label;
}

namespace flumeway {

class CharController;
class ChestRoomKeysPopUp;
class KillCountPopUp;
class NewNotificationView;
class PlayerDistanceCompletionTracker;
class PowerUpView;
class ProgressBarView;
class QualificationPopUp;

class InGameScreen : public UIScreen {
    COMPONENT_TYPE(InGameScreen, UIScreen)

public:
    using Part = engine::Ref<engine::SceneObject>;

    engine::Ref<ProgressBarView> playerProgress;
    engine::Ref<engine::Label> playerPosText;  // the place as a number; what holds it bounces
    engine::Ref<engine::CanvasGroup> _playerPosBgCanvasGroup;
    engine::Ref<ChestRoomKeysPopUp> chestRoomKeysPopUp;
    engine::Ref<KillCountPopUp> killCountPopUp;  // always hidden
    engine::Ref<KillCountPopUp> killCountPopUpElimination;
    engine::Ref<QualificationPopUp> qualificationPopUp;
    std::vector<Part> ranks;  // badges of the first places
    engine::Ref<PowerUpView> powerUpView;
    Part backButton;
    Part ranksGroup;  // badges and number
    engine::Ref<PlayerDistanceCompletionTracker> playerDistanceProgressTracker;

    void Open(bool useTransition, TransitionParams transitionParams = nullptr) override;
    void Close(bool useTransition, TransitionParams transitionParams = nullptr) override;

    void UpdatePositionText(int racePosition);  // 0 is first
    void SetRankShift(float shift);             // units down
    void HideButton() { backButton->SetActive(false); }
    void SetDebugRaceOverlayHidden(bool hidden) const;
    void Callback_OnBackButtonClicked();

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void Initialize();
    void HideRanks();
    void ShowWay();
    void ShowPlace();
    void CrownLeader();
    void KeepRankBelowSharkBar();
    void PlacePowers();
    void ClearViewOfDive();
    void HideRaceHudForExit();
    void OnRaceExitStarted() { HideRaceHudForExit(); }

    bool _initialised = false;
    bool _showProgress = false;
    CalmPlace _place;
    bool _isPlaceNew = false;              // since it opened
    float _shownWay = 0;                   // share of the race
    engine::Ref<CharController> _crowned;  // none since it opened
    float _crownedBehind = 0;              // seconds that he has not led
    engine::Vector2 _powerUpAuthoredAnchorMin, _powerUpAuthoredAnchorMax, _powerUpAuthoredAnchoredPosition;
    engine::Vector2 _ranksAuthoredPosition;
    float _rankShift = 0;
    engine::Ref<NewNotificationView> _notificationView;
    engine::TweenHandle _posBumpHandle;
};

}  // namespace flumeway
