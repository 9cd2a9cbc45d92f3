// A mesh, material, texture or data asset made at run time lives until somebody destroys it. Where its maker has no
// hook for that, it names an owner:
//
//     MeshRenderer::Add(object, OwnedBy(object, Mesh::Create("joined", data)), material);
//     if (!*shared) shared = &UntilRestart(Material::Create("roof"));
#pragma once

#include "engine/async/Coroutine.h"
#include "engine/core/Static.h"
#include "engine/scene/SceneObject.h"

namespace engine {

template <class T>
T& OwnedBy(const Object& owner, T& made) {  // ends when the owner is destroyed
    WhenDestroyed(owner, [made = Ref<Object>(&made)] { Destroy(made); });
    return made;
}

struct KeptUntilRestart {
    KeptUntilRestart() = default;
    KeptUntilRestart(const KeptUntilRestart&) = delete;
    ~KeptUntilRestart() {
        for (const Ref<Object>& object : objects) Destroy(object);
    }
    std::vector<Ref<Object>> objects;
};
inline Static<KeptUntilRestart> keptUntilRestart;

// For what a Static holds, which is made once: what is made again and again would pile up here.
template <class T>
T& UntilRestart(T& made) {
    keptUntilRestart->objects.emplace_back(&made);
    return made;
}

}  // namespace engine
