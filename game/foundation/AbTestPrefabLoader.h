// Three objects of the game scene exist in variants: the animated field of view, the camera controller and
// the player controller. The boot creates one of each, once a launch.
#pragma once

#include "engine/scene/Component.h"

namespace flumeway {

struct AbTestPrefabConfig {
    struct Entry {
        int GroupNumber = 0;
        engine::Ref<engine::SceneObject> Prefab;
        static const engine::FieldTable& Fields();
    };
    std::vector<Entry> _entries;
    engine::Ref<engine::SceneObject> _defaultObject;

    engine::Ref<engine::SceneObject> GetPrefab(int group) const;  // the default one where the group has none
    void CreateObject(int group) const;
    static const engine::FieldTable& Fields();
};

class AbTestPrefabLoader : public engine::Component {
    COMPONENT_TYPE(AbTestPrefabLoader, engine::Component)

public:
    AbTestPrefabConfig _animatedFovConfig;
    AbTestPrefabConfig _playerControllerConfig;
    AbTestPrefabConfig _cameraControllerConfig;

    void Load();

private:
    bool _isLoaded = false;
};

}  // namespace flumeway
