#include "game/presentation/world/Sea.h"

#include "engine/picture/Renderer.h"

namespace flumeway {

using namespace engine;

SceneObject& MakeSea(SceneObject& parent, float hole, float scale) {
    constexpr int Steps = 48;
    const float radii[] = {hole, 60, 400, 1600, 6000, 14000};
    MeshData data;
    for (const float radius : radii)
        for (int i = 0; i < Steps; ++i)
            data.vertices.push_back(
                {radius * Sin(float(i) / Steps * 2 * Pi), 0, radius * Cos(float(i) / Steps * 2 * Pi)});
    for (int a = 0; a + Steps < int(data.vertices.size()); ++a) {
        const int b = a % Steps == Steps - 1 ? a + 1 - Steps : a + 1;
        for (const int corner : {a, a + Steps, b, b, a + Steps, b + Steps}) data.indices.push_back(corner);
    }
    Material& water = Material::Create("sea", "Sea");
    water.SetFloat("_Scale", scale);
    SceneObject& sea = SceneObject::Create("Sea", &parent);
    MeshRenderer::Add(sea, Mesh::Create("sea", std::move(data)), water);
    return sea;
}

}  // namespace flumeway
