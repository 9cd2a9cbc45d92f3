#include "game/ui/race/PreRunScreen.h"

#include "engine/core/Time.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/texts/Translate.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/cups/rounds/QualificationPopUp.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/AudioManager.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/presentation/camera/FovManager.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/phases/FtueRaceHelper.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/LevelManager.h"
#include "game/ui/hud/InGameScreen.h"
#include "game/ui/notifications/InGameNotificationManager.h"
#include "game/ui/notifications/NotifInfo.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(PreRunScreen, countDownBg, countDownText, countDownTotalTime, cupHUD, qualificationPopUp, tapToStartButton,
       firstStartHideObject)

void PreRunScreen::Open(bool useTransition, TransitionParams transitionParams) {
    UIScreen::Open(useTransition, std::move(transitionParams));
    if (tapToStartButton) tapToStartButton->Owner().SetActive(false);
    for (const Part& part : firstStartHideObject) part->SetActive(true);
    countDownBg->SetActive(true);
    SetStepTime();
    if (GameManager::Instance()->hasSharkStartBoost) PlayerController::Instance()->EnableSharkVisuals();
    countDown.Stop();
    countDown = UIManager::Instance()->StartRoutine(CountDown());
    ShowCupState();
}

void PreRunScreen::SetStepTime() {
    constexpr float BoostTotalTime = 3;
    if (FeatureManager::Configuration().StartBoost) countDownTotalTime = BoostTotalTime;
    countDownStepTime = countDownTotalTime / 4 * Time::Scale();
}

// On the race's screen: before the race there is none to say it.
void PreRunScreen::Announce(const NotifInfo& message) {
    InGameNotificationManager::Instance()->NotificationView()->NewNotif(message);
}

void PreRunScreen::ShowCupState() {
    if (cupHUD) cupHUD->SetActive(LevelManager::IsNormalMode() && !FtueRaceHelper::IsDirectRaceStartCupRace());
    if (!qualificationPopUp || !LevelManager::IsNormalMode()) return;
    qualificationPopUp->Init();
    qualificationPopUp->Show();
}

Routine PreRunScreen::CountDown() {
    constexpr int SharkIcon = 1;
    const LevelMode mode = LevelManager::CurrentMode();
    EventBus::OnCountDownStart.Raise();
    StartAmbientLoop();
    if (qualificationPopUp && LevelManager::IsNormalMode() && EliminationRaceManager::Instance()->IsEnabled())
        qualificationPopUp->ResetView();
    FovManager::Instance()->DoAnimatedFOV(AnimatedFOVType::RaceStart);
    for (const char* const number : {"3", "2", "1"}) {
        ShowCount(number, false);
        co_await Seconds(countDownStepTime);
    }
    ShowCount("GO!", true);
    co_await Seconds(countDownStepTime);
    const bool hasShark = GameManager::Instance()->hasSharkStartBoost;  // the start uses it up
    FovManager::Instance()->StopAnimatedFOV();
    StopAmbientLoop();
    if (!GameManager::Instance()->GameInitialized || LevelManager::CurrentMode() != mode) co_return;  // a cheat left it
    GameManager::Instance()->StartGame();
    wasStartBoosted = false;
    PlayerController::Rider()->StartBoostSucceed.Add(this, &PreRunScreen::OnStartBoostSucceed);
    EventBus::OnCountDownFinish.Raise();
    PlayerController::Rider()->StartBoostSucceed.Remove(this, &PreRunScreen::OnStartBoostSucceed);
    EventBus::OnRaceStart.Raise();
    const Task<Ref<InGameScreen>> hud = UIManager::Instance()->OpenScreenAsync<InGameScreen>();
    co_await hud;
    if (wasStartBoosted) Announce(NotifInfo(NotificationType::StartBoost).SetText(Translate("START_BOOST")));
    if (hasShark)
        Announce(NotifInfo(NotificationType::Shark)
                     .SetText(Translate("SHARK_MODE"))
                     .SetIconID(SharkIcon)
                     .SetIsBig(true)
                     .SetIsLong(true));
}

void PreRunScreen::ShowCount(const char* text, bool isLast) {
    countDownText->SetText(text);
    _countDownScaleHandle.Cancel();
    const Part number = &countDownText->Owner();
    const auto scale = [number](float size) { number->SetLocalScale({size, size, size}); };
    scale(0);
    _countDownScaleHandle =
        Tween(0.0f, 1.0f, countDownStepTime * Time::Scale(), scale).Ease(Ease::OutElastic).Link(number).Start();
    HapticManager::Apply(HapticEvent::ButtonUI);
    if (isLast) SoundEffect::Play_CountdownGo();
    else SoundEffect::Play_Countdown();
}

void PreRunScreen::StartAmbientLoop() {
    constexpr float COUNTDOWN_AMBIENT_VOLUME = 0.08f;
    const Ref<AudioManager> audio = AudioManager::Instance();
    const Ref<AudioClip> water = AudioLibrary::GetSFXAudioClip(SFXAudioType::slideWaterLoop);
    if (!water) return;
    if (!audio->IsLoopOwnedBy(_countdownAmbientLoopSlotId, this))
        _countdownAmbientLoopSlotId = audio->AcquireLoop(this, EAudioBus::Ambient);
    if (_countdownAmbientLoopSlotId >= 0)
        audio->PlayLoop(_countdownAmbientLoopSlotId, water, COUNTDOWN_AMBIENT_VOLUME, 1);
}

void PreRunScreen::StopAmbientLoop() {
    const int slot = std::exchange(_countdownAmbientLoopSlotId, -1);
    const Ref<AudioManager> audio = AudioManager::Registered();
    if (!audio || !audio->IsLoopOwnedBy(slot, this)) return;  // another sound may have taken it
    audio->StopLoop(slot);
    audio->ReleaseLoop(slot);
}

}  // namespace flumeway
