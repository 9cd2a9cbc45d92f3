// What every generated track gets once it is complete: rows of coins, edges where it breaks off, pillars down to the
// sea. Its choices follow from the level's seed without drawing chance, so tracks stay
// the same with or without it.
#pragma once

#include "engine/async/Routine.h"
#include "engine/scene/Component.h"
#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

struct CoinRow {  // a coin for each place across the slide, from -2.5 on the left to 2.5
    std::vector<float> laterals;
    float spacing = 3;
    static const engine::FieldTable& Fields();
};

class TrackDressing : public engine::Component {
    COMPONENT_TYPE(TrackDressing, engine::Component)

public:
    std::vector<CoinRow> coinRows;
    float coinsFrom = 120, coinsEvery = 140;  // along the track
    engine::Ref<engine::SceneObject> lip;     // where riders jump
    engine::Ref<engine::SceneObject> pillar;  // with the parts Foot, Shaft (1 high) and Head
    float pillarsEvery = 46;
    float mostPillarHeight = 120;
    float seaBelowFinish = 13;

    void Dress();        // coins stand below their tubes and go with them
    void DressSlides();  // edges and pillars, once all lanes stand
    void Undress();
    const std::vector<engine::Vector3>& PillarFeet() const { return pillarFeet; }  // where they stand, in the world

private:
    engine::Routine DressAllSlides();
    void LayCoins(const TubeList& tubes);
    void MarkJumps(const TubeList& slides);
    void RaisePillars(const TubeList& slides, float sea);
    engine::RoutineHandle dressing;
    std::vector<engine::Ref<engine::Object>> placed;  // objects, and meshes that were made for them
    std::vector<engine::Vector3> pillarFeet;
};

}  // namespace flumeway
