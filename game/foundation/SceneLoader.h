// One scene that comes and goes by its address, beside the others.
#pragma once

#include "engine/scene/Scene.h"

namespace flumeway {

class SceneLoader {
public:
    explicit SceneLoader(std::string sceneName) : _sceneName(std::move(sceneName)) {}

    engine::Task<> LoadAsync();  // once; fails by throwing
    void Unload();
    engine::Task<> UnloadAsync();
    bool IsLoaded() const { return _scene != nullptr; }

private:
    std::string _sceneName;
    engine::Scene* _scene = nullptr;
    engine::Task<> loading;  // shared by all that ask meanwhile
    engine::Task<> Load();
};

}  // namespace flumeway
