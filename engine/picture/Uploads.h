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
    AttributeCount
};

struct Mesh::Uploaded {
    DeviceObject array{DeviceObject::Kind::VertexArray}, vertices{DeviceObject::Kind::Buffer},
        indices{DeviceObject::Kind::Buffer};
    bool isOld = true, wideIndices = false;
    void Refresh(const Mesh& mesh);
};

struct Texture::Uploaded {
    DeviceObject texture{DeviceObject::Kind::Texture};
    DeviceObject drawn{DeviceObject::Kind::Framebuffer}, samples{DeviceObject::Kind::Renderbuffer};
    DeviceObject depth{DeviceObject::Kind::Renderbuffer},
        resolved{DeviceObject::Kind::Framebuffer};  // of render textures
    int width = 0, height = 0;
    int left = 0, bottom = 0, right = 0, top = 0;  // the part that changed
    uint64_t drawnInFrame = 0;                     // flat drawing clears it once a frame
    void Refresh(const Texture& texture);
};

}  // namespace engine
