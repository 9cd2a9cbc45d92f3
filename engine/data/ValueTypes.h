// The C++ types that fields may have. Included by Fields.h alone.
#pragma once

#include "engine/core/Maths.h"
#include "engine/data/Fields.h"
#include "engine/data/Json.h"

#include <map>

namespace engine {

// A set of layers, one bit each. Has() shifts before it masks, so with bits = 5 layer 2 gives 5 >>
// 2 = 1, a member, and layer 1 gives 2, whose lowest bit is 0. The layer must lie between 0 and
// 31, since a shift by the full width is undefined.
struct LayerMask {
    uint32_t bits = 0;
    constexpr bool operator==(const LayerMask&) const = default;
    constexpr bool Has(int layer) const { return bits >> layer & 1; }
    static constexpr LayerMask All() { return {~0u}; }
    static LayerMask Of(std::initializer_list<std::string_view> layerNames);
};

// A public method of a component, named by data: "#Panel.OnCloseClicked". The class lists it in METHODS.
class MethodCall {
public:
    MethodCall() = default;
    MethodCall(Object* target, std::string method);
    // Both halves are needed: a target without the method, or a method whose target is gone, makes
    // the call empty, and operator() then does nothing.
    explicit operator bool() const { return target && call; }
    void operator()() const {
        if (*this) call(target.Get());
    }
    Object* Target() const { return target.Get(); }
    const std::string& Method() const { return method; }

private:
    Ref<Object> target;
    std::string method;
    Type::Method call = nullptr;  // null: the target has no such method
};

// Read as a whole; written in ValueTypes.cpp.
template <>
const ValueType& ValueTypeOf<bool>();
// These specialisations have to be declared before anything uses ValueTypeOf for their types.
// Without this one, int would end in the last branch of the generic version below, and
// ValueTypeMaker<int> has no definition.
template <>
const ValueType& ValueTypeOf<int>();
template <>
const ValueType& ValueTypeOf<unsigned>();
template <>
const ValueType& ValueTypeOf<int64_t>();
template <>
const ValueType& ValueTypeOf<float>();
template <>
const ValueType& ValueTypeOf<double>();
template <>
const ValueType& ValueTypeOf<std::string>();
template <>
const ValueType& ValueTypeOf<Vector2>();
template <>
const ValueType& ValueTypeOf<Vector3>();
template <>
const ValueType& ValueTypeOf<Vector4>();
template <>
const ValueType& ValueTypeOf<Quaternion>();
template <>
const ValueType& ValueTypeOf<Color>();  // "#RRGGBB", "#RRGGBBAA" or [r, g, b, a]
template <>
const ValueType& ValueTypeOf<Rect>();
template <>
const ValueType& ValueTypeOf<Curve>();
template <>
const ValueType& ValueTypeOf<Gradient>();
template <>
const ValueType& ValueTypeOf<LayerMask>();  // a number or a list of layer names
template <>
const ValueType& ValueTypeOf<MethodCall>();

// Values arrive as void*, which does not tell how wide the enumeration is, so its size is kept
// beside its names. The table is held by reference and has to outlive this object.
class EnumValueType : public ValueType {  // travels as integer, read as integer or name
public:
    EnumValueType(const EnumTable& names, size_t size) : names(names), size(size) {}
    Kind GetKind() const override { return Kind::Enumeration; }
    Json Write(const void* value) const override;
    bool Read(const Json& json, void* value, ReadContext& context) const override;
    void Copy(const void* from, void* to, const CopyMap&) const override;
    const EnumTable* Enumeration() const override { return &names; }

private:
    const EnumTable& names;
    size_t size;
};

// Holds the function that yields the table, not the table, and calls it whenever Record() is
// asked. Calling it in the constructor would run T::Fields while the static in ValueTypeOf is
// still being initialised, and a Fields that came back to the same ValueTypeOf would re-enter that
// initialisation, which C++ forbids.
class RecordValueType : public ValueType {
public:
    explicit RecordValueType(const FieldTable& (*table)()) : table(table) {}
    Kind GetKind() const override { return Kind::Record; }
    Json Write(const void* value) const override;
    bool Read(const Json& json, void* value, ReadContext& context) const override;
    void Copy(const void* from, void* to, const CopyMap& map) const override;
    void EachReference(const void* value, const std::function<void(Object&)>& visit) const override;
    const FieldTable* Record() const override { return &table(); }

private:
    const FieldTable& (*table)();
};

// References travel as the text that finds their object: see Template.h.
class ReferenceValueType : public ValueType {
public:
    Kind GetKind() const override { return Kind::Reference; }
    Json Write(const void* value) const override;
    bool Read(const Json& json, void* value, ReadContext& context) const override;
    void Copy(const void* from, void* to, const CopyMap& map) const override;
    void EachReference(const void* value, const std::function<void(Object&)>& visit) const override;

    // Get and Set are the two steps that depend on the type inside the Ref. They speak of plain
    // Object pointers, so code that uses them needs no template.
    virtual Object* Get(const void* value) const = 0;
    virtual bool Set(void* value, Object* object) const = 0;  // false: of another type
};
template <class T>
class RefValueType final : public ReferenceValueType {
public:
    // A T without a static Fields(), such as an interface, has no Type to name, and the answer is
    // null.
    const Type* Wanted() const override {
        if constexpr (requires { T::Fields(); }) return &TypeOf<T>();
        else return nullptr;
    }
    // A T derived from Object converts by itself. Another T, such as an interface that a component
    // also implements, needs the dynamic_cast to cross over to the Object side, and so must have a
    // virtual function.
    Object* Get(const void* value) const override {
        T* object = static_cast<const Ref<T>*>(value)->Get();
        if constexpr (std::is_base_of_v<Object, T>) return object;
        else return dynamic_cast<Object*>(object);
    }
    // The reference is assigned in each case. An object of the wrong type therefore clears it and
    // returns false, while a null object clears it and returns true.
    bool Set(void* value, Object* object) const override {
        T* typed = dynamic_cast<T*>(object);
        *static_cast<Ref<T>*>(value) = typed;
        return typed || !object;
    }
};

class ListValueType : public ValueType {
public:
    Kind GetKind() const override { return Kind::List; }
    Json Write(const void* value) const override;
    bool Read(const Json& json, void* value, ReadContext& context) const override;  // replaces the whole list
    void Copy(const void* from, void* to, const CopyMap& map) const override;
    void EachReference(const void* value, const std::function<void(Object&)>& visit) const override;
    virtual void Resize(void* value, size_t size) const = 0;  // new elements have their defaults
};
template <class T>
class VectorValueType final : public ListValueType {
public:
    const ValueType* ElementType() const override { return &ValueTypeOf<T>(); }
    size_t Count(const void* value) const override { return static_cast<const std::vector<T>*>(value)->size(); }
    // The address points into the vector's own storage, so a later Resize() makes it invalid. The
    // index is not checked and must be below Count().
    void* Element(void* value, size_t index) const override { return &(*static_cast<std::vector<T>*>(value))[index]; }
    // Clearing first is what gives old elements their defaults too: a list of ints [7, 8] resized
    // to 3 becomes [0, 0, 0], where resize() alone would leave [7, 8, 0].
    void Resize(void* value, size_t size) const override {
        static_cast<std::vector<T>*>(value)->clear();
        static_cast<std::vector<T>*>(value)->resize(size);
    }
};
// std::vector<bool> packs its elements into bits, so no element has an address that Element()
// could return, and the list is handled as one value. It reports Kind::List but does not derive
// from ListValueType, so the kind alone does not permit a cast to that class.
template <>
class VectorValueType<bool> final : public ValueType {
public:
    Kind GetKind() const override { return Kind::List; }
    Json Write(const void* value) const override;
    bool Read(const Json& json, void* value, ReadContext& context) const override;
    void Copy(const void* from, void* to, const CopyMap&) const override;
};

// Keys are texts, integers or enumeration values, written as an object's keys.
std::string KeyText(const std::string& key);
std::string KeyText(int64_t key);
bool ReadKey(std::string_view text, std::string& key);
// Narrower integers cannot bind to this reference. ReadAnyKey therefore reads into a local int64_t
// and converts.
bool ReadKey(std::string_view text, int64_t& key);
// Handles the keys itself and hands each element to ValueTypeOf<V>(), so maps may hold lists,
// records or further maps. K must have a default value and an order.
template <class K, class V>
class MapValueType final : public ValueType {
public:
    using Map = std::map<K, V>;
    Kind GetKind() const override { return Kind::Map; }
    Json Write(const void* value) const override {
        Json json = Json::Object();
        for (const auto& [key, element] : *static_cast<const Map*>(value)) {
            // Enumeration keys are written by name, though ReadAnyKey accepts their numbers as
            // well.
            if constexpr (std::is_enum_v<K>) json.Set(EnumName(key), ValueTypeOf<V>().Write(&element));
            else json.Set(KeyText(key), ValueTypeOf<V>().Write(&element));
        }
        return json;
    }
    // Entries are gathered in a map of their own, which then replaces the old one. If one key of
    // three is unknown, the other two are still stored and the result is false. Only a value that
    // is no object leaves the old map as it was.
    bool Read(const Json& json, void* value, ReadContext& context) const override {
        if (!json.IsObject()) return context.Problem(json, "expected an object"), false;
        Map read;
        bool good = true;
        for (size_t i = 0; i < json.Size(); ++i) {
            K key{};
            if (!ReadAnyKey(json.Keys()[i], key)) {
                context.Problem(json[i], "unknown key '" + json.Keys()[i] + "'");
                good = false;
            } else {
                // read[key] creates the element with its defaults before reading into it, so it
                // stays in the map even when its reading fails. If two texts mean the same key,
                // such as a name and its number, both are read into one element. The &= evaluates
                // its right side even when good is already false, so later entries are not
                // skipped.
                good &= ValueTypeOf<V>().Read(json[i], &read[key], context);
            }
        }
        *static_cast<Map*>(value) = std::move(read);
        return good;
    }
    // The copy is finished before the target is touched. Keys that only the target had disappear,
    // and from and to may be the same map.
    void Copy(const void* from, void* to, const CopyMap& map) const override {
        Map copy;
        for (const auto& [key, element] : *static_cast<const Map*>(from))
            ValueTypeOf<V>().Copy(&element, &copy[key], map);
        *static_cast<Map*>(to) = std::move(copy);
    }
    void EachReference(const void* value, const std::function<void(Object&)>& visit) const override {
        for (const auto& [key, element] : *static_cast<const Map*>(value))
            ValueTypeOf<V>().EachReference(&element, visit);
    }
    const ValueType* ElementType() const override { return &ValueTypeOf<V>(); }

private:
    // An enumeration key is tried as a name first and as a number after that. The comma
    // expressions return true whatever was assigned, so a key of 0 counts as read.
    static bool ReadAnyKey(std::string_view text, K& key) {
        if constexpr (std::is_enum_v<K>) {
            const auto named = EnumValue<K>(text);
            if (named) return key = *named, true;
            int64_t number = 0;
            return ReadKey(text, number) && (key = K(number), true);
        } else if constexpr (std::is_integral_v<K>) {
            int64_t number = 0;
            return ReadKey(text, number) && (key = K(number), true);
        } else {
            return ReadKey(text, key);
        }
    }
};

// Matches the shape of a template type and names the class that handles it. The general form is
// left undefined, so a field of an unsupported type fails to compile.
template <class T>
struct ValueTypeMaker;
template <class T>
struct ValueTypeMaker<Ref<T>> {
    using Made = RefValueType<T>;
};
template <class T>
struct ValueTypeMaker<std::vector<T>> {
    using Made = VectorValueType<T>;
};
template <class K, class V>
struct ValueTypeMaker<std::map<K, V>> {
    using Made = MapValueType<K, V>;
};

// Each T gets one static object, made at the first call, so the returned reference stays good and
// may be compared by address. The generic version serves enumerations, then types with a static
// Fields(), then the containers and references known to ValueTypeMaker.
template <class T>
const ValueType& ValueTypeOf() {
    if constexpr (std::is_enum_v<T>) {
        // The table is kept by reference, so EnumTableOf must return one that lasts, not a
        // temporary.
        static const EnumValueType type(EnumTableOf(T{}), sizeof(T));
        return type;
    } else if constexpr (requires { T::Fields(); }) {
        static const RecordValueType type(&T::Fields);
        return type;
    } else {
        // For std::map<int, std::vector<float>> this is a MapValueType, whose ElementType() is a
        // VectorValueType<float>, whose ElementType() is in turn the specialisation for float.
        static const typename ValueTypeMaker<T>::Made type;
        return type;
    }
}

}  // namespace engine
