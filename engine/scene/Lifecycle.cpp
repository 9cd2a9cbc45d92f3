#include "engine/scene/Lifecycle.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"

#include <algorithm>

namespace engine {

void RunFollowers(ObjectId ended);  // Coroutine.cpp

namespace {

struct Lists {
    HookList steps, frames, lateFrames;
    std::vector<Ref<Component>> unstarted;
    std::vector<Object*> destroyed;
    std::vector<Ref<SceneObject>> templates;
};
Lists& The() {
    static auto* const lists = new Lists;
    return *lists;
}

// A list for the length of one call; calls nest. It keeps its memory for the next.
template <class T>
class Borrowed {
public:
    Borrowed() {
        if (Spare().empty()) return;
        list = std::move(Spare().back());
        Spare().pop_back();
    }
    ~Borrowed() {
        list.clear();
        Spare().push_back(std::move(list));
    }
    Borrowed(const Borrowed&) = delete;
    std::vector<T>& operator*() { return list; }

private:
    static std::vector<std::vector<T>>& Spare() {
        static auto* const spare = new std::vector<std::vector<T>>;
        return *spare;
    }
    std::vector<T> list;
};

template <class Call>
void Guarded(Component& component, const char* hook, Call call) {
    try {
        call();
    } catch (...) {
        Log::CurrentException(Format("{0}.{1} of '{2}'", component.GetType().name, hook, component.Owner().Name()));
    }
}

bool Earlier(const Component& a, uint64_t serialOfA, const Component& b, uint64_t serialOfB) {
    const int x = a.GetType().executionOrder, y = b.GetType().executionOrder;
    return x != y ? x < y : serialOfA < serialOfB;
}

}  // namespace

void HookList::Add(Component* component, int order, uint64_t serial) { joining.push_back({order, serial, component}); }

void HookList::Remove(int order, uint64_t serial) {
    const Entry key{order, serial, nullptr};
    const auto found = std::lower_bound(entries.begin(), entries.end(), key);
    if (found != entries.end() && found->serial == serial && found->component) {
        found->component = nullptr;
        ++gaps;
    }
    std::erase_if(joining, [&](const Entry& entry) { return entry.serial == serial; });
}

void HookList::Settle() {
    if (gaps > 0 && (!joining.empty() || gaps > entries.size() / 4)) {
        std::erase_if(entries, [](const Entry& entry) { return !entry.component; });
        gaps = 0;
    }
    if (joining.empty()) return;
    std::sort(joining.begin(), joining.end());
    const auto middle = ptrdiff_t(entries.size());
    entries.insert(entries.end(), joining.begin(), joining.end());
    auto old = entries.begin() + middle;
    for (auto place = entries.end(); !joining.empty();) {  // merged from behind, in the room that it has
        if (old != entries.begin() && joining.back() < old[-1]) {
            *--place = *--old;
        } else {
            *--place = joining.back();
            joining.pop_back();
        }
    }
}

void Hooks::Join(Component& component) {
    if (component.started) ReadyForFrames(component);
    else The().unstarted.push_back(&component);
}

void Hooks::ReadyForFrames(Component& component) {
    if (std::exchange(component.listed, true)) return;
    const Type& type = component.GetType();
    if (type.Has(Hook::PhysicsStep)) The().steps.Add(&component, type.executionOrder, component.serial);
    if (type.Has(Hook::Frame)) The().frames.Add(&component, type.executionOrder, component.serial);
    if (type.Has(Hook::LateFrame)) The().lateFrames.Add(&component, type.executionOrder, component.serial);
}

void Hooks::Leave(Component& component) {
    if (!std::exchange(component.listed, false)) return;
    const Type& type = component.GetType();
    if (type.Has(Hook::PhysicsStep)) The().steps.Remove(type.executionOrder, component.serial);
    if (type.Has(Hook::Frame)) The().frames.Remove(type.executionOrder, component.serial);
    if (type.Has(Hook::LateFrame)) The().lateFrames.Remove(type.executionOrder, component.serial);
}

void Hooks::RunStarts() {
    if (The().unstarted.empty()) return;
    std::vector<Ref<Component>> pass;
    pass.swap(The().unstarted);
    std::erase(pass, nullptr);
    std::sort(pass.begin(), pass.end(),
              [](const Ref<Component>& a, const Ref<Component>& b) { return Earlier(*a, a->serial, *b, b->serial); });
    for (const Ref<Component>& one : pass) {
        Component* const component = one.Get();
        if (!component || !component->isOn || component->started) continue;
        component->started = true;
        if (component->GetType().Has(Hook::Start)) Guarded(*component, "OnStart", [&] { component->OnStart(); });
        if (component->isOn && !component->dying) ReadyForFrames(*component);
    }
    pass.clear();
    if (The().unstarted.empty()) pass.swap(The().unstarted);  // its room serves the next ones
}

void Hooks::RunPhysicsStep() {
    The().steps.Run([](Component* c) { Guarded(*c, "OnPhysicsStep", [=] { c->OnPhysicsStep(); }); });
}
void Hooks::RunFrame() {
    The().frames.Run([](Component* c) { Guarded(*c, "OnFrame", [=] { c->OnFrame(); }); });
}
void Hooks::RunLateFrame() {
    The().lateFrames.Run([](Component* c) { Guarded(*c, "OnLateFrame", [=] { c->OnLateFrame(); }); });
}

namespace {
template <class Call>
void TellAll(Hook hook, Call call) {
    for (const Ref<Component>& component : Scenes::FindComponents<Component>(true))
        if (component && component->GetType().Has(hook)) call(*component);
}
}  // namespace

void Hooks::Pause(bool paused) {
    TellAll(Hook::Pause, [=](Component& c) {
        if (c.created) Guarded(c, "OnApplicationPause", [&] { c.OnApplicationPause(paused); });
    });
}
void Hooks::Focus(bool focused) {
    TellAll(Hook::Focus, [=](Component& c) {
        if (c.created) Guarded(c, "OnApplicationFocus", [&] { c.OnApplicationFocus(focused); });
    });
}
void Hooks::Quit() {
    TellAll(Hook::Quit, [](Component& c) {
        if (c.created) Guarded(c, "OnApplicationQuit", [&] { c.OnApplicationQuit(); });
    });
}
void Hooks::Enter(Component& component, Ref<Collider> other) {
    Guarded(component, "OnTriggerEnter", [&] { component.OnTriggerEnter(other); });
}
void Hooks::Exit(Component& component, Ref<Collider> other) {
    Guarded(component, "OnTriggerExit", [&] { component.OnTriggerExit(other); });
}
void Hooks::Clear() {
    The().steps.Clear();
    The().frames.Clear();
    The().lateFrames.Clear();
    The().unstarted.clear();
}

void Hooks::Create(Component& component) {
    if (component.created) return;
    component.created = true;
    Guarded(component, "OnCreate", [&] { component.OnCreate(); });
}
void Hooks::Enable(Component& component) {
    if (component.isOn) return;
    component.isOn = true;
    Join(component);
    Guarded(component, "OnEnable", [&] { component.OnEnable(); });
}
void Hooks::Disable(Component& component) {
    if (!component.isOn) return;
    component.isOn = false;
    ++component.timesDisabled;  // ends what it listens to
    Leave(component);
    Guarded(component, "OnDisable", [&] { component.OnDisable(); });
}
void Hooks::End(Component& component) {
    if (component.created) Guarded(component, "OnDestroy", [&] { component.OnDestroy(); });
}
void Hooks::FieldsRead(Component& component) {
    Guarded(component, "OnFieldsRead", [&] { component.OnFieldsRead(); });
}

SceneObject* Lifecycle::Make(std::string name, SceneObject* parent, Scene* scene, bool active) {
    auto* const made = new SceneObject(std::move(name));
    made->active = active;
    if (parent && parent->dying) parent = nullptr;
    made->parent = parent;
    made->scene = parent ? parent->scene : scene;
    if (parent) parent->children.push_back(made);
    else if (made->scene) made->scene->roots.push_back(made);
    if (!parent && !scene) The().templates.push_back(made);
    made->activeInTree = made->scene && active && (!parent || parent->activeInTree);
    made->TellKeeperAbove();
    return made;
}

SceneObject* Lifecycle::CopyTree(const SceneObject& original, CopyMap& map) {
    auto* const copy = new SceneObject(original.name);
    map.Add(const_cast<SceneObject*>(&original), copy);
    copy->tag = original.tag;
    copy->layer = original.layer;
    copy->active = original.active;
    copy->localPosition = original.localPosition;
    copy->localRotation = original.localRotation;
    copy->localScale = original.localScale;
    copy->components.reserve(original.components.size());
    for (Component* const component : original.components) {
        if (component->dying) continue;
        const Type& type = component->GetType();
        if (!type.create) {
            Log::Error("A copy of '{0}' misses its {1}: that type cannot be made without parameters", original.name,
                       type.name);
            continue;
        }
        auto* const made = static_cast<Component*>(type.create());
        made->owner = copy;
        made->enabled = component->enabled;
        copy->components.push_back(made);
        if (PlaceKeeper* const keeper = made->AsPlaceKeeper()) copy->keeper = keeper;
        map.Add(component, made);
    }
    copy->children.reserve(original.children.size());
    for (SceneObject* const child : original.children) {
        if (child->dying) continue;
        SceneObject* const made = CopyTree(*child, map);
        made->parent = copy;
        copy->children.push_back(made);
    }
    return copy;
}

void Lifecycle::SetScene(SceneObject& tree, Scene* scene) {
    tree.scene = scene;
    for (SceneObject* const child : tree.children) SetScene(*child, scene);
}

void Lifecycle::Place(SceneObject& tree, SceneObject* parent, Scene* scene, const Vector3* position,
                      const Quaternion* rotation) {
    tree.parent = parent;
    SetScene(tree, parent ? parent->scene : scene);
    if (parent) parent->children.push_back(&tree);
    else if (scene) scene->roots.push_back(&tree);
    tree.TellKeeperAbove();
    if (tree.keeper) tree.keeper->ParentChanged();
    if (position) tree.SetLocalPlace(*position, *rotation);
    tree.MarkMoved();
    if (tree.scene && tree.active && (!parent || parent->activeInTree)) Wake(tree);
}

void Lifecycle::SetActiveInTree(SceneObject& tree, bool value) {
    tree.activeInTree = value;
    for (SceneObject* const child : tree.children)
        if (child->active) SetActiveInTree(*child, value);
}

void Lifecycle::Collect(SceneObject& tree, std::vector<Ref<Component>>& into, bool activeOnly) {
    for (Component* const component : tree.components) into.push_back(component);
    for (SceneObject* const child : tree.children)
        if (!activeOnly || child->active) Collect(*child, into, activeOnly);
}

void Lifecycle::PlaceAll(std::span<SceneObject* const> roots, Scene& scene) {
    std::vector<SceneObject*> active;
    for (SceneObject* const root : roots) {
        SetScene(*root, &scene);
        scene.roots.push_back(root);
        root->MarkMoved();
        if (root->active) active.push_back(root);
    }
    WakeAll(active);
}

void Lifecycle::Wake(SceneObject& tree) {
    SceneObject* const one = &tree;
    WakeAll({&one, 1});
}

void Lifecycle::WakeAll(std::span<SceneObject* const> trees) {
    Borrowed<Ref<Component>> borrowed;
    std::vector<Ref<Component>>& components = *borrowed;
    for (SceneObject* const tree : trees) {
        SetActiveInTree(*tree, true);
        Collect(*tree, components, true);
    }
    for (const Ref<Component>& one : components) {
        Component* const component = one.Get();
        if (!component || component->dying || !component->owner->activeInTree) continue;
        Hooks::Create(*component);
        if (component->enabled && !component->dying && component->owner->activeInTree) Hooks::Enable(*component);
    }
}

void Lifecycle::Sleep(SceneObject& tree) {
    Borrowed<Ref<Component>> borrowed;
    std::vector<Ref<Component>>& components = *borrowed;
    Collect(tree, components, true);
    SetActiveInTree(tree, false);
    for (const Ref<Component>& one : components) {
        Component* const component = one.Get();
        if (!component || component->owner->activeInTree) continue;
        Hooks::Disable(*component);
        component->StopAllRoutines();
    }
}

void Lifecycle::End(Object& object) {
    const ObjectId id = object.Id();
    object.EndLife();
    RunFollowers(id);
}

void Lifecycle::Destroy(Object* object) {
    if (!object || !object->IsAlive()) return;
    if (auto* const tree = dynamic_cast<SceneObject*>(object)) {
        DestroyTree(*tree);
    } else if (auto* const component = dynamic_cast<Component*>(object)) {
        DestroyComponent(*component);
    } else {
        End(*object);
        The().destroyed.push_back(object);
    }
}

void Lifecycle::DestroyTree(SceneObject& tree) {
    if (tree.dying) return;
    Borrowed<SceneObject*> borrowedObjects;
    std::vector<SceneObject*>& objects = *borrowedObjects;
    objects.push_back(&tree);
    for (size_t i = 0; i < objects.size(); ++i) {
        objects[i]->dying = true;
        const std::vector<SceneObject*>& children = objects[i]->children;
        objects.insert(objects.end(), children.begin(), children.end());
    }
    Borrowed<Ref<Component>> borrowed;
    std::vector<Ref<Component>>& components = *borrowed;
    Collect(tree, components, false);
    for (const Ref<Component>& one : components)
        if (one) Hooks::Disable(*one);
    for (const Ref<Component>& one : components) {
        if (!one) continue;
        one->dying = true;
        Hooks::End(*one);
    }
    tree.TakeFromParentList();
    SetActiveInTree(tree, false);
    for (const Ref<Component>& one : components) {
        if (!one) continue;
        Component& component = *one;
        component.StopAllRoutines();
        End(component);
    }
    for (SceneObject* const object : objects) End(*object);
    The().destroyed.push_back(&tree);
}

void Lifecycle::DestroyComponent(Component& component) {
    if (component.dying || component.owner->dying) return;
    component.dying = true;
    Hooks::Disable(component);
    Hooks::End(component);
    component.StopAllRoutines();
    std::erase(component.owner->components, &component);
    if (component.AsPlaceKeeper()) component.owner->keeper = nullptr;
    End(component);
    The().destroyed.push_back(&component);
}

bool Lifecycle::IsPinned(const Object& object) {
    if (const auto* const component = dynamic_cast<const Component*>(&object)) return component->pins > 0;
    const auto* const tree = dynamic_cast<const SceneObject*>(&object);
    if (!tree) return false;
    if (tree->pins > 0) return true;
    return std::any_of(tree->children.begin(), tree->children.end(),
                       [](const SceneObject* child) { return IsPinned(*child); });
}

void Lifecycle::FreeDestroyed() {
    std::vector<Object*>& destroyed = The().destroyed;
    if (destroyed.empty()) return;
    std::vector<Object*> pass;
    pass.swap(destroyed);
    for (Object* const object : pass) {
        if (IsPinned(*object)) destroyed.push_back(object);
        else delete object;
    }
}

void Lifecycle::DestroyTemplates() {
    for (const Ref<SceneObject>& tree : std::exchange(The().templates, {})) Destroy(tree.Get());
}

Component* Lifecycle::Add(SceneObject& owner, const Type& type) {
    if (!type.create || !type.Is(TypeOf<Component>())) return nullptr;
    auto* const made = static_cast<Component*>(type.create());
    owner.Attach(made);
    return made;
}

void Lifecycle::SetPlain(SceneObject& object, std::string tag, int layer, bool active) {
    object.tag = std::move(tag);
    object.layer = layer;
    object.active = active;
}

void Destroy(Object* object) { Lifecycle::Destroy(object); }

static SceneObject& CopyTo(const SceneObject& original, SceneObject* parent, const Vector3* position,
                           const Quaternion* rotation) {
    CopyMap map;
    SceneObject* const copy = Lifecycle::CopyTree(original, map);
    map.Finish();
    map.CopyAllFields();
    copy->SetName(original.Name() + "(Clone)");
    Lifecycle::Place(*copy, parent, parent ? nullptr : &Scenes::Active(), position, rotation);
    return *copy;
}
SceneObject& Copy(const SceneObject& original, SceneObject* parent) {
    return CopyTo(original, parent, nullptr, nullptr);
}
SceneObject& Copy(const SceneObject& original, Vector3 position, Quaternion rotation, SceneObject* parent) {
    return CopyTo(original, parent, &position, &rotation);
}

}  // namespace engine
