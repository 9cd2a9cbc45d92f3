// What every track gets for its look once it is complete: edges where it breaks off, pillars down to the sea. It draws
// no chance, so tracks stay the same with or without it.
#pragma once

#include "engine/async/Routine.h"
#include "engine/scene/Component.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class TrackDressing : public engine::Component {
    COMPONENT_TYPE(TrackDressing, engine::Component)

public:
    engine::Ref<engine::SceneObject> lip;     // where riders jump
    engine::Ref<engine::SceneObject> pillar;  // with the parts Foot, Shaft (1 high) and Head
    float pillarsEvery = 46;
    float mostPillarHeight = 120;
    float seaBelowFinish = 11.28f, poolBeyondFinish = 35.4f;  // metres from the last slide's end

    void DressSlides();  // edges and pillars, once all lanes stand
    void Undress();
    const std::vector<engine::Vector3>& PillarFeet() const { return pillarFeet; }  // where they stand, in the world

private:
    engine::Routine DressAllSlides();
    void CloseRamps(const TubeList& slides);
    void MarkJumps(const TubeList& slides);
    void RaisePillars(const TubeList& slides, engine::Vector3 poolAtSeaLevel);
    engine::RoutineHandle dressing;
    std::vector<engine::Ref<engine::Object>> placed;
    std::vector<engine::Vector3> pillarFeet;
};

}  // namespace flumeway
