// Models are glTF binaries (see art/README.md). Assets::Template("models/pool") gives their tree of objects with
// renderers, Assets::Get<Mesh> all their triangles as one mesh, Assets::Get<ClipSet> the animations.
#pragma once

#include "engine/picture/Animator.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

// A file's contents in the engine's space.
struct ModelFile {
    struct Part {
        std::string name;
        MeshData data;
        std::optional<Skin> skin;
        std::vector<std::string> shaders;  // one for each submesh
    };
    struct Node {
        std::string name;
        int parent = -1;  // comes before its children
        int part = -1;
        Vector3 position;
        Quaternion rotation;
        Vector3 scale{1, 1, 1};
    };
    struct Clip {
        std::string name;
        std::vector<AnimationClip::Track> tracks;
    };
    std::vector<Node> nodes;
    std::vector<Part> parts;
    std::vector<Clip> clips;

    static ModelFile Read(const std::string& path);  // throws std::runtime_error with what is wrong
};

// What models are drawn with unless an object brings its own: one material for each shader.
Material& SharedMaterial(std::string_view shader);

void RegisterPictureLoaders();  // textures, sprites, models, meshes, clips; for good, at the first Graphics::Start

}  // namespace engine
