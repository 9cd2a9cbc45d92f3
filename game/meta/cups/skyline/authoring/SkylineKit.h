// The pieces that cities are made of, and what their meshes must keep to. art/build_skyline.py makes them.
#pragma once

#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"

namespace flumeway {

enum class SkylineKitClass { Statue = 0, Landmark = 1, Block = 2, Prop = 3 };
ENUM_NAMES(SkylineKitClass, Statue, Landmark, Block, Prop)

struct SkylineKitEntry {
    static constexpr int FlatSubMesh = 0;
    static constexpr int FacadeSubMesh = 1;

    std::string _id;
    SkylineKitClass _kitClass = SkylineKitClass::Block;
    engine::Ref<engine::Mesh> _mesh;
    engine::Ref<engine::Material> _facadeMaterial;  // none: it has only a flat part
    int _triangleCount = 0;
    engine::Vector3 _size;  // metres
    std::string _recipeHash;
    static const engine::FieldTable& Fields();
};

class SkylineKit : public engine::DataAsset {
    OBJECT_TYPE(SkylineKit, engine::DataAsset)

public:
    engine::Ref<engine::Material> _material;  // of all flat parts
    std::vector<SkylineKitEntry> _entries;

    const SkylineKitEntry* Find(std::string_view id) const;  // null where there is none
};

struct SkylineKitRules {
    static constexpr int StatueTriangleBudget = 10000;
    static constexpr int LandmarkTriangleBudget = 5000;
    static constexpr int BlockTriangleBudget = 1000;
    static constexpr int PropTriangleBudget = 1000;
    static constexpr int MaxVertices = 65535;
    static constexpr float BaseTolerance = 0.05f;        // metres
    static constexpr float CentreToleranceShare = 0.1f;  // of the longer side
    static constexpr int FlatSubMeshCount = 1;
    static constexpr int FacadeSubMeshCount = 2;

    static int TriangleBudget(SkylineKitClass kitClass);
    // A line for each broken rule; none for a good mesh.
    static std::vector<std::string> Validate(SkylineKitClass kitClass, const engine::Mesh* mesh,
                                             bool hasFacadeMaterial);
};

}  // namespace flumeway
