/*
 * Shows and hides a crown with effects, an animator flag and a delayed deactivation, and spins it.
 * Each change through SetShown raises a request number, and a timer acts only if its number is
 * still the latest.
 */
#include "game/ui/indicators/LeaderCrownView.h"

#include "engine/core/Time.h"
#include "engine/picture/Animator.h"
#include "engine/picture/ParticleSystem.h"

namespace flumeway {

using namespace engine;

FIELDS(LeaderCrownView, _animator, _appearanceFx, _disappearanceFx, _idleFx)
FIELDS(LeaderCrownSpin, _speed, _eulerAngles)

namespace {

const NameId EnabledProperty("Enabled"), AppearState("Crown_Appear"), IdleState("Crown_Idle");

void Play(const Ref<ParticleSystem>& effect) {
    if (effect) effect->Play();
}

}  // namespace

void LeaderCrownView::SetShown(bool shown) {
    if (shown == _isShown) {
        // A crown can be active though never shown, as the flag starts false; the first call to
        // hide it then starts the timer.
        if (!shown && Owner().IsActive() && !_hideScheduled)
            DeactivateLater(_hideRequestId, CancelToken::LifeOf(*this));
        return;
    }
    ++_hideRequestId;
    // Set before the activation below, because OnEnable reads it for the animator.
    _isShown = shown;
    if (shown) {
        Owner().SetActive(true);
        Play(_appearanceFx);
        Play(_idleFx);
    } else {
        Play(_disappearanceFx);
        if (_idleFx) _idleFx->Stop();
        DeactivateLater(_hideRequestId, CancelToken::LifeOf(*this));
    }
    ApplyAnimatorState(false);
}

Task<> LeaderCrownView::DeactivateLater(int requestId, CancelToken) {
    constexpr float HideDelaySeconds = 1;
    _hideScheduled = true;
    co_await Seconds(HideDelaySeconds);
    _hideScheduled = false;
    // Hidden as request 2, shown as 3 and hidden as 4 within a second, the crown outlives the
    // first timer, as 2 isn't 4.
    if (requestId == _hideRequestId && !_isShown) Owner().SetActive(false);
}

void LeaderCrownView::ApplyAnimatorState(bool atOnce) const {
    if (!_animator || !_animator->IsActiveAndEnabled()) return;
    _animator->SetBool(EnabledProperty, _isShown);
    if (!atOnce) return;
    _animator->Play(_isShown ? AppearState : IdleState, 0, _isShown ? 1 : 0);
    _animator->Advance(0);
}

void LeaderCrownSpin::OnFrame() {
    Owner().SetLocalRotation(Owner().LocalRotation() *
                             Quaternion::Euler(_eulerAngles * _speed * Time::UnscaledDelta()));
}

}  // namespace flumeway
