#include "game/meta/missions/views/MissionsView.h"

#include "engine/core/Random.h"
#include "game/foundation/data/DateTimeUtility.h"
#include "game/foundation/motion/Vibration.h"
#include "game/meta/missions/MissionsRewardManager.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(MissionsView, CommunGroup, ActiveGroup, CompleteGroup, EmptyGroup, cooldownParts, offer, ClaimButton,
       RVUnlockButton, GemsUnlockButton, Icon, Medal, ProgressBarFill, Title, ProgressText, RewardAmountText,
       CountDownTimerText, gemReviveCostText, unlockMissionShine, pops)

void MissionsView::OnCreate() {
    ClaimButton->Clicked.Add(this, &MissionsView::Callback_OnClaim);
    RVUnlockButton->Clicked.Add(this, &MissionsView::Callback_OnRVUnlock);
    GemsUnlockButton->Clicked.Add(this, &MissionsView::Callback_OnGemsUnlock);
    CurrencyManager::Instance()->CurrencyBalanceChanged.AddOwned(this, [this](CurrencyType type, int, Object) {
        if (type == CurrencyType::Gems && _missionsData) UpdateUnlockButton();
    });
}

void MissionsView::ShowSlot(IMissionsSlotHost& host, int index) {
    if (_missionsData) _missionsData->OnUpdated.Remove(this, &MissionsView::UpdateView);
    countDown.Stop();
    _slotHost = &host;
    Index = index;
    _missionsData = host.MissionAt(index);
    Owner().SetActive(_missionsData != nullptr);
    if (!_missionsData) return;
    _missionsData->OnUpdated.Add(this, &MissionsView::UpdateView);
    UpdateView(*_missionsData);
    StartTimer();
}

void MissionsView::RefreshLocales() {
    if (_missionsData) Title->SetText(_missionsData->GetName());
}

void MissionsView::UpdateView(MissionsData& mission) {
    if (!Owner().IsActiveInTree()) return;  // its screen shows it anew when it opens
    Icon->SetSprite(mission.Settings._icon);
    RefreshLocales();
    ProgressText->SetText(Format("{0}/{1}", mission.GetProgress(), mission.GetGoal()));
    RewardAmountText->SetText(Format("x{0}", mission.GetRewardAmount()));
    ProgressBarFill->SetFillAmount(float(mission.GetProgress()) / float(mission.GetGoal()));
    UpdateState(mission.IsClaimed() ? MissionsState::Closed : mission.GetState());
}

void MissionsView::UpdateState(MissionsState state) {
    constexpr float SCALE_SIZE = 0.1f, SCALE_DURATION = 0.3f;
    if (state == MissionsState::Unselected || state == MissionsState::Archived) return;
    const bool isEmpty = state == MissionsState::Closed;
    if (isEmpty && !_slotHost->RefillsSlots()) return Owner().SetActive(false);
    ShowPart(EmptyGroup, isEmpty);
    ShowPart(CommunGroup, !isEmpty);
    ShowPart(ActiveGroup, state == MissionsState::Active);
    ShowPart(CompleteGroup, state == MissionsState::Complete);
    ShowMedal(!isEmpty && !_slotHost->IsBusy(*_missionsData));
    UpdateUnlockButton();
    if (std::exchange(shownState, state) == state || !pops) return;
    _popHandle.Cancel();
    Owner().SetLocalScale(Vector3::One());
    _popHandle = Vibration::BumpScale(&Owner(), SCALE_SIZE, SCALE_DURATION);
}

void MissionsView::ShowMedal(bool isShown) {
    ShowPart(Medal, isShown);
    ShowPart(RewardAmountText, isShown);
}

void MissionsView::UpdateUnlockButton() {
    const int cost = _slotHost->GemsUnlockCost(*_missionsData);
    const bool offersGems =
        _slotHost->GemsUnlock() && CurrencyManager::Instance()->IsEnoughBalance(CurrencyType::Gems, cost);
    gemReviveCostText->SetText(std::to_string(cost));
    ShowPart(GemsUnlockButton, offersGems);
    ShowPart(RVUnlockButton, !offersGems && _slotHost->UsesSlotCooldown());
}

// Claiming.

void MissionsView::Callback_OnClaim() { _slotHost->ClaimMission(_missionsData, Index, this); }

void MissionsView::Play(int count, std::function<void()> onLanded) {
    if (!_slotHost->GetClaimOverlayLayer() || !_slotHost->GetClaimAnimationTarget()) return onLanded();
    ShowMedal(false);
    for (int i = 0; i < count; ++i) FlyMedal(i, i == count - 1 ? onLanded : nullptr);
}

void MissionsView::FlyMedal(int number, const std::function<void()>& onLanded) const {
    constexpr float PARTICLE_SPAWN_DURATION = 0.35f, PARTICLE_TRAVEL_DURATION = 0.8f, PARTICLE_LAND_DURATION = 0.15f;
    constexpr float PARTICLE_STAGGER = 0.2f, PARTICLE_INTERVAL_MAX = 0.2f, PARTICLE_LAND_SCALE = 1.25f;
    constexpr float PARTICLE_SPREAD_MIN = 50, PARTICLE_SPREAD_MAX = 100;  // units of the canvas
    const Object layer = _slotHost->GetClaimOverlayLayer(), medal = &Copy(Medal->Owner(), layer.Get());
    const Vector2 direction = Random::InsideUnitCircle();
    const float distance = Random::Range(PARTICLE_SPREAD_MIN, PARTICLE_SPREAD_MAX) * layer->WorldScale().x;
    const float wait = float(number) * PARTICLE_STAGGER + Random::Range(0.0f, PARTICLE_INTERVAL_MAX);
    const Vector3 origin = Medal->Owner().Position(), aside = origin + Vector3{direction.x, direction.y, 0} * distance;
    const auto move = [=, view = Ref(this)](Vector3 place) {
        medal->SetPosition(place);
        medal->SetActive(view && view->Owner().IsActiveInTree());  // its layer lies over every other screen too
    };
    const auto scale = [=](float size) { medal->SetLocalScale(Vector3::One() * size); };
    move(origin);
    scale(0);
    Sequence()
        .Append(Tween(origin, aside, PARTICLE_SPAWN_DURATION, move).Ease(Ease::OutBack))
        .Join(Tween(0.0f, 1.0f, PARTICLE_SPAWN_DURATION, scale).Ease(Ease::OutBack))
        .Append(Tween(aside, aside, wait, move))
        .Append(Tween(aside, _slotHost->GetClaimAnimationTarget()->Position(), PARTICLE_TRAVEL_DURATION, move)
                    .Ease(Ease::InOutSine))
        .Call([=] {
            if (medal->IsActive()) {
                medal->SetAsLastSibling();
                HapticManager::Apply(HapticEvent::ButtonUI);
                AudioLibrary::PlaySFX(SFXAudioType::cardPlace);
            }
            if (onLanded) onLanded();
        })
        .Append(Tween(PARTICLE_LAND_SCALE, 1.0f, PARTICLE_LAND_DURATION, scale))
        .Link(medal)
        .OnComplete([=] { Destroy(medal); })
        .Start();
}

// The cooldown.

void MissionsView::StartTimer() {
    countDown.Stop();
    if (!_missionsData || !_missionsData->IsClaimed()) return;
    if (!_slotHost->UsesSlotCooldown() || !_slotHost->RefillsSlots()) return;
    if (_slotHost->CooldownLeft(*_missionsData) <= TimeSpan{} && !_slotHost->IsBusy(*_missionsData))
        UnlockNextMission();
    else countDown = MissionsRewardManager::Instance()->StartRoutine(CountDown());
}

Routine MissionsView::CountDown() {
    while (_missionsData->IsClaimed()) {
        const TimeSpan left = _slotHost->CooldownLeft(*_missionsData);
        if (left > TimeSpan{}) ShowTimeLeft(left);
        else if (!_slotHost->IsBusy(*_missionsData)) co_return UnlockNextMission();
        co_await Seconds(1);
    }
}

void MissionsView::ShowTimeLeft(TimeSpan left) {
    const bool comesByItself = _slotHost->HasTimeFor(left);
    for (const Object& part : cooldownParts) ShowPart(part, comesByItself);
    ShowPart(offer, !comesByItself);
    if (comesByItself) CountDownTimerText->SetText(DateTimeUtility::FormatTimeRemaining(left));
}

void MissionsView::UnlockNextMission() {
    countDown.Stop();
    unlockMissionShine->Play();
    _slotHost->FinishCooldown(Mission(_missionsData), Index);
}

void MissionsView::Callback_OnGemsUnlock() {
    _slotHost->UnlockWithGems(_missionsData, [this] { Callback_OnBuyUnlockComplete(); });
}

void MissionsView::Callback_OnRVUnlock() {
    _slotHost->UnlockWithVideo(_missionsData, [self = Ref(this)] { self->Callback_OnBuyUnlockComplete(); });
}

void MissionsView::Callback_OnBuyUnlockComplete() {
    constexpr float UNLOCK_DELAY = 1;
    After(UNLOCK_DELAY, *this, [this, mission = _missionsData] {
        _slotHost->FinishCooldown(mission, Index);
        unlockMissionShine->Play();
        HapticManager::Apply(HapticEvent::ButtonUI);
        AudioLibrary::PlaySFX(SFXAudioType::cardReveal);
    });
}

}  // namespace flumeway
