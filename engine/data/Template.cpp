/*
 * Builds live objects from parsed JSON: templates, data assets and scenes. TemplateReader works in
 * two passes. ReadObject first makes or copies a tree of objects, sets their plain properties and
 * queues the JSON of their components; ReadAllFields then fills the queued fields, when whatever a
 * "#" reference may name already stands. After the second pass components get their FieldsRead
 * hook and data assets their OnLoaded, so both see finished fields. NeedsReader walks the same
 * JSON without building anything and lists the assets that it names.
 */
#include "engine/data/Template.h"

#include "engine/core/Log.h"
#include "engine/scene/Lifecycle.h"

namespace engine {

FIELDS(SceneFile)

void TellLoaded(DataAsset& asset) { asset.OnLoaded(); }

namespace {

// Without a slash rfind gives npos, and npos + 1 wraps to 0, so the whole address is the name:
// "props/coconut" gives "coconut", and "coconut" gives itself.
std::string_view LastPart(std::string_view address) { return address.substr(address.rfind('/') + 1); }

// Null means that the object is made from nothing. When both keys are there, "template" wins.
const Json* BaseOf(const Json& object) {
    const Json* const base = object.Find("template");
    return base ? base : object.Find("extends");
}

}  // namespace

// Objects first, so that references find them; then the fields of all components, in their order.
class TemplateReader : public ReadContext {
public:
    // The reader keeps a reference to the file, and its queued work points into the file's Json,
    // so the file must outlive the reader.
    explicit TemplateReader(const JsonFile& file) : file(file) {}

    // Makes one object and, through Apply, all that stands below it. Null comes back after the
    // problem was reported; an object whose template cannot be used is dropped together with its
    // children, and the caller goes on with the next one. A null parent makes a root.
    SceneObject* ReadObject(const Json& json, SceneObject* parent) {
        if (!json.IsObject()) return Problem(json, "expected an object"), nullptr;
        SceneObject* made = nullptr;
        if (const Json* const base = BaseOf(json)) {
            const auto share = Assets::Start(base->AsText(), TypeOf<SceneObject>(), true, true);
            const auto* const original = dynamic_cast<const SceneObject*>(share->asset.Get());
            // Tested before the asset itself, so that a template whose building is still under way
            // is named as a loop and not copied half done.
            if (!share->built) return Problem(*base, "a loop: '" + base->AsText() + "' builds on this file"), nullptr;
            if (!original) return Problem(*base, "there is no template '" + base->AsText() + "'"), nullptr;
            CopyMap map;
            // The whole tree is copied before the fields, because a reference among the fields is
            // exchanged through the map, which has to know the copies by then.
            made = Lifecycle::CopyTree(*original, map);
            map.Finish();
            map.CopyAllFields();
            Lifecycle::Place(*made, parent, nullptr);
        } else {
            made = Lifecycle::Make("Object", parent, nullptr, true);
        }
        // The file's own keys come on top of the copy: {"template": "props/coconut", "position":
        // [0, 4, 0]} keeps all that the coconut has but its position.
        Apply(json, *made);
        return made;
    }

    // The second pass. Work is done in the order in which it was queued, so when a component was
    // queued twice, first by its own entry and then by one under "changes", the later values win.
    // Nothing may call AddWork meanwhile, since the loop walks the vector itself.
    void ReadAllFields() {
        for (const Work& work : works) {
            if (!work.owner) continue;  // removed by a later change
            const Object* const owner = work.owner.Get();
            const FieldTable& table = owner->GetType().fields();
            for (size_t i = 0; i < work.json->Size(); ++i) {
                const std::string& key = work.json->Keys()[i];
                // It has already chosen the class and is no field.
                if (key == "type") continue;
                place = std::string(owner->GetType().name) + "." + key + ": ";
                ReadField(table, work.owner.Get(), key, (*work.json)[i], *this);
            }
            // What is reported from here on belongs to no field, so it must not carry the last
            // field's name.
            place.clear();
        }
    }
    void AddWork(Object& owner, const Json& json) { works.push_back({&owner, &json}); }

    void Problem(const Json& where, std::string_view what) override {
        Log::Error("{0}:{1}: {2}{3}", file.path, where.Line(), place, what);
    }

    // Null comes back only after the problem was reported, so callers add no message of their own.
    // Outside scenes sceneRoots is null, and a text with "@" is then looked up like an asset's
    // address.
    Object* FindObject(const Json& where, std::string_view text, const Type* wanted) override {
        Object* found = nullptr;
        if (text.starts_with('#')) {
            found = FindInside(text.substr(1));
            if (!found) Problem(where, "there is no object '" + std::string(text) + "' in this file");
        } else if (text.starts_with('@') && sceneRoots) {
            found = FindInScenes(text.substr(1));
            if (!found) Problem(where, "no loaded scene has '" + std::string(text) + "'");
        } else {
            // Components do not live in files by themselves. A field that wants one names a
            // template, and ReferenceValueType::Read then picks the fitting component from the
            // object returned here.
            const bool component = !wanted || wanted->Is(TypeOf<Component>());
            found = Assets::Start(text, component ? TypeOf<SceneObject>() : *wanted, true, true)->asset.Get();
            if (!found)
                Problem(where,
                        "there is no " + std::string(wanted ? wanted->name : "asset") + " '" + std::string(text) + "'");
        }
        return found;
    }

    SceneObject* root = nullptr;                            // of a template
    // Being set is also what tells the reader that it reads a scene. It points at the list that
    // ReadObjects is still filling, so that list must stay where it is until the fields are read.
    const std::vector<SceneObject*>* sceneRoots = nullptr;  // of a scene

private:
    // Fields that wait for the second pass. The Ref shows whether the owner was destroyed in
    // between; the JSON is not copied.
    struct Work {
        Ref<Object> owner;
        const Json* json;
    };

    // Lays the keys of json over an object, be it new, copied or reached by "changes". Keys are
    // handled in the order in which json holds them, so "changes" finds the children that came
    // with the template and those added by keys before it, but none added after it.
    void Apply(const Json& json, SceneObject& object) {
        // These three start from what the object has, so that a key left out hands the old value
        // back to SetPlain.
        std::string tag = object.Tag();
        int layer = object.Layer();
        bool active = object.IsActive();
        // A list of its own, because ReadComponent strikes out the entries that it has used while
        // the object's real list may grow.
        std::vector<Component*> inherited(object.Components().begin(), object.Components().end());
        for (size_t i = 0; i < json.Size(); ++i) {
            const std::string& key = json.Keys()[i];
            const Json& value = json[i];
            if (key == "name") object.SetName(value.AsText());
            else if (key == "tag") tag = value.AsText();
            else if (key == "layer") layer = ReadLayer(value, layer);
            else if (key == "active") active = value.AsBoolean(active);
            else if (key == "position") object.SetLocalPosition(Read(value, object.LocalPosition()));
            else if (key == "rotation") object.SetLocalRotation(Read(value, object.LocalRotation()));
            else if (key == "scale")
                object.SetLocalScale(value.IsNumber() ? Vector3::One() * value.AsSingle()
                                                      : Read(value, object.LocalScale()));
            else if (key == "components")
                for (const Json& component : value.Elements()) ReadComponent(component, object, inherited);
            else if (key == "children")
                for (const Json& child : value.Elements()) ReadObject(child, &object);
            else if (key == "changes") Changes(value, object);
            else if (key != "template" && key != "extends") Problem(value, "unknown field '" + key + "'");
        }
        Lifecycle::SetPlain(object, std::move(tag), layer, active);
    }

    // The present value goes in as the start, so parts left out stay: {"y": 2} over (1, 0, 3)
    // gives (1, 2, 3). Where the JSON does not fit, the problem is reported and the present value
    // comes back.
    template <class T>
    T Read(const Json& json, T value) {
        ValueTypeOf<T>().Read(json, &value, *this);
        return value;
    }
    // Takes a number or a name. Layers go from 0 to 31, as each is one bit of the 32 in a
    // LayerMask; an unknown name comes out negative and fails the same test. The layer before is
    // kept then.
    int ReadLayer(const Json& json, int otherwise) {
        const int layer = json.IsInteger() ? int(json.AsInteger()) : Layers::Find(json.AsText());
        if (layer >= 0 && layer < 32) return layer;
        Problem(json, "there is no layer '" + json.AsText() + "'");
        return otherwise;
    }

    // Matches by the exact type, not by Is, so an entry for a base class does not change a
    // component of a derived one. With two Sways from the template, the first Sway entry changes
    // the first, the second entry the second, and a third adds a new one.
    void ReadComponent(const Json& json, SceneObject& object, std::vector<Component*>& inherited) {
        const Type* const type = Type::Find(json["type"].AsText());
        if (!type || !type->create || !type->Is(TypeOf<Component>()))
            return Problem(json, "there is no component type '" + json["type"].AsText() + "'");
        const auto known =
            std::find_if(inherited.begin(), inherited.end(), [=](const Component* c) { return &c->GetType() == type; });
        Component* const component = known != inherited.end() ? *known : Lifecycle::Add(object, *type);
        if (known != inherited.end()) inherited.erase(known);  // a second entry means the second one of that type
        if (json["remove"].AsBoolean()) Destroy(component);
        else AddWork(*component, json);
    }

    // Paths start below the given object. Each is looked up when its turn comes, so a change can
    // reach what an earlier change has added. A change is read like an object and may hold
    // "components", "children" and "changes" of its own.
    void Changes(const Json& json, SceneObject& object) {
        for (size_t i = 0; i < json.Size(); ++i) {
            const Ref<SceneObject> changed = object.Find(json.Keys()[i]);
            if (!changed) Problem(json[i], "there is no object '" + json.Keys()[i] + "' to change");
            else if (json[i]["remove"].AsBoolean()) Destroy(changed);
            else Apply(json[i], *changed);
        }
    }

    // The first root with the right name decides; if the rest of the path is not found below it,
    // further roots of that name are not tried. "Crown/Leaf" is cut at 5 into the root "Crown" and
    // the path "Leaf"; without a slash the root itself is meant.
    static SceneObject* FindFrom(std::span<SceneObject* const> roots, std::string_view path) {
        const size_t slash = path.find('/');
        for (SceneObject* const one : roots)
            if (one->Name() == path.substr(0, slash))
                return slash == path.npos ? one : one->Find(path.substr(slash + 1)).Get();
        return nullptr;
    }
    SceneObject* FindInside(std::string_view path) const {
        if (sceneRoots) return FindFrom(*sceneRoots, path);
        return path.empty() ? root : root->Find(path).Get();
    }
    // The first part is the scene, the second a root: "Game/Managers/Audio" looks in the scene
    // Game for the root Managers and below it for Audio. A scene's name alone gives null, as a
    // scene is no SceneObject.
    static SceneObject* FindInScenes(std::string_view path) {
        const size_t slash = path.find('/');
        const Scene* const scene = Scenes::Find(path.substr(0, slash));
        return scene && slash != path.npos ? FindFrom(scene->Roots(), path.substr(slash + 1)) : nullptr;
    }

    const JsonFile& file;
    std::vector<Work> works;
    std::string place;  // "Sway.speed: "
};

namespace {

// Goes from the top down, an object's own components before its children. It must wait until
// ReadAllFields has gone through the whole file, since a hook may look at the fields of other
// objects.
void TellFieldsRead(SceneObject& object) {
    for (Component* const component : object.Components()) Hooks::FieldsRead(*component);
    for (SceneObject* const child : object.Children()) TellFieldsRead(*child);
}

// Only queues the fields; the caller must still run ReadAllFields. The test with Is is what makes
// the static_cast below valid, and a type without create, such as an abstract one, is refused
// here.
DataAsset* MakeDataAsset(TemplateReader& reader, const Json& json, std::string_view name) {
    const Type* const type = Type::Find(json["type"].AsText());
    if (!type || !type->create || !type->Is(TypeOf<DataAsset>())) {
        reader.Problem(json, "there is no data asset type '" + json["type"].AsText() + "'");
        return nullptr;
    }
    auto* const made = static_cast<DataAsset*>(type->create());
    made->SetName(std::string(name));
    reader.AddWork(*made, json);
    return made;
}

}  // namespace

// The order of the tests decides. Configuration and settings go by address, whatever keys they
// hold. The keys of a template are tested before "type", so a file with "type" and "layer" at its
// top counts as a template, not as a data asset.
JsonFile::Kind JsonFile::GetKind() const {
    if (address.starts_with("config/") || address.starts_with("settings/")) return Kind::Other;
    if (json.Has("roots")) return Kind::Scene;
    for (const char* const key : {"components", "children", "template", "extends", "position", "tag", "layer"})
        if (json.Has(key)) return Kind::Template;
    return json["type"].IsText() ? Kind::DataAsset : Kind::Other;
}

SceneObject* BuildTemplate(const JsonFile& file, const std::function<void(Object*)>& announce) {
    TemplateReader reader(file);
    reader.root = reader.ReadObject(file.json, nullptr);
    if (!reader.root) return nullptr;
    // This also replaces a name that came with a copied template: a file "props/palm" that extends
    // "props/tree" has a root named "palm".
    if (!file.json.Has("name")) reader.root->SetName(std::string(LastPart(file.address)));
    announce(reader.root);
    reader.ReadAllFields();
    TellFieldsRead(*reader.root);
    return reader.root;
}

DataAsset* BuildDataAsset(const JsonFile& file, const std::function<void(Object*)>& announce) {
    TemplateReader reader(file);
    DataAsset* const made = MakeDataAsset(reader, file.json, LastPart(file.address));
    if (!made) return nullptr;
    announce(made);
    reader.ReadAllFields();
    TellLoaded(*made);
    return made;
}

// The first pass for a scene. The reader keeps a pointer into scene, so scene must not move or die
// before ReadFields is through. Roots and settings that could not be made are left out of the
// lists, and the rest is still read.
static void ReadObjects(TemplateReader& reader, const JsonFile& file, BuiltScene& scene) {
    reader.sceneRoots = &scene.roots;
    for (const Json& root : file.json["roots"].Elements())
        if (SceneObject* const made = reader.ReadObject(root, nullptr)) scene.roots.push_back(made);
    for (const Json& settings : file.json["settings"].Elements())
        if (DataAsset* const made = MakeDataAsset(reader, settings, settings["type"].AsText()))
            scene.settings.push_back(made);
    for (size_t i = 0; i < file.json.Size(); ++i)
        if (file.json.Keys()[i] != "roots" && file.json.Keys()[i] != "settings")
            reader.Problem(file.json[i], "unknown field '" + file.json.Keys()[i] + "'");
}
// The second pass; ReadObjects must have run with the same reader and scene.
static void ReadFields(TemplateReader& reader, BuiltScene& scene) {
    reader.ReadAllFields();
    for (SceneObject* const root : scene.roots) TellFieldsRead(*root);
    for (const Ref<DataAsset>& settings : scene.settings) TellLoaded(*settings);
}

BuiltScene BuildScene(const JsonFile& file) {
    TemplateReader reader(file);
    BuiltScene scene;
    ReadObjects(reader, file, scene);
    ReadFields(reader, scene);
    return scene;
}

// Builds the scenes only to have their problems logged, then takes them down again. The objects of
// all files are made and placed in their scenes before the first field is read; otherwise a "@"
// reference to a scene later in the list would find nothing.
void CheckScenes(std::span<const std::shared_ptr<const JsonFile>> files) {
    // Lives behind a unique_ptr because its reader points at built.roots: when the vector grows,
    // the pointers move but the Checked stays in place.
    struct Checked {
        explicit Checked(const JsonFile& file)
            : reader(file), scene(Scenes::Create(std::string(LastPart(file.address)))) {}
        TemplateReader reader;
        BuiltScene built;
        Scene& scene;
    };
    std::vector<std::unique_ptr<Checked>> all;
    for (const auto& file : files) {
        Checked& one = *all.emplace_back(std::make_unique<Checked>(*file));
        ReadObjects(one.reader, *file, one.built);
        for (SceneObject* const root : one.built.roots) {
            root->SetActive(false);  // nothing may wake
            Scenes::MoveTo(*root, one.scene);
        }
    }
    for (const auto& one : all) ReadFields(one->reader, one->built);
    for (const auto& one : all) {
        // The settings were not moved into the scene, so they are destroyed one by one.
        for (const Ref<DataAsset>& settings : one->built.settings) Destroy(settings);
        Scenes::Unload(&one->scene);
    }
}

namespace {

// Must find the same addresses that TemplateReader will ask for, so a new key that names an asset
// has to be added in both. Unknown types and fields are passed over in silence, since building
// reports them. An asset that is named twice is listed twice.
class NeedsReader {
public:
    std::vector<AssetNeed> needs;

    void Object(const Json& json) {
        if (const Json* const base = BaseOf(json)) needs.push_back({base->AsText(), &TypeOf<SceneObject>()});
        for (const Json& component : json["components"].Elements()) Record(component);
        for (const Json& child : json["children"].Elements()) Object(child);
        // A change has the shape of an object, so the same method serves; its path names no asset.
        for (const Json& change : json["changes"].Elements()) Object(change);
    }
    void Record(const Json& json) {
        if (const Type* const type = Type::Find(json["type"].AsText())) Fields(type->fields(), json);
    }

private:
    void Fields(const FieldTable& table, const Json& json) {
        if (!json.IsObject()) return;  // written in a short form of its own
        for (size_t i = 0; i < json.Size(); ++i)
            if (const Field* const field = table.Find(json.Keys()[i])) Value(*field->type, json[i]);
    }
    // Goes down through records and lists until it meets a reference. A list of references
    // ["props/coconut", "#Crown", ""] yields one need, "props/coconut"; the others name no asset.
    void Value(const ValueType& type, const Json& json) {
        if (const FieldTable* const record = type.Record()) {
            if (json.IsObject()) Fields(*record, json);  // some records have a short form
            return;
        }
        if (const ValueType* const element = type.ElementType()) {
            for (const Json& one : json.Elements()) Value(*element, one);
            return;
        }
        const std::string& text = json.AsText();
        if (type.GetKind() != ValueType::Kind::Reference || text.empty() || text[0] == '#' || text[0] == '@') return;
        const Type* const wanted = type.Wanted();
        // The same choice as in TemplateReader::FindObject; the two must agree, or the asset would
        // be asked for under different types.
        needs.push_back({text, !wanted || wanted->Is(TypeOf<Component>()) ? &TypeOf<SceneObject>() : wanted});
    }
};

}  // namespace

std::vector<AssetNeed> NeedsOf(const JsonFile& file) {
    NeedsReader reader;
    switch (file.GetKind()) {
        case JsonFile::Kind::Template: reader.Object(file.json); break;
        case JsonFile::Kind::DataAsset: reader.Record(file.json); break;
        case JsonFile::Kind::Scene:
            for (const Json& root : file.json["roots"].Elements()) reader.Object(root);
            for (const Json& settings : file.json["settings"].Elements()) reader.Record(settings);
            break;
        case JsonFile::Kind::Other: break;
    }
    // A member of a local is not moved by a plain return, so without std::move the list would be
    // copied.
    return std::move(reader.needs);
}

}  // namespace engine
