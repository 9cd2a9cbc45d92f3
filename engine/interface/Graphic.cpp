#include "engine/interface/Graphic.h"

#include "engine/interface/InterfaceTree.h"

namespace engine {

FIELDS(Graphic, color, raycastTarget, raycastPadding, material)

void GraphicMesh::Clear() {
    vertices.clear();
    indices.clear();
}
int GraphicMesh::Add(Vector3 position, Vector2 uv, Color32 color, Color32 extra) {
    vertices.push_back({position, uv, color, extra});
    return int(vertices.size()) - 1;
}
void GraphicMesh::AddTriangle(int a, int b, int c) {
    indices.insert(indices.end(), {uint16_t(a), uint16_t(b), uint16_t(c)});
}
void GraphicMesh::AddQuad(const Rect& place, const Rect& uv, Color32 color) {
    const int first = Add({place.x, place.y}, {uv.x, uv.y}, color);
    Add({place.x, place.Top()}, {uv.x, uv.Top()}, color);
    Add({place.Right(), place.Top()}, {uv.Right(), uv.Top()}, color);
    Add({place.Right(), place.y}, {uv.Right(), uv.y}, color);
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first, first + 2, first + 3);
}

Graphic::Graphic() { InterfaceTree::Changed(); }
Graphic::~Graphic() { InterfaceTree::Changed(); }

void Graphic::SetColor(Color value) {
    if (color == value) return;
    color = value;
    MarkMeshDirty();
}

RectTransform& Graphic::GetRectTransform() const {
    RectTransform* const rect = RectTransform::Of(Owner());
    return rect ? *rect : Owner().AddComponent<RectTransform>();
}

const GraphicMesh& Graphic::CurrentMesh() {
    const Vector2 size = GetRectTransform().Size();
    if (meshIsOld || size != meshSize || IsMeshStale()) {
        meshSize = size;
        meshIsOld = false;
        mesh.Clear();
        BuildMesh(mesh);
        ++meshVersion;
    }
    return mesh;
}

bool Graphic::IsHit(Vector2 local) const {
    const Rect rect = GetRect();
    return local.x >= rect.x + raycastPadding.x && local.y >= rect.y + raycastPadding.y &&
           local.x < rect.Right() - raycastPadding.z && local.y < rect.Top() - raycastPadding.w;
}

}  // namespace engine
