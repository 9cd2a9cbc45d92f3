// One loaded piece of a world, an island or the decor: a copy of a template, or a scene. Copies share it.
#pragma once

#include "engine/data/Assets.h"
#include "engine/scene/Scene.h"

#include <optional>

namespace flumeway {

class WorldPiece {
public:
    // Neither fails: what could not be had gives a piece that is not loaded. A scene stands as soon as it arrives, a
    // template only by Instantiate.
    static engine::Task<WorldPiece> LoadTemplate(std::string address);
    static engine::Task<WorldPiece> LoadIsland(std::string address);  // as what its address names

    bool IsLoaded() const { return scene ? !scene->Failed() : original.Succeeded(); }
    void Instantiate();                                                     // in the game's scene
    engine::Ref<engine::SceneObject> Instance() const { return instance; }  // none for a scene
    void Unload();

private:
    engine::AssetHandle<engine::SceneObject> original;
    engine::Ref<engine::SceneObject> instance;
    std::optional<engine::SceneLoad> scene;
};

}  // namespace flumeway
