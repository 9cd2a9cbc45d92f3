// The trails that stream from a racer's hands in the air: which bones are its hands, and how long, how wide and of what
// colour the trails are. Where they begin says CharacterTrailFxRootHandSampler.
#pragma once

#include "engine/data/DataAsset.h"
#include "engine/scene/Component.h"

#include <span>

namespace engine {
class TrailRenderer;
}

namespace flumeway {

// How one family of skeletons calls its bones.
struct CharacterRigBoneNames {
    std::string familyName, leftHandBoneName, rightHandBoneName, leftForeArmBoneName, rightForeArmBoneName;
    static const engine::FieldTable& Fields();
};

class CharacterRigBoneProfile : public engine::DataAsset {
    OBJECT_TYPE(CharacterRigBoneProfile, engine::DataAsset)

public:
    std::vector<CharacterRigBoneNames> _extraRigFamilies;
    static std::span<const CharacterRigBoneNames> BuiltInRigFamilies();
};

struct CharacterHandBoneBinding {
    std::string rigFamilyName;
    engine::Ref<engine::SceneObject> leftHand, rightHand, leftForeArm, rightForeArm;
};

struct CharacterHandBoneResolver {
    using Bones = std::vector<engine::Ref<engine::SceneObject>>;
    // True where both hands were found. Built-in families go before the profile's, which may be none.
    static bool TryResolveHandBones(engine::Ref<engine::SceneObject> root, engine::Ref<CharacterRigBoneProfile> profile,
                                    CharacterHandBoneBinding& binding);
    static const CharacterRigBoneNames* FindRigFamily(const Bones& bones,
                                                      std::span<const CharacterRigBoneNames> families);
};

// A bot draws one of four colours, for good.
class BotTrailColorSettings : public engine::Component {
    COMPONENT_TYPE(BotTrailColorSettings, engine::Component)

public:
    bool _shouldApplyBotTrailColors = true;
    engine::Color _botTrailColor0{0.2f, 0.9f, 1, 1}, _botTrailColor1{0.5f, 1, 0.2f, 1},
        _botTrailColor2{1, 0.6f, 0.1f, 1}, _botTrailColor3{1, 0.2f, 0.9f, 1};

    bool TryGetTrailTintColor(engine::Color& tint);
    engine::Color GetBotTrailColor(int option) const;  // white outside 0 to 3

private:
    int _colorOptionIndex = -1;
};

// Tints the trails below it, once.
class CharacterTrailColorizer : public engine::Component {
    COMPONENT_TYPE(CharacterTrailColorizer, engine::Component)

public:
    void ApplyTint(engine::Color tint);
    static engine::Gradient BuildTintedGradient(const engine::Gradient& authored, engine::Color tint);

private:
    bool _hasAppliedTint = false;
};

// Keeps the trails below it as long as they should be, and as wide as their racer is big.
class CharacterTrailLengthDriver : public engine::Component {
    COMPONENT_TYPE(CharacterTrailLengthDriver, engine::Component)

public:
    void SetTargetTrailLength(float length);  // units, at the usual speed of flight
    void SetCharacterScaleSource(engine::Ref<engine::SceneObject> source, float baseScale);

protected:
    void OnCreate() override;
    void OnLateFrame() override;

private:
    void ApplyHeldTrailTime();
    struct Trail {
        engine::Ref<engine::TrailRenderer> renderer;
        float authoredWidth;
    };
    std::vector<Trail> trails;
    engine::Ref<engine::SceneObject> _characterScaleSource;
    float _targetTrailLength = 12, _baseCharacterScale = 1;
};

}  // namespace flumeway
