/*
 * Keeps the loaded scenes, the kept scene and the layer table, each in a Static that a restart
 * empties. Scenes own their entry in the list, while objects point back to their scene and are
 * listed there only as roots. Unloading and moving keep both sides in agreement and leave
 * sleeping, waking and destroying to Lifecycle. Layers are filled from JSON and answer by number,
 * by name or as a bit mask.
 */
#include "engine/scene/Scene.h"

#include "engine/core/Log.h"
#include "engine/core/Static.h"
#include "engine/data/Json.h"
#include "engine/scene/Lifecycle.h"

#include <algorithm>

namespace engine {
namespace {

struct World {
    // Held by pointer, so that a Scene keeps its address when the list grows; objects and the
    // active pointer rely on that.
    std::vector<std::unique_ptr<Scene>> scenes;
    // Stands outside the list: Find does not see it and Unload does nothing for it, while All adds
    // it at the end.
    std::unique_ptr<Scene> kept;
    Scene* active = nullptr;
    Event<Scene*> loaded;
};
Static<World> world;

struct LayerTable {
    std::string names[32] = {"Default"};
    // Bit b of entry a tells whether layers a and b touch. It is kept symmetric, and starts with
    // all bits set.
    uint32_t collide[32];
    LayerTable() { std::fill(std::begin(collide), std::end(collide), ~0u); }
};
Static<LayerTable> layers;

}  // namespace

Ref<SceneObject> Scene::FindRoot(std::string_view wanted) const {
    for (SceneObject* const root : roots)
        if (root->Name() == wanted) return root;
    return nullptr;
}

Scene& Scenes::Create(std::string name) {
    auto scene = std::make_unique<Scene>();
    scene->name = std::move(name);
    world->scenes.push_back(std::move(scene));
    if (!world->active) world->active = world->scenes.back().get();
    return *world->scenes.back();
}

// Never without an answer: where no scene is active, one called "Main" is made, which Create then
// makes the active one.
Scene& Scenes::Active() { return world->active ? *world->active : Create("Main"); }
void Scenes::SetActive(Scene& scene) { world->active = &scene; }

Scene& Scenes::Kept() {
    if (!world->kept) {
        world->kept = std::make_unique<Scene>();
        world->kept->name = "Kept";
    }
    return *world->kept;
}

std::vector<Scene*> Scenes::All() {
    std::vector<Scene*> all;
    for (const auto& scene : world->scenes) all.push_back(scene.get());
    if (world->kept) all.push_back(world->kept.get());
    return all;
}

Scene* Scenes::Find(std::string_view name) {
    for (const auto& scene : world->scenes)
        if (scene->name == name) return scene.get();
    return nullptr;
}

void Scenes::Unload(Scene* scene) {
    const auto found =
        std::find_if(world->scenes.begin(), world->scenes.end(), [=](const auto& s) { return s.get() == scene; });
    // So far only pointers were compared, so null or a scene that is no longer listed ends the
    // call without being read.
    if (found == world->scenes.end()) return;
    while (!scene->roots.empty()) Lifecycle::Destroy(scene->roots.back());
    for (const Ref<DataAsset>& settings : scene->settings) Destroy(settings);
    // Searched anew, since destroying the objects may have changed the list and left the first
    // iterator pointing nowhere.
    const auto place =
        std::find_if(world->scenes.begin(), world->scenes.end(), [=](const auto& s) { return s.get() == scene; });
    // Taken out of the list but alive until the function returns, so the list and the active scene
    // are settled before its memory goes.
    const std::unique_ptr<Scene> unloaded = std::move(*place);
    world->scenes.erase(place);
    if (world->active == scene) world->active = world->scenes.empty() ? nullptr : world->scenes.front().get();
}

void Scenes::MoveTo(SceneObject& root, Scene& scene) {
    // Only a root can move; a child belongs to the scene of its parent.
    if (root.parent || root.scene == &scene) return;
    if (root.scene) std::erase(root.scene->roots, &root);
    // Without a scene it was a template, which sleeps. Only such a tree has to be woken, and only
    // after its scene is set; one that comes from another scene stays as it was.
    const bool slept = !root.scene;
    scene.roots.push_back(&root);
    Lifecycle::SetScene(root, &scene);
    if (slept && root.active) Lifecycle::Wake(root);
}

void Scenes::KeepAcrossLoads(SceneObject& root) { MoveTo(root, Kept()); }

Event<Scene*>& Scenes::Loaded() { return world->loaded; }

static Ref<SceneObject> FindActive(const SceneObject& tree, std::string_view name) {
    for (SceneObject* const child : tree.Children()) {
        // An inactive child is passed over with all that is below it.
        if (!child->IsActiveInTree()) continue;
        if (child->Name() == name) return child;
        if (Ref<SceneObject> found = FindActive(*child, name)) return found;
    }
    return nullptr;
}
Ref<SceneObject> Scenes::FindObject(std::string_view path) {
    const size_t slash = path.find('/');
    for (Scene* const scene : All()) {
        for (SceneObject* const root : scene->Roots()) {
            if (!root->IsActiveInTree()) continue;
            Ref<SceneObject> found;
            // "Track/Gate/Lamp" needs a root "Track", whose Find then gets "Gate/Lamp". A name
            // without a slash is first compared with the root itself, then sought anywhere below
            // it.
            if (root->Name() == path.substr(0, slash))
                found = slash == std::string_view::npos ? Ref(root) : root->Find(path.substr(slash + 1));
            else if (slash == std::string_view::npos) found = FindActive(*root, path);
            // Find goes by names alone and may return an inactive object; the search then goes on
            // with the next root.
            if (found && found->IsActiveInTree()) return found;
        }
    }
    return nullptr;
}

// Mistakes are logged with their line and skipped, while the other entries still count. Text that
// cannot be parsed leaves the table as it was. Names are read first, because "touches" refers to
// layers by name.
void Layers::Read(std::string_view text, std::string_view path) {
    const auto complain = [=](const Json& place, std::string_view what) {
        Log::Error("{0}:{1}: {2}", path, place.Line(), what);
    };
    Json json;
    try {
        json = Json::Parse(text);
    } catch (const JsonError& error) {
        Log::Error("{0}:{1}: {2}", path, error.line, error.what());
        return;
    }
    const Json& names = json["names"];
    for (size_t i = 0; i < names.Size(); ++i) {
        int64_t layer = -1;
        // The range is checked here because SetName masks the number: 32 would otherwise rename
        // layer 0.
        if (ReadKey(names.Keys()[i], layer) && layer >= 0 && layer < 32) SetName(int(layer), names[i].AsText());
        else complain(names[i], "layers are numbered 0 to 31");
    }
    const Json& touches = json["touches"];
    for (size_t i = 0; i < touches.Size(); ++i) {
        const int layer = Find(touches.Keys()[i]);
        if (layer < 0) {
            complain(touches[i], "there is no layer '" + touches.Keys()[i] + "'");
            continue;
        }
        // A listed layer starts from nothing, then gets back the layers it names. An empty list
        // clears its whole mask and its bit in every other mask; to touch itself it must name
        // itself.
        for (int other = 0; other < 32; ++other) SetCollide(layer, other, false);
        for (const Json& name : touches[i].Elements()) {
            const int other = Find(name.AsText());
            if (other < 0) complain(name, "there is no layer '" + name.AsText() + "'");
            else SetCollide(layer, other, true);
        }
    }
}

// Layers without a name hold empty text, so an empty name is refused rather than matched with the
// first of them.
int Layers::Find(std::string_view name) {
    for (int i = 0; i < 32; ++i)
        if (!name.empty() && layers->names[i] == name) return i;
    return -1;
}
std::string_view Layers::NameOf(int layer) {
    return layer >= 0 && layer < 32 ? std::string_view(layers->names[layer]) : std::string_view();
}
void Layers::SetName(int layer, std::string name) { layers->names[layer & 31] = std::move(name); }
bool Layers::Collide(int a, int b) { return layers->collide[a & 31] >> (b & 31) & 1; }
uint32_t Layers::CollidingWith(int layer) { return layers->collide[layer & 31]; }
void Layers::SetCollide(int a, int b, bool value) {
    // Written in both directions, so that Collide(a, b) and Collide(b, a) agree.
    const auto set = [&](int x, int y) {
        const uint32_t bit = 1u << (y & 31);
        layers->collide[x & 31] = value ? layers->collide[x & 31] | bit : layers->collide[x & 31] & ~bit;
    };
    set(a, b);
    set(b, a);
}

}  // namespace engine
