/*
 * Animates a single chest from its entrance to the payout of its prize. Initialize resets the slot
 * and must come before it is used again; a click only calls back to the owner, which decides
 * whether to call Redeem. Redeem flies the key to the lock, and its arrival starts the timed
 * opening, which ends by crediting the owed prize and calling onComplete. The chest's own motions
 * are kept apart from those of the prize, so that shaking can tell whether the chest is busy.
 */
#include "game/meta/shop/chests/ChestroomSlot.h"

#include "game/foundation/motion/Motions.h"
#include "game/meta/shop/economy/OwedRewards.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/ui/ShowPart.h"
#include "game/ui/animation/PartMotions.h"
#include "game/ui/animation/ScaleTweens.h"

namespace flumeway {

using namespace engine;

FIELDS(ChestroomSlot, _coinIcon, _chest, _prize, _button, _chestOpen, _xpBackground, _openingParticle,
       _cardPackRaysFxGo, _cardIconBig, _keySocket, _keyAnimationPoint, _coinSprite, _gemSprite)
METHODS(ChestroomSlot, OnClick)

void ChestroomSlot::Initialize(float delay, std::function<void(ChestroomSlot&)> onChestClicked) {
    constexpr float CHEST_INTRO_DURATION = 0.3f, CHEST_INTRO_OFFSET_Y = 2;
    // Old motions end before the values below are reset; otherwise they could go on writing over
    // them.
    _chestMotions.Kill();
    _motions.Kill();
    _onChestClicked = std::move(onChestClicked);
    _redeemed = false;
    _button->SetInteractable(true);
    for (const Part& part : {Part(&_prize->Owner()), Part(&_coinIcon->Owner()), _chestOpen, _xpBackground,
                             _cardPackRaysFxGo, _cardIconBig, _openingParticle})
        part->SetActive(false);
    const Part chest = &_chest->Owner();
    _chest->SetAlpha(1);
    chest->SetLocalEuler({});
    RectTransform::Of(*chest)->SetAnchoredPosition({0, -CHEST_INTRO_OFFSET_Y});
    _chestMotions.Track(
        PartMotions::MoveY(chest, CHEST_INTRO_OFFSET_Y, CHEST_INTRO_DURATION).Ease(Ease::OutBack).Delay(delay).Start());
    _chestMotions.Track(ScaleIn(*chest, CHEST_INTRO_DURATION).Ease(Ease::OutCirc).Delay(delay).Start());
}

void ChestroomSlot::OnClick() {
    if (_onChestClicked) _onChestClicked(*this);
}

void ChestroomSlot::Redeem(const ChestRoomVisit::Pick& pick, Part key, const ChestroomConfig& config,
                           std::function<void()> onComplete) {
    constexpr float KEY_ROTATE_DURATION = 1.5f, KEY_ROTATE_EXTRA_Z = 720, KEY_SCALE_UP_DURATION = 0.2f,
                    KEY_SCALE_DOWN_DELAY = 1.3f, KEY_SCALE_DOWN_DURATION = 0.2f, HYBRID_KEY_SCALE = 1.25f;
    // Set before the key flies, so the random shake passes this chest over and the button takes no
    // second click.
    _redeemed = true;
    _button->SetInteractable(false);
    multiplier = config.ChestOpenMultiplier;
    _prize->SetText(std::to_string(pick.prize.currencyValue));
    _coinIcon->SetSprite(pick.prize.rewardType == ChestRoomChestRewardType::Gems ? _gemSprite : _coinSprite);
    // `pick` is captured by copy: the reference may point to a temporary that is gone long before
    // the key arrives.
    const auto arrive = [this, key, pick, onComplete] {
        Destroy(key);
        OnKeyPathComplete(pick, onComplete);
    };
    // KeyMovementDuration covers half the way, hence the 2: the default 0.7 s gives a flight of
    // 1.4 s.
    PathMotion::Create(key, key->Position(), {_keyAnimationPoint->Position(), _keySocket->Position()},
                       2 * config.KeyMovementDuration * multiplier, EPathType::CatmullRom, Ease::Linear, 0, arrive);
    // The turn is linked to the key because it lasts 1.5 s, longer than the default flight, at
    // whose end the key is destroyed.
    Tween(key->LocalEuler(), _keySocket->LocalEuler() + Vector3(0, 0, KEY_ROTATE_EXTRA_Z),
          KEY_ROTATE_DURATION * multiplier, [key](Vector3 angles) { key->SetLocalEuler(angles); })
        .Link(key)
        .Start();
    const Vector3 inFlight = Vector3::One() * HYBRID_KEY_SCALE;
    PartMotions::Scale(key, key->LocalScale(), inFlight, KEY_SCALE_UP_DURATION * multiplier).Start();
    // Starts from the size at which the first tween ends. That one is over after 0.2 s and this
    // waits 1.3 s, both times the multiplier, so they never overlap.
    PartMotions::Scale(key, inFlight, _keySocket->LocalScale(), KEY_SCALE_DOWN_DURATION * multiplier)
        .Delay(KEY_SCALE_DOWN_DELAY * multiplier)
        .Start();
}

void ChestroomSlot::OnKeyPathComplete(const ChestRoomVisit::Pick& pick, std::function<void()> onComplete) {
    constexpr float CHEST_OPEN_SCALE = 1.2f, CHEST_OPEN_SCALE_DURATION = 0.5f, CHEST_FADE_DURATION = 0.25f,
                    CHEST_OPEN_DELAY = 0.9f, REWARD_DELAY = 2.1f, RAYS_SCALE_DURATION = 0.2f, PrizeDelay = 1.3f,
                    AmountDelay = 1.6f;
    const Part chest = &_chest->Owner();
    // An entrance or a shake may still be running. Killing it can leave the chest tilted, so the
    // angle is reset, and the scaling starts from whatever size it had reached.
    _chestMotions.Kill();
    chest->SetLocalEuler({});
    _chestMotions.Track(PartMotions::Scale(chest, chest->LocalScale(), Vector3::One() * CHEST_OPEN_SCALE,
                                           CHEST_OPEN_SCALE_DURATION * multiplier)
                            .Ease(Ease::OutBounce)
                            .Start());
    _chestMotions.Track(
        PartMotions::Fade(_chest, 1, 0, CHEST_FADE_DURATION * multiplier).Delay(CHEST_OPEN_DELAY * multiplier).Start());
    // Times count from the key's arrival: the chest opens at 0.9 s, the prize appears at 1.3 s,
    // its amount at 1.6 s and the credit follows at 2.1 s, each times the multiplier.
    _motions.Track(After(CHEST_OPEN_DELAY * multiplier, *this, [this] { PlayChestOpenFx(); }));
    if (pick.prize.IsCardPack()) {
        _cardPackRaysFxGo->SetActive(true);
        _motions.Track(ScaleIn(*_cardPackRaysFxGo, RAYS_SCALE_DURATION * multiplier)
                           .Ease(Ease::OutBack)
                           .Delay(PrizeDelay * multiplier)
                           .Start());
        ScaleAnimation(_cardIconBig, PrizeDelay);
    } else {
        ScaleAnimation(_xpBackground, PrizeDelay);
        ScaleAnimation(&_coinIcon->Owner(), PrizeDelay);
        ScaleAnimation(&_prize->Owner(), AmountDelay);
    }
    // With default settings this comes 1.4 + 2.1 = 3.5 s after Redeem. Credit runs before
    // onComplete, so the panel refreshes its buttons after the payout.
    _motions.Track(After(REWARD_DELAY * multiplier, *this, [this, entry = pick.owedEntry, onComplete] {
        OwedRewards::Credit(entry, &_coinIcon->Owner());
        onComplete();
    }));
}

void ChestroomSlot::PlayChestOpenFx() {
    ShowPart(_openingParticle, true);
    ShowPart(_chestOpen, true);
    AudioLibrary::PlaySFX(SFXAudioType::chestOpen);
    HapticManager::Apply(HapticEvent::PlayerLanded);
}

// Takes the delay unscaled and applies the multiplier itself; a caller that scaled it too would
// apply it twice.
void ChestroomSlot::ScaleAnimation(Part part, float delay) {
    constexpr float PRIZE_SCALE_DURATION = 0.4f;
    part->SetActive(true);
    _motions.Track(
        ScaleIn(*part, PRIZE_SCALE_DURATION * multiplier).Ease(Ease::OutBack).Delay(delay * multiplier).Start());
}

void ChestroomSlot::ShakeAnimation() {
    constexpr float SHAKE_ROTATION_Z = 18, SHAKE_DURATION = 0.3f, SHAKE_VIBRATO = 10;
    // The entrance and an earlier shake share this group. A punch on top of either would have two
    // motions driving one chest.
    if (_chestMotions.IsTweening()) return;
    const Part chest = &_chest->Owner();
    _chestMotions.Track(Tween::Punch({0, 0, SHAKE_ROTATION_Z}, SHAKE_DURATION * multiplier, SHAKE_VIBRATO,
                                     [chest](Vector3 angles) { chest->SetLocalEuler(angles); })
                            .Link(chest)
                            .Start());
}

}  // namespace flumeway
