#include "game/presentation/world/Sea.h"

#include "engine/picture/Environment.h"
#include "engine/picture/Renderer.h"

namespace flumeway {

using namespace engine;

FIELDS(Sea, hole, scale, setsLevel)

SceneObject& MakeSea(SceneObject& parent, float hole, float scale) {
    SceneObject& object = SceneObject::CreateInactive("Sea", &parent);
    Sea& sea = object.AddComponent<Sea>();
    sea.hole = hole;
    sea.scale = scale;
    sea.setsLevel = false;
    object.SetActive(true);
    return object;
}

void Sea::OnCreate() {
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
    disc = &Mesh::Create("sea", std::move(data));
    water = &Material::Create("sea", "Sea");
    water->SetFloat("_Scale", scale);
    MeshRenderer::Add(Owner(), *disc, *water);
}

void Sea::OnLateFrame() {
    if (!setsLevel || level == Owner().Position().y) return;
    if (!level) levelBefore = Environment::Current().seaLevel;
    level = Environment::Current().seaLevel = Owner().Position().y;
}

void Sea::OnDisable() {
    if (std::exchange(level, std::nullopt) == Environment::Current().seaLevel)
        Environment::Current().seaLevel = levelBefore;
}

void Sea::OnDestroy() {
    Destroy(disc);
    Destroy(water);
}

}  // namespace flumeway
