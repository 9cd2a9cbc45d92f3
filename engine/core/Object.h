// The base of everything that lives, is destroyed and may be referred to: scene objects,
// components, data assets, materials, meshes, textures. A reference never dangles: it reads as
// none from the moment its object is destroyed, although the memory lives to the end of the frame.
#pragma once

#include <compare>
#include <cstddef>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <type_traits>

namespace engine {

class Type;

struct ObjectId {
    uint32_t index = 0, generation = 0;  // generation 0: none
    constexpr auto operator<=>(const ObjectId&) const = default;
};

// Thrown when code goes through a reference to nothing.
class NoneReference : public std::runtime_error {
public:
    explicit NoneReference(const char* type);
};

class Object {
public:
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    ObjectId Id() const { return id; }
    bool IsAlive() const { return IsAlive(id); }
    int InstanceId() const { return instanceId; }  // unique and rising with creation
    static int NewestInstanceId();
    const std::string& Name() const { return name; }
    void SetName(std::string value) { name = std::move(value); }
    virtual const Type& GetType() const = 0;

    static bool IsAlive(ObjectId id) {
        return id.generation != 0 && id.index < lives.size && lives.generations[id.index] == id.generation;
    }

protected:
    Object();
    std::string name;

private:
    friend class Lifecycle;
    void EndLife();  // from here on every reference reads none

    ObjectId id;
    int instanceId;
    // Of each index, the generation that lives; made before and gone after all other statics.
    struct Lives {
        uint32_t* generations;
        uint32_t size, capacity;
    };
    static constinit Lives lives;
};

template <class T>
class Ref {
public:
    struct Key {  // what maps and sets are keyed by: it outlives the object
        ObjectId id;
        constexpr auto operator<=>(const Key&) const = default;
        bool IsAlive() const { return Object::IsAlive(id); }
    };

    constexpr Ref() = default;
    constexpr Ref(std::nullptr_t) {}
    Ref(T* object) {
        if (!object) return;
        const Object* base;
        if constexpr (std::is_base_of_v<Object, T>) base = object;
        else base = dynamic_cast<const Object*>(object);
        if (base && base->IsAlive()) {
            pointer = object;
            id = base->Id();
        }
    }
    template <class U>
    requires(!std::is_same_v<U, T> && std::is_convertible_v<U*, T*>) Ref(const Ref<U>& other)
        : pointer(other.Get()), id(pointer ? other.GetKey().id : ObjectId{}) {}

    T* Get() const { return Object::IsAlive(id) ? pointer : nullptr; }  // for use within one call
    explicit operator bool() const { return Object::IsAlive(id); }
    T* operator->() const { return &**this; }
    T& operator*() const {
        if (!Object::IsAlive(id)) throw NoneReference(__PRETTY_FUNCTION__);
        return *pointer;
    }
    Key GetKey() const { return {id}; }

    // Every reference to something destroyed equals none, and so each other.
    template <class U>
    bool operator==(const Ref<U>& other) const {
        const bool alive = bool(*this);
        return alive == bool(other) && (!alive || id == other.GetKey().id);
    }
    bool operator==(std::nullptr_t) const { return !*this; }

private:
    T* pointer = nullptr;
    ObjectId id;
};

}  // namespace engine

template <>
struct std::hash<engine::ObjectId> {
    size_t operator()(engine::ObjectId id) const noexcept { return size_t(id.generation) << 32 ^ id.index; }
};
