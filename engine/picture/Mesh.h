// Triangles, with what shaders need at each corner. The arrays stay readable, and writable at any time:
//
//     MeshData& data = mesh->Edit();   // the picture follows in the same frame
//     data.vertices[3].y += 1;
//
// Arrays that keep their length, or shrink, cost no allocation.
#pragma once

#include "engine/core/Maths.h"
#include "engine/data/Fields.h"

#include <string>
#include <vector>

namespace engine {

struct Color32 {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    constexpr Color32() = default;
    constexpr Color32(int r, int g, int b, int a = 255) : r(uint8_t(r)), g(uint8_t(g)), b(uint8_t(b)), a(uint8_t(a)) {}
    constexpr Color32(Color c) : Color32(Byte(c.r), Byte(c.g), Byte(c.b), Byte(c.a)) {}
    constexpr operator Color() const {
        return {float(r) / 255.0f, float(g) / 255.0f, float(b) / 255.0f, float(a) / 255.0f};
    }
    constexpr bool operator==(const Color32&) const = default;

private:
    static constexpr int Byte(float x) { return int(Clamp01(x) * 255.0f + 0.5f); }
};

inline constexpr Color32 Vinyl{128, 0, 255, 255};  // the surface of meshes that name none

struct Submesh {
    int firstIndex = 0, indexCount = 0;
};

// Each array but the last two is either empty or as long as `vertices`.
struct MeshData {
    std::vector<Vector3> vertices;
    std::vector<Vector3> normals;
    std::vector<Vector2> uvs;        // slides: u across from -1 to 1, v metres along
    std::vector<Color32> colors;     // sRGB; alpha: how open to light, 255 where nothing covers it
    std::vector<Color32> surfaces;   // gloss, glow, rim, opacity
    std::vector<int32_t> indices;    // three for each triangle; Cross(b - a, c - a) points out of its front
    std::vector<Submesh> submeshes;  // one for each material; none: a single one with all indices

    void Clear();                                              // keeps the memory
    void ShrinkToFit();                                        // for what grows no more
    void Append(const MeshData& other, const Matrix4& place);  // to its last submesh
    void RecalculateNormals();                                 // smooth within shared vertices
};

struct BoneWeights {
    uint8_t bones[4] = {};
    uint8_t weights[4] = {255, 0, 0, 0};  // together 255
};

// What makes a mesh follow bones.
struct Skin {
    std::vector<std::string> boneNames;  // scene objects below the renderer's root
    std::vector<Matrix4> binds;          // from the mesh to the bone, at rest
    std::vector<BoneWeights> weights;    // for each vertex
};

class Mesh : public Object {
    OBJECT_TYPE(Mesh, Object)

public:
    static Mesh& Create(std::string name, MeshData data = {});
    Mesh();
    ~Mesh() override;

    const MeshData& Data() const { return data; }
    MeshData& Edit();  // the references that it gives are good until the end of the call that asked
    int VertexCount() const { return int(data.vertices.size()); }
    int SubmeshCount() const { return data.submeshes.empty() ? 1 : int(data.submeshes.size()); }
    Submesh GetSubmesh(int index) const;
    const Bounds& LocalBounds() const;

    const Skin* GetSkin() const { return skin.get(); }
    void SetSkin(Skin value);

    // What is drawn instead where its box fills less than that share of the picture's height. It may have one itself.
    void SetFar(Ref<Mesh> mesh, float below) { far = mesh, farBelow = below; }
    const Mesh& At(float share) const;

    struct Uploaded;  // the graphics device's copy
    Uploaded& OnDevice() const;

private:
    MeshData data;
    std::unique_ptr<Skin> skin;
    Ref<Mesh> far;
    float farBelow = 0;
    mutable Bounds bounds;
    mutable bool boundsAreOld = true;
    mutable std::unique_ptr<Uploaded> uploaded;
};

Mesh& Copy(const Mesh& original);

}  // namespace engine
