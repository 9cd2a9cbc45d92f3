// A world's decor: giants beside the slide, which float or rise from the sea, what drifts in the air, clouds, islands
// and boats. They are laid anew for each track, the same for the same seed, over a few frames. What a sky route would
// lead through gives way: scenery never decides which routes there are. What any other flight meets opens before the
// camera.
//
// A track comes down from hundreds of metres. So that its whole way looks like a ride over toy islands, what stands on
// the sea grows with its distance from the pool: seen from the start, far up, it is as large as seen from the finish.
#pragma once

#include "engine/scene/Component.h"
#include "game/presentation/world/SceneryPlan.h"

namespace flumeway {

class WorldEnvironment;
struct SkyRoutePlan;

struct Giant {
    static constexpr float StemHeight = 100;  // as it is modelled, from its origin down to the sea
    static constexpr float StemRadius = 19;

    engine::Ref<engine::SceneObject> top;      // stands at about the slide's height
    engine::Ref<engine::SceneObject> stem;     // is stretched to carry a low one
    engine::Ref<engine::SceneObject> lowStem;  // takes its place where it would be squashed
    static const engine::FieldTable& Fields();
};

class Surroundings : public engine::Component {
    COMPONENT_TYPE(Surroundings, engine::Component)

public:
    using Template = engine::Ref<engine::SceneObject>;

    std::vector<Giant> giants;
    float giantsEvery = 48;   // metres of track
    float highestStem = 150;  // metres; giants further up float: from below one would see a sky full of stems
    std::vector<Template> drifters;
    float driftersEvery = 130;
    std::vector<Template> clouds;
    std::vector<Template> islands;
    int islandCount = 50;
    float islandDetail = 0.3f;  // higher: their round forms show from further off
    std::vector<Template> boats;
    int boatCount = 16;

    engine::Ref<engine::SceneObject> Things() const { return things; }  // the parent of all that it has laid
    std::vector<engine::Ref<engine::SceneObject>> SolidThings() const;  // of them: all but clouds
    std::vector<engine::Ref<engine::SceneObject>> Giants() const;       // their tops and stems
    std::vector<engine::Ref<engine::SceneObject>> Boats() const;

protected:
    void OnEnable() override;

private:
    struct Placement {
        Template thing;
        engine::Vector3 place;
        float yaw = 0;
        float size = 1;
        std::optional<int> farOrder;             // for what nobody comes close to: when its see-through parts are drawn
        float stretch = 1;                       // upwards, beyond its size
        std::optional<SceneryPlan::Room> solid;  // of what nobody should fly through
        engine::Ref<engine::SceneObject> made;
        std::string_view opening;  // the shader that thins it before the camera; none: it is whole
    };

    void Renew();
    void IslandAdded(bool isStart);
    void RenewForLateLanes();
    engine::Routine Arrange();
    void PlanGiants(SceneryPlan& plan);
    void PlanDrifters(SceneryPlan& plan);
    void PlanClouds(SceneryPlan& plan, float podium);  // its yaw, seen from the pool
    void PlanOnSea(SceneryPlan& plan, const std::vector<Template>& kinds, int count, float size);
    void Put(Placement& placement);
    void GiveWayTo(const SkyRoutePlan& routes) const;
    void FindFlightAhead();
    void OpenBeforeTheCamera();

    std::vector<Placement> planned;
    engine::Ref<engine::SceneObject> things;
    size_t tubeCount = 0;                 // that they were laid for
    std::vector<engine::Vector3> flight;  // places on it in this frame
    engine::RoutineHandle arranging;
};

// Switches on the decor of every world that has surroundings.
class SurroundingsPresenter : public engine::Component {
    COMPONENT_TYPE(SurroundingsPresenter, engine::Component)

protected:
    void OnEnable() override;

private:
    void Present(engine::Ref<WorldEnvironment> world, engine::Ref<engine::SceneObject> decor);
};

}  // namespace flumeway
