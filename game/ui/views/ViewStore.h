// The live views of one kind by type, and how one is made from the template at its address. The managers of screens
// and of popups each have one.
#pragma once

#include "engine/async/Task.h"
#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "game/ui/views/UIView.h"

#include <map>

namespace flumeway {

template <class T>
engine::Ref<T> ViewAs(const engine::Ref<UIView>& view) {
    return dynamic_cast<T*>(view.Get());
}

class ViewStore {
public:
    using View = engine::Ref<UIView>;
    struct Kind {
        std::string_view manager, map, one;  // as reports name them: "ScreenManager", "_screensMap", "screen"
        std::string_view folder;             // of the templates: an address is the folder and the type's name
        std::span<const std::string_view> registered;
        const engine::Type& base;    // what all of them derive from
        const engine::Type& marker;  // on those made from an address: only they are destroyed here
    };
    explicit ViewStore(const Kind& kind) : kind(kind) {}

    engine::Ref<engine::SceneObject> root;  // new ones stand below it

    View Find(const engine::Type& key) const;  // none when absent or destroyed
    void Put(const engine::Type& key, View view) { views[&key].view = std::move(view); }
    // For those placed in a scene, which may stand under a base's type.
    void Register(View view, const engine::Type* key, std::string_view operation);
    bool IsRegistered(const engine::Type& type) const;
    bool IsOfKind(const engine::Type* type, std::string_view operation) const;  // reports others
    // Those of a registry that the program knows, by name.
    static std::vector<const engine::Type*> RegisteredTypes(std::span<const std::string_view> names,
                                                            std::span<const std::string_view> except);
    // None, after a report, where there is no template, no root, or no such component on it.
    static engine::Task<View> Create(std::shared_ptr<ViewStore> store, const engine::Type* key,
                                     const engine::Type* type, bool isScreen);
    void Clear();

private:
    struct Entry {
        View view;
        engine::AssetHandle<engine::SceneObject> handle;  // of its template
    };
    const Kind kind;
    std::map<const engine::Type*, Entry> views;
};

}  // namespace flumeway
