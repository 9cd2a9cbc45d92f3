// What can be seen. A renderer draws its mesh, one material for each submesh, where its object stands.
#pragma once

#include "engine/core/Event.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"
#include "engine/scene/Component.h"

#include <vector>

namespace engine {

class Camera;
class DrawList;

class Renderer : public Component {
    COMPONENT_TYPE(Renderer, Component)

public:
    std::vector<Ref<Material>> materials;  // shared: a change of one shows on all that have it
    int sortingOrder = 0;                  // among blended ones of the same queue: higher is drawn later
    float detail = 1;                      // lower: coarser meshes show nearer to the camera
    bool isGround = false;                 // solid and wide: what lies behind it is not drawn at all
    bool forceOff = false;                 // not drawn, whatever else says; for code that hides for a while

    Ref<Material> GetMaterial(int index = 0) const;  // none outside the list
    void SetMaterial(Ref<Material> material, int index = 0);
    // A copy that only this renderer has, made at the first call; it is gone with the renderer. Copied renderers get
    // their own.
    Material& OwnMaterial(int index = 0);
    ~Renderer() override;

    virtual Bounds WorldBounds() const = 0;
    virtual Ref<Mesh> DrawnMesh() const { return nullptr; }
    // In view of some camera in the last picture, also when nothing is drawn for want of a window.
    bool IsVisible() { return isWatched ? WasSeen() : BeginWatching(); }
    // The same for mere looks: without a window, no camera looks for it on this account.
    bool WasSeen() const { return seenIn == picture; }
    bool IsInStaticBatch() const { return isInStaticBatch; }

    // Values for this renderer alone, or for one of its submeshes, which go before the former. They stay
    // when materials change.
    PropertyBlock& Properties() { return properties; }
    const PropertyBlock& Properties() const { return properties; }
    bool HasProperties() const { return !properties.IsEmpty(); }
    PropertyBlock& SubmeshProperties(int submesh);
    bool HasSubmeshProperties(int submesh) const;

    // Raised in the picture stage, before drawing.
    Event<>& BecameVisible() { return Watch(), becameVisible; }
    Event<>& BecameInvisible() { return Watch(), becameInvisible; }

    static const std::vector<Renderer*>& Active();  // enabled and in active objects; for use within one call

protected:
    void OnEnable() override;
    void OnDisable() override;
    friend class Drawing;
    friend class StaticBatch;
    virtual void Draw(DrawList& list, const Camera& camera) = 0;  // puts what is to be drawn on the list

    PropertyBlock properties;
    std::vector<PropertyBlock> submeshProperties;
    const PropertyBlock* BlockOf(int submesh) const;  // null where it has none
    // The bounds of a mesh in the world, computed anew when it or its place changed.
    const Bounds& BoundsOf(const Mesh& mesh) const;
    // The mesh to draw, by how much of the picture it fills; null where it would be a mere dot.
    const Mesh* ByDistance(const Mesh& mesh, const DrawList& list, const Camera& camera) const;
    bool isInStaticBatch = false;

private:
    bool Owns(const Material& material) const;
    std::vector<Ref<Material>> own;  // copies that OwnMaterial made
    mutable Matrix4 boundsPlace;
    mutable Bounds boundsLocal, boundsWorld;
    int place = -1;  // in the list of active ones

    static const std::vector<Renderer*>& Watched();  // the active ones that somebody has asked about
    void Watch();
    bool BeginWatching();                // gives whether a camera could see it now
    static inline uint64_t picture = 1;  // the number of the last one
    uint64_t seenIn = 0;
    bool isWatched = false, wasVisible = false;
    Event<> becameVisible, becameInvisible;
};

class MeshRenderer : public Renderer {
    COMPONENT_TYPE(MeshRenderer, Renderer)

public:
    Ref<Mesh> mesh;

    static MeshRenderer& Add(SceneObject& object, Mesh& mesh, Material& material);
    Bounds WorldBounds() const override;
    Ref<Mesh> DrawnMesh() const override { return mesh; }

protected:
    void Draw(DrawList& list, const Camera& camera) override;
};

// Its mesh's bones are scene objects below `root`, found by name.
class SkinnedMeshRenderer : public Renderer {
    COMPONENT_TYPE(SkinnedMeshRenderer, Renderer)

public:
    Ref<Mesh> mesh;
    Ref<SceneObject> root;  // none: the parent

    Ref<SceneObject> Bone(std::string_view name) const;
    Bounds WorldBounds() const override;
    Ref<Mesh> DrawnMesh() const override { return mesh; }

protected:
    void Draw(DrawList& list, const Camera& camera) override;

private:
    struct Skeleton {
        Ref<const Mesh> of;
        std::vector<Ref<SceneObject>> bones;
    };
    const std::vector<Ref<SceneObject>>& BonesOf(const Mesh& mesh) const;
    mutable Skeleton skeletons[2];  // of the near and of the far mesh
    std::vector<Matrix4> places;
};

// Joins meshes that never move, by material, into few big ones below `root`. Their renderers stay and
// can be asked, hidden and found as before.
class StaticBatch {
public:
    static void Combine(std::span<const Ref<SceneObject>> objects, SceneObject& root);
};

}  // namespace engine
