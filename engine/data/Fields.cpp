/*
 * Walks field tables to write, read and copy records without knowing their C++ types: each field
 * gives an address within its owner, and its value type does the work there. Reading goes on past
 * a problem, which it hands to the ReadContext, and joins the results into one bool. Copying takes
 * a CopyMap, whose binary search works only once Finish has sorted the pairs.
 */
#include "engine/data/Fields.h"

#include "engine/core/Log.h"
#include "engine/scene/Component.h"

#include <algorithm>

namespace engine {

void CopyMap::Finish() { std::sort(pairs.begin(), pairs.end()); }

Object* CopyMap::Find(Object* original) const {
    const auto found = std::lower_bound(pairs.begin(), pairs.end(), original,
                                        [](const auto& pair, Object* key) { return pair.first < key; });
    return found != pairs.end() && found->first == original ? found->second : original;
}

void CopyMap::CopyAllFields() const {
    // Runs after Finish, as CopyFields hands this map on for lookups. All copies are in it by
    // then, so fields may refer to one another in any order.
    for (const auto& [original, copy] : pairs) {
        if (dynamic_cast<const Component*>(original)) CopyFields(original->GetType().fields(), original, copy, *this);
    }
}

FieldTable::FieldTable(const FieldTable* base, std::vector<Field> own) {
    // The base's fields go first, so Find gives the base's field where both use one key.
    if (base) fields = base->fields;
    fields.insert(fields.end(), own.begin(), own.end());
}
const Field* FieldTable::Find(std::string_view key) const {
    for (const Field& field : fields)
        if (field.key == key) return &field;
    return nullptr;
}

Json WriteFields(const FieldTable& table, const void* owner) {
    Json json = Json::Object();
    for (const Field& field : table.All())
        json.Set(field.key, field.type->Write(field.address(const_cast<void*>(owner))));
    return json;
}

bool ReadField(const FieldTable& table, void* owner, std::string_view key, const Json& json, ReadContext& context) {
    if (const Field* const field = table.Find(key)) return field->type->Read(json, field->address(owner), context);
    context.Problem(json, "unknown field '" + std::string(key) + "'");
    return false;
}

bool ReadFields(const FieldTable& table, void* owner, const Json& json, ReadContext& context) {
    if (!json.IsObject()) return context.Problem(json, "expected an object"), false;
    bool good = true;
    // With &= the remaining keys are still read after a bad one; && would stop there.
    for (size_t i = 0; i < json.Size(); ++i) good &= ReadField(table, owner, json.Keys()[i], json[i], context);
    return good;
}

void CopyFields(const FieldTable& table, const void* from, void* to, const CopyMap& map) {
    for (const Field& field : table.All())
        field.type->Copy(field.address(const_cast<void*>(from)), field.address(to), map);
}

namespace {

class StoredText : public ReadContext {
public:
    explicit StoredText(std::string_view what) : what(what) {}
    void Problem(const Json& place, std::string_view problem) override {
        // Goes by the wording in ReadField; if that changes, unknown keys are logged as warnings
        // here.
        if (problem.starts_with("unknown field")) return;  // of an older or newer version
        Log::Warning("{0}, line {1}: {2}", what, place.Line(), problem);
    }
    Object* FindObject(const Json& place, std::string_view, const Type*) override {
        Problem(place, "references are not read here");
        return nullptr;
    }

private:
    std::string_view what;
};

}  // namespace

void OverwriteFromJson(const FieldTable& table, void* owner, std::string_view text, std::string_view what) {
    const Json json = Json::Parse(text);
    StoredText context(what);
    ReadFields(table, owner, json, context);
}

std::string TextOfFields(const FieldTable& table, const void* owner, bool indented) {
    return WriteFields(table, owner).ToText(indented);
}

std::string_view EnumTable::NameOf(int64_t value) const {
    for (const Entry& entry : entries)
        if (entry.value == value) return entry.name;
    return {};
}

std::optional<int64_t> EnumTable::ValueOf(std::string_view name, bool ignoreCase) const {
    const auto same = [=](std::string_view a, std::string_view b) {
        return a.size() == b.size() && std::equal(a.begin(), a.end(), b.begin(), [=](char x, char y) {
                   // The casts matter: std::tolower is undefined for negative values, which a char
                   // may have.
                   return x == y || (ignoreCase && std::tolower(uint8_t(x)) == std::tolower(uint8_t(y)));
               });
    };
    for (const Entry& entry : entries)
        if (same(entry.name, name)) return entry.value;
    return std::nullopt;
}

}  // namespace engine
