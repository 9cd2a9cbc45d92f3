#include "game/meta/shop/menu/RewardBubbleController.h"

#include "engine/core/Random.h"
#include "engine/core/Time.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/ShopRecords.h"
#include "game/meta/shop/economy/CurrencyManager.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/sdk/TolvexBrume.h"
#include "game/services/AdsController.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(FloatingRewardBubble, valueText, bounds, radius, speed, minMovingDuration, maxMovingDuration)
METHODS(FloatingRewardBubble, TriggerRV)
FIELDS(RewardBubbleController, floatingRewardBubble, confettiParticle)

static constexpr std::string_view BubblePlacement = "reward_bubble";

static const RewardBubbleConfig& BubbleRecord() { return FeatureManager::Configuration().RewardBubble.Config(); }

Vector2 FloatingRewardBubble::Reach() const { return bounds->Size() * 0.5f - Vector2(radius, radius); }

void FloatingRewardBubble::Show(int value) {
    constexpr float SHOW_SCALE_DURATION = 0.5f;
    valueText->SetText("+" + std::to_string(value));
    Owner().SetActive(true);
    const Vector2 reach = Reach();
    const float x = Random::Range(-reach.x, reach.x), y = Random::Range(-reach.y, reach.y);
    RectTransform::Of(Owner())->SetAnchoredPosition({x, y});
    appearing = ScaleIn(Owner(), SHOW_SCALE_DURATION).Ease(Ease::OutSine).Start();
    turnsAt = 0;
    TolvexBrume::OnRewardedVideoButtonShown(BubblePlacement);
}

void FloatingRewardBubble::Hide() {
    appearing.Cancel();
    Owner().SetActive(false);
}

void FloatingRewardBubble::Pop() {
    Hide();
    Popped.Raise();
}

void FloatingRewardBubble::TriggerRV() {
    AdsController::Instance()->ShowRewarded(
        [self = Ref<FloatingRewardBubble>(this)](bool success) {
            if (success && self) self->Pop();
        },
        BubblePlacement);
}

void FloatingRewardBubble::Move(Vector2 towards) {
    direction = towards.Normalized();
    turnsAt = Time::Now() + double(Random::Range(minMovingDuration, maxMovingDuration));
}

void FloatingRewardBubble::OnFrame() {
    constexpr float Sway = 0.5f, SwaySpeed = 3, Steering = 0.9f;
    if (appearing.IsActive()) return;
    RectTransform& rect = *RectTransform::Of(Owner());
    const Vector2 place = rect.AnchoredPosition(), reach = Reach();
    if (std::abs(place.x) > reach.x || std::abs(place.y) > reach.y) Move(place * -1);
    else if (Time::Now() >= turnsAt) Move(Random::InsideUnitCircle());
    const Vector2 wanted = (direction + Vector2(1, 1) * (Sway * Sin(SwaySpeed * float(Time::Now())))).Normalized();
    rect.SetAnchoredPosition(place + LerpUnclamped(lastDirection, wanted, Steering) * (speed * Time::Delta()));
    lastDirection = wanted;
}

void RewardBubbleController::OnCreate() {
    SingletonMB::OnCreate();
    if (!IsDuplicateInstance()) floatingRewardBubble->Popped.Add(this, &RewardBubbleController::OnBubblePopped);
}

void RewardBubbleController::Initialize(int firstTimeAppearLevel, int appearLevelInterval) {
    FirstTimeAppearLevel = firstTimeAppearLevel;
    AppearLevelInterval = appearLevelInterval;
}

int RewardBubbleController::GetValue() { return BubbleRecord().RewardGems; }

void RewardBubbleController::TryShow() {
    if (confettiParticle) confettiParticle->SetActive(false);
    if (!FeatureManager::IsOn(&FeatureConfiguration::RewardBubble)) return Hide();
    Initialize(BubbleRecord().FirstTimeAppearance, BubbleRecord().AppearanceInterval);
    TryShow(FeatureManager::CurrentLevel());
}

void RewardBubbleController::TryShow(int level) {
    if (!CanShow(level) || !TolvexBrume::IsRewardedVideoAvailable()) Hide();
    else if (!floatingRewardBubble->IsShowing()) floatingRewardBubble->Show(GetValue());
}

bool RewardBubbleController::CanShow(int level) {
    if (IsActive.Value()) return AppearLevelInterval < int64_t(level) - LastAppearLevel.Value();
    if (level < FirstTimeAppearLevel) return false;
    IsActive.SetValue(true);
    return true;
}

void RewardBubbleController::OnBubblePopped() {
    SceneObject& bubble = floatingRewardBubble->Owner();
    CurrencyManager::Instance()->AddBalance(CurrencyType::Gems, GetValue(), TransactionPlacement::reward_bubble,
                                            &bubble);
    LastAppearLevel.SetValue(FeatureManager::CurrentLevel());
    AudioLibrary::PlaySFX(SFXAudioType::upgrade);
    HapticManager::Apply(HapticEvent::ButtonUI);
    if (!confettiParticle) return;
    confettiParticle->SetPosition(bubble.Position());
    confettiParticle->SetActive(true);
}

}  // namespace flumeway
