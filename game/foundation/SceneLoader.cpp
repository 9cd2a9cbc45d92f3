/*
 * Loads one scene by name and keeps hold of it, so that overlapping requests share one task.
 */
#include "game/foundation/SceneLoader.h"

#include <stdexcept>

namespace flumeway {

using namespace engine;

Task<> SceneLoader::LoadAsync() {
    if (_scene || !loading.IsOver()) return loading;
    return loading = Load();
}

Task<> SceneLoader::Load() {
    // An empty name ends the task without a scene and without throwing; IsLoaded() then stays
    // false.
    if (_sceneName.empty()) {
        Log::Error("Main menu scene name is empty.");
        co_return;
    }
    const SceneLoad load = Scenes::Load(_sceneName);
    co_await load;
    if (load.Failed()) throw std::runtime_error("the scene " + _sceneName + " could not be loaded");
    _scene = load.GetScene();
}

void SceneLoader::Unload() {
    // The exchange clears _scene along with the unload, so a second call does nothing.
    if (_scene) Scenes::Unload(std::exchange(_scene, nullptr));
}

Task<> SceneLoader::UnloadAsync() {
    Unload();
    co_return;
}

}  // namespace flumeway
