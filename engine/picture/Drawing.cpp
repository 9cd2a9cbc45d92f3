/*
 * Turns the enabled cameras into the picture in the window, once a frame. DrawFrame orders the
 * base cameras, and each goes through DrawCamera: Collect finds the renderers in view and has them
 * fill a DrawList, of which the solid parts are drawn first, then decals, then the blended parts.
 * Cameras stacked on a base camera follow it, and the list over the screen comes last. Lists,
 * sighting and counts are shared by all cameras, so cameras must be drawn one after another.
 */
#include "engine/picture/Drawing.h"

#include "engine/core/Static.h"
#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "engine/picture/Cover.h"
#include "engine/picture/DebugPages.h"
#include "engine/picture/DrawingCost.h"
#include "engine/picture/DrawingTally.h"
#include "engine/picture/Environment.h"
#include "engine/picture/FrameValues.h"
#include "engine/picture/Pipeline.h"
#include "engine/picture/StudioLight.h"
#include "engine/picture/Targets.h"
#include "engine/picture/Window.h"

#include <GLES3/gl3.h>

#include <algorithm>

namespace engine {
namespace {

struct DrawingState {
    Event<> aboutToRender, rendered;
    Event<Camera&> beforeBlended;
    Handed handed;
    // `next` gathers the counts while a frame is drawn and becomes `timings` at its end, so
    // readers of Timings() get a finished frame.
    FrameTimings timings, next;
    double lastPresent = 0;
    uint64_t frame = 0;
    bool isScreenCovered = false;
    std::vector<Ref<Renderer>> changed;
};
Static<DrawingState> drawing;

// What a camera finds.
struct Sighting {
    struct Seen {
        Renderer* renderer;
        Bounds bounds;
    };
    std::vector<Seen> seen;
    Cover cover;
    // Left by the last camera that looked at everything, so that one stacked on it need not.
    uint32_t shownLayers = ~0u;
    // Filled with every active renderer that the mask left out, in view or not, so the next camera
    // still has to test them against its own frustum.
    std::vector<Ref<Renderer>> ofOtherLayers;
};

// A thousand renderers lie all over the memory: waiting for them takes longer than looking at them.
void FetchAhead(std::span<Renderer* const> all, size_t now) {
    // Works in two steps: at 0 it fetches renderer 8 and the object that owns renderer 4. Finding
    // that owner reads renderer 4 itself, which was fetched four turns before.
    constexpr size_t Ahead = 4;
    const auto fetch = [](const void* object, size_t bytes) {
        for (size_t at = 0; at < bytes; at += 64) __builtin_prefetch(static_cast<const char*>(object) + at);
    };
    if (now + 2 * Ahead < all.size()) fetch(all[now + 2 * Ahead], sizeof(MeshRenderer));
    if (now + Ahead < all.size()) fetch(&all[now + Ahead]->Owner(), sizeof(SceneObject));
}

// Device work outlives restarts of the game.
struct Lists {
    // Held by pointer, so a list that Next() gave out stays where it is when the vector grows.
    std::vector<std::unique_ptr<DrawList>> cameras;  // one for each camera drawn in a frame
    size_t used = 0;
    DrawList decals, screen;
    Sighting sighting;
    DrawList& Next() {
        if (used == cameras.size()) cameras.push_back(std::make_unique<DrawList>());
        return *cameras[used++];
    }
};
Lists& TheLists() {
    static auto* const lists = new Lists;
    return *lists;
}

}  // namespace

Event<>& Drawing::AboutToRender() { return drawing->aboutToRender; }
Event<>& Drawing::Rendered() { return drawing->rendered; }
Event<Camera&>& Drawing::BeforeBlended() { return drawing->beforeBlended; }
Handed& Drawing::HandedOver() { return drawing->handed; }
DrawList& Drawing::OverScreen() { return TheLists().screen; }
const FrameTimings& Drawing::Timings() { return drawing->timings; }
uint64_t Drawing::FrameNumber() { return drawing->frame; }

// Holds for the current frame only: DrawFrame clears it just before AboutToRender, so a call from
// there on counts, and one made before DrawFrame is lost.
void Drawing::CoverScreen() { drawing->isScreenCovered = true; }

void Drawing::Count(const DrawList& list) {
    drawing->next.drawCalls += list.Counts().calls;
    drawing->next.triangles += list.Counts().triangles;
}

// Stamps what the camera would see without drawing it, so that visibility events still come when
// there is no picture. Only watched renderers matter for that.
void Drawing::See(Camera& camera) {
    const auto planes = camera.FrustumPlanes();
    for (Renderer* const renderer : Renderer::Watched()) {
        if (renderer->WasSeen() || renderer->forceOff || !camera.cullingMask.Has(renderer->Owner().Layer())) continue;
        if (IsInFrustum(planes, renderer->WorldBounds())) renderer->seenIn = Renderer::picture;
    }
}

void Drawing::SeeWithStack(Camera& camera) {
    See(camera);
    for (const Ref<Camera>& over : camera.stack)
        if (over && over->IsActiveAndEnabled()) See(*over);
}

void Drawing::Collect(Camera& camera, DrawList& list, bool overOthers) {
    constexpr float groundTo = 120;  // metres to the middle
    Sighting& sighting = TheLists().sighting;
    const auto planes = camera.FrustumPlanes();
    const Vector3 eye = camera.Owner().Position();
    sighting.seen.clear();
    sighting.cover.Begin(camera);
    const auto look = [&](Renderer& renderer) {
        if (renderer.forceOff) return;
        const Bounds bounds = renderer.WorldBounds();
        if (!IsInFrustum(planes, bounds)) return;
        // Stamped before the cover is asked, so a renderer hidden behind the ground still counts
        // as seen.
        renderer.seenIn = Renderer::picture;
        sighting.seen.push_back({&renderer, bounds});
        if (renderer.isGround && !camera.orthographic && renderer.DrawnMesh() &&
            Distance(bounds.center, eye) < groundTo)
            sighting.cover.Add(*renderer.DrawnMesh(), renderer.Owner().World());
    };
    // If the last full look showed layers 0111 and this camera wants 1000, no bit is shared, and
    // all it can want was set aside. With one shared bit it must look at everything again.
    if (overOthers && (camera.cullingMask.bits & sighting.shownLayers) == 0) {
        for (const Ref<Renderer>& renderer : sighting.ofOtherLayers)
            if (renderer && renderer->IsActiveAndEnabled() && camera.cullingMask.Has(renderer->Owner().Layer()))
                look(*renderer);
    } else {
        sighting.shownLayers = camera.cullingMask.bits;
        sighting.ofOtherLayers.clear();
        const std::span<Renderer* const> all = Renderer::Active();
        for (size_t i = 0; i < all.size(); ++i) {
            FetchAhead(all, i);
            if (camera.cullingMask.Has(all[i]->Owner().Layer())) look(*all[i]);
            else sighting.ofOtherLayers.emplace_back(all[i]);
        }
    }
    // Hiding is tested only now, in a second pass, because the cover must hold all ground first: a
    // renderer may come before the hill in front of it.
    sighting.cover.Finish();
    std::erase_if(sighting.seen, [&](const Sighting::Seen& one) { return sighting.cover.Hides(one.bounds); });
    constexpr int HandedBeyondBudget = 50'000;  // triangles of meshes without objects, such as a city
    int ofScene = 0;
    // Fills the list anew until the budget accepts it. Handed meshes count only beyond their
    // allowance: with 900,000 triangles of the scene and 100,000 handed, the budget is asked about
    // 950,000; with 30,000 handed, about 900,000.
    do {
        list.Begin(eye, camera.Owner().Forward());
        for (const Sighting::Seen& one : sighting.seen) one.renderer->Draw(list, camera);
        ofScene = list.TrianglesAdded();
        drawing->handed.AddTo(list, camera);
    } while (!list.Budget().Accepts(Max(ofScene, list.TrianglesAdded() - HandedBeyondBudget)));
}

static void AddSky(Camera& camera, DrawList& list) {
    static const NameId sky("sky"), starry("starry");
    const EnvironmentSettings& place = StudioLight::SeenBy(camera);
    DrawList::Flat flat;
    // Counts only where the place has no skybox material, since a material's shader goes before
    // this one.
    flat.shader = place.stars > 0 ? starry : sky;
    flat.material = place.skybox.Get();
    const DrawList::Room room = list.AddFlat(flat, 3, 3);
    for (uint32_t i = 0; i < 3; ++i) {  // one triangle over all
        // The corners are (-1, -1), (3, -1) and (-1, 3). The square from -1 to 1 fits inside, its
        // corner (1, 1) just touching the long edge.
        room.vertices[i] = {{i == 1 ? 3.0f : -1.0f, i == 2 ? 3.0f : -1.0f, 1}, {}, {}, {}};
        room.indices[i] = room.first + i;
    }
}

// What is drawn again, with other materials, over itself.
void Drawing::DrawDecals(Camera& camera) {
    DrawList& decals = TheLists().decals;
    decals.Begin(camera.Owner().Position(), camera.Owner().Forward());
    // DrawAgain works only while this is set, so it must be set before the handlers run and
    // cleared after them.
    decalCamera = &camera;
    drawing->beforeBlended.Raise(camera);
    Pipeline::DrawBeforeBlended(camera);
    decalCamera = nullptr;
    decals.UseOnly(nullptr);
    decals.Finish();
    glEnable(GL_POLYGON_OFFSET_FILL);
    // Decals lie at the same depth as the surface beneath. The negative offset draws them slightly
    // nearer so they don't flicker against it; it is device state, so it must be turned off again
    // for later draws.
    glPolygonOffset(-1, -1);
    decals.DrawSolid();
    decals.DrawBlended();
    glDisable(GL_POLYGON_OFFSET_FILL);
    Count(decals);
}

void Drawing::DrawCamera(Camera& camera, bool overOthers) {
    // Marks only this camera's view; DrawNow goes through the stack itself.
    if (!Window::CanDraw()) return See(camera);
    DrawList& list = TheLists().Next();
    Collect(camera, list, overOthers);
    // A sky drawn by a camera on top would paint over the cameras below it, so such a camera
    // clears only the depth.
    const CameraClear clear = overOthers && camera.clear == CameraClear::Sky ? CameraClear::Depth : camera.clear;
    if (clear == CameraClear::Sky) AddSky(camera, list);
    list.Finish();

    RenderTexture* const target = camera.target.Get();
    const Rect rect = camera.PixelRect();
    Targets::Bind(target);
    glViewport(RoundToInt(rect.x), RoundToInt(rect.y), RoundToInt(rect.width), RoundToInt(rect.height));
    // The sky covers all, but chips would fetch the last picture first.
    const bool isNew = clear == CameraClear::Color || clear == CameraClear::Sky;
    Targets::Clear(rect, isNew, clear != CameraClear::Nothing, camera.backgroundColor);
    FrameValues::Send(camera);
    list.DrawSolid();
    // Between the two passes, because decals need the depth of the solid parts, and blended parts
    // must go over them.
    if (!overOthers && (drawing->beforeBlended.Count() > 0 || Pipeline::Rendering())) DrawDecals(camera);
    list.DrawBlended();
    Count(list);
}

void Drawing::DrawNow(Camera& camera) {
    // With all bits set, a camera that wants any layer shares one, so the first of a stack looks
    // at everything and never uses what another stack set aside.
    TheLists().sighting.shownLayers = ~0u;
    DrawCamera(camera, camera.kind == CameraKind::Overlay);
    for (const Ref<Camera>& over : camera.stack)
        if (over && over->IsActiveAndEnabled()) DrawCamera(*over, true);
    if (Window::CanDraw() && camera.target) Targets::Finish(*camera.target);
}

void Drawing::DrawAgain(Renderer& renderer, int submesh, Material& material) {
    if (!decalCamera) return;
    TheLists().decals.UseOnly(&material, submesh);
    renderer.Draw(TheLists().decals, *decalCamera);
}

void Drawing::TellVisibility() {
    std::vector<Ref<Renderer>>& changed = drawing->changed;
    changed.clear();
    // Gathered first and told afterwards: a handler may add or destroy renderers, which would
    // disturb a walk through the watched ones. The references turn empty for those destroyed on
    // the way.
    for (Renderer* const renderer : Renderer::Watched())
        if (renderer->WasSeen() != renderer->wasVisible) changed.emplace_back(renderer);
    for (const Ref<Renderer>& renderer : changed) {
        if (!renderer) continue;
        // Set before the event, so a handler already finds the new value.
        renderer->wasVisible = renderer->WasSeen();
        (renderer->wasVisible ? renderer->becameVisible : renderer->becameInvisible).Raise();
    }
}

void Drawing::DrawAll(const std::vector<Ref<Camera>>& cameras) {
    const Vector2 size = Screen::Size();
    // Cameras with a target come first, so if the last one has a target, none draws to the window
    // and it must be cleared here.
    const bool isEmpty = cameras.empty() || cameras.back()->target || drawing->isScreenCovered;
    for (const Ref<Camera>& camera : cameras) {
        if (!camera) continue;
        // Behind a covered screen, cameras of the window only mark what they see; those that draw
        // into textures are still drawn.
        if (drawing->isScreenCovered && !camera->target) SeeWithStack(*camera);
        else DrawNow(*camera);
    }
    if (!Window::CanDraw()) return;
    if (isEmpty) {
        Targets::Bind(nullptr);
        Targets::ClearAll();
    }
    Texture* const world = Targets::BeginWindow();
    glViewport(0, 0, int(size.x), int(size.y));
    FrameValues::SendFlat(size);
    if (world) {  // drawn instead of copied: so it's one pass with the interface
        DrawList& list = TheLists().Next();
        list.Begin({}, Vector3::Forward());
        list.AddOverAll(world, size);
        list.Finish(DrawList::Sorting::AsAdded);
        list.DrawInOrder();
    }
    DrawList& screen = TheLists().screen;
    screen.Finish(DrawList::Sorting::AsAdded);
    screen.DrawInOrder();
    Targets::EndWindow();
    Count(screen);
}

// Those that draw into textures first: others may show what they drew.
static const std::vector<Ref<Camera>>& CamerasInOrder() {
    static auto* const cameras = new std::vector<Ref<Camera>>;
    cameras->assign(Camera::Enabled().begin(), Camera::Enabled().end());
    std::erase_if(*cameras, [](const Ref<Camera>& camera) { return camera->kind != CameraKind::Base; });
    const auto isEarlier = [](const Ref<Camera>& a, const Ref<Camera>& b) {
        // False sorts before true, so a camera with a target and depth 5 comes before one of the
        // window with depth 0; depth decides only within each group.
        return std::pair(!a->target, a->depth) < std::pair(!b->target, b->depth);
    };
    // Insertion sort: each camera is rotated to behind the last one that is not later than it, so
    // cameras of equal depth keep their order.
    for (auto next = cameras->begin(); next != cameras->end(); ++next)  // in place: the library's stable sort allocates
        std::rotate(std::upper_bound(cameras->begin(), next, *next, isEarlier), next, next + 1);
    return *cameras;
}

void Drawing::DrawFrame() {
    const double start = Time::RealNow();
    ++drawing->frame;
    drawing->next = {};
    TheLists().used = 0;
    Pipeline::Begin();
    drawing->isScreenCovered = false;
    drawing->aboutToRender.Raise();
    DebugPages::Draw();

    // Must change before any camera is drawn, since renderers in view are stamped with this
    // number.
    ++Renderer::picture;
    const std::vector<Ref<Camera>>& cameras = CamerasInOrder();
    Targets::SetSmooth(!drawing->isScreenCovered && std::ranges::any_of(cameras, [](const Ref<Camera>& camera) {
        return !camera->target && camera->allowAntiAliasing;
    }));
    const bool isDrawn = Window::CanDraw();
    DrawAll(cameras);
    if (isDrawn && DrawingCost::IsWanted()) {
        // Each run draws the whole frame again, so counts and used lists start over. The handed
        // meshes and the screen list must still be full here, which is why they are emptied only
        // below.
        DrawingCost::Run([&cameras] {
            drawing->next = {};
            TheLists().used = 0;
            DrawAll(cameras);
            return DrawCounts{drawing->next.drawCalls, drawing->next.triangles};
        });
    }
    // Begun at the end of the frame rather than its start, so that whatever is put on it before
    // the next drawing is kept.
    TheLists().screen.Begin({}, Vector3::Forward());
    drawing->handed.Clear();
    const double drawn = Time::RealNow();
    if (isDrawn) Window::Present();
    NoteTimings(start, drawn, Time::RealNow(), isDrawn);
    TellVisibility();
    drawing->rendered.Raise();
}

// From the start of the frame's drawing to its end, and to when it was shown.
void Drawing::NoteTimings(double start, double drawn, double shown, bool isDrawn) {
    FrameTimings& next = drawing->next;
    // In a minimised window the counts stay at zero instead.
    if (!isDrawn && !Window::IsMinimised()) {  // left out: what the last one took still tells
        next.drawCalls = drawing->timings.drawCalls;
        next.triangles = drawing->timings.triangles;
    }
    next.cpuRender = float((drawn - start) * 1000);
    next.presentWait = float((shown - drawn) * 1000);
    // If the last frame was shown at 1.000 s and this one starts at 1.010, is drawn at 1.014 and
    // shown at 1.016, then cpuRender is 4 ms, presentWait 2, cpuFrame 16 and cpuMain 14. The first
    // frame has nothing to measure from and gets -1.
    next.cpuFrame = drawing->lastPresent > 0 ? float((shown - drawing->lastPresent) * 1000) : -1;
    next.cpuMain = next.cpuFrame >= 0 ? next.cpuFrame - next.presentWait : -1;
    drawing->lastPresent = shown;
    drawing->timings = next;
    DrawingTally::EndFrame();
}

}  // namespace engine
