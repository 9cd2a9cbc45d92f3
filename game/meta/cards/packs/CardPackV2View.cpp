/*
 * Stages a card pack from arrival to disappearance as a chain of timed steps. Show leads through
 * EndIntro to PlacePack, which tells the caller that the pack is ready; from then on the caller
 * asks for one RevealCard at a time, and each runs through Tear and PopCard to EndDraw, which
 * takes one off the count. The draw that brings the count to zero starts PackEmpty and then
 * Vanish, which raises Emptied. Arrival and departure live in stagingMotions and draws in
 * drawMotions, so cancelling a draw leaves the other group running. Reset makes the view ready for
 * another pack.
 */
#include "game/meta/cards/packs/CardPackV2View.h"

#include "game/foundation/motion/Motions.h"
#include "game/foundation/motion/Vibration.h"
#include "game/meta/cards/packs/CardPack3dVisuel.h"
#include "game/meta/cards/packs/CardPackConfiguration.h"
#include "game/meta/cards/packs/CardPackManager.h"
#include "game/meta/cards/views/CardViewParts.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/ui/animation/ScaleTweens.h"
#include "game/ui/stage/Camera3dToUIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(CardPackV2View, packPreviewVisual, countText, pack3dModel, packs2dSprites, packFrontVFXholder, packBackVFXholder,
       cardRevealVFXholder, glow, packPlacePosition)

namespace {

constexpr float PackDepth = 10;  // metres from its camera
constexpr float FULL_TURN = 360;

const CardPackConfiguration& PackConfiguration() { return *CardPackManager::Instance()->Config(); }

// Asks for a registered game manager rather than demanding one: without it, or without its haptic
// manager, nothing happens.
void StopSuspenseHaptic() {
    const Ref<GameManager> game = GameManager::Registered();
    if (game && game->_hapticManager) game->_hapticManager->StopContinuousHaptic();
}

}  // namespace

// Keeps the placement the view was laid out with, since Show and PlacePack move it and Reset has
// to bring it back.
void CardPackV2View::OnCreate() {
    originalPosition = RectTransform::Of(Owner())->AnchoredPosition();
    originalScale = Owner().LocalScale();
    countText->Owner().Parent()->SetActive(false);
}

void CardPackV2View::OnDestroy() {
    stagingMotions.Kill();
    drawMotions.Kill();
}

// Follows packRarity, so it answers for the current pack only after InitializePack3D has set that.
const RarirySettings& CardPackV2View::PackSettings() const { return PackConfiguration().SettingsOf(packRarity); }

void CardPackV2View::SetPreviewMaterial() {
    for (const Ref<RawImage>& layer : packPreviewVisual->Owner().FindAllBelow<RawImage>(true))  // with its outline
        layer->SetTexture(Camera3dToUIManager::Instance()->GetCameraTargetTexture());
}

void CardPackV2View::Reset() {
    // A callback still held means a draw was cut short. It is dropped uncalled, and the haptic
    // that EndDraw would have stopped is stopped here.
    if (std::exchange(_revealCompleteCallback, nullptr)) StopSuspenseHaptic();
    CancelRevealMotions();
    stagingMotions.Kill();
    // Zero comes before ShowCount, which then hides the counter.
    cardsCount = 0;
    ShowCount();
    RectTransform::Of(Owner())->SetAnchoredPosition(originalPosition);
    Owner().SetLocalScale(originalScale);
    packPreviewVisual->Owner().SetActive(false);
    if (const Ref<Camera3dToUIManager> rig = Camera3dToUIManager::Registered(); rig && pack3dModelInstance)
        rig->StopProjection();
    for (const Object& effect : std::exchange(VFXs, {})) Destroy(effect);
}

// The copy is listed in VFXs and stays there until Reset destroys it. Without an effect nothing is
// spawned and the result is null, so callers that keep it must check.
Ref<ParticleSystem> CardPackV2View::SpawnVFX(const Object& effect, const Object& holder) {
    if (!effect) return nullptr;
    VFXs.push_back(&Copy(*effect, holder.Get()));
    return VFXs.back()->GetComponent<ParticleSystem>();
}

void CardPackV2View::SetNextCard3dPreview(CardRarity rarity) {
    cardPack3DVisuel->SetCard3dSprite(
        rarity == CardRarity::None ? nullptr : PackConfiguration().SettingsOf(rarity).cardRaritySprite);
}

void CardPackV2View::ShowCount() {
    countText->SetText(std::to_string(cardsCount));
    countText->Owner().Parent()->SetActive(HasCards());
}

// Its coming.

void CardPackV2View::InitializePack3D(const CardPack& pack) {
    pack3dModelInstance = Camera3dToUIManager::Instance()->Setup(*pack3dModel, PackDepth);
    cardPack3DVisuel = pack3dModelInstance->GetComponent<CardPack3dVisuel>();
    cardPack3DVisuel->SetPackVisuel(pack);
    // The arrival moves the model by tweens, so its animator stays off until PlacePack has put the
    // pack down.
    cardPack3DVisuel->SetAnimatorEnabled(false);
    packRarity = pack.cardRarity;
    packPreviewVisual->Owner().SetActive(true);
    // While the two are equal IsFirstCard holds; the first EndDraw parts them.
    cardsCount = totalCards = pack.Quantity();
}

void CardPackV2View::ShowGlow() {
    constexpr float GLOW_FORCE = 1.5f, GLOW_DURATION = 0.5f;
    constexpr int GLOW_LOOP_COUNT = 2;
    // A glow still running is finished first, so the new one does not start from a half-grown
    // scale. One loop grows to 1.5 and the yoyo loop comes back.
    _glowHandle.Complete();
    _glowHandle = ScaleTo(*glow, Vector3::One() * GLOW_FORCE, GLOW_DURATION)
                      .Ease(Ease::InOutSine)
                      .Loops(GLOW_LOOP_COUNT, LoopType::Yoyo)
                      .Start();
}

// Three motions run side by side: the rise takes 0.5 s, the spin ends at 0.25 + 0.5 = 0.75 s, and
// the growth ends at 0.7 s and calls EndIntro. PlacePack follows 0.25 s later, at about 0.95 s, so
// its Kill finds the spin already done. InitializePack3D has to come first, because the model and
// the pack's settings are read below.
void CardPackV2View::Show(const CardPack& pack, Action onPlaced, CardRarity firstCardRarity) {
    constexpr float SHOW_MOVE_DURATION = 0.5f, SHOW_ROTATE_DURATION = 0.5f, SHOW_ROTATE_DELAY = 0.25f;
    constexpr float SHOW_SCALE_DURATION = 0.7f, SHOW_ROTATE_TILT_X = 10, SHOW_ROTATE_TILT_Z = 5;
    static constexpr float SHOW_HALF_TURN = 180;
    AudioLibrary::PlaySFX(SFXAudioType::movementSwoosh);
    InitializePack3D(pack);
    ShowGlow();
    AudioLibrary::PlaySFX(SFXAudioType::sparkles);
    stagingMotions.Kill();

    const Object model = pack3dModelInstance;
    const Vector3 below = packPlacePosition->Owner().LocalPosition(), angles = model->LocalEuler();
    // Whole turns are taken off a half turn: with a count of 2 this is 180 - 720 = -540 degrees,
    // one and a half turns backwards, which ends on the same facing as 180.
    const Vector3 spin{SHOW_ROTATE_TILT_X, SHOW_HALF_TURN - FULL_TURN * float(PackSettings().packRevealRotationsCount),
                       SHOW_ROTATE_TILT_Z};
    Owner().SetLocalPosition(below);
    model->SetLocalScale(Vector3::Zero());
    const auto play = [&](Tween& motion) { stagingMotions.Track(motion.Unscaled().Link(model).Start()); };
    play(Tween(below, Vector3{below.x, 0, below.z}, SHOW_MOVE_DURATION, [this](Vector3 place) {
             Owner().SetLocalPosition(place);
         }).Ease(Ease::OutSine));
    play(Tween(angles, angles + spin, SHOW_ROTATE_DURATION, [=](Vector3 turn) { model->SetLocalEuler(turn); })
             .Ease(Ease::InOutSine)
             .Delay(SHOW_ROTATE_DELAY)
             .OnComplete([=] {
                 // Drops the tilt and the whole turns that the spin has added up, leaving a plain
                 // half turn.
                 model->SetLocalEuler({0, SHOW_HALF_TURN, 0});
             }));
    play(ScaleTo(*model, Vector3::One(), SHOW_SCALE_DURATION).Ease(Ease::InOutSine).OnComplete([=, this] {
        EndIntro(onPlaced, firstCardRarity);
    }));
}

void CardPackV2View::EndIntro(const Action& onPlaced, CardRarity firstCardRarity) {
    constexpr float INTRO_BUMP_STRENGTH = 0.25f, INTRO_BUMP_DURATION = 0.25f, INTRO_TO_PLACE_DELAY = 0.25f;
    // This effect is remembered by name because PackEmpty hides it long before Reset clears the
    // rest.
    sparklesFX = SpawnVFX(PackSettings().packSparklesFX, packBackVFXholder);
    stagingMotions.Track(Vibration::BumpScale(pack3dModelInstance, INTRO_BUMP_STRENGTH, INTRO_BUMP_DURATION,
                                              Ease::InOutSine, Ease::InOutSine, true));
    SpawnVFX(PackSettings().packRevealFX, packBackVFXholder);
    HapticManager::Apply(HapticEvent::CardReveal);
    AudioLibrary::PlaySFX(SFXAudioType::specialOfferPopUp);
    SetNextCard3dPreview(firstCardRarity);
    stagingMotions.Track(After(
        INTRO_TO_PLACE_DELAY, *this, [=, this] { PlacePack(onPlaced); }, TweenClock::Unscaled));
}

void CardPackV2View::PlacePack(const Action& onPlaced) {
    constexpr float PLACE_PACK_SQUASH_DURATION = 0.25f;
    AudioLibrary::PlaySFX(SFXAudioType::movementSwoosh);
    // Ends what is left of the arrival, so that the flight and the squash have the pack to
    // themselves.
    stagingMotions.Kill();
    cardPack3DVisuel->CounterVisibility(false);
    const Ref<UITransition> transition = PackConfiguration().cardPackPlaceTransition;
    const Ref<RectTransform> own = RectTransform::Of(Owner());
    stagingMotions.Track(
        Fly(transition, {own, own, packPlacePosition, packPlacePosition->Owner().LocalScale()}, nullptr));
    // A pack that came with no cards never reports being placed; it goes straight on to its end.
    const auto begin = [=, this] {
        cardPack3DVisuel->SetAnimatorEnabled(true);
        ShowCount();
        if (HasCards()) onPlaced();
        else PackEmpty();
    };
    // The squash waits for the flight to land: with a transition of 0.5 s the pack is ready at
    // 0.75 s, and without one after 0.25 s. The model is left in its squashed scale.
    stagingMotions.Track(ScaleTo(*pack3dModelInstance, DRAW_SCALE, PLACE_PACK_SQUASH_DURATION)
                             .Ease(Ease::OutBounce)
                             .Delay(transition ? transition->Duration : 0)
                             .OnComplete(begin)
                             .Start());
}

// A card's draw.

void CardPackV2View::RevealCard(Action onDrawn, CardRarity cardRarity, CardRarity nextCardRarity) {
    constexpr float DRAW_SCALE_DURATION = 0.25f, SUSPENSE_LEAD = 0.25f, SUSPENSE_SHAKE_STRENGTH = 0.1f,
                    Shortest = 0.0001f;
    constexpr int SUSPENSE_SHAKE_VIBRATO = 10;
    // Has to come before the new effect is spawned, since it stops and forgets whatever
    // _suspenseFX holds. It also clears the closing bounce of the draw before.
    CancelRevealMotions();
    _revealCompleteCallback = std::move(onDrawn);
    nextRarity = nextCardRarity;
    isAnimated = false;
    const RarirySettings& card = PackConfiguration().SettingsOf(cardRarity);
    const bool isEpic = cardRarity == CardRarity::Epic;
    // The first card of a pack takes the duration shared by all packs, unless it is Epic, which
    // keeps its own wherever it comes.
    const float suspense = IsFirstCard() && !isEpic ? PackConfiguration().allPacksFirstCardSuspenseDuration
                                                    : card.cardRevealSuspenseDuration;
    if (isEpic) _suspenseFX = SpawnVFX(card.cardRevealSuspenseFX, cardRevealVFXholder);
    if (_suspenseFX) _suspenseFX->Play();
    if (isEpic || IsFirstCard()) HapticManager::Apply(HapticEvent::CardPackSuspense);

    // The pack tears 0.25 s before the card pops: a suspense of 1 s tears at 0.75 s. One of 0.2 s
    // would give -0.05, so the floor of 0.0001 makes it tear almost at once.
    drawMotions.Track(After(
        Max(suspense - SUSPENSE_LEAD, Shortest), *this, [this] { Tear(); }, TweenClock::Unscaled));
    drawMotions.Track(ScaleTo(*pack3dModelInstance, DRAW_SCALE, DRAW_SCALE_DURATION).Ease(Ease::OutBounce).Start());
    // The shake lasts the whole suspense, and its end is what brings the card out through PopCard.
    drawMotions.Track(Vibration::ShakePosition(pack3dModelInstance, Vector3::One() * SUSPENSE_SHAKE_STRENGTH, suspense,
                                               SUSPENSE_SHAKE_VIBRATO, Ease::OutBounce, false, [this] { PopCard(); }));
}

void CardPackV2View::Tear() {
    // Once per draw: the timer normally gets here first, and the call from EndDraw then does
    // nothing. The count must not have been lowered yet, as it decides between opening the pack
    // and drawing from it.
    if (std::exchange(isAnimated, true)) return;
    cardPack3DVisuel->PlayAnimation(IsFirstCard() ? PackAnimations::Open : PackAnimations::DrawCard);
    AudioLibrary::PlaySFX(SFXAudioType::pop);
}

void CardPackV2View::PopCard() {
    static constexpr float DRAW_END_SCALE_DURATION = 0.25f, DRAW_END_SHAKE_STRENGTH = 0.3f,
                           DRAW_END_SHAKE_DURATION = 0.3f;
    CancelRevealMotions();
    const auto wobble = [this] {
        drawMotions.Track(Vibration::BumpScale(pack3dModelInstance, DRAW_END_SHAKE_STRENGTH, DRAW_END_SHAKE_DURATION,
                                               Ease::OutBounce, Ease::InOutSine));
    };
    drawMotions.Track(ScaleTo(*pack3dModelInstance, Vector3::One(), DRAW_END_SCALE_DURATION)
                          .Ease(Ease::OutBounce)
                          .OnComplete(wobble)
                          .Start());
    // Chosen before EndDraw lowers the count, after which the first card would no longer pass for
    // the first.
    SpawnVFX(IsFirstCard() ? PackSettings().cardOpenRevealFX : PackSettings().cardRevealFX, cardRevealVFXholder);
    EndDraw();
}

void CardPackV2View::EndDraw() {
    // Plays the tear for a draw that was skipped before its timer ran out.
    Tear();
    SetNextCard3dPreview(nextRarity);
    --cardsCount;
    ShowCount();
    StopSuspenseHaptic();
    // The departure goes into stagingMotions, so a CancelRevealMotions from the caller does not
    // stop it.
    if (!HasCards()) PackEmpty();
    // The callback is taken out before it runs, so it may start the next RevealCard and store a
    // new one. It must not be empty, since calling an empty std::function throws.
    std::exchange(_revealCompleteCallback, nullptr)();
}

void CardPackV2View::StopSuspenseEffect() {
    if (const Ref<ParticleSystem> effect = std::exchange(_suspenseFX, nullptr)) effect->Stop();
}

// Leaves _revealCompleteCallback in place, so SkipCardRevealAndComplete can still finish the draw
// afterwards.
void CardPackV2View::CancelRevealMotions() {
    StopSuspenseEffect();
    drawMotions.Kill();
    if (pack3dModelInstance) pack3dModelInstance->SetLocalPosition({0, 0, PackDepth});  // out of its shake
}

void CardPackV2View::SkipCardRevealAndComplete() {
    CancelRevealMotions();
    // PopCard would have eased the squashed model back to full size; a skipped draw sets it at
    // once. With no draw pending, nothing is counted or called back.
    if (pack3dModelInstance) pack3dModelInstance->SetLocalScale(Vector3::One());
    if (_revealCompleteCallback) EndDraw();
}

// Its going.

void CardPackV2View::PackEmpty() {
    constexpr float PACK_EMPTY_DELAY = 0.5f;
    static constexpr float PACK_EMPTY_ROTATE_DURATION = 0.25f;
    // With the wait of 0.5 s and the spin of 0.25 s, the pack vanishes about 0.75 s after its last
    // card at normal game speed.
    ShowPart(sparklesFX, false);
    const auto spin = [this] {
        stagingMotions.Track(
            BlendableMotion::LocalRotateBy(pack3dModelInstance, {0, -FULL_TURN, 0}, PACK_EMPTY_ROTATE_DURATION));
        stagingMotions.Track(After(PACK_EMPTY_ROTATE_DURATION, *this, [this] { Vanish(); }));
    };
    stagingMotions.Track(After(PACK_EMPTY_DELAY, *this, spin, TweenClock::Unscaled));
}

void CardPackV2View::Vanish() {
    cardPack3DVisuel->PlayAnimation(PackAnimations::Close);
    SpawnVFX(PackSettings().packDisappearVFX, packFrontVFXholder);
    AudioLibrary::PlaySFX(SFXAudioType::pouf);
    HapticManager::Apply(HapticEvent::CardReveal);
    packPreviewVisual->Owner().SetActive(false);
    Camera3dToUIManager::Instance()->StopProjection();
    // Raised last, when the projection has stopped, so a listener may reset the view or show
    // another pack.
    Emptied.Raise();
}

}  // namespace flumeway
