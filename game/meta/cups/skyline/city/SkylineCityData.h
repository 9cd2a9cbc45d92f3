// One race's city, as tools/bake_skyline writes it. The file holds where each piece stands; matrices, spheres, far
// boxes and shadows follow from that when it is loaded, since they would be fifty times as large.
#pragma once

#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"

namespace flumeway {

enum class SkylineLodPolicy {
    Always = 0,
    CellLod = 1,  // buildings: beyond the far distance boxes stand in, and they cast shadows
    CullFar = 2,  // props
};
ENUM_NAMES(SkylineLodPolicy, Always, CellLod, CullFar)

// Distances in metres.
struct SkylineLodRules {
    static constexpr float FarDistance = 1200;
    static constexpr float BuildingLod1Distance = 300;
    static constexpr float BuildingLod2Distance = 750;
    static constexpr float PropCullDistance = 1500;
    static constexpr int BoxTriangles = 12;
    static constexpr float FarCellSize = 2500;
    static constexpr int HighTierTriangleBudget = 120000;
    static constexpr int LowTierTriangleBudget = 60000;
    static constexpr int HighTierDrawBudget = 60;
    static constexpr int LowTierDrawBudget = 30;
    static constexpr int LowTierDetail = 1;
    static constexpr int HighTierDetail = 2;
};

// All instances of one piece of the kit.
struct SkylineInstanceBatch {
    std::string _kitId;
    engine::Ref<engine::Mesh> _mesh;
    std::vector<engine::Ref<engine::Material>> _materials;  // one for each submesh
    SkylineLodPolicy _policy = SkylineLodPolicy::Always;
    std::vector<engine::Ref<engine::Mesh>> _lodMeshes;  // from near to far; may be empty
    std::vector<engine::Vector4> _places;               // the middle of the base, and the yaw in degrees
    std::vector<engine::Vector2> _scales;               // across and upwards
    std::vector<int> _details;                          // the lowest level at which it is drawn
    static const engine::FieldTable& Fields();

    std::vector<engine::Matrix4> _matrices;
    std::vector<engine::Vector4> _spheres;  // centre and radius
    std::vector<int> _cells;                // among the far cells, or SkylineCullingPlanner::NoCell

    int Count() const { return int(_matrices.size()); }
};

struct SkylineFarCell {
    engine::Bounds _bounds;
    std::vector<engine::Ref<engine::Mesh>> _boxMeshes;  // by detail level
};

class SkylineCityData : public engine::DataAsset {
    OBJECT_TYPE(SkylineCityData, engine::DataAsset)

public:
    std::vector<SkylineInstanceBatch> _batches;
    engine::Ref<engine::Material> _boxMaterial;
    engine::Ref<engine::Material> _shadowMaterial;
    std::vector<std::string> _placeholders;
    engine::Vector4 _tunnelStart;  // w: its radius, 0 without a tunnel
    engine::Vector4 _tunnelEnd;
    std::vector<engine::Vector4> _finishRoofs;  // w: yaw in degrees

    std::vector<SkylineFarCell> _farCells;
    std::vector<engine::Ref<engine::Mesh>> _shadowMeshes;  // by detail level

    void Unfold();  // makes all that follows from the places

protected:
    void OnLoaded() override { Unfold(); }

private:
    engine::Mesh& NewMesh(const char* name);

    std::vector<std::unique_ptr<engine::Mesh>> madeMeshes;
};

}  // namespace flumeway
