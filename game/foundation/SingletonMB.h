// Base of the managers: components of which one lives, reachable from anywhere.
//
//     class RaceManager : public SingletonMB<RaceManager> {
//         COMPONENT_TYPE(RaceManager, SingletonMB<RaceManager>)
//     protected:
//         void OnCreate() override;      // first calls SingletonMB::OnCreate()
//     };
//     RaceManager::Instance()->StartRace();
//
// Instance() is for a manager that must be there. Go through the answer unchecked: where the manager is missing that
// throws, and a test turns red. It also finds one that has not been created yet, which searches the scenes.
// Registered() is for a manager that may be absent: during the boot, while scenes are torn down, in a mode without it.
// It never searches, and its answer is checked. A check that can never fail only hides a manager placed nowhere.
#pragma once

#include "engine/core/Static.h"
#include "engine/scene/Component.h"
#include "engine/scene/Scene.h"

#include <mutex>

namespace flumeway {

// Creates the objects that exist in variants, once a launch and only when the boot object stands. A manager
// that lives on one of them registers itself meanwhile.
void LoadTemplateObjects();

template <class T>
class SingletonMB : public engine::Component {
public:
    using Base = engine::Component;

    static engine::Ref<T> Instance() {
        if (*instance) return *instance;
        const std::lock_guard guard(lock);
        if (!*instance) *instance = engine::Scenes::FindComponent<T>();
        if (!*instance) LoadTemplateObjects();
        return *instance;
    }
    static engine::Ref<T> Registered() { return *instance; }  // without looking for it

protected:
    // A second object of the type destroys itself in here: a derived class then does nothing more.
    void OnCreate() override {
        T* const self = static_cast<T*>(this);
        if (!*instance) {
            *instance = self;
            if (!Owner().Parent()) engine::Scenes::KeepAcrossLoads(Owner());
        } else if (*instance != engine::Ref<T>(self)) {
            isDuplicateInstance = true;
            engine::Destroy(&Owner());
        }
    }
    bool IsDuplicateInstance() const { return isDuplicateInstance; }

private:
    inline static engine::Static<engine::Ref<T>> instance;
    inline static std::recursive_mutex lock;  // creating the template objects may ask for this type again
    bool isDuplicateInstance = false;
};

}  // namespace flumeway
