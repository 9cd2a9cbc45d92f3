// What stands in a scene: a name, a place in space, children in order, and components. A tree that
// stands in no scene is a template: it sleeps, its fields can be read, and Copy makes it live.
#pragma once

#include "engine/core/Maths.h"
#include "engine/core/Object.h"
#include "engine/data/Fields.h"

#include <span>
#include <string>
#include <vector>

namespace engine {

class Component;
class Scene;

// A component that keeps its object's place by rules of its own, as interface rectangles do.
class PlaceKeeper {
public:
    virtual void BeforeRead() = 0;     // somebody asks for the place: it must be right
    virtual void PlaceWritten() = 0;   // somebody set the local position
    virtual void ParentChanged() = 0;  // before anything wakes there
    // Which there are, which are active, or their order; also below objects without a keeper.
    virtual void ChildrenChanged() = 0;

protected:
    ~PlaceKeeper() = default;
};

class SceneObject final : public Object {
    OBJECT_TYPE(SceneObject, Object)

public:
    // In the active scene, or under a parent. Made in a call; hooks of added components run inside AddComponent.
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    static SceneObject& CreateInactive(std::string name, SceneObject* parent = nullptr);
    static SceneObject& CreateTemplate(std::string name);
    ~SceneObject() override;

    const std::string& Tag() const { return tag; }
    bool HasTag(std::string_view wanted) const { return tag == wanted; }
    void SetTag(std::string value) { tag = std::move(value); }
    int Layer() const { return layer; }
    void SetLayer(int value) { layer = value; }
    void SetLayerOfTree(int value);

    // Activity. Creation, enabling and disabling hooks run inside the call.
    void SetActive(bool value);
    bool IsActive() const { return active; }              // its own flag
    bool IsActiveInTree() const { return activeInTree; }  // with its parents', and standing in a scene

    // Tree.
    Ref<SceneObject> Parent() const;
    void SetParent(SceneObject* value, bool keepWorldPlace = true);
    std::span<SceneObject* const> Children() const { return children; }
    int ChildCount() const { return int(children.size()); }
    Ref<SceneObject> Child(int index) const;                  // none outside the range
    Ref<SceneObject> Find(std::string_view path) const;       // "Junction/Surface": direct children by name
    Ref<SceneObject> FindBelow(std::string_view name) const;  // anywhere below, depth first
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling();
    SceneObject& Root();
    bool IsBelow(const SceneObject& other) const;  // itself included
    Scene* GetScene() const { return scene; }      // null for templates

    // Place. World values are computed when asked for and kept until something above moves.
    Vector3 LocalPosition() const {
        if (keeper) keeper->BeforeRead();
        return localPosition;
    }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalScale() const { return localScale; }
    Vector3 LocalEuler() const { return localRotation.ToEuler(); }
    void SetLocalPosition(Vector3 value);
    void SetLocalRotation(Quaternion value) {
        localRotation = value;
        MarkMoved();
    }
    void SetLocalEuler(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
    void SetLocalScale(Vector3 value);
    void SetLocalPlace(Vector3 position, Quaternion rotation);
    Vector3 Position() const { return World().Position(); }
    Quaternion Rotation() const { return rotationIsOld ? FreshRotation() : worldRotation; }
    Vector3 Euler() const { return Rotation().ToEuler(); }
    Vector3 WorldScale() const;  // exact without slanted parents
    void SetPosition(Vector3 value);
    void SetRotation(Quaternion value);
    void SetEuler(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }
    void SetPlace(Vector3 position, Quaternion rotation);
    const Matrix4& World() const { return worldIsOld || keeper ? FreshWorld() : world; }
    Vector3 Right() const { return Rotation().Right(); }
    Vector3 Up() const { return Rotation().Up(); }
    Vector3 Forward() const { return Rotation().Forward(); }
    Vector3 ToWorld(Vector3 localPoint) const { return World().Point(localPoint); }
    Vector3 ToLocal(Vector3 worldPoint) const { return World().AffineInverse().Point(worldPoint); }
    Vector3 DirectionToWorld(Vector3 localDirection) const { return Rotation() * localDirection; }
    Vector3 DirectionToLocal(Vector3 worldDirection) const { return Rotation().Inverse() * worldDirection; }
    void LookAt(Vector3 worldPoint, Vector3 up = Vector3::Up());
    // Set by every move, also of something above; whoever copies places clears it.
    bool HasMoved() const { return moved; }
    void ClearMoved() { moved = false; }
    PlaceKeeper* Keeper() const { return keeper; }
    // These two are for the keeper alone, who is neither asked nor told.
    Vector3 KeptPosition() const { return localPosition; }
    void KeepAt(Vector3 value);

    // Components. Look-ups take a class, a base class or an interface; depth first, parent before child.
    template <class T>
    T& AddComponent();
    Component* AddComponent(const Type& type);  // null for a type that cannot be made
    std::span<Component* const> Components() const { return components; }
    template <class T>
    Ref<T> GetComponent() const;
    template <class T>
    std::vector<Ref<T>> GetComponents() const;
    template <class T>
    Ref<T> FindBelow(bool inactiveToo = false) const;
    template <class T>
    std::vector<Ref<T>> FindAllBelow(bool inactiveToo = false) const;
    template <class T>
    void CollectComponents(std::vector<Ref<T>>& into, bool inactiveToo = false) const;
    template <class T>
    Ref<T> FindAbove() const;

private:
    friend class Lifecycle;
    friend class Scenes;
    friend class Component;
    friend class CoroutineState;

    explicit SceneObject(std::string name);
    void Attach(Component* component);
    void MarkMoved() {
        if (!(worldIsOld && rotationIsOld && moved)) MarkTreeMoved();  // else what is below knows already
    }
    void MarkTreeMoved();
    const Matrix4& FreshWorld() const;
    Quaternion FreshRotation() const;
    void TellKeeperAbove() const;
    void PutIntoParentList();
    void TakeFromParentList();

    std::string tag = "Untagged";
    int layer = 0;
    int pins = 0;  // coroutines that are members of its components: they keep its memory
    bool active = true, activeInTree = false, dying = false;
    mutable bool worldIsOld = true, rotationIsOld = true;
    bool moved = true;
    Scene* scene = nullptr;
    SceneObject* parent = nullptr;
    std::vector<SceneObject*> children;
    std::vector<Component*> components;
    PlaceKeeper* keeper = nullptr;  // one of the components
    Vector3 localPosition, localScale{1, 1, 1};
    Quaternion localRotation;
    mutable Matrix4 world;
    mutable Quaternion worldRotation;
};

// Ends an object with all below it, a component, or a data asset, material, mesh or texture made at
// run time. References read none when the call returns; the memory goes at the end of the frame, so
// code running inside the object may finish.
void Destroy(Object* object);
void Destroy(Object* object, float seconds);
template <class T>
void Destroy(const Ref<T>& object) {
    if (T* alive = object.Get()) Destroy(static_cast<Object*>(alive));
}
template <class T>
void Destroy(const Ref<T>& object, float seconds) {
    if (T* alive = object.Get()) Destroy(static_cast<Object*>(alive), seconds);
}

// A live copy of a template or of something live, with its whole tree. Listed fields are copied;
// references inside the tree point into the copy. The name gets "(Clone)".
SceneObject& Copy(const SceneObject& original, SceneObject* parent = nullptr);  // keeps the local place
SceneObject& Copy(const SceneObject& original, Vector3 position, Quaternion rotation, SceneObject* parent = nullptr);
template <class T>
T& CopyOf(const T& component,
          SceneObject* parent = nullptr) {  // copies the component's object, gives the copy's component
    return *Copy(component.Owner(), parent).template GetComponent<T>();
}

}  // namespace engine
