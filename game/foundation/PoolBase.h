// What pools of reusable instances have in common: the idle ones, the events about all of them, and the way from a
// template or an instance to its pool. A pool derives from this with its own class as `Kind`, which gives
//
//     static SceneObject& CreatePoolContainer();       // below which idle instances wait
//     static Instance MakeIdle(SceneObject& newCopy);
#pragma once

#include "engine/core/Event.h"
#include "engine/core/Static.h"
#include "engine/scene/Component.h"
#include "engine/scene/SceneObject.h"

#include <algorithm>
#include <memory>
#include <stdexcept>
#include <unordered_map>

namespace flumeway {

template <class T, class Kind>
class PoolBase {
public:
    using Instance = engine::Ref<T>;
    using Pool = std::shared_ptr<Kind>;

    engine::Event<Instance> OnInstanceCreated;
    engine::Event<Instance> OnInstancePopped;    // left the pool for use
    engine::Event<Instance> OnInstancePushed;    // came back
    engine::Event<Instance> OnInstanceDisposed;  // an idle one is destroyed
    engine::Event<> OnPoolDisposed;

    static Pool GetPoolOfPrefab(Instance prefab) {  // null where there is none
        const auto found = PoolsByPrefabs->find(prefab.GetKey().id);
        return found == PoolsByPrefabs->end() ? nullptr : found->second;
    }
    static Pool GetPoolOfInstance(Instance instance) {
        const auto found = PoolsByGameObjectInstances->find(instance.GetKey().id);
        return found == PoolsByGameObjectInstances->end() ? nullptr : found->second.pool;
    }

    Instance GetPrefab() const { return prefab; }
    void Allocate(int count) {
        for (int i = 0; i < count; ++i) CreateInstance();
    }
    int PoolObjectsCount() const { return int(idle.size()); }  // idle ones
    void Trim(int keep) {
        while (PoolObjectsCount() > keep) {
            const Instance last = idle.back();
            idle.pop_back();
            if (last) Dispose(last);
        }
    }
    // Destroys what is idle; what is in use stays, and may still come back here.
    void DisposePool() {
        const Pool self = GetPoolOfPrefab(prefab);  // lives to the end of this call
        Trim(0);
        OnPoolDisposed.RaiseThrough();
    }

protected:
    struct Made {
        Instance instance;
        Pool pool;
    };

    explicit PoolBase(Instance prefab) : prefab(prefab) {}

    static Pool Register(Pool pool) {  // throws std::invalid_argument where the template has one
        const engine::ObjectId key = pool->prefab.GetKey().id;
        if (!PoolsByPrefabs->emplace(key, pool).second)
            throw std::invalid_argument(ObjectOf(*pool->prefab).Name() + " has a pool already");
        const std::weak_ptr<Kind> weak = pool;
        pool->OnInstanceCreated.Add([weak](Instance made) {
            (*PoolsByGameObjectInstances)[made.GetKey().id] = {made, weak.lock()};
        });
        pool->OnInstanceDisposed.Add([](Instance gone) { PoolsByGameObjectInstances->erase(gone.GetKey().id); });
        pool->OnPoolDisposed.Add([key] { PoolsByPrefabs->erase(key); });
        return pool;
    }

    void CreateInstance() {
        const engine::SceneObject& original = ObjectOf(*prefab);
        engine::SceneObject& made =
            Copy(original, engine::Vector3::Zero(), engine::Quaternion::Identity(), &Kind::CreatePoolContainer());
        made.SetName(original.Name());
        const Instance instance = Kind::MakeIdle(made);
        idle.push_back(instance);
        OnInstanceCreated.RaiseThrough(instance);
    }
    Instance Take() {
        for (;;) {
            if (idle.empty()) CreateInstance();
            const Instance last = idle.back();
            idle.pop_back();
            if (last) return last;  // others went with the container's scene
        }
    }
    static void PutIntoContainer(Instance instance) {
        engine::SceneObject& container = Kind::CreatePoolContainer();
        if (ObjectOf(*instance).Parent() != engine::Ref(&container)) ObjectOf(*instance).SetParent(&container);
    }
    bool IsIdle(Instance instance) const { return std::ranges::find(idle, instance) != idle.end(); }
    void Keep(Instance instance) {
        idle.push_back(instance);
        OnInstancePushed.RaiseThrough(instance);
    }

    inline static engine::Static<std::unordered_map<engine::ObjectId, Pool>> PoolsByPrefabs;
    inline static engine::Static<std::unordered_map<engine::ObjectId, Made>> PoolsByGameObjectInstances;

private:
    static engine::SceneObject& ObjectOf(engine::SceneObject& object) { return object; }
    static engine::SceneObject& ObjectOf(engine::Component& component) { return component.Owner(); }
    void Dispose(Instance instance) {
        OnInstanceDisposed.RaiseThrough(instance);
        Destroy(&ObjectOf(*instance));
    }

    Instance prefab;
    std::vector<Instance> idle;  // the last one goes first
};

}  // namespace flumeway
