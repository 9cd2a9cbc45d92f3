#include "engine/picture/Renderer.h"

#include "engine/core/Static.h"
#include "engine/picture/Camera.h"
#include "engine/picture/DrawList.h"
#include "engine/picture/RoundMesh.h"
#include "engine/scene/Ownership.h"

#include <algorithm>
#include <cstring>

namespace engine {

FIELDS(Renderer, materials, sortingOrder, detail, forceOff)
FIELDS(MeshRenderer, mesh)
FIELDS(SkinnedMeshRenderer, mesh, root)

namespace {
Static<std::vector<Renderer*>> activeRenderers, watchedRenderers;
}

const std::vector<Renderer*>& Renderer::Active() { return *activeRenderers; }
const std::vector<Renderer*>& Renderer::Watched() { return *watchedRenderers; }

Renderer::~Renderer() {
    for (const Ref<Material>& material : own) Destroy(material);
}

void Renderer::OnEnable() {
    for (size_t i = 0; i < materials.size(); ++i)  // a copy's, before they go with the original
        if (materials[i] && materials[i]->isOwn) OwnMaterial(int(i));
    place = int(activeRenderers->size());
    activeRenderers->push_back(this);
    if (isWatched) watchedRenderers->push_back(this);
}
void Renderer::OnDisable() {
    (*activeRenderers)[size_t(place)] = activeRenderers->back();
    (*activeRenderers)[size_t(place)]->place = place;
    activeRenderers->pop_back();
    place = -1;
    if (isWatched) std::erase(*watchedRenderers, this);
    seenIn = 0;
    wasVisible = false;
}

void Renderer::Watch() {
    if (!std::exchange(isWatched, true) && place >= 0) watchedRenderers->push_back(this);
}

bool Renderer::BeginWatching() {
    Watch();
    const auto sees = [&](const auto& camera) {
        return camera->cullingMask.Has(Owner().Layer()) && camera->CouldSee(WorldBounds());
    };
    if (!forceOff && IsActiveAndEnabled() && std::ranges::any_of(Camera::Enabled(), sees)) seenIn = picture;
    return WasSeen();
}

Ref<Material> Renderer::GetMaterial(int index) const {
    return index >= 0 && index < int(materials.size()) ? materials[size_t(index)] : nullptr;
}
void Renderer::SetMaterial(Ref<Material> material, int index) {
    if (index < 0) return;
    if (index >= int(materials.size())) materials.resize(size_t(index) + 1);
    materials[size_t(index)] = material;
}
bool Renderer::Owns(const Material& material) const {
    return std::any_of(own.begin(), own.end(), [&](const Ref<Material>& mine) { return mine.Get() == &material; });
}
Material& Renderer::OwnMaterial(int index) {
    const Ref<Material> now = GetMaterial(index);
    if (now && Owns(*now)) return *now;
    Material& mine = now ? Copy(*now) : Material::Create("toy");
    mine.isOwn = true;
    own.push_back(&mine);
    SetMaterial(&mine, index);
    return mine;
}

PropertyBlock& Renderer::SubmeshProperties(int submesh) {
    if (submesh >= int(submeshProperties.size())) submeshProperties.resize(size_t(Max(submesh, 0)) + 1);
    return submeshProperties[size_t(Max(submesh, 0))];
}
const PropertyBlock* Renderer::BlockOf(int submesh) const {
    const bool has =
        submesh >= 0 && submesh < int(submeshProperties.size()) && !submeshProperties[size_t(submesh)].IsEmpty();
    return has ? &submeshProperties[size_t(submesh)] : nullptr;
}
bool Renderer::HasSubmeshProperties(int submesh) const { return BlockOf(submesh) != nullptr; }

const Bounds& Renderer::BoundsOf(const Mesh& mesh) const {
    const Matrix4& now = Owner().World();
    const Bounds& local = mesh.LocalBounds();
    if (std::memcmp(&now, &boundsPlace, sizeof now) != 0 || local != boundsLocal) {
        boundsPlace = now;
        boundsLocal = local;
        boundsWorld = local.Transformed(now);
    }
    return boundsWorld;
}

const Mesh* Renderer::ByDistance(const Mesh& mesh, const DrawList& list, const Camera& camera) const {
    const Bounds bounds = WorldBounds();
    const float metres = Distance(bounds.center, camera.Owner().Position());
    const float height =
        camera.orthographic ? camera.orthographicSize : metres * Tan(camera.fieldOfView * 0.5f * DegreesToRadians);
    const float share = bounds.extents.Length() / Max(height, 0.001f);
    constexpr float UsualLines = 960, Sharpest = 2;  // phones have up to 3000 lines
    constexpr float Least = 0.6f;                    // with less, houses and trees fall apart
    const float lines = camera.PixelRect().height;
    const float seen = share * detail * Quality::Detail(), left = list.Budget().DetailAt(metres);
    const float least = Least * list.Budget().DetailAt(metres / 20);  // where it must, the furthest lose more
    const float forShape = Max(left * Clamp(lines / UsualLines, 1, Sharpest), least);
    const float forCorners = left * lines * list.Budget().DetailAt(metres * 25);  // round outlines are the first to go
    const Mesh& drawn = RoundWhereLarge(mesh.At(seen * forShape), seen * forCorners);
    // Two of a thousand lines; or where a pixel would have a dozen triangles.
    const float dot = Max(0.004f, Sqrt(float(drawn.Data().indices.size() / 3)) / 3000);
    return share < dot ? nullptr : &drawn;
}

MeshRenderer& MeshRenderer::Add(SceneObject& object, Mesh& mesh, Material& material) {
    MeshRenderer& renderer = object.AddComponent<MeshRenderer>();
    renderer.mesh = &mesh;
    renderer.materials = {&material};
    return renderer;
}

Bounds MeshRenderer::WorldBounds() const { return mesh ? BoundsOf(*mesh) : Bounds{Owner().Position(), {}}; }

void MeshRenderer::Draw(DrawList& list, const Camera& camera) {
    if (!mesh || isInStaticBatch) return;
    const Mesh* const drawn = ByDistance(*mesh, list, camera);
    if (!drawn) return;
    // One material for each submesh; further ones draw the last submesh again, over itself.
    const int count = int(materials.size()), last = drawn->SubmeshCount() - 1;
    for (int i = 0; i < count; ++i)
        if (const Material* const material = materials[size_t(i)].Get())
            list.Add({.mesh = drawn,
                      .submesh = Min(i, last),
                      .material = material,
                      .own = BlockOf(i),
                      .renderer = &properties,
                      .order = sortingOrder},
                     {&Owner().World(), 1});
    if (count != 1 || last != 1 || !materials[0]) return;
    if (!ShaderProgram::Get(materials[0]->Shader(), false).Source().edges.empty())
        list.Add({.mesh = drawn,
                  .submesh = 1,
                  .material = materials[0].Get(),
                  .own = BlockOf(0),
                  .renderer = &properties,
                  .order = sortingOrder,
                  .isEdge = true},
                 {&Owner().World(), 1});
}

const std::vector<Ref<SceneObject>>& SkinnedMeshRenderer::BonesOf(const Mesh& mesh) const {
    Skeleton& skeleton = skeletons[&mesh != this->mesh.Get()];
    std::vector<Ref<SceneObject>>& bones = skeleton.bones;
    if (skeleton.of.Get() == &mesh &&
        std::all_of(bones.begin(), bones.end(), [](const Ref<SceneObject>& bone) { return bool(bone); }))
        return bones;
    skeleton.of = &mesh;
    bones.clear();
    if (!mesh.GetSkin()) return bones;
    const Ref<SceneObject> top = root ? root : Owner().Parent() ? Owner().Parent() : Ref<SceneObject>(&Owner());
    for (const std::string& name : mesh.GetSkin()->boneNames) {
        const Ref<SceneObject> bone = top->FindBelow(name);
        bones.push_back(bone ? bone : top);
    }
    return bones;
}

Ref<SceneObject> SkinnedMeshRenderer::Bone(std::string_view name) const {
    if (mesh)
        for (const Ref<SceneObject>& bone : BonesOf(*mesh))
            if (bone && bone->Name() == name) return bone;
    return nullptr;
}

// The box at rest round the first bone, with room for stretched limbs.
Bounds SkinnedMeshRenderer::WorldBounds() const {
    if (!mesh) return {Owner().Position(), {}};
    Bounds bounds = BoundsOf(*mesh);
    const std::vector<Ref<SceneObject>>& bones = BonesOf(*mesh);
    if (!bones.empty() && bones[0]) bounds.Encapsulate(bones[0]->Position());
    bounds.extents = bounds.extents * 1.3f;
    return bounds;
}

void SkinnedMeshRenderer::Draw(DrawList& list, const Camera& camera) {
    if (!mesh) return;
    const Mesh* const drawn = ByDistance(*mesh, list, camera);
    if (!drawn) return;
    const std::vector<Ref<SceneObject>>& bones = BonesOf(*drawn);
    if (bones.empty()) return;
    places.clear();
    for (size_t i = 0; i < bones.size(); ++i) places.push_back(bones[i]->World() * drawn->GetSkin()->binds[i]);
    const int count = int(materials.size()), last = drawn->SubmeshCount() - 1;
    for (int i = 0; i < count; ++i)
        if (const Material* const material = materials[size_t(i)].Get())
            list.AddSkinned({.mesh = drawn,
                             .submesh = Min(i, last),
                             .material = material,
                             .own = BlockOf(i),
                             .renderer = &properties,
                             .order = sortingOrder},
                            places);
}

namespace {

// What can be joined: the same material, and the same values for it.
struct Group {
    Ref<Material> material;
    int layer;
    MeshData data;
};

}  // namespace

void StaticBatch::Combine(std::span<const Ref<SceneObject>> objects, SceneObject& root) {
    std::vector<Group> groups;
    const Matrix4 toRoot = root.World().AffineInverse();
    for (const Ref<SceneObject>& object : objects) {
        const Ref<MeshRenderer> renderer = object ? object->GetComponent<MeshRenderer>() : nullptr;
        if (!renderer || !renderer->mesh || renderer->isInStaticBatch || renderer->HasProperties()) continue;
        const int count = Min(int(renderer->materials.size()), renderer->mesh->SubmeshCount());
        if (count < renderer->mesh->SubmeshCount()) continue;
        for (int i = 0; i < count; ++i) {
            const Ref<Material> material = renderer->materials[size_t(i)];
            if (!material) continue;
            auto group = std::find_if(groups.begin(), groups.end(), [&](const Group& g) {
                return g.material == material && g.layer == object->Layer();
            });
            if (group == groups.end()) group = groups.insert(groups.end(), {material, object->Layer(), {}});
            MeshData part = renderer->mesh->Data();
            const Submesh submesh = renderer->mesh->GetSubmesh(i);
            part.indices.assign(part.indices.begin() + submesh.firstIndex,
                                part.indices.begin() + submesh.firstIndex + submesh.indexCount);
            part.submeshes.clear();
            group->data.Append(part, toRoot * object->World());
        }
        renderer->isInStaticBatch = true;
    }
    for (Group& group : groups) {
        SceneObject& joined = SceneObject::Create("StaticBatch " + group.material->Name(), &root);
        joined.SetLayer(group.layer);
        joined.SetLocalPlace({}, {});
        MeshRenderer::Add(joined, OwnedBy(joined, Mesh::Create(joined.Name(), std::move(group.data))), *group.material);
    }
}

}  // namespace engine
