// Drawing without scene objects, and what is known about drawing.
//
// Immediate draws last for one frame. Their arrays are copied, so nothing needs to stay; nothing is
// allocated once a frame of the same size has been drawn. Without a window they are counted and dropped.
#pragma once

#include "engine/core/Event.h"
#include "engine/picture/Material.h"
#include "engine/picture/Mesh.h"

#include <span>

namespace engine {

class Camera;
class Renderer;

struct DrawSettings {
    Ref<Camera> camera;  // none: every camera that sees the layer
    int layer = 0;
    const PropertyBlock* properties = nullptr;
    const Bounds* bounds = nullptr;  // in the world; null: always drawn
};

// A corner of flat drawing. `extra` is for the shader (text: outline, softness, ...).
struct FlatVertex {
    Vector3 position;
    Vector2 uv;
    Color32 color;
    Color32 extra{0, 0, 0, 0};
};

// Triangles of the interface. Shaders: "flat" (texture times colour), "text" (distance fields), or any in
// content/shaders that reads FlatVertex.
struct FlatBatch {
    std::span<const FlatVertex> vertices;
    std::span<const uint16_t> indices;
    Ref<Texture> texture;  // none: white
    NameId shader = "flat";
    const PropertyBlock* properties = nullptr;
    bool isClipped = false;
    Rect clip;  // screen pixels, from the lower left
};

class Graphics {
public:
    static void Start();  // plugs drawing into the frame; once after each start of the loop

    // Raised in the picture stage: lay out and hand over what is to be drawn; then, when all is drawn.
    static Event<>& AboutToRender();
    static Event<>& Rendered();
    // For each base camera, between solid and blended things: for decals that draw what stands there again.
    static Event<Camera&>& BeforeBlended();

    static void DrawMesh(Mesh& mesh, int submesh, Material& material, const Matrix4& place,
                         const DrawSettings& settings = {});
    static void DrawMeshInstanced(Mesh& mesh, int submesh, Material& material, std::span<const Matrix4> places,
                                  const DrawSettings& settings = {});
    static void DrawRenderer(Renderer& renderer, int submesh, Material& material);  // within BeforeBlended

    // Over everything, in the order of the calls, in screen pixels from the lower left.
    static void DrawOverScreen(const FlatBatch& batch);
    // In the world, blended among the other things. Batches of one canvas keep their order by `order`.
    static void DrawInWorld(const FlatBatch& batch, const Matrix4& place, int order, const DrawSettings& settings = {});

    // Whoever draws something opaque over the whole screen says so in each AboutToRender: nothing is drawn behind it.
    static void CoverScreen();

    static void WarmUp();  // compiles every shader, one in each frame from now on, so that none waits for it later

    // Where there is no graphics context: false, and nothing below touches the device.
    static bool HasDevice();
    static std::string DeviceName();  // "none" without one
    static std::string ApiName();
};

// How long the last finished frame took, in milliseconds; below 0 where the device doesn't tell.
struct FrameTimings {
    float cpuFrame = -1, cpuMain = -1, cpuRender = -1, presentWait = -1, gpu = -1;
    int drawCalls = 0, triangles = 0;

    static FrameTimings Latest();
};

// From the lowest level to the highest.
class Quality {
public:
    static int Count();
    static int Level();
    static void SetLevel(int level);  // clamped
    static std::string_view NameOf(int level);
    static float Detail();      // lower: all coarser meshes show nearer to the camera
    static int AntiAliasing();  // samples: 0, 2, 4 or 8
};

}  // namespace engine
