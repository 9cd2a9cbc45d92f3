// Models are glTF binaries (see art/README.md). Assets::Template("models/palm") gives their tree of objects with
// renderers, Assets::Get<Mesh> the first mesh, Assets::Get<ClipSet> the animations.
#pragma once

#include "engine/picture/Animator.h"
#include "engine/picture/Mesh.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

struct ModelPart {
    std::string name;
    MeshData data;
    std::optional<Skin> skin;
    std::vector<std::string> materials;  // shader names, one for each submesh
};
struct ModelNode {
    std::string name;
    int parent = -1;  // always before its children
    int part = -1;
    Vector3 position;
    Quaternion rotation;
    Vector3 scale{1, 1, 1};
};
struct ModelClip {
    std::string name;
    std::vector<AnimationClip::Track> tracks;
};
// A file's contents in the engine's space.
struct ModelFile {
    std::vector<ModelNode> nodes;
    std::vector<ModelPart> parts;
    std::vector<ModelClip> clips;

    static ModelFile Read(const std::string& path);  // throws std::runtime_error with what is wrong
};

void RegisterPictureLoaders();  // textures, models, meshes, clips; at the start, before Assets are asked

}  // namespace engine
