// Whatever the interface draws. A graphic builds triangles in its rectangle's space, only when it was marked;
// the canvas puts them together in the order of the hierarchy, later siblings over earlier ones.
//
// A graphic of one's own overrides BuildMesh and calls MarkMeshDirty when something changes.
#pragma once

#include "engine/interface/RectTransform.h"
#include "engine/picture/Graphics.h"
#include "engine/picture/Sprite.h"

namespace engine {

class Canvas;

class GraphicMesh {
public:
    std::vector<FlatVertex> vertices;
    std::vector<uint16_t> indices;

    void Clear();                                                                        // keeps the memory
    int Add(Vector3 position, Vector2 uv, Color32 color, Color32 extra = {0, 0, 0, 0});  // its index
    void AddTriangle(int a, int b, int c);
    void AddQuad(const Rect& place, const Rect& uv, Color32 color);
};

class Graphic : public Component {
    OBJECT_TYPE(Graphic, Component)

public:
    Graphic();
    ~Graphic() override;

    Color GetColor() const { return color; }
    void SetColor(Color value);
    void SetAlpha(float value) { SetColor(color.WithAlpha(value)); }
    // Multiplied with the colour; buttons show their state with it.
    Color Tint() const { return tint; }
    void SetTint(Color value) { tint = value; }

    // Whether it stops pointers. Unless that was set, only the graphics of controls do: those on an object that takes
    // presses, clicks or drags, or, where that object has no graphic, those below it.
    bool IsRaycastTarget() const;
    void SetRaycastTarget(bool value) { raycastTarget = value; }
    // Left, bottom, right, top; positive makes the target smaller.
    Vector4 RaycastPadding() const { return raycastPadding; }
    void SetRaycastPadding(Vector4 value) { raycastPadding = value; }

    Ref<Material> GetMaterial() const { return material; }
    void SetMaterial(Ref<Material> value) { material = value; }  // none: the ordinary one

    RectTransform& GetRectTransform() const;  // of its object; made where it is missing
    Ref<Canvas> GetCanvas() const { return GetRectTransform().GetCanvas(); }
    Rect GetRect() const { return GetRectTransform().GetRect(); }

    void MarkMeshDirty() { meshIsOld = true; }
    const GraphicMesh& CurrentMesh();                             // rebuilt where it is old
    virtual Ref<Texture> MainTexture() const { return nullptr; }  // none: white
    virtual bool IsHit(Vector2 local) const;                      // with the padding

protected:
    friend class InterfaceTree;
    virtual void BuildMesh(GraphicMesh& mesh) = 0;      // it is clear
    virtual bool IsMeshStale() const { return false; }  // asked before each picture: something else changed it
    virtual bool IsSolid() const { return false; }      // its triangles leave no gap in its rectangle
    void OnFieldsRead() override { MarkMeshDirty(); }

    Color color = Color::White(), tint = Color::White();
    std::optional<bool> raycastTarget;
    Vector4 raycastPadding;
    Ref<Material> material;

private:
    GraphicMesh mesh;
    Vector2 meshSize;
    bool meshIsOld = true;
    uint32_t meshVersion = 0;  // rises with every rebuild
};

}  // namespace engine
