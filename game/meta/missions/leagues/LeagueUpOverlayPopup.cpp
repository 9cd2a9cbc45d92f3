#include "game/meta/missions/leagues/LeagueUpOverlayPopup.h"

#include "engine/picture/ParticleSystem.h"
#include "game/meta/missions/leagues/tower/LeaguesStepViews.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/ui/ShowPart.h"

namespace flumeway {

using namespace engine;

FIELDS(LeagueUpOverlayPopup, _leaguesRankView, _raysImage, _confettiTop, _confettiBottom, _leagueIcon, _title,
       _description, _continueButton, _backgroundButton)
METHODS(LeagueUpOverlayPopup, OnPopupClicked)

namespace {

void StartConfetti(ParticleSystem& confetti) {
    if (confetti.Owner().IsActive()) return;
    confetti.Owner().SetActive(true);
    confetti.Clear();
    confetti.Play();
}

}  // namespace

void LeagueUpOverlayPopup::Open(bool useTransition, TransitionParams transitionParams) {
    UIPopup::Open(useTransition, std::move(transitionParams));
    _revealCompleted = false;
    _revealMotions.Kill();
    reveal.Stop();
    reveal = StartRoutine(Reveal());
}

void LeagueUpOverlayPopup::SetLeague(const LeaguesRankData& rank) {
    constexpr float RaysAlpha = 0.5f;
    _leaguesRankView->SetData(rank, {.shines = true});
    _raysImage->SetColor(rank.color.WithAlpha(RaysAlpha));
}

Routine LeagueUpOverlayPopup::Reveal() {
    constexpr float CONFETTI_TOP_DELAY = 0.5f, CONFETTI_BOTTOM_DELAY = 0.25f, STEP_DELAY = 0.5f;
    constexpr float ICON_SCALE_DURATION = 0.5f, ELEMENT_SCALE_DURATION = 0.25f;
    ShowPart(_confettiTop, false);
    ShowPart(_confettiBottom, false);
    ShowPart(_title, false);
    ShowPart(_description, false);
    ShowPart(_continueButton, false);
    _backgroundButton->SetInteractable(true);
    Pop(_leagueIcon, ICON_SCALE_DURATION);
    AudioLibrary::PlaySFX(SFXAudioType::leagueRankUp);
    co_await Seconds(CONFETTI_TOP_DELAY);
    StartConfetti(*_confettiTop);
    co_await Seconds(CONFETTI_BOTTOM_DELAY);
    StartConfetti(*_confettiBottom);
    co_await Seconds(STEP_DELAY);
    Pop(_title, ELEMENT_SCALE_DURATION);
    co_await Seconds(STEP_DELAY);
    Pop(_description, ELEMENT_SCALE_DURATION);
    co_await Seconds(STEP_DELAY);
    CompleteReveal();
}

void LeagueUpOverlayPopup::Pop(const Object& part, float seconds) {
    part->SetActive(true);
    part->SetLocalScale(Vector3::Zero());
    _revealMotions.Track(
        Tween(Vector3::Zero(), Vector3::One(), seconds, [=](Vector3 scale) { part->SetLocalScale(scale); })
            .Ease(Ease::OutBack)
            .Link(part)
            .Start());
}

void LeagueUpOverlayPopup::OnPopupClicked() { _revealCompleted ? Close() : SkipReveal(); }

void LeagueUpOverlayPopup::SkipReveal() {
    reveal.Stop();
    _revealMotions.Complete();
    for (const Object& part : {_leagueIcon, _title, _description}) {
        part->SetActive(true);
        part->SetLocalScale(Vector3::One());
    }
    StartConfetti(*_confettiTop);
    StartConfetti(*_confettiBottom);
    CompleteReveal();
}

void LeagueUpOverlayPopup::CompleteReveal() {
    _continueButton->SetActive(true);
    _revealCompleted = true;
}

}  // namespace flumeway
