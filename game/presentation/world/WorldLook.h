// What a world changes of things that are not its own, for as long as its start island exists: the paint of slides and
// their water, and what stands behind the stages of the menu and the showcase.
#pragma once

#include "engine/picture/Material.h"
#include "engine/scene/Component.h"

namespace flumeway {

class WorldLook : public engine::Component {
    COMPONENT_TYPE(WorldLook, engine::Component)

public:
    using Paint = engine::Ref<engine::Material>;  // its colours replace those of the same names

    std::vector<Paint> slides;  // in turn for the materials of the slides' palette; empty: they stay
    Paint water;                // on the slides; none: it stays
    engine::Ref<engine::SceneObject> backdrop;

    static engine::Ref<WorldLook> Current();  // may be none

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Repaint(const engine::Ref<engine::Material>& target, const Paint& paint);

    struct Coat {
        engine::Ref<engine::Material> target;
        engine::NameId name;
        std::optional<engine::Color> before;  // none: the shader's own
    };
    std::vector<Coat> coats;
};

// Shows the current world's backdrop below its object, on that object's layer.
class WorldBackdrop : public engine::Component {
    COMPONENT_TYPE(WorldBackdrop, engine::Component)

public:
    engine::Ref<engine::SceneObject> otherwise;  // where the world has none

protected:
    void OnEnable() override;
    void OnLateFrame() override;

private:
    engine::Ref<WorldLook> world;  // whose backdrop is shown
    engine::Ref<engine::SceneObject> shown;
};

// Keeps weather, particles in the world's space, round the place that the race's camera is about to reach. Under water
// none is seen.
class Weather : public engine::Component {
    COMPONENT_TYPE(Weather, engine::Component)

public:
    float ahead = 30;  // metres

protected:
    void OnLateFrame() override;
};

}  // namespace flumeway
