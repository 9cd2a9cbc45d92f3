// One list of fields for each record, component and data asset serves all that walks over data:
// scenes and templates, JSON both ways, overwriting in place, copying, remote configuration, and
// the debug pages.
//
// In the header:                                 In the .cpp:
//     struct BumpConfig {                            FIELDS(BumpConfig, force, isOn)
//         float force = 6;
//         bool isOn = true;
//         static const engine::FieldTable& Fields();
//     };
// FIELD_AS(tubeType, "TubeType") in that list gives a field another key. Types that derive from
// another record say `using Base = Other;` and list only their own fields.
#pragma once

#include "engine/core/Object.h"
#include "engine/data/Macros.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class FieldTable;
class Json;

// Which copy stands for which original, while a tree is copied.
class CopyMap {
public:
    Object* Find(Object* original) const;  // the original itself where it was not copied
    void Add(Object* original, Object* copy) { pairs.emplace_back(original, copy); }
    void Finish();               // after the last Add, before the first Find
    void CopyAllFields() const;  // of every component in it

private:
    std::vector<std::pair<Object*, Object*>> pairs;
};

// Where reading reports what it finds, and how it turns a text into the object that it names.
class ReadContext {
public:
    virtual ~ReadContext() = default;
    virtual void Problem(const Json& place, std::string_view what) = 0;
    // Null and a problem where there is none. `wanted` is null for interfaces; a scene object may stand for its
    // component.
    virtual Object* FindObject(const Json& place, std::string_view text, const Type* wanted) = 0;
};

// How values of one C++ type are read, written, copied and shown.
class ValueType {
public:
    enum class Kind { Boolean, Integer, Number, Text, Enumeration, Structure, Reference, Record, List, Map };

    virtual ~ValueType() = default;
    virtual Kind GetKind() const = 0;
    virtual Json Write(const void* value) const = 0;
    virtual bool Read(const Json& json, void* value, ReadContext& context) const = 0;  // false: value unchanged
    virtual void Copy(const void* from, void* to, const CopyMap& map) const = 0;
    virtual const FieldTable* Record() const { return nullptr; }
    virtual const class EnumTable* Enumeration() const { return nullptr; }
    virtual const Type* Wanted() const { return nullptr; }            // of a reference; null for interfaces
    virtual size_t Count(const void*) const { return 0; }             // of a list
    virtual void* Element(void*, size_t) const { return nullptr; }    // of a list
    virtual const ValueType* ElementType() const { return nullptr; }  // of a list or map
    // That it holds, at any depth.
    virtual void EachReference(const void*, const std::function<void(Object&)>&) const {}
};

template <class T>
const ValueType& ValueTypeOf();  // ValueTypes.h has them all

struct Field {
    std::string_view key;
    void* (*address)(void* owner);  // owner: an Object* for objects, else the record itself
    const ValueType* type;
};

class FieldTable {
public:
    FieldTable(const FieldTable* base, std::vector<Field> own);
    const std::vector<Field>& All() const { return fields; }  // the base's first
    const Field* Find(std::string_view key) const;

private:
    std::vector<Field> fields;
};

// Records and JSON. `owner` as in Field.
Json WriteFields(const FieldTable& table, const void* owner);
// Absent keys keep their value, an array replaces the whole list. False when anything was a problem.
bool ReadFields(const FieldTable& table, void* owner, const Json& json, ReadContext& context);
bool ReadField(const FieldTable& table, void* owner, std::string_view key, const Json& json, ReadContext& context);
void CopyFields(const FieldTable& table, const void* from, void* to, const CopyMap& map);

// Outside or stored text over a record: unknown keys are passed over, wrong kinds logged and skipped;
// text that is no JSON throws JsonError and leaves the record as it was.
void OverwriteFromJson(const FieldTable& table, void* owner, std::string_view text, std::string_view what);
template <class T>
void OverwriteFromJson(T& record, std::string_view text, std::string_view what = "JSON") {
    if constexpr (std::is_base_of_v<Object, T>)
        OverwriteFromJson(T::Fields(), static_cast<Object*>(&record), text, what);
    else OverwriteFromJson(T::Fields(), &record, text, what);
}
std::string TextOfFields(const FieldTable& table, const void* owner, bool indented);
template <class T>
std::string ToJsonText(const T& record, bool indented = false) {
    if constexpr (std::is_base_of_v<Object, T>)
        return TextOfFields(T::Fields(), static_cast<const Object*>(&record), indented);
    else return TextOfFields(T::Fields(), &record, indented);
}

// Names of an enumeration's values, both ways.
class EnumTable {
public:
    struct Entry {
        int64_t value;
        std::string_view name;
    };
    EnumTable(std::initializer_list<Entry> entries) : entries(entries) {}
    const std::vector<Entry>& Entries() const { return entries; }
    std::string_view NameOf(int64_t value) const;  // empty for a value without a name
    std::optional<int64_t> ValueOf(std::string_view name, bool ignoreCase = false) const;

private:
    std::vector<Entry> entries;
};

template <class E>
std::string_view EnumName(E value) {
    return EnumTableOf(E{}).NameOf(int64_t(value));
}
template <class E>
std::optional<E> EnumValue(std::string_view name, bool ignoreCase = false) {
    const auto value = EnumTableOf(E{}).ValueOf(name, ignoreCase);
    return value ? std::optional<E>(E(*value)) : std::nullopt;
}

}  // namespace engine

// After an enumeration, at the level of its namespace: ENUM_NAMES(TubeType, Normal, Closed, Downward, Cut)
#define ENUM_NAMES(E, ...)                                                                 \
    inline const ::engine::EnumTable& EnumTableOf(E) {                                     \
        using EnumOwner = E;                                                               \
        static const ::engine::EnumTable table{FLUME_EACH(FLUME_ENUM_ENTRY, __VA_ARGS__)}; \
        return table;                                                                      \
    }
#define FLUME_ENUM_ENTRY(name) {int64_t(EnumOwner::name), #name},

#define FIELD_AS(member, key) (member, key)
#define FIELDS(T, ...)                                                                               \
    const ::engine::FieldTable& T::Fields() {                                                        \
        using FieldOwner [[maybe_unused]] = T;                                                       \
        static const ::engine::FieldTable table(::engine::BaseFields<T>(),                           \
                                                {__VA_OPT__(FLUME_EACH(FLUME_FIELD, __VA_ARGS__))}); \
        return table;                                                                                \
    }                                                                                                \
    [[maybe_unused]] static const bool FLUME_JOIN(typeRegistered, __COUNTER__) = ::engine::RegisterType<T>();
#define FLUME_FIELD(entry) FLUME_IF_PAIR(entry, FLUME_FIELD_PAIR, FLUME_FIELD_PLAIN)(entry)
#define FLUME_FIELD_PLAIN(member) FLUME_FIELD_ENTRY(member, #member)
#define FLUME_FIELD_PAIR(pair) FLUME_FIELD_ENTRY pair
#define FLUME_FIELD_ENTRY(member, key)                                                             \
    {key, [](void* owner) -> void* { return &::engine::FieldOwnerOf<FieldOwner>(owner)->member; }, \
     &::engine::ValueTypeOf<std::remove_cvref_t<decltype(std::declval<FieldOwner&>().member)>>()},

namespace engine {

template <class T>
T* FieldOwnerOf(void* owner) {
    if constexpr (std::is_base_of_v<Object, T>) return static_cast<T*>(static_cast<Object*>(owner));
    else return static_cast<T*>(owner);
}
template <class T>
const FieldTable* BaseFields() {
    if constexpr (requires { typename T::Base; }) {
        if constexpr (requires { T::Base::Fields(); } && !std::is_same_v<typename T::Base, T>)
            return &T::Base::Fields();
    }
    return nullptr;
}

}  // namespace engine

#include "engine/data/Type.h"
#include "engine/data/ValueTypes.h"
