// Builds the track of a level that a designer made, a few tubes a frame. It comes in one of three shapes: baked into
// one template, as lanes beside each other, or as one list of elements with curves and braid sections.
#pragma once

#include "engine/async/Routine.h"
#include "engine/data/Assets.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class BakedLevelInfo;
class CustomLevelData;
class SceneManager;

class AuthoredLevel {
public:
    using Level = engine::Ref<CustomLevelData>;

    explicit AuthoredLevel(SceneManager& track) : track(track) {}

    engine::Routine GenerateCustomLevelAsync(Level level);
    void ReleaseBakedLevel();

private:
    using Tube = engine::Ref<TubeSceneController>;

    engine::Routine LoadBakedLevelAsync(Level level);  // where that fails, no tube is laid
    void AdoptBakedLanes(const BakedLevelInfo& info);
    engine::Routine BuildLanesLevelAsync(Level level);
    engine::Routine BuildElementListAsync(Level level);

    struct Step {
        std::string id;
        int index = 0;  // in its list
        bool isLast = false;
        engine::Vector3 offset;  // of a lane's first tube
    };
    // Adds the tube to a lane, which may be the track's own list. None where the id gives nothing.
    Tube PlaceElement(const CustomLevelData& level, const Step& step, TubeList& lane);

    SceneManager& track;
    engine::Ref<engine::SceneObject> _bakedLevelInstance;
    engine::AssetHandle<engine::SceneObject> _bakedLevelHandle;
};

}  // namespace flumeway
