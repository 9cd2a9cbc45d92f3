/*
 * Moves one card along a row and scales it as it passes the middle, x = 0. SetMove gives a target
 * and switches the motion on; the frame step then moves and scales the card, and the late frame
 * step reports an arrival or ends the run. On the unlock screen the motion is off, so the card
 * rests at x = 0 and only its scale changes. Both uses share one scale tween.
 */
#include "game/meta/cups/screens/CupRouletteWidget.h"

#include "engine/core/Time.h"
#include "engine/interface/ShineEffect.h"
#include "game/foundation/interface/InterfaceComponents.h"
#include "game/meta/cups/cups/CupManager.h"
#include "game/meta/cups/cups/CupRouletteManager.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(CupRouletteWidget, image, shiny, grayscale)

void CupRouletteWidget::SetId(std::string id) {
    worldId = std::move(id);
    Owner().SetName(Format("{0}_{1}", Owner().Name(), worldId));
}

// Only one tween may drive the scale: the running one is cancelled first, else both would write it
// in the same frames.
TweenHandle CupRouletteWidget::Scale(float scale, Ease ease, std::function<void()> then) {
    _scaleHandle.Cancel();
    Tween motion = ScaleTo(Owner(), scale, CupRouletteManager::WIDGET_SCALE_UP_AND_DOWN_DURATION).Ease(ease);
    if (then) motion.OnComplete(std::move(then));
    return _scaleHandle = motion.Start();
}

void CupRouletteWidget::Shine() {
    shiny->SetEnabled(true);
    shiny->Play();
    HapticManager::Apply(HapticEvent::ButtonUI);
    AudioLibrary::PlaySFX(SFXAudioType::packReveal);
}

void CupRouletteWidget::StopShine() {
    shiny->Stop();
    shiny->SetEnabled(false);
}

// In the carousel.

void CupRouletteWidget::Initialize() {
    _scaleHandle.Cancel();
    SetScale(Owner(), 1);
    IsFinishingWidget = isScalingUp = isScalingDown = false;
    StopShine();
    if (CupManager::Instance()->IsCupCompletedWithWorldId(worldId)) grayscale->Revert();
    else grayscale->Apply();
}

void CupRouletteWidget::SetMove(Vector2 target) {
    mustMove = true;
    targetAnchoredPosition = target;
}

void CupRouletteWidget::OnFrame() {
    if (!mustMove) return;
    const float way = CupRouletteManager::Instance()->RouletteSpeed * Time::Delta();
    Place().SetAnchoredPosition(MoveTowards(Position(), targetAnchoredPosition, way));
    const float x = Position().x;
    // The exchange is reached only with x in range, so each tween starts once on the way and not
    // in every frame. With a width of 200, a card at x = -150 begins to grow and one at x = 20
    // begins to shrink.
    if (x > -Width() && x < 0 && !std::exchange(isScalingUp, true))
        Scale(CupRouletteManager::WIDGET_SCALE_UP_VALUE, Ease::Linear);
    if (x > 0 && x < Width() && !std::exchange(isScalingDown, true)) Scale(1, Ease::Linear);
}

// After all cards have moved.
void CupRouletteWidget::OnLateFrame() {
    constexpr float There = 0.001f;
    if (!mustMove) return;
    // Tested before the distance, as the final card need not be at its target:
    // ScaleUpFinalSelection puts it at x = 0.
    if (IsFinishingWidget) {
        mustMove = false;
        ScaleUpFinalSelection();
        HasFinishedFinalMovement.Raise(this);
    } else if ((Position() - targetAnchoredPosition).Length() < There) {
        // mustMove stays set, so the event comes again in each late frame until a listener sends
        // the card elsewhere or stops it.
        isScalingUp = isScalingDown = false;
        HasReachedTargetPosition.Raise(this);
    }
}

void CupRouletteWidget::ScaleUpFinalSelection() {
    grayscale->Revert();
    Shine();
    SetPositionX(0);
    Owner().SetAsLastSibling();
    Scale(CupRouletteManager::WIDGET_SCALE_UP_FINAL_SELECTION_VALUE, Ease::OutSine);
}

// On the unlock screen.

void CupRouletteWidget::PrepareUnlockReveal() {
    _scaleHandle.Cancel();
    // With mustMove off, both frame steps return at once and leave the card in the middle.
    mustMove = IsFinishingWidget = false;
    SetPositionX(0);
    SetScale(Owner(), 0);
    grayscale->Revert();
    StopShine();
    Owner().SetActive(true);
}

TweenHandle CupRouletteWidget::PlayUnlockScaleIn() {
    return Scale(CupRouletteManager::WIDGET_SCALE_UP_FINAL_SELECTION_VALUE, Ease::OutSine, [this] { Shine(); });
}

}  // namespace flumeway
