// The plain coins on the slides. A track that is kept for the player's next try has them all again, and none besides.
#pragma once

#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class TrackCoins {
public:
    void Remember(const TubeList& slides);  // before the track's first race; later calls change nothing
    void PutBack(const TubeList& slides);
    void Forget() { places.clear(); }

private:
    struct Place {
        engine::Ref<engine::SceneObject> coin, parent;
        engine::Vector3 position;
        engine::Quaternion rotation;
    };
    std::vector<Place> places;
};

}  // namespace flumeway
