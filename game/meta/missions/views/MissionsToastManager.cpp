#include "game/meta/missions/views/MissionsToastManager.h"

#include "engine/core/Time.h"
#include "game/foundation/ABTestLoader.h"
#include "game/meta/shop/economy/CurrencyHUD.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/services/AnalyticsController.h"
#include "game/ui/ShowPart.h"
#include "game/ui/hud/InGameScreen.h"
#include "game/ui/loading/LoadingView.h"
#include "game/ui/transitions/SimpleTransitions.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(MissionsToastView, _topGrayBackGround, _titleText, _progressText, _completeIcon, _icon, _fillBar, _showDuration,
       _inPosition, _besideHome, _belowPurse, _outPosition)
FIELDS(MissionsToastManager, _missionsToastView, _specialMissionsToastView)

void MissionsToastView::Show(const MissionsData& mission, std::function<void()> callback) {
    constexpr float SlowestTime = 0.1f;  // without any stay the transition would leave it standing
    UpdateView(mission);
    Open(true, std::make_shared<UITopPopUpTransitionParams>(
                   FreePlace(), _outPosition, _showDuration * Max(Time::Scale(), SlowestTime), std::move(callback)));
    HapticManager::Apply(HapticEvent::ButtonUI);
    AudioLibrary::PlaySFX(SFXAudioType::missionComplete);
}

Ref<RectTransform> MissionsToastView::FreePlace() const {
    const Ref<CurrencyHUD> purse = CurrencyHUD::Registered();
    if (purse && purse->IsShown()) return _belowPurse;
    const Ref<InGameScreen> race = UIManager::Instance()->GetScreen<InGameScreen>();
    return race && race->backButton->IsActiveInTree() ? _besideHome : _inPosition;
}

void MissionsToastView::UpdateView(const MissionsData& mission) {
    constexpr float DELAY = 0.5f, FILL_DURATION = 0.25f, COMPLETE_SCALE_DURATION = 0.5f, ICON_FADE_DURATION = 0.5f,
                    ICON_FADE_TARGET = 0.5f;
    const auto fill = [this](float share) { _fillBar->SetFillAmount(share); };
    const auto check = [this](float size) { _completeIcon->SetLocalScale(Vector3::One() * size); };
    const auto dim = [this](float alpha) { _icon->SetAlpha(alpha); };
    _titleText->SetText(mission.GetName());
    _progressText->SetText(Format("{0}/{0}", mission.GetGoal()));
    _icon->SetSprite(mission.Settings._icon);
    fill(0);
    check(0);
    dim(1);
    Sequence()
        .Insert(DELAY, Tween(0.0f, 1.0f, FILL_DURATION, fill))
        .Insert(DELAY, Tween(0.0f, 1.0f, COMPLETE_SCALE_DURATION, check).Ease(Ease::OutBounce))
        .Insert(DELAY, Tween(1.0f, ICON_FADE_TARGET, ICON_FADE_DURATION, dim))
        .Link(*this)
        .Start();
}

void MissionsToastView::SetBackGroundVisibility(float alpha) {
    constexpr float BG_FADE_DURATION = 0.5f;
    const auto show = [this](float value) {
        _topGrayBackGround->SetAlpha(value);
        ShowPart(_topGrayBackGround, value > 0);
    };
    fade.Cancel();
    fade = Tween(_topGrayBackGround->GetColor().a, alpha, BG_FADE_DURATION, show).Link(*this).Start();
}

void MissionsToastManager::Show(Mission mission, bool isSpecial) {
    _toastQueue.push_back({mission, isSpecial});
    if (_toastQueue.size() == 1) StartRoutine(ShowWhenUncovered());
    if (!isSpecial) AnalyticsController::TrackMissionComplete(*mission);
}

// What an earlier launch left over may complete a mission while the game loads.
Routine MissionsToastManager::ShowWhenUncovered() {
    while (!ABTestLoader::IsLoadingComplete() || LoadingView::Instance()->IsCovering()) co_await NextFrame();
    ShowNextToast();
}

void MissionsToastManager::ShowNextToast() {
    constexpr float Dimming = 0.5f;
    const Ref<MissionsToastView> view = GetToastView(_toastQueue.front().isSpecial);
    view->SetBackGroundVisibility(Dimming);
    view->Show(*_toastQueue.front().mission, [this] { OnToastComplete(); });
}

void MissionsToastManager::OnToastComplete() {
    const Ref<MissionsToastView> view = GetToastView(_toastQueue.front().isSpecial);
    view->SetBackGroundVisibility(0);
    ShowPart(view, false);
    do _toastQueue.pop_front();
    while (!_toastQueue.empty() && !_toastQueue.front().mission->IsComplete());  // claimed meanwhile: it has a new goal
    if (!_toastQueue.empty()) StartRoutine(ShowWhenUncovered());
}

}  // namespace flumeway
