#include "engine/picture/RoundMesh.h"

#include <algorithm>
#include <array>
#include <bit>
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

// A number for each edge, 0 at first. A rival who flies into the picture must not cost it a frame.
class EdgeTable {
public:
    explicit EdgeTable(size_t mostEdges) : seats(std::bit_ceil(mostEdges * 2)) {}
    int32_t& At(size_t from, size_t to) {
        const uint64_t edge = uint64_t(from) << 32 | to;  // never 0: `to` is the higher corner
        size_t seat = size_t((edge * 0x9E3779B97F4A7C15) >> 32) & (seats.size() - 1);
        while (seats[seat].edge != 0 && seats[seat].edge != edge) seat = (seat + 1) & (seats.size() - 1);
        seats[seat].edge = edge;
        return seats[seat].number;
    }

private:
    struct Seat {
        uint64_t edge = 0;
        int32_t number = 0;
    };
    std::vector<Seat> seats;
};

std::unique_ptr<Mesh> MakeRound(const Mesh& mesh) {
    MeshData data = mesh.Data();
    std::unique_ptr<Skin> skin = mesh.GetSkin() ? std::make_unique<Skin>(*mesh.GetSkin()) : nullptr;
    [&](auto&... arrays) { (arrays.reserve(arrays.size() * 4), ...); }(data.vertices, data.normals, data.colors,
                                                                       data.surfaces);
    EdgeTable middles(data.indices.size());
    const auto middle = [&](int32_t from, int32_t to) {
        const size_t a = size_t(std::min(from, to)), b = size_t(std::max(from, to));
        int32_t& known = middles.At(a, b);
        if (known > 0) return known;
        known = int32_t(data.vertices.size());
        data.vertices.push_back(BentMiddle(data, a, b));
        data.normals.push_back((data.normals[a] + data.normals[b]).Normalized());
        if (!data.uvs.empty()) data.uvs.push_back((data.uvs[a] + data.uvs[b]) * 0.5f);
        if (!data.colors.empty()) data.colors.push_back(Mean(data.colors[a], data.colors[b]));
        if (!data.surfaces.empty()) data.surfaces.push_back(Mean(data.surfaces[a], data.surfaces[b]));
        if (skin) skin->weights.push_back(Mean(skin->weights[a], skin->weights[b]));
        return known;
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
    constexpr float LargeTriangle = 100;  // square pixels of the box for each
    constexpr float LargestToy = 4.5f;    // metres; land and slides stay as they are
    if (pixels * pixels < LargeTriangle * float(mesh.Data().indices.size() / 3) || &mesh.At(0) == &mesh ||
        mesh.Data().normals.empty() || mesh.LocalBounds().extents.Length() > LargestToy)
        return mesh;
    std::unique_ptr<Mesh>& twin = Twins()[&mesh];
    if (!twin) twin = MakeRound(mesh);
    return *twin;
}

void ForgetRound(const Mesh& mesh) { Twins().extract(&mesh); }

}  // namespace engine
