// A piece of behaviour or data on a scene object. Hooks run in the order that Loop.h describes, and
// a hook that a class does not override costs nothing. Hooks are protected; a class that others
// derive from never makes them private.
#pragma once

#include "engine/async/Routine.h"
#include "engine/core/Event.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

namespace engine {

class Collider;

class Component : public Object {
public:
    using Base = Object;
    // Components may say `static constexpr int ExecutionOrder = -100;`: lower runs earlier, equal in
    // order of creation.

    ~Component() override;
    SceneObject& Owner() const { return *owner; }  // never changes
    static const FieldTable& Fields();

    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool value);  // runs OnEnable or OnDisable inside the call; routines go on
    bool IsActiveAndEnabled() const { return isOn; }

    // Routines end with the object's deactivation or destruction. The first stretch runs inside the
    // call. On an inactive or dying object nothing starts: the handle is over from the beginning.
    RoutineHandle StartRoutine(Routine routine);
    void StopRoutine(RoutineHandle& routine);
    void StopAllRoutines();

    template <class T>
    Ref<T> GetComponent() const {
        return owner->GetComponent<T>();
    }
    template <class T>
    Ref<T> FindBelow(bool inactiveToo = false) const {
        return owner->FindBelow<T>(inactiveToo);
    }
    template <class T>
    Ref<T> FindAbove() const {
        return owner->FindAbove<T>();
    }

protected:
    Component();

    // Handles the event until the next OnDisable, which runs without it. Either side may be gone before the other.
    template <class... Args, class Class>
    void Listen(Event<Args...>& event, void (Class::*method)(Args...)) {
        event.Add(static_cast<Class*>(this), method, EventTerm{&timesDisabled, timesDisabled});
    }
    template <class... Args, class Function>
    requires std::is_invocable_v<Function&, Args...>
    void Listen(Event<Args...>& event, Function function) {
        event.AddOwned(this, std::move(function), EventTerm{&timesDisabled, timesDisabled});
    }

    virtual void OnCreate() {}  // once, inside the call that first makes it active in a scene
    virtual void OnEnable() {}
    virtual void OnStart() {}  // once, before its first step, frame hook and picture
    virtual void OnPhysicsStep() {}
    virtual void OnFrame() {}
    virtual void OnLateFrame() {}
    virtual void OnDisable() {}
    virtual void OnDestroy() {}  // only where OnCreate ran
    virtual void OnTriggerEnter(Ref<Collider>) {}
    virtual void OnTriggerExit(Ref<Collider>) {}
    virtual void OnApplicationPause(bool) {}
    virtual void OnApplicationFocus(bool) {}
    virtual void OnApplicationQuit() {}
    virtual void OnFieldsRead() {}  // after a template, scene or remote text filled the fields
    virtual PlaceKeeper* AsPlaceKeeper() { return nullptr; }

private:
    friend class SceneObject;
    friend class Hooks;
    friend class Lifecycle;
    friend class CoroutineState;
    friend class Routine;

    SceneObject* owner = nullptr;
    std::vector<std::shared_ptr<RoutineRecord>> routines;
    uint64_t serial = 0;  // rising with creation: decides between equal execution orders
    int pins = 0;         // coroutines that are members of this component
    uint32_t timesDisabled = 0;
    bool enabled = true;
    bool isOn = false;  // enabled, and active in a scene
    bool created = false, started = false, dying = false;
    bool listed = false;  // among those whose step and frame hooks run
};

}  // namespace engine

namespace engine {

template <class T>
T& SceneObject::AddComponent() {
    static_assert(std::is_base_of_v<Component, T>);
    T* made = new T();
    Attach(made);
    return *made;
}

// Which components are a T: asked once for each pair of types, for interfaces too.
template <class T>
T* ComponentAs(Component* component) {
    if constexpr (std::is_same_v<T, Component>) {
        return component;
    } else {
        struct Answer {
            bool known = false, is = false;
            ptrdiff_t offset = 0;
        };
        static std::vector<Answer> answers;
        const size_t index = size_t(component->GetType().index);
        if (index >= answers.size()) answers.resize(index + 16);
        Answer& answer = answers[index];
        if (!answer.known) {
            T* cast = dynamic_cast<T*>(component);
            answer = {true, cast != nullptr,
                      cast ? reinterpret_cast<char*>(cast) - reinterpret_cast<char*>(component) : 0};
        }
        return answer.is ? reinterpret_cast<T*>(reinterpret_cast<char*>(component) + answer.offset) : nullptr;
    }
}

template <class T>
Ref<T> SceneObject::GetComponent() const {
    for (Component* component : components)
        if (T* found = ComponentAs<T>(component)) return found;
    return nullptr;
}
template <class T>
Ref<T> SceneObject::FindBelow(bool inactiveToo) const {
    if (!inactiveToo && !activeInTree) return nullptr;
    if (Ref<T> own = GetComponent<T>()) return own;
    for (SceneObject* child : children)
        if (inactiveToo || child->active)
            if (Ref<T> found = child->FindBelow<T>(inactiveToo)) return found;
    return nullptr;
}
template <class T>
Ref<T> SceneObject::FindAbove() const {
    for (const SceneObject* object = this; object; object = object->parent)
        if (Ref<T> found = object->GetComponent<T>()) return found;
    return nullptr;
}
template <class T>
void SceneObject::CollectComponents(std::vector<Ref<T>>& into, bool inactiveToo) const {
    if (!inactiveToo && !activeInTree) return;
    for (Component* component : components)
        if (T* found = ComponentAs<T>(component)) into.push_back(found);
    for (SceneObject* child : children)
        if (inactiveToo || child->active) child->CollectComponents<T>(into, inactiveToo);
}
template <class T>
std::vector<Ref<T>> SceneObject::FindAllBelow(bool inactiveToo) const {
    std::vector<Ref<T>> found;
    CollectComponents<T>(found, inactiveToo);
    return found;
}
template <class T>
std::vector<Ref<T>> SceneObject::GetComponents() const {
    std::vector<Ref<T>> found;
    for (Component* component : components)
        if (T* one = ComponentAs<T>(component)) found.push_back(one);
    return found;
}

}  // namespace engine
