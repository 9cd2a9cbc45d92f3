#include "engine/picture/RoundMesh.h"

#include <algorithm>
#include <array>
#include <map>

namespace engine {

namespace {

// The middle of an edge, on the curve that leaves both ends at right angles to their normals.
Vector3 BentMiddle(const MeshData& data, size_t a, size_t b) {
    constexpr float MostBend = 0.16f;  // share of the edge: corners that only look smooth stay where they are
    const Vector3 along = data.vertices[b] - data.vertices[a], na = data.normals[a], nb = data.normals[b];
    const Vector3 bend = (nb * Dot(along, nb) - na * Dot(along, na)) * 0.125f;
    const float length = bend.Length(), most = along.Length() * MostBend;
    return (data.vertices[a] + data.vertices[b]) * 0.5f + (length > most ? bend * (most / length) : bend);
}

Color32 Mean(Color32 a, Color32 b) {
    return {(a.r + b.r + 1) / 2, (a.g + b.g + 1) / 2, (a.b + b.b + 1) / 2, (a.a + b.a + 1) / 2};
}

// The four bones that pull most at the middle.
BoneWeights Mean(const BoneWeights& a, const BoneWeights& b) {
    std::array<std::pair<int, int>, 8> pulls{};  // weight and bone
    size_t count = 0;
    for (const BoneWeights* const end : {&a, &b})
        for (size_t i = 0; i < 4; ++i) {
            if (end->weights[i] == 0) continue;
            const auto same = std::find_if(pulls.begin(), pulls.begin() + count,
                                           [&](const auto& pull) { return pull.second == end->bones[i]; });
            if (same == pulls.begin() + count) pulls[count++] = {end->weights[i], end->bones[i]};
            else same->first += end->weights[i];
        }
    std::sort(pulls.begin(), pulls.begin() + count, std::greater());
    count = std::min<size_t>(count, 4);
    int all = 0, left = 255;
    for (size_t i = 0; i < count; ++i) all += pulls[i].first;
    BoneWeights mean;
    for (size_t i = 0; i < count; ++i) {
        mean.bones[i] = uint8_t(pulls[i].second);
        mean.weights[i] = uint8_t(pulls[i].first * 255 / all);
        left -= mean.weights[i];
    }
    mean.weights[0] = uint8_t(mean.weights[0] + left);
    return mean;
}

std::unique_ptr<Mesh> MakeRound(const Mesh& mesh) {
    MeshData data = mesh.Data();
    std::unique_ptr<Skin> skin = mesh.GetSkin() ? std::make_unique<Skin>(*mesh.GetSkin()) : nullptr;
    std::map<std::pair<int32_t, int32_t>, int32_t> middles;
    const auto middle = [&](int32_t from, int32_t to) {
        const auto [known, isNew] = middles.try_emplace(std::minmax(from, to), int32_t(data.vertices.size()));
        if (!isNew) return known->second;
        const size_t a = size_t(known->first.first), b = size_t(known->first.second);
        data.vertices.push_back(BentMiddle(data, a, b));
        data.normals.push_back((data.normals[a] + data.normals[b]).Normalized());
        if (!data.uvs.empty()) data.uvs.push_back((data.uvs[a] + data.uvs[b]) * 0.5f);
        if (!data.colors.empty()) data.colors.push_back(Mean(data.colors[a], data.colors[b]));
        if (!data.surfaces.empty()) data.surfaces.push_back(Mean(data.surfaces[a], data.surfaces[b]));
        if (skin) skin->weights.push_back(Mean(skin->weights[a], skin->weights[b]));
        return known->second;
    };
    data.indices.clear();
    const std::vector<int32_t>& before = mesh.Data().indices;
    data.indices.reserve(before.size() * 4);
    for (size_t i = 0; i + 2 < before.size(); i += 3) {
        const int32_t a = before[i], b = before[i + 1], c = before[i + 2];
        const int32_t ab = middle(a, b), bc = middle(b, c), ca = middle(c, a);
        data.indices.insert(data.indices.end(), {a, ab, ca, ab, b, bc, ca, bc, c, ab, bc, ca});
    }
    for (Submesh& submesh : data.submeshes) submesh.firstIndex *= 4, submesh.indexCount *= 4;
    data.ShrinkToFit();
    std::unique_ptr<Mesh> round(&Mesh::Create(mesh.Name() + " round", std::move(data)));
    if (skin) round->SetSkin(std::move(*skin));
    return round;
}

auto& Twins() {  // outlives every mesh
    static auto* const twins = new std::map<const Mesh*, std::unique_ptr<Mesh>>;
    return *twins;
}

}  // namespace

const Mesh& RoundWhereLarge(const Mesh& mesh, float pixels) {
    constexpr float LargeTriangle = 300;  // square pixels of the box for each
    constexpr float LargestToy = 3;       // metres; land and slides stay as they are
    if (pixels * pixels < LargeTriangle * float(mesh.Data().indices.size() / 3) || &mesh.At(0) == &mesh ||
        mesh.Data().normals.empty() || mesh.LocalBounds().extents.Length() > LargestToy)
        return mesh;
    std::unique_ptr<Mesh>& twin = Twins()[&mesh];
    if (!twin) twin = MakeRound(mesh);
    return *twin;
}

void ForgetRound(const Mesh& mesh) { Twins().extract(&mesh); }

}  // namespace engine
