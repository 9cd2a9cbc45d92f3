#include "game/meta/cups/showcase/EliminationRacePlayerSpot.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/Label.h"
#include "engine/picture/Camera.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Renderer.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/motion/Vibration.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/meta/cups/results/EliminationRaceScreen.h"
#include "game/meta/cups/showcase/EliminationRaceEnvironmentManager.h"
#include "game/presentation/audio/AudioLibrary.h"
#include "game/presentation/audio/HapticManager.h"
#include "game/race/flow/profiles/PlayerProfile.h"
#include "game/race/riders/HumanoidController.h"
#include "game/sdk/TolvexBrume.h"
#include "game/ui/views/UIManager.h"

namespace flumeway {

using namespace engine;

FIELDS(EliminationRacePlayerSpot, playerAvatarView, character3Dgroup, nameText, youTag, badgeImage, sign,
       cameraPosTransform, prizePlace, FloatieMeshRenderer, QualifiedMaterial, EliminatedMaterial, ripplesEffect,
       FxSplash, calmWater)

void EliminationRacePlayerSpot::OnCreate() {
    if (!sign) return;
    signPlace = sign->LocalPosition();
    signScale = sign->LocalScale();
    const Ref<EliminationRaceEnvironmentManager> showcase = FindAbove<EliminationRaceEnvironmentManager>();
    if (showcase)  // else the race's camera shows it, where that one stays on
        sign->GetComponent<Canvas>()->SetCamera(showcase->cameraContainer->GetComponent<Camera>());
}

// Half way to the camera and half as large it looks the same, but for what would hide it.
void EliminationRacePlayerSpot::OnLateFrame() {
    constexpr float Nearer = 0.5f;
    const Ref<EliminationRaceEnvironmentManager> showcase = FindAbove<EliminationRaceEnvironmentManager>();
    if (!sign || !showcase) return;
    sign->SetPosition(Lerp(sign->Parent()->ToWorld(signPlace), showcase->cameraContainer->Position(), Nearer));
    sign->SetLocalScale(signScale * (1 - Nearer));
    if (isMainPlayer) LiftTag(Distance(Owner().Position(), showcase->cameraContainer->Position()));
}

// From afar it would hang before somebody else; from close by it would cover the figure.
void EliminationRacePlayerSpot::LiftTag(float metresToCamera) {
    constexpr float Close = 9, Far = 14, Low = 58, High = 206, Large = 0.8f, Small = 0.5f;
    const float part = SmoothStep(0, 1, InverseLerp(Far, Close, metresToCamera));
    youTag->SetLocalPosition({0, Lerp(Low, High, part), 0});
    youTag->SetLocalScale(Vector3::One() * Lerp(Large, Small, part));
}

void EliminationRacePlayerSpot::ShowFloatie(int place, bool qualified) {
    index = place;
    ShowBadge(place);
    SetQualified(qualified);
    Owner().SetActive(true);
}

void EliminationRacePlayerSpot::ShowBadge(int place) {
    badgeImage->Owner().SetActive(place < Podium);
    if (place >= Podium) return;
    const Ref<EliminationRaceScreen> screen = UIManager::Instance()->GetScreen<EliminationRaceScreen>();
    badgeImage->sprite = screen ? screen->GetBadge(place) : nullptr;
}

void EliminationRacePlayerSpot::SetQualified(bool qualified) {
    FloatieMeshRenderer->SetMaterial(qualified ? QualifiedMaterial : EliminatedMaterial);
}

void EliminationRacePlayerSpot::Show(const PlayerProfile& profile, SpotShowing how) {
    isMainPlayer = how.isPlayer;
    isQualified = how.isQualified;
    if (const std::string cardId = profile.CharacterCardId(); !cardId.empty()) SpawnCharacter(cardId);
    ShowName(profile.Name);
    ShowYouTag(how.isPlayer);
    if (how.playAnimation) DoPunchAnimation(character3Dgroup, nullptr);
    if (!how.playSoundAndHaptic) return;
    HapticManager::Apply(HapticEvent::ButtonUI);
    AudioLibrary::PlaySFX(SFXAudioType::pop);
}

void EliminationRacePlayerSpot::SpawnCharacter(const std::string& cardId) {
    const Ref<EliminationRaceEnvironmentManager> showcase = FindAbove<EliminationRaceEnvironmentManager>();
    avatar = showcase ? showcase->TakeWarmedAvatar(cardId) : nullptr;
    if (!avatar) {
        const Object view = EliminationRaceAvatarPool::ResolveView(cardId);
        if (!view) return TolvexBrume::LogException(std::logic_error("No character view for card " + cardId));
        avatar = &Copy(*view);
    }
    playerAvatarView->SetAvatar(avatar);
    constexpr float Detail = 3;  // all look at the camera, and are looked at
    for (const Ref<SkinnedMeshRenderer>& renderer : avatar->FindAllBelow<SkinnedMeshRenderer>(true))
        renderer->detail = Detail;
}

void EliminationRacePlayerSpot::SpawnFoatie(const std::string& cardId) {
    if (const Object view = EliminationRaceAvatarPool::ResolveView(cardId)) playerAvatarView->SetFloatie(&Copy(*view));
}

void EliminationRacePlayerSpot::ShowName(const std::string& name) {
    nameText->Owner().SetActive(true);
    nameText->SetText(name);
    FadeName(1);
}

void EliminationRacePlayerSpot::HideName() {
    if (!isMainPlayer) FadeName(0);
}

// With the medal: from close by, a rival's would hang behind the balances.
void EliminationRacePlayerSpot::FadeName(float alpha) {
    const auto fade = [this](float now) {
        nameText->SetAlpha(now);
        badgeImage->color.a = now;
    };
    nameFade.Cancel();
    nameFade = Tween(nameText->GetColor().a, alpha, NAME_FADE_DURATION, fade).Link(*this).Start();
}

void EliminationRacePlayerSpot::Hide() {
    if (sign) sign->SetActive(false);  // no water would hide it
    OriginalPosition = character3Dgroup->LocalPosition();
    DoDisappearAnimation(character3Dgroup, [this] {
        if (FeatureManager::Configuration().PerformanceConfig.Config().IsRuntimeBatchingEnabled)
            removal = After(DEACTIVATE_DELAY, *this, [this] { Owner().SetActive(false); });
    });
    HapticManager::Apply(HapticEvent::ButtonUI);
    if (isMainPlayer) AudioLibrary::PlaySFX(SFXAudioType::die);
    else AudioLibrary::PlayFromPoolSFX(SFXAudioType::opponentRemove);
}

// Its ring goes under meanwhile, and so does a pedestal: aslant, or its flat top would flicker as it lies in the water.
void EliminationRacePlayerSpot::GiveWay(Vector3 place) {
    constexpr float Height = 1.5f, Way = 2.4f;                         // metres
    constexpr float Turn = 65, Rising = -30, Falling = 60, Slant = 8;  // degrees
    constexpr float Quick = 4;                                         // part of it in which he has turned round
    if (sign) sign->SetActive(false);
    badgeImage->Owner().SetActive(false);
    ripplesEffect->Stop();
    const float side = Owner().Position().x < place.x ? 1 : -1;  // he sits face to face with the camera
    removal = Sink(character3Dgroup, side * Slant)
                  .Ease(Ease::InSine)
                  .OnComplete([this] { character3Dgroup->SetActive(false); })
                  .Start();
    const Ref<HumanoidController> humanoid = avatar ? avatar->GetComponent<HumanoidController>() : nullptr;
    if (!humanoid) return;
    humanoid->DiveJump(false);
    Tween(0.0f, 1.0f, disappearDuration,
          [side, figure = avatar](float part) {
              figure->SetLocalPlace(
                  {side * Way * part, Height * 4 * part * (1 - part), 0},
                  Quaternion::Euler(Lerp(Rising, Falling, part), side * Turn * Min(part * Quick, 1.0f), 0));
          })
        .Link(avatar)
        .Start();
}

void EliminationRacePlayerSpot::Reset() {
    for (const TweenHandle& motion : {nameFade, punch, removal}) motion.Cancel();
    character3Dgroup->SetLocalPlace(OriginalPosition, {});
    character3Dgroup->SetActive(true);
    if (sign) sign->SetActive(true);
    for (const Object& part :
         {Object(&Owner()), Object(&nameText->Owner()), Object(&badgeImage->Owner()), youTag, FxSplash, calmWater})
        part->SetActive(false);
    playerAvatarView->ClearAvatar();
    avatar = nullptr;
    isMainPlayer = isQualified = false;
}

void EliminationRacePlayerSpot::DoPunchAnimation(Object target, std::function<void()> then) {
    constexpr float Strength = 0.3f;
    ripplesEffect->Play();
    punch.Cancel();
    punch = Vibration::BumpScale(target, Strength, punchDuration, punchEase, Ease::InOutSine, false, [target, then] {
        target->SetLocalScale(Vector3::One());
        if (then) then();
    });
}

void EliminationRacePlayerSpot::DoDisappearAnimation(Object target, std::function<void()> then) {
    DoPunchAnimation(target, nullptr);
    FxSplash->SetActive(true);
    removal = Sink(target).Ease(punchEase).OnComplete(std::move(then)).Start();
    ripplesEffect->Stop();
}

Tween EliminationRacePlayerSpot::Sink(Object target, float slant) {
    const float from = target->Position().y;
    const auto sink = [target, from, slant](float y) {
        target->SetPosition({target->Position().x, y, target->Position().z});
        target->SetLocalEuler({0, 0, slant * InverseLerp(from, disappearDistance, y)});
    };
    return Tween(from, disappearDistance, disappearDuration, sink).Link(target);
}

}  // namespace flumeway
