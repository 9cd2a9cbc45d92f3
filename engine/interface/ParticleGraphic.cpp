#include "engine/interface/ParticleGraphic.h"

#include "engine/picture/ParticleSystem.h"

namespace engine {

FIELDS(ParticleGraphic, sprite)

void ParticleGraphic::OnEnable() {
    if (const Ref<ParticleSystem> system = GetComponent<ParticleSystem>())
        system->forceOff = true;  // cameras leave it out
}

bool ParticleGraphic::IsMeshStale() const {
    const Ref<ParticleSystem> system = GetComponent<ParticleSystem>();
    return shown > 0 || (system && system->ParticleCount() > 0);
}

void ParticleGraphic::BuildMesh(GraphicMesh& mesh) {
    const Ref<ParticleSystem> system = GetComponent<ParticleSystem>();
    shown = system ? Min(system->ParticleCount(), 16000) : 0;
    if (shown == 0) return;
    mesh.vertices.resize(size_t(shown) * 4);
    const SceneObject& object = Owner();
    system->FillCorners({object.Right(), object.Up(), object.Position() - object.Forward() * 1e5f}, mesh.vertices);
    const Matrix4 toLocal = object.World().AffineInverse();
    const Rect uv = sprite ? sprite->UvRect() : Rect{0, 0, 1, 1};
    for (FlatVertex& vertex : mesh.vertices) {
        vertex.position = toLocal.Point(vertex.position);
        vertex.uv = {uv.x + vertex.uv.x * uv.width, uv.y + vertex.uv.y * uv.height};
        vertex.color = Color(vertex.color) * color;
        vertex.extra = {0, 0, 0, 0};
    }
    for (int i = 0; i < shown * 4; i += 4) {
        mesh.AddTriangle(i, i + 1, i + 2);
        mesh.AddTriangle(i, i + 2, i + 3);
    }
}

}  // namespace engine
