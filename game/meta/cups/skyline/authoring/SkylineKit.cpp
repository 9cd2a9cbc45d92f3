/*
 * Looks up kit pieces by id and checks a piece's mesh against the limits of its class. Validate
 * takes the triangle limit from TriangleBudget and the number of sub-meshes from whether there is
 * a facade material. It gathers all broken rules rather than stopping at the first, so one run
 * shows everything that is wrong with a mesh.
 */
#include "game/meta/cups/skyline/authoring/SkylineKit.h"

#include "engine/core/Format.h"

namespace flumeway {

using namespace engine;

FIELDS(SkylineKitEntry, _id, _kitClass, _mesh, _facadeMaterial, _triangleCount, _size, _recipeHash)
FIELDS(SkylineKit, _material, _entries)

const SkylineKitEntry* SkylineKit::Find(std::string_view id) const {
    // The first entry with the id wins. The pointer leads into _entries, so it holds only until
    // that vector changes.
    const auto entry = std::ranges::find(_entries, id, &SkylineKitEntry::_id);
    return entry == _entries.end() ? nullptr : &*entry;
}

int SkylineKitRules::TriangleBudget(SkylineKitClass kitClass) {
    switch (kitClass) {
        case SkylineKitClass::Statue: return StatueTriangleBudget;
        case SkylineKitClass::Landmark: return LandmarkTriangleBudget;
        case SkylineKitClass::Prop: return PropTriangleBudget;
        default: return BlockTriangleBudget;
    }
}

std::vector<std::string> SkylineKitRules::Validate(SkylineKitClass kitClass, const Mesh* mesh, bool hasFacadeMaterial) {
    // Everything below reads the mesh, so this is the one finding that ends the check early.
    if (!mesh) return {"mesh: missing"};
    std::vector<std::string> problems;
    const MeshData& data = mesh->Data();
    // A vertex stream must have exactly one value for each vertex; a partly filled one counts as
    // missing.
    const auto lacks = [&](const auto& values) { return values.empty() || values.size() != data.vertices.size(); };
    const int triangles = int(data.indices.size() / 3),
              parts = hasFacadeMaterial ? FacadeSubMeshCount : FlatSubMeshCount;
    if (triangles > TriangleBudget(kitClass))
        problems.push_back(Format("triangles: {0} > {1}", triangles, TriangleBudget(kitClass)));
    if (mesh->VertexCount() > MaxVertices)
        problems.push_back(Format("vertices: {0} > {1}", mesh->VertexCount(), MaxVertices));
    if (mesh->SubmeshCount() != parts)
        problems.push_back(Format("sub-meshes: {0} (expected {1}{2})", mesh->SubmeshCount(), parts,
                                  hasFacadeMaterial ? ": flat + facade" : ": flat only"));
    if (hasFacadeMaterial && lacks(data.uvs)) problems.push_back("uv: the facade needs UVs");
    if (lacks(data.colors)) problems.push_back("vertex colours: missing");
    if (lacks(data.normals)) problems.push_back("normals: missing");
    const Bounds& box = mesh->LocalBounds();
    // Both ways count: a mesh that floats above y = 0 is reported like one that sinks below it.
    if (Abs(box.Min().y) > BaseTolerance) problems.push_back(Format("base: lowest vertex at y = {0:F3}", box.Min().y));
    // With a footprint of 40 by 20 m, the centre may lie up to 4 m from the origin.
    if (box.center.XZ().Length() > CentreToleranceShare * Max(box.Size().x, box.Size().z))
        problems.push_back(
            Format("pivot: footprint centre ({0:F2}, {1:F2}) off the origin", box.center.x, box.center.z));
    return problems;
}

}  // namespace flumeway
