#include "game/ui/views/RevealPopup.h"

#include "engine/picture/ParticleSystem.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/ui/ShowPart.h"
#include "game/ui/animation/PartMotions.h"

namespace flumeway {

using namespace engine;

FIELDS(RevealPopup, _confettiTop, _confettiBottom, _title, _description, _continueButton, _backgroundButton)
METHODS(RevealPopup, OnPopupClicked)

namespace {

void ThrowOnce(ParticleSystem& confetti) {
    if (confetti.Owner().IsActive()) return;
    confetti.Owner().SetActive(true);
    confetti.Clear();
    confetti.Play();
}

}  // namespace

void RevealPopup::Open(bool useTransition, TransitionParams transitionParams) {
    UIPopup::Open(useTransition, std::move(transitionParams));
    _revealMotions.Kill();
    reveal.Stop();
    reveal = StartRoutine(Reveal());
}

Routine RevealPopup::Reveal() {
    constexpr float ConfettiTopDelay = 0.5f, ConfettiBottomDelay = 0.25f, StepDelay = 0.5f;
    constexpr float IconScaleDuration = 0.5f, ElementScaleDuration = 0.25f;
    ShowPart(_confettiTop, false);
    ShowPart(_confettiBottom, false);
    for (const Object& part : {_title, _description, _continueButton}) part->SetActive(false);
    _backgroundButton->SetInteractable(true);
    Pop(Icon(), IconScaleDuration);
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

void RevealPopup::Pop(const Object& part, float seconds) {
    part->SetActive(true);
    part->SetLocalScale(Vector3::Zero());
    _revealMotions.Track(PartMotions::Scale(part, 0, 1, seconds).Ease(Ease::OutBack).Start());
}

void RevealPopup::OnPopupClicked() {
    if (reveal.IsRunning()) SkipReveal();
    else Close();
}

void RevealPopup::SkipReveal() {
    reveal.Stop();
    _revealMotions.Kill();
    for (const Object& part : {Icon(), _title, _description, _continueButton}) {
        part->SetActive(true);
        part->SetLocalScale(Vector3::One());
    }
    ThrowOnce(*_confettiTop);
    ThrowOnce(*_confettiBottom);
}

}  // namespace flumeway
