/*
 * Turns model and picture files into engine objects in two steps: a Read function makes plain data
 * from a path, and a Finish function casts that data back from void and builds the object. The two
 * that are registered together have to agree on the type, since the cast checks nothing. GlbReader
 * does the parsing for models, meshes and clips. A template reads nothing itself, but builds its
 * scene objects from the Model of the same address, whose meshes its renderers share. Sprites lean
 * on the texture of their address in the same way, and the Needs functions name such assets.
 */
#include "engine/picture/Model.h"

#include "engine/core/Static.h"
#include "engine/data/Assets.h"
#include "engine/picture/Renderer.h"
#include "engine/picture/Sprite.h"
#include "engine/picture/Window.h"

#include <cstring>
#include <filesystem>
#include <fstream>
#include <map>

namespace engine {
namespace {

// glTF is right-handed: x is mirrored, and with it turns, places at rest and the way round triangles.
Vector3 Mirrored(Vector3 v) { return {-v.x, v.y, v.z}; }
// A turn about x stays as it is when x is mirrored, while turns about y and z reverse, so just
// those two parts change sign.
Quaternion Mirrored(Quaternion q) { return {q.x, -q.y, -q.z, q.w}; }

std::string ReadBytes(const std::string& path) {  // empty where there is no such file
    std::error_code problem;
    const auto size = std::filesystem::file_size(path, problem);
    std::string bytes(problem ? 0 : size, '\0');
    bytes.resize(size_t(std::ifstream(path, std::ios::binary).read(bytes.data(), std::ssize(bytes)).gcount()));
    return bytes;
}

class GlbReader {
public:
    explicit GlbReader(const std::string& path) : bytes(ReadBytes(path)) {
        // The size comes first, since Word checks no range. The 20 bytes are the file's header of
        // 12 and the first chunk's header of 8, which starts with the length at 12.
        if (bytes.size() < 20 || Word(0) != 0x46546C67 || Word(4) != 2) throw std::runtime_error("is no glTF binary");
        const size_t length = Word(12);
        if (length > bytes.size() - 20) throw std::runtime_error("ends too early");
        json = Json::Parse(std::string_view(bytes).substr(20, length));
        // Skips the second chunk's header of 8 bytes. Without such a chunk data stays empty, and
        // Numbers then refuses accessors that want bytes from it. It points into bytes, which must
        // not change while the reader is in use.
        if (bytes.size() >= 20 + length + 8) data = std::string_view(bytes).substr(20 + length + 8);
    }

    ModelFile Read() {
        ModelFile file;
        ReadNodes(file);
        for (const Json& animation : json["animations"].Elements()) file.clips.push_back(ReadClip(animation));
        return file;
    }

private:
    uint32_t Word(size_t at) const {
        uint32_t word = 0;
        std::memcpy(&word, bytes.data() + at, 4);
        return word;
    }

    // Numbers of an accessor, as they are stored.
    template <class T>
    std::vector<T> Numbers(const Json& index, int parts) const {
        const Json& accessor = json["accessors"][size_t(index.AsInteger(-1))];
        const Json& view = json["bufferViews"][size_t(accessor["bufferView"].AsInteger(-1))];
        const int64_t offset = view["byteOffset"].AsInteger() + accessor["byteOffset"].AsInteger();
        const int64_t count = accessor["count"].AsInteger() * parts,
                      size = SizeOf(accessor["componentType"].AsInteger());
        // Only the width is compared, not the sign or kind: ReadPrimitive reads 4-byte indices as
        // int32_t this way and looks for negative ones afterwards.
        if (size != int64_t(sizeof(T))) throw std::runtime_error("has numbers of an unexpected size");
        // The values are taken as one packed run. Three corners of 3 floats at offset 100 are 9
        // values of 4 bytes, so data must have at least 136 bytes.
        if (count < 0 || offset < 0 || offset + count * size > int64_t(data.size()))
            throw std::runtime_error("points beyond its end");
        std::vector<T> numbers(static_cast<size_t>(count));
        std::memcpy(numbers.data(), data.data() + offset, numbers.size() * sizeof(T));
        return numbers;
    }
    static int64_t SizeOf(int64_t component) {
        return component == 5120 || component == 5121 ? 1 : component == 5122 || component == 5123 ? 2 : 4;
    }

    template <class T>
    std::vector<T> Records(const Json& index) const {  // plain records of floats, or of bytes
        using Part = std::conditional_t<std::is_same_v<T, Color32>, uint8_t, float>;
        // T must consist of nothing but its parts, without gaps, as the bytes are copied straight
        // in: 6 floats make 24 bytes and so 2 records of Vector3.
        const std::vector<Part> numbers = Numbers<Part>(index, int(sizeof(T) / sizeof(Part)));
        std::vector<T> records(numbers.size() * sizeof(Part) / sizeof(T));
        std::memcpy(static_cast<void*>(records.data()), numbers.data(), numbers.size() * sizeof(Part));
        return records;
    }

    // Builds the primitive on its own first, because its indices count from 0; Append then shifts
    // them behind the vertices that the part already has.
    void ReadPrimitive(const Json& primitive, ModelFile::Part& part) const {
        const Json& attributes = primitive["attributes"];
        MeshData mesh;
        mesh.vertices = Records<Vector3>(attributes["POSITION"]);
        mesh.normals = Records<Vector3>(attributes["NORMAL"]);
        for (Vector3& v : mesh.vertices) v = Mirrored(v);
        for (Vector3& n : mesh.normals) n = Mirrored(n);
        if (attributes.Has("COLOR_0")) mesh.colors = Records<Color32>(attributes["COLOR_0"]);
        if (attributes.Has("COLOR_1")) mesh.surfaces = Records<Color32>(attributes["COLOR_1"]);
        if (attributes.Has("TEXCOORD_0")) mesh.uvs = Records<Vector2>(attributes["TEXCOORD_0"]);
        const Json& indices = primitive["indices"];
        if (SizeOf(json["accessors"][size_t(indices.AsInteger(-1))]["componentType"].AsInteger()) == 4) {
            mesh.indices = Numbers<int32_t>(indices, 1);
        } else {
            const std::vector<uint16_t> narrow = Numbers<uint16_t>(indices, 1);
            mesh.indices.assign(narrow.begin(), narrow.end());
        }
        // Checked before anything uses them: RecalculateNormals, for one, looks up vertices by
        // these numbers without a check.
        for (const int32_t i : mesh.indices)
            if (i < 0 || size_t(i) >= mesh.vertices.size())
                throw std::runtime_error("has a triangle with a corner that doesn't exist");
        // Mirroring x turned the triangles inside out; swapping two corners puts their fronts
        // outside again.
        for (size_t i = 0; i + 2 < mesh.indices.size(); i += 3) std::swap(mesh.indices[i + 1], mesh.indices[i + 2]);
        if (attributes.Has("JOINTS_0")) {
            if (!part.skin) part.skin.emplace();
            const std::vector<uint8_t> bones = Numbers<uint8_t>(attributes["JOINTS_0"], 4),
                                       weights = Numbers<uint8_t>(attributes["WEIGHTS_0"], 4);
            for (size_t i = 0; i + 3 < bones.size(); i += 4) {
                BoneWeights& one = part.skin->weights.emplace_back();
                std::memcpy(one.bones, &bones[i], 4);
                std::memcpy(one.weights, &weights[i], 4);
            }
        }
        // Has to come before Append, which adds its indices to the last submesh. After a first
        // primitive with 6 indices the second starts as {6, 0} and grows from there.
        part.data.submeshes.push_back({int(part.data.indices.size()), 0});
        part.data.Append(mesh, {});
        const Json& material = json["materials"][size_t(primitive["material"].AsInteger(-1))];
        // One name for each submesh, in the same order; FinishTemplate makes the renderer's
        // materials from this list.
        part.shaders.push_back(material["name"].AsText("toy"));
    }

    // Runs after the part's primitives, which supply the weights. The order of the joints is the
    // numbering that the weights use, so names and binds are added in step.
    void ReadSkin(const Json& skin, ModelFile::Part& part) const {
        if (!part.skin) throw std::runtime_error("has a skin without weights");
        const std::vector<float> binds = Numbers<float>(skin["inverseBindMatrices"], 16);
        for (size_t i = 0; i < skin["joints"].Size(); ++i) {
            part.skin->boneNames.push_back(json["nodes"][size_t(skin["joints"][i].AsInteger(-1))]["name"].AsText());
            Matrix4& bind = part.skin->binds.emplace_back();
            if (binds.size() < (i + 1) * 16) throw std::runtime_error("has a skin without places at rest");
            std::memcpy(bind.m, &binds[i * 16], sizeof bind.m);
            // Mirrors x on both sides of the matrix: the first row and the first column change
            // sign, but the entry at 0, which lies in both, would do so twice and stays.
            for (const int k : {1, 2, 3, 4, 8, 12}) bind.m[k] = -bind.m[k];
        }
        for (const BoneWeights& one : part.skin->weights)
            for (const uint8_t bone : one.bones)
                if (bone >= part.skin->boneNames.size()) throw std::runtime_error("follows a bone that doesn't exist");
    }

    // Walks the tree depth first with a stack of its own, so that a parent is stored before its
    // children and FinishTemplate and FinishMesh can look it up by index.
    void ReadNodes(ModelFile& file) const {
        const std::vector<Json>& all = json["nodes"].Elements();
        std::vector<std::pair<int64_t, int>> open;  // number in the file, parent here
        for (const Json& root : json["scenes"][0]["nodes"].Elements()) open.emplace_back(root.AsInteger(-1), -1);
        // The last entry is taken first, so reversing keeps the roots in the file's order;
        // children are pushed backwards for the same reason.
        std::reverse(open.begin(), open.end());
        while (!open.empty()) {
            const auto [number, parent] = open.back();
            open.pop_back();
            // The count stops a tree that loops: with 3 nodes in the file, the turn that finds 4
            // already made throws.
            if (number < 0 || size_t(number) >= all.size() || file.nodes.size() > all.size())
                throw std::runtime_error("has a broken tree");
            const Json& from = all[size_t(number)];
            ModelFile::Node& node = file.nodes.emplace_back();
            node.name = from["name"].AsText();
            node.parent = parent;
            const auto part = [&](std::string_view key, size_t i, float otherwise) {
                return from[key][i].AsSingle(otherwise);
            };
            node.position =
                Mirrored(Vector3(part("translation", 0, 0), part("translation", 1, 0), part("translation", 2, 0)));
            node.rotation = Mirrored(Quaternion(part("rotation", 0, 0), part("rotation", 1, 0), part("rotation", 2, 0),
                                                part("rotation", 3, 1)));
            node.scale = {part("scale", 0, 1), part("scale", 1, 1), part("scale", 2, 1)};
            if (from.Has("mesh")) {
                node.part = int(file.parts.size());
                ModelFile::Part& made = file.parts.emplace_back();
                const Json& mesh = json["meshes"][size_t(from["mesh"].AsInteger(-1))];
                made.name = mesh["name"].AsText();
                for (const Json& primitive : mesh["primitives"].Elements()) ReadPrimitive(primitive, made);
                made.data.ShrinkToFit();
                if (from.Has("skin")) ReadSkin(json["skins"][size_t(from["skin"].AsInteger(-1))], made);
            }
            const int self = int(file.nodes.size()) - 1;
            const std::vector<Json>& children = from["children"].Elements();
            for (size_t i = children.size(); i-- > 0;) open.emplace_back(children[i].AsInteger(-1), self);
        }
    }

    ModelFile::Clip ReadClip(const Json& animation) const {
        ModelFile::Clip clip;
        clip.name = animation["name"].AsText();
        for (const Json& channel : animation["channels"].Elements()) {
            const Json& sampler = animation["samplers"][size_t(channel["sampler"].AsInteger(-1))];
            const std::string& path = channel["target"]["path"].AsText();
            AnimationClip::Track track;
            track.object = json["nodes"][size_t(channel["target"]["node"].AsInteger(-1))]["name"].AsText();
            track.times = Numbers<float>(sampler["input"], 1);
            if (path == "rotation") {
                track.kind = AnimationClip::Track::Kind::Rotation;
                track.values = Records<Vector4>(sampler["output"]);
                for (Vector4& v : track.values) v.y = -v.y, v.z = -v.z;
            } else {
                // Whatever is neither rotation nor scale counts as position. Scale isn't mirrored,
                // as a stretch along x is the same in either direction.
                track.kind = path == "scale" ? AnimationClip::Track::Kind::Scale : AnimationClip::Track::Kind::Position;
                for (const Vector3& v : Records<Vector3>(sampler["output"]))
                    track.values.push_back(Vector4(path == "scale" ? v : Mirrored(v)));
            }
            // FinishClips takes times.back(), which needs at least one key. Surplus values are let
            // through.
            if (track.times.empty() || track.values.size() < track.times.size())
                throw std::runtime_error("has a clip with missing keys");
            clip.tracks.push_back(std::move(track));
        }
        return clip;
    }

    std::string bytes;
    std::string_view data;
    Json json;
};

// The meshes behind a model's template. They live as long as it does.
class Model : public Object {
    OBJECT_TYPE(Model, Object)
public:
    // FinishModel moves triangles and skins out of the parts, but nodes and shaders stay for
    // FinishTemplate.
    ModelFile file;
    std::vector<std::unique_ptr<Mesh>> meshes;
};
FIELDS(Model)

std::shared_ptr<ModelFile> ReadModel(const std::string& path) {
    return std::make_shared<ModelFile>(ModelFile::Read(path));
}

Mesh* MakeMesh(ModelFile::Part& part) {  // and leaves the part without its triangles
    Mesh& mesh = Mesh::Create(part.name, std::move(part.data));
    if (part.skin) mesh.SetSkin(std::move(*part.skin));
    return &mesh;
}

// Clouds keep their puffs' own normals beside the bent ones (content/shaders/cloud).
void PrepareCloud(MeshData& data) {
    MeshData puffs;
    puffs.vertices = data.vertices;
    puffs.indices = data.indices;
    puffs.RecalculateNormals();
    data.surfaces.clear();
    // Fits -1 to 1 into a byte: a part of -1 becomes 0, 0 becomes 128 and 1 becomes 255.
    for (const Vector3 n : puffs.normals)
        data.surfaces.push_back(Color(n.x * 0.5f + 0.5f, n.y * 0.5f + 0.5f, n.z * 0.5f + 0.5f));
}

Object* FinishModel(std::shared_ptr<void> data, std::string_view) {
    auto* const model = new Model;
    model->file = std::move(*std::static_pointer_cast<ModelFile>(data));
    // Comes before the next loop, since MakeMesh moves the triangles away.
    for (ModelFile::Part& part : model->file.parts)
        if (part.shaders.size() == 1 && part.shaders[0] == "cloud") PrepareCloud(part.data);
    for (ModelFile::Part& part : model->file.parts) model->meshes.emplace_back(MakeMesh(part));
    return model;
}

// "palm_far" is what stays of "palm" from afar, and "palm_distant" where it is tiny.
void SetFarMeshes(Mesh& mesh, std::string_view address, const std::vector<std::string>& shaders) {
    const auto find = [&](const char* ending) -> Ref<Mesh> {
        const std::string name = std::string(address) + ending;
        const Ref<Model> model = Assets::Exists(name) ? Assets::Get<Model>(name) : nullptr;
        // The renderer's materials follow the near model's shaders, so a far mesh is taken only
        // with the same shaders in the same order.
        return model && model->meshes.size() == 1 && model->file.parts[0].shaders == shaders ? model->meshes[0].get()
                                                                                             : nullptr;
    };
    const Ref<Mesh> far = find("_far"), distant = find("_distant");
    if (!far) return;
    // Where a triangle would cover about a pixel; scenery earlier, since it is wide and nobody looks closely, and soft
    // clouds much earlier.
    const float triangles = float(mesh.Data().indices.size() / 3);
    const float most = shaders[0] == "cloud" ? 9000 : triangles > 3000 ? 45000 : 90000;
    // The share grows with the root of the count: 900 triangles give Sqrt(900 / 90000) = 0.1, and
    // 4500 give Sqrt(4500 / 45000), about 0.32. A cloud gets there with 900, through its 9000.
    const float farBelow = Sqrt(triangles / most);
    mesh.SetFar(far, farBelow);
    // Except for clouds this lies below the first limit, so that the far mesh keeps a range of its
    // own: 0.1 leads to 0.045, while 0.32 would give 0.14 and is held at 0.08.
    if (distant) far->SetFar(distant, shaders[0] == "cloud" ? 0.05f : Min(0.08f, farBelow * 0.45f));
}

Object* FinishTemplate(std::shared_ptr<void>, std::string_view address) {
    const Ref<Model> model = Assets::Get<Model>(address);
    if (!model) return nullptr;
    std::vector<SceneObject*> made;
    for (const ModelFile::Node& node : model->file.nodes) {
        // The list of made objects has the same indices as the nodes, and parents come first, so
        // the parent is there already. Nodes without one become templates.
        SceneObject& object = node.parent < 0 ? SceneObject::CreateTemplate(node.name)
                                              : SceneObject::Create(node.name, made[size_t(node.parent)]);
        made.push_back(&object);
        object.SetLocalPlace(node.position, node.rotation);
        object.SetLocalScale(node.scale);
    }
    for (size_t i = 0; i < made.size(); ++i) {
        const int number = model->file.nodes[i].part;
        if (number < 0) continue;
        const std::vector<std::string>& shaders = model->file.parts[size_t(number)].shaders;
        const auto add = [&]<class T>(T& renderer) {
            renderer.mesh = model->meshes[size_t(number)].get();
            for (const std::string& shader : shaders) renderer.materials.emplace_back(&SharedMaterial(shader));
            if (model->meshes.size() == 1) SetFarMeshes(*renderer.mesh, address, shaders);
        };
        if (model->meshes[size_t(number)]->GetSkin()) add(made[i]->AddComponent<SkinnedMeshRenderer>());
        else add(made[i]->AddComponent<MeshRenderer>());
    }
    return made.empty() ? nullptr : made[0];
}

// Takes off the ending, then folder after folder until the rest is a known address:
// "content/models/palm.glb" becomes "content/models/palm", then "models/palm". With no slash left,
// Min picks size - 1 and the erase empties the string, which ends the loop.
std::string AddressOf(const std::string& path) {  // of a file below the content folder
    std::string address = path.substr(0, path.rfind('.'));
    while (!address.empty() && !Assets::Exists(address))
        address.erase(0, Min(address.find('/'), address.size() - 1) + 1);
    return address;
}

// Gets what the SceneObject loader's own Read function made, a string and not a ModelFile. The
// list covers the models that FinishTemplate and SetFarMeshes ask for.
std::vector<AssetNeed> NeedsOfTemplate(const void* path) {
    const std::string address = AddressOf(*static_cast<const std::string*>(path));
    std::vector<AssetNeed> needs;
    for (const char* const ending : {"", "_far", "_distant"})
        if (Assets::Exists(address + ending)) needs.push_back({address + ending, &TypeOf<Model>()});
    return needs;
}

// Lays the parts out as the nodes place them. The joined data never gets a submesh, so the result
// counts as a single one with the whole index list; shaders and skins are left behind.
Object* FinishMesh(std::shared_ptr<void> data, std::string_view address) {
    const ModelFile& file = *std::static_pointer_cast<ModelFile>(data);
    std::vector<Matrix4> places;
    MeshData all;
    for (const ModelFile::Node& node : file.nodes) {
        const Matrix4 own = Matrix4::Transform(node.position, node.rotation, node.scale);
        // The parent stands on the left: a point goes through the node's own place first, then the
        // parent's.
        places.push_back(node.parent < 0 ? own : places[size_t(node.parent)] * own);
        if (node.part >= 0) all.Append(file.parts[size_t(node.part)].data, places.back());
    }
    return &Mesh::Create(std::string(address), std::move(all));
}

Object* FinishClips(std::shared_ptr<void> data, std::string_view address) {
    auto* const set = new ClipSet;
    set->SetName(std::string(address));
    for (ModelFile::Clip& from : std::static_pointer_cast<ModelFile>(data)->clips) {
        AnimationClip& clip = *set->clips.emplace_back(std::make_unique<AnimationClip>());
        clip.SetName(from.name);
        clip.tracks = std::move(from.tracks);
        // Times are taken as ascending. Tracks that end at 1.0 and 1.5 give a length of 1.5.
        for (const AnimationClip::Track& track : clip.tracks) clip.length = Max(clip.length, track.times.back());
    }
    return set;
}

// Looks anywhere in the text, so that a path in ReadPicture and an address in FinishTexture get
// the same answer.
bool IsColorPicture(std::string_view addressOrPath) {
    return addressOrPath.find("textures/data/") == addressOrPath.npos;
}

// A run without a window hardly ever needs the pixels.
std::shared_ptr<PictureFile> ReadPicture(const std::string& path) {
    const PictureFile::Wish levels = IsColorPicture(path) ? PictureFile::ColorLevels : PictureFile::DataLevels;
    return std::make_shared<PictureFile>(
        PictureFile::Read(ReadBytes(path), Window::IsOpen() ? levels : PictureFile::Packed));
}
void CheckPictures() {
    for (const std::string& address : Assets::AddressesBelow(""))
        if (Assets::PathOf(address).ends_with(".png")) Assets::Get<Texture>(address)->Pixels();
}

Object* FinishTexture(std::shared_ptr<void> data, std::string_view address) {
    TextureSettings settings;
    settings.mipmaps = true;
    settings.isColor = IsColorPicture(address);
    if (address.starts_with("textures/"))
        settings.wrap = TextureWrap::Repeat;  // for surfaces in the world; the rest is for the interface
    return &Texture::Create(std::string(address), std::move(*std::static_pointer_cast<PictureFile>(data)), settings);
}

// A picture with a file of the same name beside it, {"type": "Sprite", "border": [...]}, takes the rest from there.
struct SpriteFile {
    // The second string is empty where no such file lies beside the picture; FinishSprite then
    // imports nothing.
    std::string path, more;
};
std::shared_ptr<SpriteFile> ReadSprite(const std::string& path) {
    return std::make_shared<SpriteFile>(
        SpriteFile{path, ReadBytes(std::filesystem::path(path).replace_extension(".json"))});
}
std::vector<AssetNeed> NeedsOfSprite(const void* file) {
    return {{AddressOf(static_cast<const SpriteFile*>(file)->path), &TypeOf<Texture>()}};
}
Object* FinishSprite(std::shared_ptr<void> data, std::string_view address) {
    auto* const sprite = new Sprite;
    sprite->SetName(std::string(address));
    sprite->texture = Assets::Get<Texture>(address);
    const std::string& more = static_cast<const SpriteFile*>(data.get())->more;
    if (!more.empty()) sprite->ImportFromJson(more);
    return sprite;
}

}  // namespace

ModelFile ModelFile::Read(const std::string& path) { return GlbReader(path).Read(); }

namespace {
struct SharedMaterials {
    SharedMaterials() = default;
    SharedMaterials(const SharedMaterials&) = delete;
    std::map<std::string, std::unique_ptr<Material>, std::less<>> byShader;
};
Static<SharedMaterials> sharedMaterials;
}  // namespace

// The same shader gives the same material again, so a change to it reaches whatever else is drawn
// with it.
Material& SharedMaterial(std::string_view shader) {
    auto& materials = sharedMaterials->byShader;
    const auto found = materials.find(shader);
    if (found != materials.end()) return *found->second;
    return *materials.emplace(shader, &Material::Create(std::string(shader))).first->second;
}

void RegisterPictureLoaders() {
    static bool done = false;
    // Sets the flag and reads its old value in one step, so a later call returns without
    // registering anything twice.
    if (std::exchange(done, true)) return;
    Assets::Register(TypeOf<Model>(), {{".glb"}, ReadModel, FinishModel});
    Assets::Register(TypeOf<SceneObject>(),
                     {{".glb"},
                      [](const std::string& path) { return std::make_shared<std::string>(path); },
                      FinishTemplate,
                      NeedsOfTemplate});
    Assets::Register(TypeOf<Mesh>(), {{".glb"}, ReadModel, FinishMesh});
    Assets::Register(TypeOf<ClipSet>(), {{".glb"}, ReadModel, FinishClips});
    Assets::Register(TypeOf<Texture>(), {{".png"}, ReadPicture, FinishTexture});
    Assets::AddCheck(CheckPictures);
    Assets::Register(TypeOf<Sprite>(), {{".png"}, ReadSprite, FinishSprite, NeedsOfSprite});
}

}  // namespace engine
