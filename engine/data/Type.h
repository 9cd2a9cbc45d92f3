// What the program knows of a class at run time: its short name, its base, how to make one, its
// fields, the methods that data may bind to, and which hooks it overrides. Each class that lives as
// an Object says OBJECT_TYPE(Itself, Base) once, and lists its fields in its .cpp.
#pragma once

#include "engine/core/Object.h"

#include <string_view>
#include <vector>

namespace engine {

class FieldTable;
class EnumTable;

enum class Hook : uint8_t {
    PhysicsStep,
    Frame,
    LateFrame,
    Start,
    TriggerEnter,
    TriggerExit,
    Pause,
    Focus,
    Quit,
    Count
};

class Type {
public:
    std::string_view name;          // without namespaces
    const Type* base = nullptr;     // null for the roots
    Object* (*create)() = nullptr;  // null for what cannot be made by name
    const FieldTable& (*fields)() = nullptr;
    uint32_t hooks = 0;  // a bit for each Hook that the class or a base overrides
    int executionOrder = 0;
    int index = 0;  // small and unique

    bool Is(const Type& other) const {
        for (const Type* type = this; type; type = type->base)
            if (type == &other) return true;
        return false;
    }
    bool Has(Hook hook) const { return hooks >> int(hook) & 1; }
    // A public method without parameters that data binds to by name; null where there is none.
    using Method = void (*)(Object*);
    Method FindMethod(std::string_view method) const;

    static const Type* Find(std::string_view name);  // registered types only; null where there is none
    static std::vector<const Type*> All();           // by name
    static void Register(const Type& type);
    static void RegisterMethod(const Type& type, std::string_view name, Method call);
    static int NextIndex();
};

constexpr std::string_view ShortTypeName(std::string_view pretty) {  // of __PRETTY_FUNCTION__ with [T = ...]
    const size_t start = pretty.find("T = ") + 4;
    size_t end = pretty.find_first_of(";]", start);
    std::string_view name = pretty.substr(start, end - start);
    const size_t colon = name.substr(0, name.find('<')).rfind("::");
    return colon == std::string_view::npos ? name : name.substr(colon + 2);
}
template <class T>
constexpr std::string_view TypeName() {
    return ShortTypeName(__PRETTY_FUNCTION__);
}

template <class T>
const Type& TypeOf() {
    static const Type type = [] {
        Type made;
        made.name = TypeName<T>();
        if constexpr (!std::is_same_v<typename T::Base, Object>) made.base = &TypeOf<typename T::Base>();
        if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
            made.create = [] { return static_cast<Object*>(new T()); };
        made.fields = &T::Fields;
        if constexpr (requires { T::OverriddenHooks(); }) made.hooks = T::OverriddenHooks();
        if constexpr (requires { T::ExecutionOrder; }) made.executionOrder = T::ExecutionOrder;
        made.index = Type::NextIndex();
        return made;
    }();
    return type;
}

template <class T>
bool RegisterType() {
    if constexpr (std::is_base_of_v<Object, T>) Type::Register(TypeOf<T>());
    return true;
}

}  // namespace engine

// At the head of the class body. For components it also notes which hooks the class overrides, so
// that those it does not override cost nothing.
#define OBJECT_TYPE(T, BaseType)                                                     \
public:                                                                              \
    using Base = BaseType;                                                           \
    const ::engine::Type& GetType() const override { return ::engine::TypeOf<T>(); } \
    static const ::engine::FieldTable& Fields();                                     \
                                                                                     \
private:

#define COMPONENT_TYPE(T, BaseType)                                                                                  \
    OBJECT_TYPE(T, BaseType)                                                                                         \
public:                                                                                                              \
    static constexpr uint32_t OverriddenHooks() {                                                                    \
        return FLUME_HOOK(T, OnPhysicsStep, (), PhysicsStep) | FLUME_HOOK(T, OnFrame, (), Frame) |                   \
               FLUME_HOOK(T, OnLateFrame, (), LateFrame) | FLUME_HOOK(T, OnStart, (), Start) |                       \
               FLUME_HOOK(T, OnTriggerEnter, (::engine::Ref<::engine::Collider>), TriggerEnter) |                    \
               FLUME_HOOK(T, OnTriggerExit, (::engine::Ref<::engine::Collider>), TriggerExit) |                      \
               FLUME_HOOK(T, OnApplicationPause, (bool), Pause) | FLUME_HOOK(T, OnApplicationFocus, (bool), Focus) | \
               FLUME_HOOK(T, OnApplicationQuit, (), Quit);                                                           \
    }                                                                                                                \
                                                                                                                     \
private:
#define FLUME_HOOK(T, method, parameters, hook)                                         \
    (std::is_same_v<decltype(&T::method), void(::engine::Component::*) parameters> ? 0u \
                                                                                   : 1u << int(::engine::Hook::hook))

// In the .cpp, after FIELDS: public methods without parameters that scenes, buttons and animation
// events may name. METHODS(PauseScreen, OnResumeClicked, OnQuitClicked)
#define METHODS(T, ...)                                                                  \
    [[maybe_unused]] static const bool FLUME_JOIN(methodsRegistered, __COUNTER__) = [] { \
        using MethodOwner = T;                                                           \
        FLUME_EACH(FLUME_METHOD, __VA_ARGS__)                                            \
        return true;                                                                     \
    }();
#define FLUME_METHOD(method)                                                 \
    ::engine::Type::RegisterMethod(::engine::TypeOf<MethodOwner>(), #method, \
                                   [](::engine::Object* owner) { static_cast<MethodOwner*>(owner)->method(); });
