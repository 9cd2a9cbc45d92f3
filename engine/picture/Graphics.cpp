/*
 * Takes drawing requests from the rest of the engine and passes them to the picture stage. Meshes
 * and flat batches for the world are copied into the shared Handed store, while batches over the
 * screen go straight into their own draw list. Start hooks animation, drawing and projectors into
 * the loop. Warming up runs as a handler of Rendered that takes itself off when nothing is left to
 * compile.
 */
#include "engine/picture/Graphics.h"

#include "engine/picture/Animation.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/FrameValues.h"
#include "engine/picture/GraphicsStates.h"
#include "engine/picture/LinkedShaders.h"
#include "engine/picture/Model.h"
#include "engine/picture/Projector.h"
#include "engine/scene/Loop.h"

#include <GLES3/gl3.h>

namespace engine {

// The clip is a pointer into the batch, so the result must not outlive the batch.
static DrawList::Flat Described(const FlatBatch& batch) {
    DrawList::Flat flat;
    flat.shader = batch.shader;
    flat.texture = batch.texture.Get();
    flat.clip = batch.isClipped ? &batch.clip : nullptr;
    return flat;
}

Event<>& Graphics::AboutToRender() { return Drawing::AboutToRender(); }
Event<>& Graphics::Rendered() { return Drawing::Rendered(); }
Event<Camera&>& Graphics::BeforeBlended() { return Drawing::BeforeBlended(); }

void Graphics::DrawMesh(Mesh& mesh, int submesh, Material& material, const Matrix4& place,
                        const DrawSettings& settings) {
    DrawMeshInstanced(mesh, submesh, material, {&place, 1}, settings);
}
void Graphics::DrawMeshInstanced(Mesh& mesh, int submesh, Material& material, std::span<const Matrix4> places,
                                 const DrawSettings& settings) {
    // An empty span leaves no record, so nothing later has to deal with a mesh that stands
    // nowhere.
    if (places.empty()) return;
    Handed& handed = Drawing::HandedOver();
    // Places are noted by index, not by pointer, because the shared array may move as it grows.
    // The index is read before the places are appended: with 5 there already, 3 new ones get
    // firstPlace 5 and placeCount 3.
    handed.meshes.push_back({.mesh = &mesh,
                             .submesh = submesh,
                             .material = &material,
                             .firstPlace = handed.places.size(),
                             .placeCount = places.size(),
                             .camera = settings.camera,
                             .hasCamera = bool(settings.camera),
                             .hasBounds = settings.bounds != nullptr,
                             .layer = settings.layer,
                             .properties = handed.Keep(settings.properties),
                             .bounds = settings.bounds ? *settings.bounds : Bounds()});
    handed.places.insert(handed.places.end(), places.begin(), places.end());
}
void Graphics::DrawRenderer(Renderer& renderer, int submesh, Material& material) {
    Drawing::DrawAgain(renderer, submesh, material);
}

void Graphics::DrawOverScreen(const FlatBatch& batch) {
    Handed& handed = Drawing::HandedOver();
    DrawList::Flat flat = Described(batch);
    flat.renderer = handed.Kept(handed.Keep(batch.properties));
    // AddFlat is told the counts first, and FillFlat then writes the corners and indices into what
    // it returns, without a detour through Handed's arrays.
    FillFlat(Drawing::OverScreen().AddFlat(flat, int(batch.vertices.size()), int(batch.indices.size())), batch.vertices,
             batch.indices);
}
void Graphics::DrawInWorld(const FlatBatch& batch, const Matrix4& place, int order, const DrawSettings& settings) {
    Handed& handed = Drawing::HandedOver();
    // The record must be made before the two inserts below, since it takes the current sizes as
    // its starts. Indices are copied unchanged and still count from the batch's own first corner:
    // after one quad of 4 corners and 6 indices, the next has firstVertex 4 and firstIndex 6, and
    // its indices begin at 0 again.
    handed.flats.push_back({.firstVertex = handed.vertices.size(),
                            .vertexCount = batch.vertices.size(),
                            .firstIndex = handed.indices.size(),
                            .indexCount = batch.indices.size(),
                            .texture = batch.texture,
                            .shader = batch.shader,
                            .place = place,
                            .order = order,
                            .layer = settings.layer,
                            .properties = handed.Keep(batch.properties),
                            .camera = settings.camera,
                            .hasCamera = bool(settings.camera),
                            .isClipped = batch.isClipped,
                            .clip = batch.clip});
    handed.vertices.insert(handed.vertices.end(), batch.vertices.begin(), batch.vertices.end());
    handed.indices.insert(handed.indices.end(), batch.indices.begin(), batch.indices.end());
}

void Graphics::CoverScreen() { Drawing::CoverScreen(); }

static void WarmUpOne() {
    // Traced collections come first, and the other shaders get their turn once those report
    // nothing left. A step that compiled something ends the work for this frame.
    if (GraphicsStateCollection::WarmUpNext() || ShaderProgram::CompileNext()) return;
    Graphics::Rendered().Remove(&WarmUpOne);
    LinkedShaders::AllAreReady();
}
void Graphics::WarmUp() {
    if (!Device::Context()) return;
    // Removing before adding keeps a single handler, however often this is called; two would
    // compile twice in a frame.
    Rendered().Remove(&WarmUpOne);
    Rendered().Add(&WarmUpOne);
}

bool Graphics::HasDevice() { return Device::Context() != 0; }
std::string Graphics::DeviceName() { return Device::Name(); }
std::string Graphics::ApiName() { return Device::Api(); }

FrameTimings FrameTimings::Latest() { return Drawing::Timings(); }

void Graphics::Start() {
    RegisterPictureLoaders();
    Loop::Animation().Add(&Animation::Run);
    Loop::Picture().Add(&Drawing::DrawFrame);
    BeforeBlended().Add(&Projector::DrawAll);
}

}  // namespace engine
