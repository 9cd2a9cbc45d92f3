// The sea: a flat disc out to the horizon, finer towards its middle, in the colours of the environment.
#pragma once

#include "engine/scene/Component.h"

#include <optional>

namespace engine {
class Material;
class Mesh;
}  // namespace engine

namespace flumeway {

class Sea : public engine::Component {
    COMPONENT_TYPE(Sea, engine::Component)

public:
    float hole = 0;         // radius round the middle, for what lies deeper
    float scale = 1;        // of its waves and colours: smaller where it is seen from close by
    bool setsLevel = true;  // of the environment, while it is shown

protected:
    void OnCreate() override;
    void OnEnable() override { OnLateFrame(); }  // in the same picture
    void OnLateFrame() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    engine::Ref<engine::Mesh> disc;
    engine::Ref<engine::Material> water;
    std::optional<float> level;  // as it was set last
    float levelBefore = 0;
};

// For a stage: it leaves the environment's level alone.
engine::SceneObject& MakeSea(engine::SceneObject& parent, float hole = 0, float scale = 1);

}  // namespace flumeway
