/*
 * Keeps triangle data in step with what is derived from it. Edit marks the bounds and the device's
 * copy as old and calls ForgetRound before it hands out the arrays; LocalBounds and OnDevice bring
 * their part up to date when asked. MeshData's own methods change the arrays and mark nothing, so
 * on a live mesh they have to be called through Edit.
 */
#include "engine/picture/Mesh.h"

#include "engine/picture/RoundMesh.h"
#include "engine/picture/Uploads.h"

namespace engine {

FIELDS(Mesh)

void MeshData::Clear() {
    vertices.clear();
    normals.clear();
    uvs.clear();
    colors.clear();
    surfaces.clear();
    indices.clear();
    submeshes.clear();
}

void MeshData::ShrinkToFit() {
    [](auto&... arrays) { (arrays.shrink_to_fit(), ...); }(vertices, normals, uvs, colors, surfaces, indices);
}

void MeshData::Append(const MeshData& other, const Matrix4& place) {
    const size_t before = vertices.size(), after = before + other.vertices.size();
    const auto join = [&](auto& own, const auto& added, auto filling) {  // where only one of them has the array
        if (own.empty() && added.empty()) return;
        // With 4 own vertices without uvs and 3 added ones that have them, this makes 4 fillers,
        // and the insert copies 3. The other way round, the last resize makes the fillers.
        own.resize(before, filling);
        own.insert(own.end(), added.begin(), added.end());
        own.resize(after, filling);
    };
    join(uvs, other.uvs, Vector2());
    join(colors, other.colors, Color32());
    join(surfaces, other.surfaces, Vinyl);
    vertices.reserve(after);
    for (const Vector3& vertex : other.vertices) vertices.push_back(place.Point(vertex));
    // Normals turn with the inverse's transpose, so that stretching keeps them upright.
    const Matrix4 inverse = place.AffineInverse();
    if (!normals.empty() || !other.normals.empty()) normals.resize(before);
    for (const Vector3& n : other.normals)
        normals.push_back(
            Vector3(Dot(inverse.Column(0), n), Dot(inverse.Column(1), n), Dot(inverse.Column(2), n)).Normalized());
    if (!normals.empty()) normals.resize(after);

    // A negative determinant means that the place mirrors. Swapping two corners then keeps Cross(b
    // - a, c - a) pointing out of the front.
    const bool isMirrored = Dot(Cross(place.Column(0), place.Column(1)), place.Column(2)) < 0;
    const int first = int(indices.size());
    for (size_t i = 0; i + 2 < other.indices.size(); i += 3) {
        indices.push_back(other.indices[i] + int(before));
        indices.push_back(other.indices[i + (isMirrored ? 2 : 1)] + int(before));
        indices.push_back(other.indices[i + (isMirrored ? 1 : 2)] + int(before));
    }
    // Without submeshes nothing has to grow, since GetSubmesh(0) then spans the whole index list.
    if (!submeshes.empty()) submeshes.back().indexCount += int(indices.size()) - first;
}

void MeshData::RecalculateNormals() {
    normals.assign(vertices.size(), {});
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        const size_t a = size_t(indices[i]), b = size_t(indices[i + 1]), c = size_t(indices[i + 2]);
        const Vector3 normal =
            Cross(vertices[b] - vertices[a], vertices[c] - vertices[a]);  // longer for larger triangles
        normals[a] += normal;
        normals[b] += normal;
        normals[c] += normal;
    }
    for (Vector3& normal : normals) normal = normal.Normalized();
}

Mesh::Mesh() : uploaded(std::make_unique<Uploaded>()) {}  // now: it comes into view in the middle of a race
Mesh::~Mesh() { ForgetRound(*this); }

Mesh& Mesh::Create(std::string name, MeshData data) {
    auto* const mesh = new Mesh;
    mesh->SetName(std::move(name));
    mesh->data = std::move(data);
    return *mesh;
}

MeshData& Mesh::Edit() {
    // Marked before the caller writes: once LocalBounds has run again, writes through a reference
    // kept from earlier go unnoticed.
    boundsAreOld = true;
    uploaded->isOld = true;
    ForgetRound(*this);
    return data;
}

Submesh Mesh::GetSubmesh(int index) const {
    if (data.submeshes.empty()) return index == 0 ? Submesh{0, int(data.indices.size())} : Submesh{};
    return index >= 0 && index < int(data.submeshes.size()) ? data.submeshes[size_t(index)] : Submesh{};
}

const Bounds& Mesh::LocalBounds() const {
    if (boundsAreOld) {
        boundsAreOld = false;
        // An empty mesh gets a box of no size at the origin.
        Vector3 low = data.vertices.empty() ? Vector3() : data.vertices[0], high = low;
        for (const Vector3& vertex : data.vertices) low = Min(low, vertex), high = Max(high, vertex);
        bounds = Bounds::FromMinMax(low, high);
    }
    return bounds;
}

void Mesh::SetSkin(Skin value) {
    skin = std::make_unique<Skin>(std::move(value));
    uploaded->isOld = true;
}

// Goes down the chain while the share is below the next limit: with limits of 0.1 and 0.045, a
// share of 0.06 stops at the first far mesh and 0.04 reaches the second.
const Mesh& Mesh::At(float share) const { return far && share < farBelow ? far->At(share) : *this; }

Mesh::Uploaded& Mesh::OnDevice() const {
    uploaded->Refresh(*this);
    return *uploaded;
}

// Triangles and skin are copied, but the far mesh isn't taken over.
Mesh& Copy(const Mesh& original) {
    Mesh& copy = Mesh::Create(original.Name() + "(Clone)", original.Data());
    if (const Skin* const skin = original.GetSkin()) copy.SetSkin(*skin);
    return copy;
}

}  // namespace engine
