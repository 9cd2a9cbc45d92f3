#include "game/meta/cups/screens/CupHUD.h"

#include "engine/core/Time.h"
#include "game/foundation/motion/Vibration.h"
#include "game/foundation/texts/Localization.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/skyline/SkylineCupRuntime.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(CupProgressView, _dotPrefab)
FIELDS(CupHUD, _cupName, _activeState, _completedState, _progressView, _reward, _oldPackSprite)

// The dots.

void CupProgressView::Initialize(int total, int progress) {
    while (Owner().ChildCount() > 0) Destroy(Owner().Child(0));
    _dots.clear();
    const float width = GetDotWidth(total);
    for (int i = 0; i < total; ++i) {
        SceneObject& dot = Copy(*_dotPrefab, &Owner());
        RectTransform::Of(dot)->SetWidth(width);
        _dots.push_back(&dot);
    }
    UpdateProgress(total, progress);
}

void CupProgressView::UpdateProgress(int total, int progress) {
    for (int i = 0; i < total; ++i)
        SetDot(i, i < progress - 1 && i != _pendingCompletedDotIndex ? DotLook::Completed : DotLook::Inactive, false);
}

float CupProgressView::GetDotWidth(int total) const {
    constexpr int FewestPlaces = 3;
    if (total < 1) return 0;
    float room = RectTransform::Of(Owner())->Width();
    if (const Ref<HorizontalLayoutGroup> row = GetComponent<HorizontalLayoutGroup>())
        room -= row->Spacing() * float(total - 1) + float(row->GetPadding().left + row->GetPadding().right);
    return Max(0.0f, room) / float(Max(FewestPlaces, total));
}

Vector3 CupProgressView::GetLastDotPosition() const {
    if (_dots.empty()) return Owner().Position();
    const RectTransform& dot = *RectTransform::Of(*_dots.back());  // at rest, whatever its pop does to it
    return Owner().ToWorld(dot.Owner().LocalPosition() + Vector3(dot.Width() / 2, 0, 0));
}

void CupProgressView::SetDot(int index, DotLook look, bool animate) {
    constexpr float DOT_SCALE_DURATION = 1;
    if (size_t(index) >= _dots.size()) return;
    SceneObject& dot = *_dots[size_t(index)];
    for (int i = 0; i < dot.ChildCount(); ++i) dot.Child(i)->SetActive(i == int(look));
    if (animate) ScaleIn(dot, DOT_SCALE_DURATION * Time::Scale()).Ease(Ease::OutElastic).Start();
}

void CupProgressView::SetPendingCompletedDot(int index) {
    _pendingCompletedDotIndex = index;
    SetDot(index, DotLook::Inactive, false);
}

void CupProgressView::SetCompletedDot(int index, bool animate) {
    if (index == _pendingCompletedDotIndex) ClearPendingCompletedDot();
    SetDot(index, DotLook::Completed, animate);
}

Task<> CupProgressView::AnimateDotsInAsync(float interval, float duration, CancelToken) {
    for (const Ref<SceneObject>& dot : _dots) SetScale(*dot, 0);
    for (size_t i = 0; i < _dots.size(); ++i) {
        ScaleIn(*_dots[i], duration).Ease(Ease::OutBack).Unscaled().Start();
        if (i + 1 < _dots.size()) co_await UnscaledSeconds(interval);
    }
    co_await UnscaledSeconds(duration);
}

// The panel.

std::string CupHUD::Title(const CupData& cup, bool withIteration) {
    const std::string name = SkylineCupRuntime::CupName(cup, cup.Settings.name);
    const std::string title = Localization::KeyExist(name) ? Localization::GetTranslation(name) : name;
    return withIteration && cup.Iteration() >= 2 ? Format("{0} {1}", title, cup.Iteration()) : title;
}

void CupHUD::OnEnable() {
    Initialize();
    if (const Ref<CupManager> cups = CupManager::Registered()) {
        Listen(cups->OnInitialized, &CupHUD::Initialize);
        Listen(cups->OnCupChanged, &CupHUD::OnCupChanged);
        Listen(cups->OnCupUnlocked, &CupHUD::SetCup);
    }
    Listen(GameManager::onMainMenuReady, &CupHUD::OnMainMenuReady);
    UpdateRewardVisibility();
}

void CupHUD::OnStart() {
    if (!_hasCupBeenSet) Initialize();
    if (_reward) _reward->SetSprite(_oldPackSprite);
    UpdateRewardVisibility();
}

void CupHUD::OnDisable() { rewardPlacement.Stop(); }

void CupHUD::Initialize() {
    const Ref<CupManager> cups = CupManager::Registered();
    if (cups && cups->CurrentCup()) SetCup(*cups->CurrentCup());
}

void CupHUD::SetCup(const CupData& cup) {
    _hasCupBeenSet = true;
    _progressView->Initialize(cup.Settings.levels, cup.GetProgress());
    OnCupChanged(cup);
}

void CupHUD::OnCupChanged(const CupData& cup) {
    _cupName->SetText(Title(cup, false));
    UpdateCup(cup);
}

void CupHUD::UpdateCup(const CupData& cup) {
    _progressView->UpdateProgress(cup.Settings.levels, cup.GetProgress());
    UpdateRewardPosition();
    ShowState(cup.IsCompleted());
}

void CupHUD::ShowState(bool isCompleted) {
    _activeState->SetActive(!isCompleted);
    _completedState->SetActive(isCompleted);
}

void CupHUD::ForceSetActiveState() {
    _punchHandle.Cancel();
    SetScale(*_completedState, 1);
    ShowState(false);
}

void CupHUD::ForceSetCompletedState() {
    constexpr float COMPLETED_BUMP = 0.15f, COMPLETED_BUMP_DURATION = 0.25f;
    ForceSetActiveState();
    ShowState(true);
    _punchHandle =
        Vibration::BumpScale(_completedState, COMPLETED_BUMP, COMPLETED_BUMP_DURATION * Time::Scale(), Ease::OutSine);
}

void CupHUD::ForceSetCurrentDotToCompleted() {
    ForceSetCompletedDotForRace(CupManager::Instance()->CurrentRaceInCup());
}
void CupHUD::ForceSetCurrentDotToFailed() {
    _progressView->SetFailedDot(CupManager::Instance()->CurrentRaceInCup() - 1, true);
}

// The reward.

void CupHUD::SetRewardVisible(bool visible) {
    _hideReward = !visible;
    UpdateRewardVisibility();
}

void CupHUD::UpdateRewardVisibility() {
    if (_reward) _reward->Owner().SetActive(!_hideReward);
}

void CupHUD::UpdateRewardPosition() {
    if (!_reward || _hideReward) return;
    rewardPlacement.Stop();
    rewardPlacement = StartRoutine(PlaceReward());
}

Routine CupHUD::PlaceReward() {
    constexpr float REWARD_OFFSET_X = 40, REWARD_OFFSET_Y = 10;
    co_await NextFrame();
    co_await NextFrame();
    if (!_reward || _hideReward) co_return;
    SceneObject& icon = _reward->Owner();
    if (icon.Parent()->WorldScale().x <= 0) co_return;
    icon.SetLocalPosition(icon.Parent()->ToLocal(_progressView->GetLastDotPosition()) +
                          Vector3(REWARD_OFFSET_X, REWARD_OFFSET_Y, 0));
}

}  // namespace flumeway
