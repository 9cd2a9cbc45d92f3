/*
 * Implements the tree of objects: who is below whom, who is awake, and where everything stands. An
 * object owns its children and components. Changes to the tree or to activity go through
 * Lifecycle, which wakes and sleeps objects, and are reported to the nearest PlaceKeeper above.
 * World matrices and rotations are computed on demand; a move only marks them old, here and below.
 * Setters for world values convert to local ones through the parent.
 */
#include "engine/scene/SceneObject.h"

#include "engine/async/Task.h"
#include "engine/scene/Lifecycle.h"

#include <algorithm>

namespace engine {

FIELDS(SceneObject, tag, layer, localPosition, localRotation, localScale)

SceneObject::SceneObject(std::string name) { SetName(std::move(name)); }

SceneObject::~SceneObject() {
    for (Component* const component : components) delete component;
    for (SceneObject* const child : children) delete child;
}

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
    // A parent brings its own scene, so the active one is passed only for a root. A template gets
    // neither.
    return *Lifecycle::Make(std::move(name), parent, parent ? nullptr : &Scenes::Active(), true);
}
SceneObject& SceneObject::CreateInactive(std::string name, SceneObject* parent) {
    return *Lifecycle::Make(std::move(name), parent, parent ? nullptr : &Scenes::Active(), false);
}
SceneObject& SceneObject::CreateTemplate(std::string name) {
    return *Lifecycle::Make(std::move(name), nullptr, nullptr, true);
}

void SceneObject::SetLayerOfTree(int value) {
    layer = value;
    for (SceneObject* const child : children) child->SetLayerOfTree(value);
}

void SceneObject::SetActive(bool value) {
    // A dying object takes no more changes of activity.
    if (active == value || dying) return;
    if (value) {
        active = true;
        TellKeeperAbove();
        // Below a sleeping parent or in a template only the flag changes.
        if (scene && (!parent || parent->activeInTree)) Lifecycle::Wake(*this);
    } else {
        if (activeInTree) {
            active = false;
            TellKeeperAbove();
            Lifecycle::Sleep(*this);
        }
        // Set again after Sleep, whose disabling hooks run inside this call and could have changed
        // the flag.
        active = false;
        TellKeeperAbove();
    }
}

// Only the nearest keeper hears of it; objects without one are passed over on the way up.
void SceneObject::TellKeeperAbove() const {
    for (const SceneObject* object = parent; object; object = object->parent)
        if (object->keeper) return object->keeper->ChildrenChanged();
}

Ref<SceneObject> SceneObject::Parent() const { return parent; }

void SceneObject::SetParent(SceneObject* value, bool keepWorldPlace) {
    // IsBelow counts the object itself, so neither it nor anything below it can become its parent,
    // which would close a ring.
    if (value == parent || dying || (value && (value->dying || value->IsBelow(*this)))) return;
    // World values are read before the links change, as they are computed through the old parent.
    const Vector3 position = keepWorldPlace ? Position() : localPosition;
    const Quaternion rotation = keepWorldPlace ? Rotation() : localRotation;
    const Vector3 scale = WorldScale();
    // Without a new parent it becomes a root of the scene it is in already.
    Scene* const nextScene = value ? value->scene : scene;
    const bool awake = nextScene && active && (!value || value->activeInTree);
    // Sleeps while still in the old place and wakes, at the end, only once parent, scene and place
    // are set. A tree that is awake on both sides gets neither call.
    if (activeInTree && !awake) Lifecycle::Sleep(*this);
    TakeFromParentList();
    parent = value;
    PutIntoParentList();
    if (scene != nextScene) Lifecycle::SetScene(*this, nextScene);
    if (keeper) keeper->ParentChanged();
    if (keepWorldPlace) {
        const Vector3 above = value ? value->WorldScale() : Vector3::One();
        // A parent scaled to 0 has no inverse, so that axis becomes 0. Otherwise a world scale of
        // 6 under a parent of 2 gives a local 3.
        const auto divide = [](float a, float b) { return b == 0 ? 0 : a / b; };
        localScale = {divide(scale.x, above.x), divide(scale.y, above.y), divide(scale.z, above.z)};
        MarkMoved();
        SetPlace(position, rotation);
    } else {
        MarkMoved();
    }
    if (!activeInTree && awake) Lifecycle::Wake(*this);
}

void SceneObject::PutIntoParentList() {
    if (parent) parent->children.push_back(this);
    else if (scene) scene->roots.push_back(this);
    TellKeeperAbove();
}

void SceneObject::TakeFromParentList() {
    // Told first, because the way to the keeper leads through the parent, which is cleared below.
    // The object is still in the list at that moment.
    TellKeeperAbove();
    if (parent) std::erase(parent->children, this);
    else if (scene) std::erase(scene->roots, this);
    parent = nullptr;
}

Ref<SceneObject> SceneObject::Child(int index) const {
    return index >= 0 && index < ChildCount() ? children[size_t(index)] : nullptr;
}

Ref<SceneObject> SceneObject::Find(std::string_view path) const {
    // The first child with the right name decides: if the rest of the path is not below it, a
    // later sibling of the same name is not tried.
    const size_t slash = path.find('/');
    for (SceneObject* const child : children)
        if (child->name == path.substr(0, slash))
            return slash == std::string_view::npos ? Ref<SceneObject>(child) : child->Find(path.substr(slash + 1));
    return nullptr;
}

Ref<SceneObject> SceneObject::FindBelow(std::string_view wanted) const {
    for (SceneObject* const child : children) {
        if (child->name == wanted) return child;
        if (Ref<SceneObject> found = child->FindBelow(wanted)) return found;
    }
    return nullptr;
}

int SceneObject::SiblingIndex() const {
    // The root of a template has no siblings to be found among; the empty list gives index 0.
    const auto& siblings = parent ? parent->children : scene ? scene->roots : std::vector<SceneObject*>{};
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (!parent && !scene) return;
    std::vector<SceneObject*>& siblings = parent ? parent->children : scene->roots;
    std::erase(siblings, this);
    // Clamped after the object was taken out: of 4 siblings 3 remain, so any index from 3 up puts
    // it last. SetAsLastSibling relies on this.
    siblings.insert(siblings.begin() + Clamp(index, 0, int(siblings.size())), this);
    TellKeeperAbove();
}

void SceneObject::SetAsLastSibling() { SetSiblingIndex(std::numeric_limits<int>::max()); }

SceneObject& SceneObject::Root() {
    SceneObject* object = this;
    while (object->parent) object = object->parent;
    return *object;
}

bool SceneObject::IsBelow(const SceneObject& other) const {
    for (const SceneObject* object = this; object; object = object->parent)
        if (object == &other) return true;
    return false;
}

void SceneObject::MarkTreeMoved() {
    // Reading a world value refreshes the parents first, so below an old matrix there are only old
    // ones. That is why MarkMoved may stop at an object that is marked already.
    worldIsOld = rotationIsOld = moved = true;
    for (SceneObject* const child : children) child->MarkMoved();
}

void SceneObject::SetLocalPosition(Vector3 value) {
    localPosition = value;
    if (keeper) keeper->PlaceWritten();
    MarkMoved();
}
void SceneObject::KeepAt(Vector3 value) {
    // The keeper may call this whenever the place is read; an unchanged value must not mark the
    // whole tree as moved again.
    if (localPosition == value) return;
    localPosition = value;
    MarkMoved();
}
void SceneObject::SetLocalScale(Vector3 value) {
    localScale = value;
    MarkMoved();
}
void SceneObject::SetLocalPlace(Vector3 position, Quaternion rotation) {
    localPosition = position;
    localRotation = rotation;
    if (keeper) keeper->PlaceWritten();
    MarkMoved();
}

const Matrix4& SceneObject::FreshWorld() const {
    // Asked before the flag is looked at, because the keeper may correct the position here and so
    // make the matrix old.
    if (keeper) keeper->BeforeRead();
    if (worldIsOld) {
        const Matrix4 local = Matrix4::Transform(localPosition, localRotation, localScale);
        // The parent refreshes itself in the same way, so one read brings the whole chain above up
        // to date.
        world = parent ? parent->World() * local : local;
        worldIsOld = false;
    }
    return world;
}

Quaternion SceneObject::FreshRotation() const {
    worldRotation = parent ? parent->Rotation() * localRotation : localRotation;
    rotationIsOld = false;
    return worldRotation;
}

Vector3 SceneObject::WorldScale() const { return parent ? parent->WorldScale() * localScale : localScale; }

void SceneObject::SetPosition(Vector3 value) { SetLocalPosition(parent ? parent->ToLocal(value) : value); }
void SceneObject::SetRotation(Quaternion value) {
    // World rotation is parent times local, so local is the parent's inverse times the wanted
    // value. Normalizing keeps rounding errors from adding up.
    SetLocalRotation(parent ? (parent->Rotation().Inverse() * value).Normalized() : value);
}
void SceneObject::SetPlace(Vector3 position, Quaternion rotation) {
    if (!parent) return SetLocalPlace(position, rotation);
    SetLocalPlace(parent->ToLocal(position), (parent->Rotation().Inverse() * rotation).Normalized());
}

void SceneObject::LookAt(Vector3 worldPoint, Vector3 up) {
    const Vector3 direction = worldPoint - Position();
    // A point at the object's own position gives no direction, and the rotation stays.
    if (direction.LengthSquared() > 0) SetRotation(Quaternion::LookRotation(direction, up));
}

Component* SceneObject::AddComponent(const Type& type) { return Lifecycle::Add(*this, type); }

void SceneObject::Attach(Component* component) {
    component->owner = this;
    components.push_back(component);
    if (PlaceKeeper* const keeping = component->AsPlaceKeeper()) {
        keeper = keeping;
        // Called although no parent changed, so that a new keeper learns where it stands before
        // the hooks run.
        keeper->ParentChanged();
    }
    // Nothing runs in a sleeping object.
    if (!activeInTree || dying) return;
    Hooks::Create(*component);
    // Everything is asked again, because the creation hook may have disabled or destroyed the
    // component or put its object to sleep.
    if (component->enabled && activeInTree && !component->dying) Hooks::Enable(*component);
}

// Holds a Ref rather than a pointer, as the object may end by other means during the wait.
static Task<void> DestroyLater(Ref<Object> object, float seconds) {
    co_await Seconds(double(seconds));
    Destroy(object.Get());
}
void Destroy(Object* object, float seconds) {
    if (object && object->IsAlive()) DestroyLater(object, seconds);
}

}  // namespace engine
