/*
 * Finds a figure's hand bones by name, and sets the colour, length and width of the trails below a
 * component. The resolver flattens the skeleton into a list, lets one known bone name choose the
 * rig family, then binds the bones by that family's names. A bot's tint comes from its settings,
 * and the colorizer multiplies it into each trail's gradient once. The length driver notes the
 * authored widths when created. It writes trail times when the length is set, and widths in every
 * late frame.
 */
#include "game/presentation/effects/CharacterTrail.h"

#include "engine/core/Random.h"
#include "engine/picture/Lines.h"

#include <algorithm>
#include <array>

namespace flumeway {

using namespace engine;

FIELDS(CharacterRigBoneNames, familyName, leftHandBoneName, rightHandBoneName, leftForeArmBoneName,
       rightForeArmBoneName)
FIELDS(CharacterRigBoneProfile, _extraRigFamilies)
FIELDS(BotTrailColorSettings, _shouldApplyBotTrailColors, _botTrailColor0, _botTrailColor1, _botTrailColor2,
       _botTrailColor3)
FIELDS(CharacterTrailColorizer)
FIELDS(CharacterTrailLengthDriver)

std::span<const CharacterRigBoneNames> CharacterRigBoneProfile::BuiltInRigFamilies() {
    static const std::array<CharacterRigBoneNames, 4> families{{
        {"mixamo", "mixamorig:LeftHand", "mixamorig:RightHand", "mixamorig:LeftForeArm", "mixamorig:RightForeArm"},
        {"maxCharacter", "Character_LPalm", "Character_RPalm", "Character_LForearm", "Character_RForearm"},
        {"mayaJNT", "char:Lhand_result_JNT", "char:Rhand_result_JNT", "char:Lforearm_result_JNT",
         "char:Rforearm_result_JNT"},
        {"bip001", "Bip001 L Hand", "Bip001 R Hand", "Bip001 L Forearm", "Bip001 R Forearm"},
    }};
    return families;
}

// Lists a parent before its children, depth first. This order decides which bone wins where a name
// occurs twice.
static void CollectTree(SceneObject& object, CharacterHandBoneResolver::Bones& bones) {
    bones.emplace_back(&object);
    for (SceneObject* const child : object.Children()) CollectTree(*child, bones);
}

// The first bone in tree order that bears a hand's name decides, whatever the order of the
// families. One hand is enough here. The result points into the given span, so it must not outlive
// the families.
const CharacterRigBoneNames* CharacterHandBoneResolver::FindRigFamily(const Bones& bones,
                                                                      std::span<const CharacterRigBoneNames> families) {
    for (const Ref<SceneObject>& bone : bones)
        for (const CharacterRigBoneNames& family : families)
            if (bone->Name() == family.leftHandBoneName || bone->Name() == family.rightHandBoneName) return &family;
    return nullptr;
}

bool CharacterHandBoneResolver::TryResolveHandBones(Ref<SceneObject> root, Ref<CharacterRigBoneProfile> profile,
                                                    CharacterHandBoneBinding& binding) {
    // Emptied first, so that a binding used before keeps no bones of another figure.
    binding = {};
    if (!root) return false;
    Bones bones;
    CollectTree(*root, bones);
    const CharacterRigBoneNames* family = FindRigFamily(bones, CharacterRigBoneProfile::BuiltInRigFamilies());
    // The profile is asked only where no built-in family matched, so it can add rigs but not
    // override them.
    if (!family && profile) family = FindRigFamily(bones, profile->_extraRigFamilies);
    if (!family) return false;
    binding.rigFamilyName = family->familyName;
    for (const Ref<SceneObject>& bone : bones) {
        const std::string& name = bone->Name();
        // Each slot takes the first bone of its name. Later ones of the same name leave it as it
        // is.
        if (!binding.leftHand && name == family->leftHandBoneName) binding.leftHand = bone;
        else if (!binding.rightHand && name == family->rightHandBoneName) binding.rightHand = bone;
        else if (!binding.leftForeArm && name == family->leftForeArmBoneName) binding.leftForeArm = bone;
        else if (!binding.rightForeArm && name == family->rightForeArmBoneName) binding.rightForeArm = bone;
    }
    // Forearms are optional. With a single hand found the answer is false, yet the binding keeps
    // what was bound.
    return binding.leftHand && binding.rightHand;
}

Color BotTrailColorSettings::GetBotTrailColor(int option) const {
    const Color colors[] = {_botTrailColor0, _botTrailColor1, _botTrailColor2, _botTrailColor3};
    // White changes nothing when BuildTintedGradient multiplies by it.
    return option >= 0 && option < int(std::size(colors)) ? colors[option] : Color::White();
}

bool BotTrailColorSettings::TryGetTrailTintColor(Color& tint) {
    // Must match the number of colours in GetBotTrailColor, which answers white for an option
    // beyond them.
    constexpr int COLOR_OPTION_COUNT = 4;
    tint = Color::White();
    if (!_shouldApplyBotTrailColors) return false;
    // Drawn at the first call that needs it and kept from then on; -1 means not drawn yet.
    if (_colorOptionIndex < 0) _colorOptionIndex = Random::Range(0, COLOR_OPTION_COUNT);
    tint = GetBotTrailColor(_colorOptionIndex);
    return true;
}

Gradient CharacterTrailColorizer::BuildTintedGradient(const Gradient& authored, Color tint) {
    Gradient tinted = authored;
    // Without a key there would be nothing to multiply. A white one takes on the tint itself.
    if (tinted.colorKeys.empty()) tinted.colorKeys = {{Color::White(), 0}};
    // Red 0.5 under a tint of red 0.2 becomes 0.1. Alpha stays the key's own, so the tint's alpha
    // has no effect.
    for (Gradient::ColorKey& key : tinted.colorKeys)
        key.color = {key.color.r * tint.r, key.color.g * tint.g, key.color.b * tint.b, key.color.a};
    return tinted;
}

void CharacterTrailColorizer::ApplyTint(Color tint) {
    const std::vector<Ref<TrailRenderer>> trails = Owner().FindAllBelow<TrailRenderer>(true);
    // A second tint would multiply into the first: red 0.2 twice gives 0.04. Where no trails are
    // found the flag stays unset, so a later call can still tint.
    if (_hasAppliedTint || trails.empty()) return;
    _hasAppliedTint = true;
    for (const Ref<TrailRenderer>& trail : trails) trail->color = BuildTintedGradient(trail->color, tint);
}

// Widths are read before OnLateFrame first changes them. Trails added below later are not driven.
void CharacterTrailLengthDriver::OnCreate() {
    for (const Ref<TrailRenderer>& trail : Owner().FindAllBelow<TrailRenderer>(true))
        trails.push_back({trail, trail->widthMultiplier});
    ApplyHeldTrailTime();
}

void CharacterTrailLengthDriver::ApplyHeldTrailTime() {
    constexpr float MIN_TRAIL_TIME = 0.08f, MAX_TRAIL_TIME = 1.5f;  // seconds
    constexpr float CRUISE_SPEED = 20;
    for (const Trail& trail : trails)
        trail.renderer->time = Clamp(_targetTrailLength / CRUISE_SPEED, MIN_TRAIL_TIME, MAX_TRAIL_TIME);
}

void CharacterTrailLengthDriver::SetTargetTrailLength(float length) {
    _targetTrailLength = length;
    ApplyHeldTrailTime();
}

void CharacterTrailLengthDriver::SetCharacterScaleSource(Ref<SceneObject> source, float baseScale) {
    _characterScaleSource = source;
    // OnLateFrame divides by this, so zero and negative values become 1.
    _baseCharacterScale = baseScale > 0 ? baseScale : 1;
}

void CharacterTrailLengthDriver::OnLateFrame() {
    // Only x counts. A local scale of 3 over a base of 2 makes the trails 1.5 times as wide.
    const float scale = _characterScaleSource ? _characterScaleSource->LocalScale().x / _baseCharacterScale : 1;
    // Starts from the authored width each time; multiplying the current one would compound from
    // frame to frame.
    for (const Trail& trail : trails) trail.renderer->widthMultiplier = scale * trail.authoredWidth;
}

}  // namespace flumeway
