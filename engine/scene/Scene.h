// The scenes that are loaded, beside each other, and one more that keeps objects across loads.
#pragma once

#include "engine/core/Event.h"
#include "engine/data/DataAsset.h"
#include "engine/scene/Component.h"

#include <memory>

namespace engine {

class Scene {
public:
    const std::string& Name() const { return name; }
    const std::string& Address() const { return address; }
    std::span<SceneObject* const> Roots() const { return roots; }
    Ref<SceneObject> FindRoot(std::string_view name) const;
    // What its file says beside the objects: {"settings": [{"type": "SceneLook", ...}]}. None where it says nothing.
    template <class T>
    Ref<T> Settings() const {
        for (const Ref<DataAsset>& one : settings)
            if (T* const found = dynamic_cast<T*>(one.Get())) return found;
        return nullptr;
    }
    std::span<const Ref<DataAsset>> AllSettings() const { return settings; }

private:
    friend class Scenes;
    friend class SceneObject;
    friend class Lifecycle;
    std::string name, address;
    std::vector<SceneObject*> roots;
    std::vector<Ref<DataAsset>> settings;
    std::shared_ptr<void> assets;  // keeps what its file refers to
};

// A load in progress. Copies share it. `co_await` it in a routine or task, or ask each frame.
class SceneLoad {
public:
    bool IsDone() const;  // activated and awake, or failed
    bool Failed() const;
    float Progress() const;  // stands at 0.9 until activation is allowed
    void AllowActivation();
    Scene* GetScene() const;                                             // null until done
    auto operator co_await() const { return over.operator co_await(); }  // never throws

private:
    friend class Scenes;
    struct State;
    std::shared_ptr<State> state;
    Completion<> over;
};

class Scenes {
public:
    // By address below content/ ("scenes/Game"). Beside the others, always.
    static SceneLoad Load(std::string_view address, bool activate = true);
    static void Unload(Scene* scene);
    static Scene& Create(std::string name);
    static Scene& Active();  // new objects go there
    static void SetActive(Scene& scene);
    static Scene& Kept();
    static std::vector<Scene*> All();           // in the order of loading, the kept one last
    static Scene* Find(std::string_view name);  // null where it is not loaded
    static void KeepAcrossLoads(SceneObject& root);
    static void MoveTo(SceneObject& root, Scene& scene);
    static Event<Scene*>& Loaded();

    // In all loaded scenes, in their order.
    static Ref<SceneObject> FindObject(std::string_view path);  // active ones; "Root/Child", or a name anywhere
    template <class T>
    static Ref<T> FindComponent(bool inactiveToo = false) {
        for (Scene* scene : All())
            for (SceneObject* root : scene->Roots())
                if (Ref<T> found = root->FindBelow<T>(inactiveToo)) return found;
        return nullptr;
    }
    template <class T>
    static std::vector<Ref<T>> FindComponents(bool inactiveToo = false) {
        std::vector<Ref<T>> found;
        for (Scene* scene : All())
            for (SceneObject* root : scene->Roots()) root->CollectComponents<T>(found, inactiveToo);
        return found;
    }
};

// Names of the 32 layers, and which of them touch each other. Read from content/settings/layers.json when the
// content is mounted: {"names": {"9": "tube"}, "touches": {"UI": []}}. What "touches" leaves out touches all.
class Layers {
public:
    static void Read(std::string_view json, std::string_view path);
    static int Find(std::string_view name);  // -1 where there is none
    static std::string_view NameOf(int layer);
    static void SetName(int layer, std::string name);
    static bool Collide(int a, int b);
    static void SetCollide(int a, int b, bool value);
    static uint32_t CollidingWith(int layer);  // as a mask
};

}  // namespace engine
