// The straight row of tubes below a flight. Nobody rides it and mostly nobody sees it: its length puts the pool in its
// place.
#pragma once

#include "engine/scene/SceneObject.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class LevelElementsRepository;

class SlingshotTrack {
public:
    static constexpr std::string_view AdditionalTubeId = "0F";

    // The extra tubes follow the first element.
    void Build(const std::vector<std::string>& elements, int extraTubes, const LevelElementsRepository& repository,
               engine::SceneObject& parent);
    void Finish(bool showTubes);  // once all have seen it as it was built
    void Clear();

    const TubeList& Tubes() const { return tubes; }
    float Length() const { return length; }

private:
    void AddTube(std::string_view id, const LevelElementsRepository& repository, engine::SceneObject& parent);

    TubeList tubes;
    float length = 0;
    engine::Ref<engine::SceneObject> _floor;  // ends every flight that misses all else
};

}  // namespace flumeway
