/*
 * Slides pop-ups in on race events, sets markers along the progress bar and fills the racers'
 * cards. The two pop-ups hear their events only after Init or Arm, which also prepare the slide's
 * end positions; both remove a listener before adding it, so repeated calls leave just one. The
 * markers hold no race state: their caller passes width, share and place with each update. The
 * kill count and the cards punch their scale in the same way, cancelling the running tween and
 * restoring scale one first.
 */
#include "game/ui/hud/RaceViews.h"

#include "engine/interface/Label.h"
#include "engine/picture/ParticleSystem.h"
#include "game/debug/RaceGameplayUiDebugVisibility.h"
#include "game/features/powertiers/PowerTiersRuntime.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/motion/Vibration.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/meta/cups/rounds/EliminationRaceManager.h"
#include "game/meta/shop/chests/ChestroomController.h"
#include "game/presentation/audio/SoundEffect.h"
#include "game/race/flow/EventBus.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PlayerController.h"
#include "game/ui/profiles/ProfileView.h"

#include <stdexcept>

namespace flumeway {

using namespace engine;

FIELDS(KillCountPopUp, inPosition, outPosition, killCountText)
METHODS(KillCountPopUp, Show, Hide)
FIELDS(ChestRoomKeysPopUp, keyImages, inPosition, outPosition, _particles)
FIELDS(Indicator, ai, crown, youTag, crownPositions)
FIELDS(BotPreRunProfile, _vacant, _youTag, _flagVacant)

namespace {

bool IsEliminationOn() {
    const Ref<EliminationRaceManager> elimination = EliminationRaceManager::Registered();
    return elimination && elimination->IsEnabled();
}
// The configuration is tested first, as the right side reads from it.
bool AreLeaguesShown() {
    return FeatureManager::HasConfiguration() &&
           FeatureManager::Configuration().Leagues.Config().IsUiEnabled(FeatureManager::CurrentLevel());
}

}  // namespace

// Knock-outs.

void KillCountPopUp::Init() {
    // Show and Hide pass these on, so Init has to come before them. OnDisable drops the listeners,
    // so Init is also needed after the view was disabled.
    uISidePopUpTransitionParams = std::make_shared<UISidePopUpTransitionParams>(inPosition, outPosition);
    StopListening();  // it may hear them already
    EventBus::OnStartButton.Add(this, &KillCountPopUp::ResetCount);
    EventBus::OnPlayerKill.Add(this, &KillCountPopUp::UpdateKillCount);
}
void KillCountPopUp::StopListening() {
    EventBus::OnStartButton.Remove(this, &KillCountPopUp::ResetCount);
    EventBus::OnPlayerKill.Remove(this, &KillCountPopUp::UpdateKillCount);
}

void KillCountPopUp::Show() {
    // Outside elimination races the call does nothing.
    if (IsEliminationOn()) Open(true, uISidePopUpTransitionParams);
}
void KillCountPopUp::ResetCount() { killCountText->SetText("0"); }

// Both arguments are ignored: the text comes from the player's own tally, which must be up to date
// when the event is raised.
void KillCountPopUp::UpdateKillCount(int, Ref<CharController>) {
    constexpr Vector3 KILL_PUNCH{0.25f, 0.25f, 0};
    constexpr float KILL_PUNCH_DURATION = 0.35f, KILL_PUNCH_DELAY = 0.2f;
    SceneObject& text = killCountText->Owner();
    killCountText->SetText(std::to_string(PlayerController::Instance()->characterController->Tally().killedAmount));
    // A punch cut short leaves the scale somewhere in between; starting again from one keeps quick
    // knock-outs from adding up.
    _punchHandle.Cancel();
    text.SetLocalScale(Vector3::One());
    _punchHandle = Vibration::PunchScale(&text, KILL_PUNCH, KILL_PUNCH_DURATION, Vibration::DEFAULT_VIBRATO,
                                         Ease::OutElastic, false, nullptr, KILL_PUNCH_DELAY);
}

// Keys.

void ChestRoomKeysPopUp::OnStart() {
    // Arm may come before the first start; the base class's start is then skipped, so that it
    // can't disturb a pop-up already in use.
    if (!hasBeenShown) UIView::OnStart();
}

void ChestRoomKeysPopUp::Arm() {
    // While the debug switch hides the race's interface, the keys are neither filled nor listened
    // for.
    if (RaceGameplayUiDebugVisibility::IsHidingActive()) return;
    hasBeenShown = true;
    if (!uISidePopUpTransitionParams)
        uISidePopUpTransitionParams = std::make_shared<UISidePopUpTransitionParams>(inPosition, outPosition);
    FillKeys();
    auto& collected = ChestroomController::Instance()->OnKeyCollected;
    collected.Remove(this, &ChestRoomKeysPopUp::AddKey);
    collected.Add(this, &ChestRoomKeysPopUp::AddKey);
}

void ChestRoomKeysPopUp::FillKeys() {
    const int count = ChestroomController::Instance()->KeysCount();
    // With a count of 2 and three images, indices 0 and 1 are on and 2 is off.
    for (size_t i = 0; i < keyImages.size(); ++i) keyImages[i]->SetActive(int(i) < count);
}
void ChestRoomKeysPopUp::ClearKeys() {
    for (const Ref<SceneObject>& key : keyImages) key->SetActive(false);
}

void ChestRoomKeysPopUp::AddKey(int keys) {
    constexpr float PARTICLE_SPAWN_DELAY = 0.2f;
    if (RaceGameplayUiDebugVisibility::IsHidingActive()) return;
    // The count doubles as a place, so it must lie between 1 and the number of images. Another
    // value is logged and dropped, without throwing into the event that called.
    if (keys < 1 || keys > int(keyImages.size()))
        return Log::Exception(std::make_exception_ptr(std::out_of_range("Cannot add key")), "the keys of a race");
    keyImages[size_t(keys - 1)]->SetActive(true);
    // The side is settled before Open, because mirroring also moves the two positions between
    // which it slides.
    SetRightSide(PowerTiersRuntime::IsRaceActive());
    Open(true, uISidePopUpTransitionParams);
    After(PARTICLE_SPAWN_DELAY, *this, [this, keys] { Sparkle(keys - 1); });
}

void ChestRoomKeysPopUp::Sparkle(int key) const {
    // Read when the delay is over, so the burst appears where the key is by then and not where it
    // was at the pick-up.
    _particles->SetPosition(keyImages[size_t(key)]->Position());
    if (const Ref<ParticleSystem> burst = _particles->GetComponent<ParticleSystem>()) burst->Play();
    SoundEffect::PlayKeySpawn();
}

void ChestRoomKeysPopUp::SetRightSide(bool onTheRight) {
    // Mirroring twice gives the first layout back, so it may run only when the side really
    // changes.
    if (std::exchange(isOnRight, onTheRight) == onTheRight) return;
    MirrorX(*RectTransform::Of(Owner()));
    MirrorX(*inPosition);
    MirrorX(*outPosition);
    // Only direct children are mirrored; what lies deeper keeps its place within them.
    for (SceneObject* const child : Owner().Children())
        if (RectTransform* const rect = RectTransform::Of(*child)) MirrorX(*rect);
}

void ChestRoomKeysPopUp::MirrorX(RectTransform& rect) {
    const Vector2 min = rect.AnchorMin(), max = rect.AnchorMax(), pivot = rect.Pivot(), at = rect.AnchoredPosition();
    // Minimum and maximum trade places so that they stay in order: anchors from 0 to 0.25 become
    // 0.75 to 1. A pivot of 0 becomes 1, and an offset of 30 becomes -30.
    rect.SetAnchors({1 - max.x, min.y}, {1 - min.x, max.y});
    rect.SetPivot({1 - pivot.x, pivot.y});
    rect.SetAnchoredPosition({-at.x, at.y});
}

// Markers.

void Indicator::OnStart() {
    UIView::OnStart();
    profileView = GetComponent<ProfileView>();
    Open(true);
}

// A marker that is still fading counts as visible as long as its alpha is above 0.
bool Indicator::IsVisible() { return GetCanvasGroup()->alpha > 0; }

void Indicator::SetProgress(float width, float fraction, int racePosition) {
    if (!IsVisible()) Show();
    const Vector3 at = Owner().LocalPosition();
    // Position 0 is the middle of the way: with a width of 400, a fraction of 0 gives -200, 0.25
    // gives -100 and 1 gives 200.
    Owner().SetLocalPosition({width * fraction - width / 2, at.y, at.z});
    CheckCrownVisibility(racePosition);
}

void Indicator::CheckCrownVisibility(int racePosition) {
    // Without a crown object nobody counts as crowned, so the player's tag stays on even in first
    // place.
    const bool isCrowned = crown && racePosition == crownPositions;
    if (crown) crown->SetActive(isCrowned);
    if (youTag) youTag->SetActive(!isCrowned && !ai);
}

void Indicator::SetProfile(Ref<PlayerProfile> profile) {
    // The profile view is looked up in OnStart; a call before that changes nothing.
    if (profileView) profileView->SetProfile(profile, false);
}

// Cards.

void BotPreRunProfile::OnCreate() { profileView = GetComponent<ProfileView>(); }

void BotPreRunProfile::SetProfile(Ref<PlayerProfile> profile, bool isPlayer) {
    constexpr Vector3 PARENT_PUNCH{0.01f, 0.01f, 0}, SELF_PUNCH{0.05f, 0.05f, 0};
    // A card may be filled before OnCreate has run.
    if (!profileView) profileView = GetComponent<ProfileView>();
    profileView->SetProfile(profile, isPlayer);
    _youTag->SetActive(isPlayer);
    _vacant->SetActive(false);
    _flagVacant->SetActive(false);
    // Reset switches off the holder of the flag, so it has to come back on here, while the
    // placeholder inside it goes off.
    _flagVacant->Parent()->SetActive(true);
    // Follows SetProfile, so that the flag stays off whatever that call has set.
    if (AreLeaguesShown()) profileView->EnableFlagImage(false);
    if (!IsEliminationOn()) Punch(_parentPunchHandle, *Owner().Parent(), PARENT_PUNCH);
    Punch(_selfPunchHandle, Owner(), SELF_PUNCH);
}

void BotPreRunProfile::Punch(TweenHandle& running, SceneObject& target, Vector3 strength) {
    constexpr float PUNCH_DURATION = 0.35f;
    // Each target has its own handle, so the card's punch doesn't cancel its parent's.
    running.Cancel();
    target.SetLocalScale(Vector3::One());
    running = Vibration::PunchScale(&target, strength, PUNCH_DURATION, Vibration::DEFAULT_VIBRATO, Ease::OutElastic);
}

void BotPreRunProfile::Reset() {
    _youTag->SetActive(false);
    _vacant->SetActive(true);
    _flagVacant->SetActive(true);
    _flagVacant->Parent()->SetActive(false);
    // Reset may come before the profile view was found, unlike SetProfile it doesn't look for it.
    if (AreLeaguesShown() && profileView) profileView->EnableLeagueImage(false);
}

}  // namespace flumeway
