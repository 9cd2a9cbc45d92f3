#include "engine/picture/Graphics.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "engine/picture/Animation.h"
#include "engine/picture/DebugPages.h"
#include "engine/picture/Drawing.h"
#include "engine/picture/Environment.h"
#include "engine/picture/Model.h"
#include "engine/picture/Projector.h"
#include "engine/picture/Window.h"
#include "engine/scene/Loop.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <deque>

namespace engine {
namespace {

struct Immediate {  // one draw that code asked for in this frame
    Ref<Mesh> mesh;
    int submesh;
    Ref<Material> material;
    size_t firstPlace, placeCount;
    Ref<Camera> camera;
    bool hasCamera, hasBounds;
    int layer, properties;
    Bounds bounds;
};
struct WorldFlat {
    size_t firstVertex, vertexCount, firstIndex, indexCount;
    Ref<Texture> texture;
    NameId shader;
    Matrix4 place;
    int order, layer, properties;
    Ref<Camera> camera;
    bool hasCamera, isClipped;
    Rect clip;
};

// What was handed over for this frame. Kept, so that frames allocate nothing.
struct Handed {
    std::vector<Immediate> meshes;
    std::vector<Matrix4> places;
    std::vector<WorldFlat> flats;
    std::vector<FlatVertex> vertices;
    std::vector<uint16_t> indices;
    std::deque<PropertyBlock> properties;
    int propertiesUsed = 0;

    int Keep(const PropertyBlock* block) {
        if (!block || block->IsEmpty()) return -1;
        if (propertiesUsed == int(properties.size())) properties.emplace_back();
        properties[size_t(propertiesUsed)] = *block;
        return propertiesUsed++;
    }
    const PropertyBlock* Kept(int number) const { return number < 0 ? nullptr : &properties[size_t(number)]; }
    void Clear() {
        meshes.clear(), places.clear(), flats.clear(), vertices.clear(), indices.clear();
        propertiesUsed = 0;
    }
};

struct State {
    Event<> aboutToRender, rendered;
    Event<Camera&> beforeBlended;
    Handed handed;
    FrameTimings timings, next;
    double lastPresent = 0;
    uint64_t frame = 0;
    std::vector<Ref<Renderer>> changed;
};
Static<State> state;

// Device work outlives restarts of the game.
struct Lists {
    std::vector<std::unique_ptr<DrawList>> cameras;  // one for each camera drawn in a frame
    size_t used = 0;
    DrawList decals, screen, into;
    DeviceObject frameValues{DeviceObject::Kind::Buffer};
    std::unique_ptr<RenderTexture> smoothScreen;
    DrawList& Next() {
        if (used == cameras.size()) cameras.push_back(std::make_unique<DrawList>());
        return *cameras[used++];
    }
};
Lists& The() {
    static auto* const lists = new Lists;
    return *lists;
}

void Count(const DrawList& list) {
    state->next.drawCalls += list.Counts().calls;
    state->next.triangles += list.Counts().triangles;
}

Vector4 With(Vector4 color, float w) { return {color.x, color.y, color.z, w}; }

void SetEnvironment(Drawing::FrameValues& values) {
    const EnvironmentSettings& now = Environment::Current();
    const Light* const light = Light::First();
    Vector3 toSun = now.toSun.Normalized(), sun = now.sun;
    if (light) {
        toSun = -light->Owner().Forward();
        const Vector4 color = LinearOf(light->color) * light->intensity;
        sun = sun * color.XYZ();
    }
    values.toSun = Vector4(toSun);
    values.sun = Vector4(sun);
    values.shade = Vector4(now.shade);
    values.bounce = Vector4(now.bounce);
    values.ambient = Vector4(now.ambient);
    values.rim = With(LinearOf(now.rimColor), now.rimStrength);
    values.glint = LinearOf(now.glintColor);
    values.fog = With(LinearOf(now.fogColor), now.fog ? now.fogMaximum : 0);
    values.fogRange = {now.fogStart, 1 / Max(now.fogEnd - now.fogStart, 0.01f), 0, 0};
    values.skyLow = LinearOf(now.skyLow);
    values.skyMiddle = LinearOf(now.skyMiddle);
    values.skyTop = LinearOf(now.skyTop);
    values.glow = With(LinearOf(now.glowColor), now.glowStrength);
    values.glowAt = Vector4(now.glowAt.LengthSquared() > 0 ? now.glowAt.Normalized() : toSun, now.discAngle > 0 ? 2 * Sin(now.discAngle * 0.5f * DegreesToRadians) : -1);
    values.disc = With(LinearOf(now.discColor), now.stars);
    values.seaNear = LinearOf(now.seaNear);
    values.seaMiddle = LinearOf(now.seaMiddle);
    values.seaFar = LinearOf(now.seaFar);
    values.seaLine = LinearOf(now.seaLine);
    values.lagoon = LinearOf(now.lagoon);
    values.cloudLight = With(LinearOf(now.cloudLight), now.lamps);
    values.cloudShade = LinearOf(now.cloudShade);
}

void SendValues(const Drawing::FrameValues& values) {
    DeviceObject& buffer = The().frameValues;
    buffer.Make();
    glBindBuffer(GL_UNIFORM_BUFFER, buffer.Name());
    glBufferData(GL_UNIFORM_BUFFER, sizeof values, &values, GL_STREAM_DRAW);
    glBindBufferBase(GL_UNIFORM_BUFFER, 0, buffer.Name());
}

void SendCamera(const Camera& camera) {
    Drawing::FrameValues values;
    const Rect rect = camera.PixelRect();
    const float height = camera.orthographic ? 0 : Tan(camera.fieldOfView * 0.5f * DegreesToRadians);
    values.toClip = camera.ToClip();
    values.eye = Vector4(camera.Owner().Position(), float(Time::Now()));
    values.right = Vector4(camera.Owner().Right() * (height * camera.Aspect()));
    values.up = Vector4(camera.Owner().Up() * height);
    values.forward = Vector4(camera.Owner().Forward());
    values.screen = {rect.width, rect.height, 1 / Max(rect.width, 1.0f), 1 / Max(rect.height, 1.0f)};
    SetEnvironment(values);
    SendValues(values);
}

// Pixels from the lower left.
void SendScreen(Vector2 size) {
    Drawing::FrameValues values;
    values.toClip = Matrix4::Orthographic(0, size.x, 0, size.y, -1000, 1000);
    values.eye.w = float(Time::UnscaledNow());
    values.screen = {size.x, size.y, 1 / size.x, 1 / size.y};
    SetEnvironment(values);
    SendValues(values);
}

void FillFlat(const DrawList::Room& room, std::span<const FlatVertex> vertices, std::span<const uint16_t> indices) {
    std::copy(vertices.begin(), vertices.end(), room.vertices.begin());
    for (size_t i = 0; i < indices.size(); ++i) room.indices[i] = room.first + indices[i];
}

DrawList::Flat Described(const FlatBatch& batch) {
    DrawList::Flat flat;
    flat.shader = batch.shader;
    flat.texture = batch.texture.Get();
    flat.clip = batch.isClipped ? &batch.clip : nullptr;
    return flat;
}

bool IsSeenBy(const Camera& camera, const Ref<Camera>& wanted, bool hasWanted, int layer) {
    return hasWanted ? wanted.Get() == &camera : camera.cullingMask.Has(layer);
}

// Smooth edges on the screen need a target of their own: what the window offers cannot be changed, nor read back
// everywhere. Null: the window itself. Where a processor draws, only pictures that are kept are worth the time.
RenderTexture* ScreenTarget() {
    const int samples = Window::IsPictureWanted() ? 4 : Device::IsSoftware() ? 0 : Quality::AntiAliasing();
    if (samples < 2) return nullptr;
    std::unique_ptr<RenderTexture>& target = The().smoothScreen;
    if (!target || target->Samples() != samples)
        target.reset(&RenderTexture::Create("Screen", Screen::Width(), Screen::Height(), samples));
    if (target->Width() != Screen::Width() || target->Height() != Screen::Height()) target->Resize(Screen::Width(), Screen::Height());
    return target.get();
}

void AttachBuffers(const RenderTexture& target, Texture::Uploaded& on) {
    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    const GLsizei samples = target.Samples() > 1 ? Min(target.Samples(), int(most)) : 0;
    on.samples.Make();
    on.depth.Make();
    glBindRenderbuffer(GL_RENDERBUFFER, on.samples.Name());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, target.Width(), target.Height());
    glBindRenderbuffer(GL_RENDERBUFFER, on.depth.Name());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH_COMPONENT24, target.Width(), target.Height());
    glBindFramebuffer(GL_FRAMEBUFFER, on.drawn.Name());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, on.samples.Name());
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, on.depth.Name());
}

// Makes a target ready to be drawn into, and current.
void BindTarget(RenderTexture* target) {
    if (!target) target = ScreenTarget();
    if (!target) return glBindFramebuffer(GL_FRAMEBUFFER, 0);
    Texture::Uploaded& on = target->OnDevice();
    if (on.drawn.Make()) {
        AttachBuffers(*target, on);
        if (target != The().smoothScreen.get()) {
            on.resolved.Make();
            glBindFramebuffer(GL_FRAMEBUFFER, on.resolved.Name());
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, on.texture.Name(), 0);
        }
    }
    glBindFramebuffer(GL_FRAMEBUFFER, on.drawn.Name());
}

// Brings what was drawn to where it is wanted: the texture, or the window.
void FinishTarget(RenderTexture* target) {
    const bool isScreen = !target;
    if (isScreen) target = ScreenTarget();
    if (target) {
        Texture::Uploaded& on = target->OnDevice();
        const int width = target->Width(), height = target->Height();
        glBindFramebuffer(GL_READ_FRAMEBUFFER, on.drawn.Name());
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, isScreen ? 0 : on.resolved.Name());
        glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        const GLenum over[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_ATTACHMENT};  // spares phones from writing them to memory
        glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 2, over);
    }
    if (isScreen) {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        const GLenum depth = GL_DEPTH;
        glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &depth);
    }
}

void ClearTarget(const Rect& rect, bool color, bool depth, Color value) {
    if (!color && !depth) return;
    glEnable(GL_SCISSOR_TEST);
    glScissor(RoundToInt(rect.x), RoundToInt(rect.y), RoundToInt(rect.width), RoundToInt(rect.height));
    glDepthMask(true);
    glClearColor(value.r * value.a, value.g * value.a, value.b * value.a, value.a);
    glClear((color ? GLbitfield(GL_COLOR_BUFFER_BIT) : 0u) | (depth ? GLbitfield(GL_DEPTH_BUFFER_BIT) : 0u));
    glDisable(GL_SCISSOR_TEST);
}

}  // namespace

void Drawing::See(Camera& camera) {
    const auto planes = camera.FrustumPlanes();
    for (Renderer* const renderer : Renderer::Active())
        if (!renderer->forceOff && camera.cullingMask.Has(renderer->Owner().Layer()) && IsInFrustum(planes, renderer->WorldBounds()))
            renderer->isVisible = true;
}

void Drawing::Collect(Camera& camera, DrawList& list) {
    const auto planes = camera.FrustumPlanes();
    const std::vector<Renderer*>& renderers = Renderer::Active();
    for (size_t i = 0; i < renderers.size(); ++i) {
        Renderer& renderer = *renderers[i];
        if (renderer.forceOff || !camera.cullingMask.Has(renderer.Owner().Layer()) || !IsInFrustum(planes, renderer.WorldBounds())) continue;
        renderer.isVisible = true;
        renderer.Draw(list, camera);
    }
    const Handed& handed = state->handed;
    for (const Immediate& one : handed.meshes) {
        if (!one.mesh || !one.material || !IsSeenBy(camera, one.camera, one.hasCamera, one.layer)) continue;
        if (one.hasBounds && !IsInFrustum(planes, one.bounds)) continue;
        list.Add({.mesh = one.mesh.Get(), .submesh = one.submesh, .material = one.material.Get(), .renderer = handed.Kept(one.properties)},
                 std::span(handed.places).subspan(one.firstPlace, one.placeCount));
    }
    for (const WorldFlat& one : handed.flats) {
        if (!IsSeenBy(camera, one.camera, one.hasCamera, one.layer)) continue;
        DrawList::Flat flat;
        flat.shader = one.shader;
        flat.texture = one.texture.Get();
        flat.renderer = handed.Kept(one.properties);
        flat.order = one.order;
        flat.center = one.place.Position();
        flat.clip = one.isClipped ? &one.clip : nullptr;
        FillFlat(list.AddFlat(flat, int(one.vertexCount), int(one.indexCount), one.place),
                 std::span(handed.vertices).subspan(one.firstVertex, one.vertexCount),
                 std::span(handed.indices).subspan(one.firstIndex, one.indexCount));
    }
}

void Drawing::DrawCamera(Camera& camera, bool overOthers) {
    if (!Window::CanDraw()) return See(camera);
    DrawList& list = The().Next();
    list.Begin(camera.Owner().Position(), camera.Owner().Forward());
    Collect(camera, list);
    const CameraClear clear = overOthers && camera.clear == CameraClear::Sky ? CameraClear::Depth : camera.clear;
    if (clear == CameraClear::Sky) {
        static const NameId sky("sky");
        const Ref<Material> skybox = Environment::Current().skybox;
        DrawList::Flat flat;
        flat.shader = sky;
        flat.material = skybox.Get();
        const DrawList::Room room = list.AddFlat(flat, 3, 3);
        for (uint32_t i = 0; i < 3; ++i) {  // one triangle over all
            room.vertices[i] = {{i == 1 ? 3.0f : -1.0f, i == 2 ? 3.0f : -1.0f, 1}, {}, {}, {}};
            room.indices[i] = room.first + i;
        }
    }
    list.Finish();

    RenderTexture* const target = camera.target.Get();
    const Rect rect = camera.PixelRect();
    BindTarget(target);
    glViewport(RoundToInt(rect.x), RoundToInt(rect.y), RoundToInt(rect.width), RoundToInt(rect.height));
    ClearTarget(rect, clear == CameraClear::Color, clear != CameraClear::Nothing, camera.backgroundColor);
    SendCamera(camera);
    list.DrawSolid();
    if (!overOthers && state->beforeBlended.Count() > 0) {
        DrawList& decals = The().decals;
        decals.Begin(camera.Owner().Position(), camera.Owner().Forward());
        decalCamera = &camera;
        state->beforeBlended.Raise(camera);
        decalCamera = nullptr;
        decals.UseOnly(nullptr);
        decals.Finish();
        glEnable(GL_POLYGON_OFFSET_FILL);
        glPolygonOffset(-1, -1);
        decals.DrawSolid();
        decals.DrawBlended();
        glDisable(GL_POLYGON_OFFSET_FILL);
        Count(decals);
    }
    list.DrawBlended();
    Count(list);
}

void Drawing::DrawNow(Camera& camera) {
    DrawCamera(camera, camera.kind == CameraKind::Overlay);
    for (const Ref<Camera>& over : camera.stack)
        if (over && over->IsActiveAndEnabled()) DrawCamera(*over, true);
    if (Window::CanDraw() && camera.target) FinishTarget(camera.target.Get());
}

void Drawing::DrawAgain(Renderer& renderer, int submesh, Material& material) {
    if (!decalCamera) return;
    The().decals.UseOnly(&material, submesh);
    renderer.Draw(The().decals, *decalCamera);
}

void Drawing::TellVisibility() {
    std::vector<Ref<Renderer>>& changed = state->changed;
    changed.clear();
    for (Renderer* const renderer : Renderer::Active())
        if (renderer->isVisible != renderer->wasVisible) changed.emplace_back(renderer);
    for (const Ref<Renderer>& renderer : changed) {
        if (!renderer) continue;
        renderer->wasVisible = renderer->isVisible;
        (renderer->isVisible ? renderer->BecameVisible : renderer->BecameInvisible).Raise();
    }
}

void Drawing::DrawFrame() {
    const double start = Time::RealNow();
    ++state->frame;
    state->next = {};
    const Vector2 size = Screen::Size();
    The().used = 0;
    state->aboutToRender.Raise();
    DebugPages::Draw();

    for (Renderer* const renderer : Renderer::Active()) renderer->isVisible = false;
    static auto* const cameras = new std::vector<Ref<Camera>>;
    cameras->assign(Camera::Enabled().begin(), Camera::Enabled().end());
    std::erase_if(*cameras, [](const Ref<Camera>& camera) { return camera->kind != CameraKind::Base; });
    // Those that draw into textures first: others may show what they drew.
    const auto isEarlier = [](const Ref<Camera>& a, const Ref<Camera>& b) {
        return std::pair(!a->target, a->depth) < std::pair(!b->target, b->depth);
    };
    for (auto next = cameras->begin(); next != cameras->end(); ++next)  // in place: the library's stable sort allocates
        std::rotate(std::upper_bound(cameras->begin(), next, *next, isEarlier), next, next + 1);
    const bool isDrawn = Window::CanDraw();
    if (isDrawn && (cameras->empty() || cameras->back()->target)) {
        BindTarget(nullptr);
        ClearTarget({0, 0, size.x, size.y}, true, true, Color::Black());
    }
    for (const Ref<Camera>& camera : *cameras)
        if (camera) DrawNow(*camera);
    DrawList& screen = The().screen;
    if (isDrawn) {
        FinishTarget(nullptr);
        glViewport(0, 0, int(size.x), int(size.y));
        SendScreen(size);
        screen.Finish(DrawList::Sorting::AsAdded);
        screen.DrawInOrder();
        Count(screen);
    }
    screen.Begin({}, Vector3::Forward());
    state->handed.Clear();
    const double drawn = Time::RealNow();
    if (isDrawn) Window::Present();
    const double shown = Time::RealNow();

    FrameTimings& next = state->next;
    next.cpuRender = float((drawn - start) * 1000);
    next.presentWait = float((shown - drawn) * 1000);
    next.cpuFrame = state->lastPresent > 0 ? float((shown - state->lastPresent) * 1000) : -1;
    next.cpuMain = next.cpuFrame >= 0 ? next.cpuFrame - next.presentWait : -1;
    state->lastPresent = shown;
    state->timings = next;
    TellVisibility();
    state->rendered.Raise();
}

Event<>& Graphics::AboutToRender() { return state->aboutToRender; }
Event<>& Graphics::Rendered() { return state->rendered; }
Event<Camera&>& Graphics::BeforeBlended() { return state->beforeBlended; }

void Graphics::DrawMesh(Mesh& mesh, int submesh, Material& material, const Matrix4& place, const DrawSettings& settings) {
    DrawMeshInstanced(mesh, submesh, material, {&place, 1}, settings);
}
void Graphics::DrawMeshInstanced(Mesh& mesh, int submesh, Material& material, std::span<const Matrix4> places, const DrawSettings& settings) {
    if (places.empty()) return;
    Handed& handed = state->handed;
    handed.meshes.push_back({&mesh, submesh, &material, handed.places.size(), places.size(), settings.camera, bool(settings.camera),
                             settings.bounds != nullptr, settings.layer, handed.Keep(settings.properties), settings.bounds ? *settings.bounds : Bounds()});
    handed.places.insert(handed.places.end(), places.begin(), places.end());
}
void Graphics::DrawRenderer(Renderer& renderer, int submesh, Material& material) { Drawing::DrawAgain(renderer, submesh, material); }

void Graphics::DrawOverScreen(const FlatBatch& batch) {
    DrawList::Flat flat = Described(batch);
    flat.renderer = state->handed.Kept(state->handed.Keep(batch.properties));
    FillFlat(The().screen.AddFlat(flat, int(batch.vertices.size()), int(batch.indices.size())), batch.vertices, batch.indices);
}
void Graphics::DrawInto(RenderTexture& target, const FlatBatch& batch, Color clear) {
    if (!Device::Context()) return;
    DrawList& list = The().into;
    list.Begin({}, Vector3::Forward());
    DrawList::Flat flat = Described(batch);
    flat.renderer = batch.properties;
    FillFlat(list.AddFlat(flat, int(batch.vertices.size()), int(batch.indices.size())), batch.vertices, batch.indices);
    list.Finish(DrawList::Sorting::AsAdded);
    BindTarget(&target);
    glViewport(0, 0, target.Width(), target.Height());
    if (std::exchange(target.OnDevice().drawnInFrame, state->frame) != state->frame)
        ClearTarget({0, 0, float(target.Width()), float(target.Height())}, true, true, clear);
    SendScreen(target.Size());
    list.DrawInOrder();
    Count(list);
    FinishTarget(&target);
}
void Graphics::DrawInWorld(const FlatBatch& batch, const Matrix4& place, int order, const DrawSettings& settings) {
    Handed& handed = state->handed;
    handed.flats.push_back({handed.vertices.size(), batch.vertices.size(), handed.indices.size(), batch.indices.size(), batch.texture, batch.shader,
                            place, order, settings.layer, handed.Keep(batch.properties), settings.camera, bool(settings.camera), batch.isClipped,
                            batch.clip});
    handed.vertices.insert(handed.vertices.end(), batch.vertices.begin(), batch.vertices.end());
    handed.indices.insert(handed.indices.end(), batch.indices.begin(), batch.indices.end());
}

bool Graphics::HasDevice() { return Device::Context() != 0; }
std::string Graphics::DeviceName() { return Device::Name(); }
std::string Graphics::ApiName() { return Device::Api(); }

FrameTimings FrameTimings::Latest() { return state->timings; }

void Graphics::Start() {
    RegisterPictureLoaders();
    Loop::Animation().Add(&Animation::Run);
    Loop::Picture().Add(&Drawing::DrawFrame);
    BeforeBlended().Add(&Projector::DrawAll);
}

}  // namespace engine
