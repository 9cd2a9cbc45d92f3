// The boot object of the preload scene.
#pragma once

#include "game/foundation/AbTestPrefabLoader.h"
#include "game/foundation/SingletonMB.h"

namespace flumeway {

class ABTestLoader : public SingletonMB<ABTestLoader> {
    COMPONENT_TYPE(ABTestLoader, SingletonMB<ABTestLoader>)

public:
    engine::Ref<AbTestPrefabLoader> _prefabLoader;

    engine::Ref<AbTestPrefabLoader> PrefabLoader() const { return _prefabLoader; }
};

}  // namespace flumeway
