// One slot: its mission with progress and medals, the button to claim it, and after that the time until the next one.
// It knows only its host, so it serves every day's missions and the event alike. Template: ui/missions/slot.
#pragma once

#include "engine/async/Tween.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "engine/interface/ShineEffect.h"
#include "game/meta/missions/IMissionsSlotHost.h"

namespace flumeway {

class MissionsView : public engine::Component {
    COMPONENT_TYPE(MissionsView, engine::Component)

public:
    using Object = engine::Ref<engine::SceneObject>;

    void ShowSlot(IMissionsSlotHost& host, int index);  // and follows its mission; hidden where it has none
    void RefreshLocales();
    void Play(int count, std::function<void()> onLanded);  // medals fly to the host's track
    void StartTimer();                                     // it goes on while the view is hidden
    void UnlockNextMission();

    void Callback_OnClaim();
    void Callback_OnRVUnlock();
    void Callback_OnGemsUnlock();

protected:
    void OnCreate() override;
    void OnDestroy() override { countDown.Stop(); }

private:
    void UpdateView(MissionsData& mission);
    void UpdateState(MissionsState state);
    void UpdateUnlockButton();
    void ShowMedal(bool isShown);
    void FlyMedal(int number, const std::function<void()>& onLanded) const;
    engine::Routine CountDown();
    void ShowTimeLeft(engine::TimeSpan left);
    void Callback_OnBuyUnlockComplete();

    Object CommunGroup;  // of an active and a complete mission
    Object ActiveGroup;
    Object CompleteGroup;
    Object EmptyGroup;                  // of a claimed one
    std::vector<Object> cooldownParts;  // what tells when the next one comes
    Object offer;                       // in their place where it comes only to those who unlock it
    engine::Ref<engine::Button> ClaimButton, RVUnlockButton, GemsUnlockButton;
    engine::Ref<engine::Image> Icon, Medal, ProgressBarFill;
    engine::Ref<engine::Label> Title, ProgressText, RewardAmountText, CountDownTimerText, gemReviveCostText;
    engine::Ref<engine::ShineEffect> unlockMissionShine;
    bool pops = true;  // when its state changes

    engine::Ref<IMissionsSlotHost> _slotHost;
    int Index = 0;
    Mission _missionsData;
    MissionsState shownState = MissionsState::Unselected;
    engine::TweenHandle _popHandle;
    engine::RoutineHandle countDown;
};

}  // namespace flumeway
