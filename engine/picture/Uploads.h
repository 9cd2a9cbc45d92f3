// Inside the picture room: the device's copies of meshes and textures.
#pragma once

#include "engine/picture/Device.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/Texture.h"

namespace engine {

// Attribute numbers, the same in every shader (content/shaders/common.glsl).
enum VertexAttribute {
    AtPosition,
    AtNormal,
    AtUv,
    AtColor,
    AtSurface,
    AtBones,
    AtWeights,
    AtPlace,
    AtTint = AtPlace + 3,
    AtAlong,
    AtSeat
};

struct PackedVertex {
    Vector3 position;
    uint32_t normal;  // 10 bits for each part
    Vector2 uv;
    Color32 color, surface;
    BoneWeights bones;
};
const std::vector<PackedVertex>& PackedVerticesOf(const Mesh& mesh);  // good until the next call
void PointAtPackedVertices(size_t stride);                            // the bound array, at the bound buffer

struct Mesh::Uploaded {
    DeviceObject array{DeviceObject::Kind::VertexArray}, vertices{DeviceObject::Kind::Buffer},
        indices{DeviceObject::Kind::Buffer};
    bool isOld = true, wideIndices = false;
    uint32_t edition = 0;  // of its triangles; no other mesh has the same
    int changes = 0;       // since the device got it
    void Refresh(const Mesh& mesh);
};

struct Texture::Uploaded {
    DeviceObject texture{DeviceObject::Kind::Texture};
    DeviceObject drawn{DeviceObject::Kind::Framebuffer}, samples{DeviceObject::Kind::Renderbuffer};
    DeviceObject depth{DeviceObject::Kind::Renderbuffer},
        resolved{DeviceObject::Kind::Framebuffer};  // of render textures
    int width = 0, height = 0;
    int left = 0, bottom = 0, right = 0, top = 0;  // the part that changed
    void Refresh(const Texture& texture);
};

}  // namespace engine
