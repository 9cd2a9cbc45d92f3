/*
 * Keeps the live views of one kind by type and makes new ones from templates. Create loads,
 * copies, marks and stores a view together with its asset handle, while Register takes in one that
 * stands in a scene, without marking it. Clear relies on that difference: it forgets all entries
 * but destroys only the marked objects. Failures are reported under the names given in the kind.
 */
#include "game/ui/views/ViewStore.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

namespace {

Component* FindComponent(const SceneObject& object, const Type& type) {
    for (Component* const component : object.Components())
        if (component->GetType().Is(type)) return component;
    return nullptr;
}

}  // namespace

ViewStore::View ViewStore::Find(const Type& key) const {
    const auto found = views.find(&key);
    return found == views.end() ? nullptr : found->second.view;
}

void ViewStore::Register(View view, const Type* key, std::string_view operation) {
    if (!view || !key) return;
    if (!key->Is(kind.base))
        return Log::Error("[{0}] {1}: cacheKeyType must inherit {2}.", kind.manager, operation, kind.base.name);
    // The key may be a base of the view's type, so the view is then found under the base and not
    // under its own type.
    if (!view->GetType().Is(*key))
        return Log::Error("[{0}] {1}: {2} is not a {3}.", kind.manager, operation, view->GetType().name, key->name);
    Put(*key, std::move(view));
}

bool ViewStore::IsRegistered(const Type& type) const { return std::ranges::count(kind.registered, type.name) > 0; }

bool ViewStore::IsOfKind(const Type* type, std::string_view operation) const {
    if (type && type->Is(kind.base)) return true;
    Log::Error("[{0}] {1}: invalid {2} type.", kind.manager, operation, kind.one);
    return false;
}

// Names without a type in the program are dropped, as are the excepted ones. Sorting makes the
// result independent of the registry's order.
std::vector<const Type*> ViewStore::RegisteredTypes(std::span<const std::string_view> names,
                                                    std::span<const std::string_view> except) {
    std::vector<const Type*> types;
    for (const std::string_view name : names)
        if (const Type* const type = Type::Find(name); type && !std::ranges::count(except, name)) types.push_back(type);
    std::ranges::sort(types, {}, &Type::name);
    return types;
}

// Holds the store by shared pointer, so it survives the wait for the load even when its manager
// does not. The view is made as type but stored under key, replacing the entry there.
Task<ViewStore::View> ViewStore::Create(std::shared_ptr<ViewStore> store, const Type* key, const Type* type,
                                        bool isScreen) {
    const Kind& kind = store->kind;
    if (!store->IsRegistered(*type)) {
        Log::Error("[{0}] No address is mapped for {1}. Add it to {2}.", kind.manager, type->name, kind.map);
        co_return nullptr;
    }
    if (!store->root) {
        Log::Error("[{0}] The root for new views is not assigned", kind.manager);
        co_return nullptr;
    }
    // With the folder "Screens", the type MainMenuScreen is loaded from "Screens/MainMenuScreen".
    const std::string address = std::string(kind.folder) + "/" + std::string(type->name);
    AssetHandle<SceneObject> load = Assets::Load<SceneObject>(address);
    co_await load;
    if (!load.Succeeded()) {
        Log::Error("[{0}] Loading {1} failed", kind.manager, address);
        co_return nullptr;
    }
    if (!store->root) co_return nullptr;  // the manager is gone
    SceneObject& object = Copy(*load.Result(), store->root.Get());
    // A popup keeps the active state of its template.
    if (isScreen) object.SetActive(false);
    object.AddComponent(kind.marker);
    const View view = dynamic_cast<UIView*>(FindComponent(object, *type));
    if (!view) {
        Log::Error("[{0}] The template at {1} has no {2} on root", kind.manager, address, type->name);
        Destroy(&object);
        co_return nullptr;
    }
    // Comes before the view is stored, so that Find does not give out a new screen without its
    // data.
    if (isScreen) view->SetupData();
    store->views[key] = {view, std::move(load)};
    co_return view;
}

void ViewStore::Clear() {
    // Emptied before anything is destroyed: code that runs on destruction finds no old entries and
    // cannot change the map under the loop. The template handles live on in the local map until
    // the loop is over.
    const auto all = std::exchange(views, {});
    for (const auto& [type, entry] : all)
        if (entry.view && FindComponent(entry.view->Owner(), kind.marker)) Destroy(&entry.view->Owner());
}

}  // namespace flumeway
