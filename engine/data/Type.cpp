/*
 * Keeps the types that can be found by name and the methods that data may bind to, filled by the
 * Register functions and searched by the others.
 */
#include "engine/data/Type.h"

#include <algorithm>
#include <map>
#include <string>

namespace engine {
namespace {

struct Registry {
    std::map<std::string_view, const Type*> types;
    std::map<std::pair<const Type*, std::string_view>, Type::Method> methods;
};
// Made at the first call, so statics in any source file can register, whichever runs first.
Registry& TheRegistry() {
    static auto* const registry = new Registry;  // filled while the program's statics are made
    return *registry;
}

}  // namespace

const Type* Type::Find(std::string_view name) {
    const auto found = TheRegistry().types.find(name);
    return found == TheRegistry().types.end() ? nullptr : found->second;
}
std::vector<const Type*> Type::All() {
    std::vector<const Type*> all;
    for (const auto& [name, type] : TheRegistry().types) all.push_back(type);
    return all;
}
// With two types of one name the first stays, since emplace does not overwrite.
void Type::Register(const Type& type) { TheRegistry().types.emplace(type.name, &type); }
void Type::RegisterMethod(const Type& type, std::string_view name, Method call) {
    TheRegistry().methods[{&type, name}] = call;
}
Type::Method Type::FindMethod(std::string_view method) const {
    // From the class towards its root, so a derived class's entry hides its base's.
    for (const Type* type = this; type; type = type->base) {
        const auto found = TheRegistry().methods.find({type, method});
        if (found != TheRegistry().methods.end()) return found->second;
    }
    return nullptr;
}
int Type::NextIndex() {
    static int next = 0;
    return next++;
}

}  // namespace engine
