// Inside the scene layer: when hooks run, and how things end. Game code never includes this.
#pragma once

#include "engine/scene/Scene.h"

namespace engine {

// The components that want a hook, in the order in which it runs.
class HookList {
public:
    void Add(Component* component, int order, uint64_t serial);
    void Remove(int order, uint64_t serial);
    template <class Call>
    void Run(Call call) {  // those that are there when the pass begins
        Settle();
        const size_t end = entries.size();
        for (size_t i = 0; i < end; ++i)
            if (Component* const component = entries[i].component) call(component);
    }
    void Clear() { entries.clear(), joining.clear(), gaps = 0; }

private:
    struct Entry {
        int order;
        uint64_t serial;
        Component* component;
        bool operator<(const Entry& b) const { return order != b.order ? order < b.order : serial < b.serial; }
    };
    void Settle();
    std::vector<Entry> entries, joining;
    size_t gaps = 0;
};

class Hooks {
public:
    static void Join(Component& component);  // after OnEnable's flag is set
    static void Leave(Component& component);
    static void RunStarts();
    static void RunPhysicsStep();
    static void RunFrame();
    static void RunLateFrame();
    static void Pause(bool paused);
    static void Focus(bool focused);
    static void Quit();
    static void Enter(Component& component, Ref<Collider> other);  // trigger notifications
    static void Exit(Component& component, Ref<Collider> other);
    static void Clear();

    static void Create(Component& component);
    static void Enable(Component& component);
    static void Disable(Component& component);
    static void End(Component& component);
    static void FieldsRead(Component& component);

private:
    static void ReadyForFrames(Component& component);
};

class Lifecycle {
public:
    static SceneObject* Make(std::string name, SceneObject* parent, Scene* scene, bool active);
    static SceneObject* CopyTree(const SceneObject& original, CopyMap& map);
    // And wakes it where it is active. A position and rotation replace its local ones before that.
    static void Place(SceneObject& tree, SceneObject* parent, Scene* scene, const Vector3* position = nullptr,
                      const Quaternion* rotation = nullptr);
    static void PlaceAll(std::span<SceneObject* const> roots,
                         Scene& scene);    // all stand there before the first hook runs
    static void Wake(SceneObject& tree);   // after its flags and place allow it
    static void Sleep(SceneObject& tree);  // before they forbid it
    static void Destroy(Object* object);
    static void FreeDestroyed();
    static void DestroyTemplates();  // all that stand in no scene; at a restart
    static void SetScene(SceneObject& tree, Scene* scene);
    static Component* Add(SceneObject& owner, const Type& type);  // without hooks while the object sleeps
    static void SetPlain(SceneObject& object, std::string tag, int layer, bool active);

private:
    static void WakeAll(std::span<SceneObject* const> trees);
    static void Collect(SceneObject& tree, std::vector<Ref<Component>>& into, bool activeOnly);
    static void SetActiveInTree(SceneObject& tree, bool value);
    static void DestroyTree(SceneObject& tree);
    static void DestroyComponent(Component& component);
    static void End(Object& object);
    static bool IsPinned(const Object& object);
};

}  // namespace engine
