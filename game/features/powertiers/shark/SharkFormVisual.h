// What a shark's form adds to its model: a tint, a longer wake and streaks from the fins; for the mega shark also a
// crown and sparkles. Only the look.
#pragma once

#include "engine/scene/Component.h"
#include "game/features/powertiers/progress/SharkUpgradeSettings.h"

namespace engine {
class Material;
class Renderer;
}  // namespace engine

namespace flumeway {

struct SharkFormVisual {
    static constexpr std::string_view FormPrefix = "SharkForm_";  // of all that is added

    struct Regalia {  // templates; each may be none
        engine::Ref<engine::SceneObject> crown;
        engine::Ref<engine::SceneObject> sparkles;
    };
    static void Apply(engine::SceneObject& model, SharkForm form, const Regalia& regalia);
    static void Strip(engine::SceneObject& model);
};

// Beside a tinted renderer. A copy of it knows the untinted material, but owns no tinted one.
class SharkFormTint : public engine::Component {
    COMPONENT_TYPE(SharkFormTint, engine::Component)

public:
    static void Apply(engine::Renderer& renderer, engine::Color color, engine::Color glow);
    static void Remove(engine::Renderer& renderer);

protected:
    void OnDestroy() override;

private:
    engine::Ref<engine::Material> original;
    engine::Ref<engine::Material> _copy;
};

}  // namespace flumeway
