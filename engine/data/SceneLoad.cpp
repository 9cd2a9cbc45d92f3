#include "engine/core/Log.h"
#include "engine/data/Template.h"
#include "engine/scene/Lifecycle.h"

namespace engine {

struct SceneLoad::State {
    std::string address;
    float progress = 0;
    bool failed = false;
    Scene* scene = nullptr;
    Completion<> allowed;
};

bool SceneLoad::IsDone() const { return !state || over.IsOver(); }
bool SceneLoad::Failed() const { return state && state->failed; }
float SceneLoad::Progress() const { return state ? state->progress : 1; }
void SceneLoad::AllowActivation() {
    if (state) state->allowed.Complete();
}
Scene* SceneLoad::GetScene() const { return state && IsDone() ? state->scene : nullptr; }

SceneLoad Scenes::Load(std::string_view address, bool activate) {
    using State = SceneLoad::State;
    struct Loading {
        static Task<> Run(SceneLoad load) {
            State& state = *load.state;
            const AssetHandle<SceneFile> file = Assets::Load<SceneFile>(state.address);
            co_await file;
            state.progress = 0.9f;
            co_await state.allowed;
            co_await NextArrivals();
            if (file.Succeeded()) {
                Activate(state, file);
            } else {
                state.failed = true;
                Log::Error("The scene '{0}' could not be loaded", state.address);
            }
            state.progress = 1;
            load.over.Complete();
        }
        static void Activate(State& state, const AssetHandle<SceneFile>& file) {
            BuiltScene built;
            Assets::AsPartOf(file, [&] { built = BuildScene(*file.Result()->file); });
            Scene& scene = Create(state.address.substr(state.address.rfind('/') + 1));
            state.scene = &scene;
            scene.address = state.address;
            scene.settings = std::move(built.settings);
            scene.assets = std::make_shared<AssetHandle<SceneFile>>(file);
            Lifecycle::PlaceAll(built.roots, scene);
            Loaded().Raise(&scene);
        }
    };
    SceneLoad load;
    load.state = std::make_shared<SceneLoad::State>();
    load.state->address = address;
    if (activate) load.AllowActivation();
    Loading::Run(load);
    return load;
}

}  // namespace engine
