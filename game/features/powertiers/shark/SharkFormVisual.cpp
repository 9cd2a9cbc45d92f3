/*
 * Dresses a shark model for its form and undresses it again. Apply begins with Strip, so a model
 * can be dressed repeatedly, or after it was copied from a dressed one, without parts piling up.
 * What it adds as objects is named with FormPrefix, and that is how Strip finds it again. The tint
 * is undone through the SharkFormTint beside each skin, which remembers the untinted material. The
 * model's own trail is switched off while a longer copy stands in for it.
 */
#include "game/features/powertiers/shark/SharkFormVisual.h"

#include "engine/picture/Lines.h"
#include "engine/picture/Material.h"
#include "engine/picture/ParticleSystem.h"
#include "game/ui/indicators/LeaderCrownView.h"

namespace flumeway {

using namespace engine;

// _copy is left out, so a duplicated component makes its own tinted material instead of sharing
// one that the other will destroy.
FIELDS(SharkFormTint, original)

namespace {

struct FormColors {
    Color tint, glow, wake;
};
constexpr FormColors SpeedColors{{0.55f, 1.05f, 2}, {0.1f, 0.5f, 1.4f}, {0.75f, 0.92f, 1}};
constexpr FormColors MegaColors{{2, 1.55f, 0.4f}, {1.1f, 0.75f, 0.08f}, {1, 0.95f, 0.72f}};

// The trails added here have prefixed names, so this finds the model's own one even while the
// model is dressed; null without one.
Ref<TrailRenderer> WakeOf(const SceneObject& model) {
    for (const Ref<TrailRenderer>& trail : model.FindAllBelow<TrailRenderer>(true))
        if (trail->Owner().Name() == "Trail") return trail;
    return nullptr;
}

// The copy hangs beside the own trail and moves as it does. A trail of 0.5 seconds lasts 0.8 here.
// The own one goes off only after it has been copied.
void AddWake(TrailRenderer& own, Color color) {
    constexpr float WakeSecondsScale = 1.6f;
    TrailRenderer& wake = CopyOf(own, own.Owner().Parent().Get());
    wake.Owner().SetName("SharkForm_Wake");
    wake.time = own.time * WakeSecondsScale;
    // Multiplying keeps the shading of the gradient: a white key becomes the colour itself, a
    // darker one a darker shade of it.
    for (Gradient::ColorKey& key : wake.color.colorKeys) key.color = key.color * color;
    own.SetEnabled(false);
}

// The streak narrows to nothing and fades from 0.9 to clear, going from white to the form's
// colour.
void AddStreak(SceneObject& joint, Ref<TrailRenderer> wake, Color color) {
    constexpr float StreakSeconds = 0.35f, StreakWidth = 0.18f;
    TrailRenderer& streak = SceneObject::Create("SharkForm_Streak", &joint).AddComponent<TrailRenderer>();
    streak.time = StreakSeconds;
    streak.minimumDistance = 0.1f;
    streak.width = Curve::Linear(0, 1, 1, 0);
    streak.widthMultiplier = StreakWidth;
    streak.color = {{{Color::White(), 0}, {color, 1}}, {{0.9f, 0}, {0, 1}}};
    if (wake) streak.materials = wake->materials;
}

SceneObject& AddUpright(const SceneObject& prefab, std::string name, SceneObject& joint, Pose place, float worldScale) {
    // The copy inherits the joint's scale, so that is divided out: for 0.6 in the world on a joint
    // scaled by 2 it gets 0.3. An axis scaled to almost nothing is not divided by.
    const auto SafeDivide = [=](float scale) { return Abs(scale) > 0.00001f ? worldScale / scale : worldScale; };
    const Vector3 scale = joint.WorldScale();
    SceneObject& added = Copy(prefab, &joint);
    added.SetPlace(place.position, place.rotation);
    added.SetName(std::move(name));
    added.SetLocalScale({SafeDivide(scale.x), SafeDivide(scale.y), SafeDivide(scale.z)});
    return added;
}

void AddRegalia(SceneObject& model, const SharkFormVisual::Regalia& regalia) {
    constexpr Vector3 CrownOffset{0, 0.75f, 0};
    constexpr float CrownWorldScale = 0.6f, SparklesWorldScale = 2.2f;
    // Taken from above the model, so that the pose of the joints at this moment does not tilt the
    // crown or the sparkles. Afterwards they move with their joints.
    const Quaternion upright = model.Parent() ? model.Parent()->Rotation() : Quaternion();
    if (const Ref<SceneObject> head = model.FindBelow("PA_SharkHeadJnt"); head && regalia.crown) {
        const SceneObject& crown = AddUpright(*regalia.crown, "SharkForm_Crown", *head,
                                              {head->Position() + upright * CrownOffset, upright}, CrownWorldScale);
        if (const Ref<LeaderCrownView> view = crown.FindBelow<LeaderCrownView>(true)) view->SetShown(true);
    }
    if (const Ref<SceneObject> body = model.FindBelow("PA_SharkBodyJnt"); body && regalia.sparkles) {
        const SceneObject& sparkles =
            AddUpright(*regalia.sparkles, "SharkForm_Sparkles", *body, {body->Position(), upright}, SparklesWorldScale);
        for (const Ref<ParticleSystem>& system : sparkles.FindAllBelow<ParticleSystem>(true))
            if (system->Owner().Name() != "Sparkles") system->SetEnabled(false);
    }
}

void RemoveFormParts(SceneObject& object) {
    // Backwards, so that removing a child does not shift those still to be visited. A part goes
    // with all below it; other children are searched, since parts hang deep among the joints.
    for (int i = object.ChildCount() - 1; i >= 0; --i) {
        if (object.Child(i)->Name().starts_with(SharkFormVisual::FormPrefix)) Destroy(object.Child(i));
        else RemoveFormParts(*object.Child(i));
    }
}

}  // namespace

void SharkFormVisual::Apply(SceneObject& model, SharkForm form, const Regalia& regalia) {
    Strip(model);
    if (form == SharkForm::Starter) return;
    const FormColors& colors = form == SharkForm::Mega ? MegaColors : SpeedColors;
    for (const Ref<SkinnedMeshRenderer>& skin : model.FindAllBelow<SkinnedMeshRenderer>(true))
        SharkFormTint::Apply(*skin, colors.tint, colors.glow);
    // The reference stays on the own trail, whose materials the streaks borrow although it is off
    // by then.
    const Ref<TrailRenderer> wake = WakeOf(model);
    if (wake) AddWake(*wake, colors.wake);
    for (const std::string_view finTip : {"PA_SharkLeftFinTipJnt", "PA_SharkRightFinTipJnt"})
        if (const Ref<SceneObject> joint = model.FindBelow(finTip)) AddStreak(*joint, wake, colors.wake);
    if (form == SharkForm::Mega) AddRegalia(model, regalia);
}

// Harmless on a model that was never dressed: there is nothing to remove, and skins without a tint
// keep their material.
void SharkFormVisual::Strip(SceneObject& model) {
    RemoveFormParts(model);
    if (const Ref<TrailRenderer> wake = WakeOf(model)) wake->SetEnabled(true);
    for (const Ref<SkinnedMeshRenderer>& skin : model.FindAllBelow<SkinnedMeshRenderer>(true))
        SharkFormTint::Remove(*skin);
}

void SharkFormTint::Apply(Renderer& renderer, Color color, Color glow) {
    if (!renderer.GetMaterial()) return;
    Ref<SharkFormTint> tint = renderer.GetComponent<SharkFormTint>();
    if (!tint) tint = &renderer.Owner().AddComponent<SharkFormTint>();
    // Only the first time, or a second tint would take the tinted copy for the original.
    if (!tint->original) tint->original = renderer.GetMaterial();
    // One copy serves all later tints of this renderer. A duplicated component arrives with the
    // original but no copy, and makes its own here.
    if (!tint->_copy) {
        tint->_copy = &Copy(*tint->original);
        tint->_copy->SetName(tint->original->Name() + " (Shark form)");
    }
    tint->_copy->SetColor("_Color", color);
    tint->_copy->SetColor("_EmissionColor", glow);
    renderer.SetMaterial(tint->_copy);
}

// The component and its copy stay for the next Apply.
void SharkFormTint::Remove(Renderer& renderer) {
    if (const Ref<SharkFormTint> tint = renderer.GetComponent<SharkFormTint>(); tint && tint->original)
        renderer.SetMaterial(tint->original);
}

void SharkFormTint::OnDestroy() { Destroy(_copy); }

}  // namespace flumeway
