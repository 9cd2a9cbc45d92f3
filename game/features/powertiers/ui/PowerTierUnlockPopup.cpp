#include "game/features/powertiers/ui/PowerTierUnlockPopup.h"

#include "engine/picture/ParticleSystem.h"
#include "game/features/powertiers/PowerTiersText.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/ui/animation/PartMotions.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerTierUnlockPopup, _confettiTop, _confettiBottom, _iconRoot, _icon, _title, _tierLineText, _titleText,
       _description, _descriptionText, _continueButton)
METHODS(PowerTierUnlockPopup, OnPopupClicked)

namespace {

void ThrowOnce(ParticleSystem& confetti) {
    if (confetti.Owner().IsActive()) return;
    confetti.Owner().SetActive(true);
    confetti.Clear();
    confetti.Play();
}

}  // namespace

void PowerTierUnlockPopup::SetTier(int tier, Ref<Sprite> icon, std::string description) {
    _tierLineText->SetText(PowerTiersText::GetUnlockedTierLine(tier));
    _titleText->SetText(PowerTiersText::Localize(PowerTiersText::UnlockedKey, PowerTiersText::UnlockedFallback));
    if (icon) _icon->SetSprite(icon);
    _descriptionText->SetText(std::move(description));
}

void PowerTierUnlockPopup::Open(bool useTransition, TransitionParams transitionParams) {
    UIPopup::Open(useTransition, std::move(transitionParams));
    _revealMotions.Kill();
    reveal.Stop();
    reveal = StartRoutine(Reveal());
}

void PowerTierUnlockPopup::Pop(Ref<SceneObject> part, float seconds) {
    part->SetActive(true);
    part->SetLocalScale({});
    _revealMotions.Track(PartMotions::Scale(part, 0, 1, seconds).Ease(Ease::OutBack).Start());
}

Routine PowerTierUnlockPopup::Reveal() {
    constexpr float ConfettiTopDelay = 0.5f, ConfettiBottomDelay = 0.25f, StepDelay = 0.5f, IconScaleDuration = 0.5f,
                    ElementScaleDuration = 0.25f;
    _confettiTop->Owner().SetActive(false);
    _confettiBottom->Owner().SetActive(false);
    _title->SetActive(false);
    _description->SetActive(false);
    _continueButton->SetActive(false);
    Pop(_iconRoot, IconScaleDuration);
    AudioLibrary::PlaySFX(SFXAudioType::leagueRankUp);
    co_await Seconds(ConfettiTopDelay);
    ThrowOnce(*_confettiTop);
    co_await Seconds(ConfettiBottomDelay);
    ThrowOnce(*_confettiBottom);
    co_await Seconds(StepDelay);
    Pop(_title, ElementScaleDuration);
    co_await Seconds(StepDelay);
    Pop(_description, ElementScaleDuration);
    co_await Seconds(StepDelay);
    _continueButton->SetActive(true);
}

void PowerTierUnlockPopup::OnPopupClicked() {
    if (!reveal.IsRunning()) return Close();
    reveal.Stop();
    _revealMotions.Kill();
    for (const Ref<SceneObject>& part : {_iconRoot, _title, _description, _continueButton}) {
        part->SetActive(true);
        part->SetLocalScale(Vector3::One());
    }
    ThrowOnce(*_confettiTop);
    ThrowOnce(*_confettiBottom);
}

}  // namespace flumeway
