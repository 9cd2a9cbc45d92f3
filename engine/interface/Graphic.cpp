#include "engine/interface/Graphic.h"

#include "engine/data/Json.h"
#include "engine/interface/EventSystem.h"
#include "engine/interface/InterfaceTree.h"

namespace engine {
namespace {

class OptionalFlagType final : public ValueType {
public:
    using Flag = std::optional<bool>;
    Kind GetKind() const override { return Kind::Structure; }
    Json Write(const void* value) const override {
        const Flag& flag = *static_cast<const Flag*>(value);
        return flag ? Json(*flag) : Json();
    }
    bool Read(const Json& json, void* value, ReadContext& context) const override {
        const bool isFlag = json.IsBoolean() || json.IsNull();
        if (isFlag) *static_cast<Flag*>(value) = json.IsNull() ? Flag() : json.AsBoolean();
        else context.Problem(json, "expected true or false");
        return isFlag;
    }
    void Copy(const void* from, void* to, const CopyMap&) const override {
        *static_cast<Flag*>(to) = *static_cast<const Flag*>(from);
    }
};

bool IsControl(const SceneObject& object) {
    return std::ranges::any_of(object.Components(), [](Component* component) {
        return ComponentAs<PointerDownHandler>(component) || ComponentAs<PointerClickHandler>(component) ||
               ComponentAs<DragHandler>(component);
    });
}

}  // namespace

template <>
const ValueType& ValueTypeOf<std::optional<bool>>() {
    static const OptionalFlagType type;
    return type;
}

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

bool Graphic::IsRaycastTarget() const {
    if (raycastTarget) return *raycastTarget;
    for (const SceneObject* object = &Owner(); object; object = object->Parent().Get())
        if (IsControl(*object)) return object == &Owner() || !object->GetComponent<Graphic>();
    return false;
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
