// Everything below content/, by address: its path without the ending ("riders/player"). A catalogue made
// at the start knows them all; addresses from outside are looked up in it, never joined to a path.
//
// Templates are scene objects that sleep (Template.h describes their files): Copy(*Assets::Template("props/palm")). A
// missing or broken asset is reported once with file and line, and gives none.
#pragma once

#include "engine/async/Task.h"
#include "engine/data/DataAsset.h"
#include "engine/scene/SceneObject.h"

namespace engine {

struct AssetShare {
    Ref<Object> asset;
    bool built = false;  // well or not; until then the asset may stand there unfinished
    Completion<> over;
};

struct AssetNeed {
    std::string address;
    const Type* type;
};

// One load, shared by all that ask for the same address. Copies share it; each Load is released once,
// and releasing twice is harmless. What nobody holds any more is freed by UnloadUnused.
template <class T>
class AssetHandle {
public:
    AssetHandle() = default;  // nothing: done, not succeeded
    bool IsDone() const { return !share || share->over.IsOver(); }
    bool Succeeded() const { return IsDone() && Result(); }
    Ref<T> Result() const { return share ? Ref<T>(dynamic_cast<T*>(share->asset.Get())) : nullptr; }
    void Release() { share.reset(); }
    explicit operator bool() const { return share != nullptr; }
    auto operator co_await() const { return (share ? share->over : Finished()).operator co_await(); }  // never throws

private:
    friend class Assets;
    explicit AssetHandle(std::shared_ptr<AssetShare> share) : share(std::move(share)) {}
    static Completion<> Finished() {
        Completion<> over;
        over.Complete();
        return over;
    }
    std::shared_ptr<AssetShare> share;
};

class Assets {
public:
    // content/, at the start; with it build/content/, where the build puts what it makes. Further folders add to them.
    static void Mount(const std::string& folder);
    static bool Exists(std::string_view address);
    static bool ExistsAsTemplate(std::string_view address);
    static std::vector<std::string> AddressesBelow(std::string_view folder);

    // In the background; done in a later frame's arrivals, at once when it is loaded already.
    template <class T>
    static AssetHandle<T> Load(std::string_view address) {
        return AssetHandle<T>(Start(address, TypeOf<T>(), false));
    }
    // At once. For what must be there: templates, settings, texts.
    template <class T>
    static Ref<T> Get(std::string_view address) {
        return dynamic_cast<T*>(Start(address, TypeOf<T>(), true)->asset.Get());
    }
    static Ref<SceneObject> Template(std::string_view address) { return Get<SceneObject>(address); }
    static std::string Text(std::string_view address);  // a text file as it is; empty where there is none
    // For loaders of pictures, sounds, models; empty where there is none.
    static std::string PathOf(std::string_view address);

    // How a type's files become objects: pictures, models and sounds register here. `read` may run on a
    // worker and gives what `finish` turns into the asset on the main thread.
    // Either may throw: the load is reported and gives none then.
    struct Loader {
        std::vector<std::string> endings;  // ".png"
        std::function<std::shared_ptr<void>(const std::string& path)> read;
        std::function<Object*(std::shared_ptr<void> data, std::string_view address)> finish;
        // What `finish` will ask for, so that a load in the background brings it first. May be left out.
        std::function<std::vector<AssetNeed>(const void* data)> needs = {};
    };
    static void Register(const Type& type, Loader loader);
    // Frees what no handle holds, no Get gave out, and no field of anything that lives refers to.
    static void UnloadUnused();

    // Loads everything and gives what was complained about, a line each; empty when all is well. Rooms add
    // checks of files that only they understand: whatever those log as a warning or worse counts.
    static std::vector<std::string> CheckAll();
    static void AddCheck(std::function<void()> check);

private:
    friend class TemplateReader;
    friend class Scenes;
    // What `build` asks for stays as long as the given asset does.
    template <class T>
    static void AsPartOf(const AssetHandle<T>& handle, const std::function<void()>& build) {
        AsPartOf(handle.share, build);
    }
    static void AsPartOf(const std::shared_ptr<AssetShare>& share, const std::function<void()>& build);
    static std::shared_ptr<AssetShare> Start(std::string_view address, const Type& type, bool now, bool quiet = false);
};

}  // namespace engine
