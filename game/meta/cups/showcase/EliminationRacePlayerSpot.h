// One place of the showcase: a racer's figure on a floatie, with its name, a medal and the mark of the player.
#pragma once

#include "engine/async/Tween.h"
#include "game/meta/cups/showcase/PlayerAvatarView.h"

namespace engine {
class Label;
class Material;
class MeshRenderer;
class ParticleSystem;
class Sprite;
class SpriteRenderer;
}  // namespace engine

namespace flumeway {

class PlayerProfile;

struct SpotShowing {
    bool isPlayer = false;
    bool isQualified = false;
    bool playSoundAndHaptic = false;
    bool playAnimation = false;
};

class EliminationRacePlayerSpot : public engine::Component {
    COMPONENT_TYPE(EliminationRacePlayerSpot, engine::Component)

public:
    using Object = engine::Ref<engine::SceneObject>;
    static constexpr int Podium = 3;                   // places with a pedestal and a medal
    static constexpr float NAME_FADE_DURATION = 0.5f;  // seconds
    static constexpr float DEACTIVATE_DELAY = 1;
    static constexpr float punchDuration = 0.5f;
    static constexpr float disappearDuration = 0.5f;
    static constexpr float disappearDistance = 2;  // a height in the world: the showcase's water must lie above it
    static constexpr engine::Ease punchEase = engine::Ease::OutBounce;

    engine::Ref<PlayerAvatarView> playerAvatarView;
    Object character3Dgroup;  // stands at its parent's origin
    engine::Ref<engine::Label> nameText;
    Object youTag;
    engine::Ref<engine::SpriteRenderer> badgeImage;
    Object sign;                // with the name and the tag; no figure stands before it in the picture
    Object cameraPosTransform;  // where the camera goes to see it from close by
    Object prizePlace;          // of the trophy beside who is on the podium; none for others
    engine::Ref<engine::MeshRenderer> FloatieMeshRenderer;
    engine::Ref<engine::Material> QualifiedMaterial;
    engine::Ref<engine::Material> EliminatedMaterial;
    engine::Ref<engine::ParticleSystem> ripplesEffect;
    Object FxSplash;
    Object calmWater;  // round the ring, when the picture is the player's alone

    int Index() const { return index; }  // its place, from 0
    bool IsOnPodium() const { return index < Podium; }
    bool IsMainPlayer() const { return isMainPlayer; }
    bool IsQualified() const { return isQualified; }
    Object Avatar() const { return avatar; }
    Object GetCameraPosTransform() const { return cameraPosTransform; }

    void ShowFloatie(int place, bool qualified);
    void ShowBadge(int place);
    void SetQualified(bool qualified);
    void Show(const PlayerProfile& profile, SpotShowing how);
    void SpawnCharacter(const std::string& cardId);
    void SpawnFoatie(const std::string& cardId);
    void ShowName(const std::string& name);
    void HideName();  // and the medal; the player's stay
    void ShowYouTag(bool isPlayer) { youTag->SetActive(isPlayer); }
    void Hide();  // the figure is eliminated and goes under
    void FloatAlone() { calmWater->SetActive(!IsOnPodium()); }
    void GiveWay(engine::Vector3 place);  // the picture there is somebody else's: it dives, away from him
    void Reset();
    void PlayAnimation(AvatarAnimations animation, float delay) { playerAvatarView->PlayAnimation(animation, delay); }
    void KeepShowcaseAnimatorAlive() { playerAvatarView->KeepShowcaseAnimatorAlive(); }

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void LiftTag(float metresToCamera);
    void DoPunchAnimation(Object target, std::function<void()> then);
    void DoDisappearAnimation(Object target, std::function<void()> then);
    static engine::Tween Sink(Object target, float slant = 0);  // degrees in the end
    void FadeName(float alpha);

    Object avatar;
    engine::Vector3 OriginalPosition;
    engine::Vector3 signPlace, signScale;  // below the figure
    int index = 0;
    bool isMainPlayer = false;
    bool isQualified = false;
    engine::TweenHandle nameFade;
    engine::TweenHandle punch;
    engine::TweenHandle removal;  // the sinking, then the wait for being switched off
};

}  // namespace flumeway
