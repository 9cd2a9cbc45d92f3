// Puts bounce pads and rings beside the slide, where a jump saves a bend.
#pragma once

#include "game/foundation/SingletonMB.h"

namespace flumeway {

class BouncePad : public engine::Component {  // throws riders who touch it high up
    COMPONENT_TYPE(BouncePad, engine::Component)
};

class NearTubeSpawnManager : public SingletonMB<NearTubeSpawnManager> {
    COMPONENT_TYPE(NearTubeSpawnManager, SingletonMB<NearTubeSpawnManager>)

public:
    std::vector<engine::Ref<engine::SceneObject>> SpawnedObjects() const;  // pads, rings and others of this level
    void ClearTotalShortcuts();
};

}  // namespace flumeway
