/*
 * Turns canvases into batches of triangles for each picture, and finds the graphics under a point.
 * Refresh walks the active objects into units, nodes and scopes when the version has moved on;
 * EvaluateScopes then works out visibility, alpha and cuts from the top down. Draw and CollectHits
 * both need these two in that order, after Layout::Settle. Draw takes the units from back to
 * front, CollectHits from front to back. They share one State, whose lists must not be rebuilt
 * while units are drawn.
 */
#include "engine/interface/InterfaceTree.h"

#include "engine/core/Static.h"
#include "engine/input/Screen.h"
#include "engine/interface/Mask.h"
#include "engine/picture/Camera.h"
#include "engine/scene/Loop.h"

#include <algorithm>

namespace engine {

struct InterfaceTree::State {
    std::vector<Ref<Canvas>> canvases;
    bool rootsAreOld = false, isDrawing = false;
    bool cutsChanged = false;  // since the last picture
    Vector2 screen;
    // They start apart, so that the first Refresh builds the lists.
    uint32_t version = 1, listed = 0;  // of the tree, and of the lists below
    std::vector<Scope> scopes;
    std::vector<Unit> units;
    // Units in use during a walk; the vector may still hold more from the walk before.
    size_t unitCount = 0;
    std::vector<int> drawOrder;  // of one unit's nodes
    PropertyBlock values;
};

InterfaceTree::State& InterfaceTree::Now() {
    static Static<State> state;
    return *state;
}

void InterfaceTree::Changed() { ++Now().version; }
void InterfaceTree::RootsChanged() { Now().rootsAreOld = true; }
void InterfaceTree::Add(Canvas& canvas) {
    // Ended canvases stay as empty references until another is added, so the loops over the list
    // check for them.
    std::erase(Now().canvases, nullptr);
    Now().canvases.push_back(&canvas);
    Changed();
    RootsChanged();
}

void InterfaceTree::FollowScreen() {
    State& s = Now();
    const Vector2 screen = Screen::Size();
    if (!s.rootsAreOld && s.screen == screen) return;
    // Lowered before the roots follow, so that a RootsChanged on the way still counts for the next
    // call.
    s.rootsAreOld = false;
    s.screen = screen;
    FollowRoots(false);
}

void InterfaceTree::FollowRoots(bool camerasOnly) {
    for (const Ref<Canvas>& canvas : Now().canvases)
        if (canvas && (!camerasOnly || canvas->Mode() == CanvasMode::Camera) && canvas->IsRoot())
            if (RectTransform* const rect = RectTransform::Of(canvas->Owner())) rect->Follow();
}

static Ref<Camera> CameraOf(const Ref<Canvas>& root) {
    if (!root || root->Mode() == CanvasMode::Overlay) return nullptr;
    // The canvas's own camera comes first; the main one stands in only for canvases in the world.
    // A camera canvas without a camera gets none, and its points are then taken as pixels, as in
    // an overlay.
    return root->GetCamera() ? root->GetCamera() : root->Mode() == CanvasMode::World ? Camera::Main() : nullptr;
}
Ray InterfaceTree::ScreenRay(const Ref<Canvas>& root, Vector2 screen) {
    if (const Ref<Camera> camera = CameraOf(root)) return camera->ScreenRay(screen);
    return {{screen.x, screen.y, -100000}, Vector3::Forward()};
}
Vector2 InterfaceTree::WorldToScreen(const Ref<Canvas>& root, Vector3 world) {
    if (const Ref<Camera> camera = CameraOf(root)) return camera->WorldToScreen(world).XY();
    return world.XY();
}

void InterfaceTree::Refresh() {
    State& s = Now();
    if (s.listed == s.version || s.isDrawing) return;  // handlers may ask for hits while the lists are walked
    s.listed = s.version;
    // Scope 0 belongs to no object: visible, full alpha, uncut. Root canvases have it as their
    // parent.
    s.scopes.assign(1, Scope());
    s.unitCount = 0;
    for (const Ref<Canvas>& canvas : s.canvases)
        if (canvas && canvas->Owner().IsActiveInTree() && canvas->IsRoot()) Walk(canvas->Owner(), 0, 0);
    // Units left over from a larger walk must go before the sort, or they would be drawn with
    // their old nodes.
    s.units.resize(s.unitCount);
    // Back to front: world canvases, camera canvases, overlays, and within these by sorting order.
    // The serial, the order of the walk, settles ties, as std::sort isn't stable.
    std::sort(s.units.begin(), s.units.end(), [](const Unit& a, const Unit& b) {
        return a.rank != b.rank ? a.rank < b.rank : a.order != b.order ? a.order < b.order : a.serial < b.serial;
    });
}

// Adds an object and then its active children, so parents come first in all lists. The scope and
// unit passed in are those around the object; its own replace them for what lies below. The
// outermost call has to be for a root canvas, which makes a unit, or graphics would have none to
// go to.
void InterfaceTree::Walk(SceneObject& object, int scope, size_t unit) {
    State& s = Now();
    const auto get = [&]<class T>(Ref<T>& into) { into = object.GetComponent<T>(); };
    Scope own;
    get(own.canvas), get(own.group), get(own.window), get(own.shape);
    const bool isLifted = own.canvas && own.canvas->OverridesSorting();  // out of the masks around it, too
    // Taken before the object's own scope is made, so that a mask cuts what is below it but not
    // its own graphic. A lifted canvas takes scope 0, which cuts nothing.
    const int cutScope = isLifted ? 0 : scope;
    if (own.canvas || own.group || own.window || own.shape) {
        own.parent = scope;
        own.rect = RectTransform::Of(object);
        scope = int(s.scopes.size());
        // A nested canvas that doesn't override sorting gets a scope, but its graphics stay in the
        // unit around it.
        if (own.canvas && (own.canvas->IsRoot() || own.canvas->OverridesSorting())) {
            unit = s.unitCount++;
            if (s.units.size() <= unit) s.units.emplace_back();
            Unit& made = s.units[unit];
            made.nodes.clear();
            made.canvas = own.canvas;
            made.root = own.canvas->Root();
            made.rank = made.root->Mode() == CanvasMode::Overlay ? 2 : made.root->Mode() == CanvasMode::Camera ? 1 : 0;
            made.order = own.canvas->SortingOrder();
            made.serial = int(unit);
            // The slot may still hold batches of an earlier walk; this makes UpdateNodes report a
            // change, so they are put together anew.
            made.isNew = true;
        }
        s.scopes.push_back(own);
    }
    for (Component* const component : object.Components())
        if (Graphic* const graphic = ComponentAs<Graphic>(component))
            s.units[unit].nodes.push_back({graphic, scope, cutScope, own.shape && !own.shape->showGraphic});
    // Asking the child alone is enough: everything above it is known to be active by now.
    for (SceneObject* const child : object.Children())
        if (child->IsActive()) Walk(*child, scope, unit);
}

void InterfaceTree::EvaluateScopes() {
    State& s = Now();
    // Parents are stored before their children, so the values above are already those of this
    // evaluation.
    for (size_t i = 1; i < s.scopes.size(); ++i) {
        Scope& scope = s.scopes[i];
        const Scope& above = s.scopes[size_t(scope.parent)];
        scope.isVisible = above.isVisible && (!scope.canvas || scope.canvas->IsEnabled());
        scope.alpha = above.alpha;
        scope.blocks = above.blocks;
        // Two nested groups of alpha 0.5 give 0.25; if the inner one stands alone, it gives 0.5. A
        // disabled group passes on what is above it.
        if (scope.group && scope.group->IsEnabled()) {
            const bool alone = scope.group->standsAlone;
            scope.alpha = scope.group->alpha * (alone ? 1 : above.alpha);
            scope.blocks = scope.group->blocksRaycasts && (alone || above.blocks);
        }
        const bool isLifted = scope.canvas && scope.canvas->OverridesSorting(), isCut = above.isClipped && !isLifted;
        // An enabled shape replaces the one above it, so only the innermost cuts a graphic, while
        // windows narrow each other. Stored as the index of its scope, -1 for none.
        scope.shapeScope = scope.shape && scope.shape->IsEnabled() && scope.rect ? int(i)
                           : isLifted                                            ? -1
                                                                                 : above.shapeScope;
        const Rect before = scope.clip;
        const bool wasClipped = std::exchange(scope.isClipped, isCut);
        scope.clip = isCut ? above.clip : Rect();
        if (scope.window && scope.window->IsEnabled() && scope.rect) CutByWindow(scope);
        // Collected until a Draw has finished: CollectHits evaluates too, and its comparison would
        // otherwise use up the change.
        s.cutsChanged |= scope.isClipped != wasClipped || scope.clip != before;
    }
}

void InterfaceTree::CutByWindow(Scope& scope) {
    const Rect rect = scope.rect->GetRect();
    const Vector4 padding = scope.window->padding;
    const float left = rect.x + padding.x, right = rect.Right() - padding.z;
    const float bottom = rect.y + padding.y, top = rect.Top() - padding.w;
    const Ref<Canvas> root = scope.rect->RootCanvas();
    Vector2 low(Infinity, Infinity), high(-Infinity, -Infinity);
    // All four corners are needed, since the canvas may be turned: the clip is the upright box
    // around them on the screen.
    for (const Vector2 corner :
         {Vector2(left, bottom), Vector2(left, top), Vector2(right, top), Vector2(right, bottom)}) {
        const Vector2 at = WorldToScreen(root, scope.rect->Owner().ToWorld(Vector3(corner)));
        low = {Min(low.x, at.x), Min(low.y, at.y)};
        high = {Max(high.x, at.x), Max(high.y, at.y)};
    }
    // Only the overlap with the clip from above remains: 50 to 200 there and 10 to 90 here leave
    // 50 to 90, a width of 40.
    if (scope.isClipped) {
        low = {Max(low.x, scope.clip.x), Max(low.y, scope.clip.y)};
        high = {Min(high.x, scope.clip.Right()), Min(high.y, scope.clip.Top())};
    }
    scope.isClipped = true;
    // Windows that miss each other would give a negative size. It becomes 0, and UpdateNodes hides
    // what is below.
    scope.clip = {low.x, low.y, Max(high.x - low.x, 0.0f), Max(high.y - low.y, 0.0f)};
}

void InterfaceTree::Draw() {
    State& s = Now();
    FollowRoots(true);  // their cameras have moved
    Layout::Settle();
    Refresh();
    EvaluateScopes();
    // From here on Refresh returns early, so references into the lists stay valid; a change made
    // by a handler waits for the next one.
    s.isDrawing = true;
    for (Unit& unit : s.units) {
        // A failure costs the drawing of one unit, and the flags below are still reset.
        try {
            DrawUnit(unit);
        } catch (...) { Log::CurrentException("drawing the interface"); }
    }
    s.isDrawing = s.cutsChanged = false;
}

bool InterfaceTree::UpdateNodes(Unit& unit) {
    State& s = Now();
    // The exchange stands first, so that isNew is cleared whatever else decides. Outside overlays
    // the triangles are put together for each picture.
    bool changed = std::exchange(unit.isNew, false) || s.cutsChanged || unit.root->Mode() != CanvasMode::Overlay;
    for (size_t i = 0; i < unit.nodes.size(); ++i) {
        Node& node = unit.nodes[i];
        Graphic* const graphic = node.graphic.Get();
        const Scope& scope = s.scopes[size_t(node.scope)];
        const Scope& cut = s.scopes[size_t(node.cutScope)];
        const Color tone = graphic ? graphic->tint.WithAlpha(graphic->tint.a * scope.alpha) : Color();
        const bool visible = graphic && graphic->IsActiveAndEnabled() && scope.isVisible && tone.a > 0 &&
                             !node.isHiddenShape && !(cut.isClipped && (cut.clip.width <= 0 || cut.clip.height <= 0));
        if (visible != node.wasVisible) changed = true;
        node.wasVisible = visible;
        if (!visible) continue;
        // Comes before the comparison of versions, which has to see the mesh as it is after this
        // call.
        graphic->CurrentMesh();
        if (!node.graphic) {  // ended by a handler of its own
            node.wasVisible = false;
            continue;
        }
        // Without a window the meshes are still brought up to date, but nothing is put together
        // from them.
        if (Loop::IsHeadless()) continue;
        const Matrix4& world = graphic->Owner().World();
        if (node.meshVersion == graphic->meshVersion && node.tone == tone && node.world == world) continue;
        node.meshVersion = graphic->meshVersion;
        node.tone = tone;
        node.world = world;
        changed = true;
    }
    return changed;
}

bool InterfaceTree::IsOpaque(const Node& node) {
    const Scope& cut = Now().scopes[size_t(node.cutScope)];
    // Neither turned nor slanted, so that the bounds are the rectangle itself and not just a box
    // around it.
    const bool isUpright = node.world.m[1] == 0 && node.world.m[4] == 0;
    return isUpright && node.tone.a >= 1 && !cut.isClipped && cut.shapeScope < 0 && !node.graphic->material &&
           node.graphic->IsSolid() && std::ranges::all_of(node.graphic->mesh.vertices, [](const FlatVertex& corner) {
               return corner.color.a == 255;
           });
}

// Graphics join an earlier batch of the same look as long as nothing in between lies over them.
static Rect BoundsOf(const GraphicMesh& mesh, const Matrix4& place) {
    // Inside out at first, so that the first vertex sets both corners. A mesh without vertices
    // would leave them infinite; PutTogether skips meshes without indices.
    Vector2 low(Infinity, Infinity), high(-Infinity, -Infinity);
    for (const FlatVertex& vertex : mesh.vertices) {
        const Vector3 at = place.Point(vertex.position);
        low = {Min(low.x, at.x), Min(low.y, at.y)};
        high = {Max(high.x, at.x), Max(high.y, at.y)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

static bool CoversScreen(const Rect& pixels) {
    // Slack in pixels: a left edge at 0.05 still counts as reaching the border.
    constexpr float Rounding = 0.1f;
    const Vector2 screen = Screen::Size();
    return pixels.x < Rounding && pixels.y < Rounding && pixels.Right() > screen.x - Rounding &&
           pixels.Top() > screen.y - Rounding;
}

void InterfaceTree::PutTogether(Unit& unit) {
    std::vector<int>& order = Now().drawOrder;
    const bool isOverlay = unit.root->Mode() == CanvasMode::Overlay;
    // World units of an overlay are pixels already. Elsewhere vertices are stored relative to the
    // root, whose matrix DrawUnit hands over with them.
    const Matrix4 toRoot = isOverlay ? Matrix4() : unit.root->Owner().World().AffineInverse();
    unit.batches.clear();
    unit.coversScreen = false;
    order.clear();
    for (size_t i = 0; i < unit.nodes.size(); ++i) {
        Node& node = unit.nodes[i];
        node.batch = -1;
        if (!node.wasVisible || !node.graphic || node.graphic->mesh.indices.empty()) continue;
        const Rect bounds = BoundsOf(node.graphic->mesh, toRoot * node.world);
        unit.coversScreen |= isOverlay && CoversScreen(bounds) && IsOpaque(node);
        AddToBatch(unit, node, bounds);
        order.push_back(int(i));
    }
    // By batch, then by place in the unit: each batch becomes one unbroken run, and its graphics
    // keep the order of the hierarchy. No two pairs are equal, so the result is fixed.
    std::sort(order.begin(), order.end(), [&](int a, int b) {  // a stable sort would ask for memory
        return std::pair(unit.nodes[size_t(a)].batch, a) < std::pair(unit.nodes[size_t(b)].batch, b);
    });
    FillBatches(unit, toRoot);
}

// The last one that looks the same, unless something between them would be drawn in the wrong order.
void InterfaceTree::AddToBatch(Unit& unit, Node& node, const Rect& bounds) {
    const std::vector<Scope>& scopes = Now().scopes;
    const Ref<Texture> texture = node.graphic->MainTexture();
    const int vertexCount = int(node.graphic->mesh.vertices.size());
    const Scope& cut = scopes[size_t(node.cutScope)];
    // Say A and C share a picture and B between them has another. If C doesn't overlap B, the
    // search passes B and C joins A. If it does, the search ends there and C starts a new batch,
    // so that it stays above B.
    for (int b = int(unit.batches.size()) - 1; b >= 0 && node.batch < 0; --b) {
        const Batch& batch = unit.batches[size_t(b)];
        const Scope& other = scopes[size_t(batch.cutScope)];
        // A missing texture on either side fits any other. The limit on vertices keeps joined
        // batches within 16-bit indices.
        const bool same = (batch.texture == texture || !batch.texture || !texture) &&
                          batch.material == node.graphic->material && cut.isClipped == other.isClipped &&
                          (!cut.isClipped || cut.clip == other.clip) && cut.shapeScope == other.shapeScope &&
                          batch.vertexCount + vertexCount < 65000;
        if (same) node.batch = b;
        else if (batch.bounds.Overlaps(bounds)) break;
    }
    if (node.batch < 0) {
        node.batch = int(unit.batches.size());
        unit.batches.push_back({texture, node.graphic->material, node.cutScope, bounds});
    }
    Batch& batch = unit.batches[size_t(node.batch)];
    // A batch begun by plain graphics takes the first texture that joins; after that, only this
    // one or none fits.
    if (texture) batch.texture = texture;
    batch.vertexCount += vertexCount;
    const Rect old = batch.bounds;
    batch.bounds = {Min(old.x, bounds.x), Min(old.y, bounds.y), 0, 0};
    batch.bounds.width = Max(old.Right(), bounds.Right()) - batch.bounds.x;
    batch.bounds.height = Max(old.Top(), bounds.Top()) - batch.bounds.y;
}

void InterfaceTree::FillBatches(Unit& unit, const Matrix4& toRoot) {
    unit.vertices.clear();
    unit.indices.clear();
    int current = -1;
    // Relies on the sorted order: a batch's start is noted once, when its run begins.
    for (const int index : Now().drawOrder) {
        const Node& node = unit.nodes[size_t(index)];
        Batch& batch = unit.batches[size_t(node.batch)];
        if (node.batch != current) {
            current = node.batch;
            batch.firstVertex = int(unit.vertices.size());
            batch.firstIndex = int(unit.indices.size());
        }
        // Indices count from the start of the batch, not of the unit: after a graphic of 4
        // vertices, the corners 0, 1, 2 of the next become 4, 5, 6.
        const int first = int(unit.vertices.size()) - batch.firstVertex;
        const Matrix4 place = toRoot * node.world;
        const bool plain = node.tone == Color::White(), textured = bool(node.graphic->MainTexture());
        for (const FlatVertex& vertex : node.graphic->mesh.vertices) {
            unit.vertices.push_back(vertex);
            FlatVertex& put = unit.vertices.back();
            put.position = place.Point(vertex.position);
            if (!plain) put.color = Color(vertex.color) * node.tone;
            if (!textured && put.extra.r == 0) put.extra.r = 255;  // a plain colour among pictures
        }
        for (const uint16_t corner : node.graphic->mesh.indices) unit.indices.push_back(uint16_t(first + corner));
        batch.indexCount = int(unit.indices.size()) - batch.firstIndex;
    }
}

void InterfaceTree::DrawUnit(Unit& unit) {
    State& s = Now();
    if (!unit.canvas || !unit.root) return;
    const bool changed = UpdateNodes(unit);
    if (!unit.canvas || !unit.root || Loop::IsHeadless()) return;  // the first two: ended by a handler of a text
    if (changed) PutTogether(unit);
    // Kept from the last time the unit was put together, and reported even when nothing changed
    // since.
    if (unit.coversScreen) Graphics::CoverScreen();
    static const NameId interfaceShader("interface"), maskSize("_MaskSize"), maskAcross("_MaskAcross"),
        maskUp("_MaskUp");
    const bool isOverlay = unit.root->Mode() == CanvasMode::Overlay;
    const Matrix4 toRoot = isOverlay ? Matrix4() : unit.root->Owner().World().AffineInverse();
    // Each batch in the world takes the next number: sorting order 2 gives 2000, 2001 and so on.
    // Units of different orders stay apart up to 1000 batches.
    int order = unit.order * 1000;
    for (const Batch& batch : unit.batches) {
        const Scope& cut = s.scopes[size_t(batch.cutScope)];
        FlatBatch flat;
        flat.vertices = std::span(unit.vertices).subspan(size_t(batch.firstVertex), size_t(batch.vertexCount));
        flat.indices = std::span(unit.indices).subspan(size_t(batch.firstIndex), size_t(batch.indexCount));
        flat.texture = batch.texture;
        flat.shader = batch.material ? NameId(batch.material->Shader()) : interfaceShader;
        flat.isClipped = cut.isClipped;
        flat.clip = cut.clip;
        if (batch.material) flat.properties = &batch.material->Properties();
        if (cut.shapeScope >= 0) {
            const Scope& shape = s.scopes[size_t(cut.shapeScope)];
            // Starts from a copy of the material's values and adds those of the mask, so that the
            // material itself isn't changed.
            if (batch.material) s.values = batch.material->Properties();
            else s.values.Clear();
            // From the place of a vertex to the middle of the shape, in the shape's own units.
            const Rect rect = shape.rect->GetRect();
            const Matrix4 toShape = shape.rect->Owner().World().AffineInverse() * toRoot.AffineInverse();
            const Vector2 middle = rect.Center(), half = rect.Size() * 0.5f - Vector2::One() * shape.shape->inset;
            // For a vertex at x, y, m[0] * x + m[4] * y plus the third number is its distance to
            // the right of the middle; the next line does the same upwards.
            s.values.SetVector(maskAcross, {toShape.m[0], toShape.m[4], toShape.m[12] - middle.x, 0});
            s.values.SetVector(maskUp, {toShape.m[1], toShape.m[5], toShape.m[13] - middle.y, 0});
            s.values.SetVector(maskSize,
                               {half.x, half.y, Clamp(shape.shape->radius, 0.01f, Max(Min(half.x, half.y), 0.01f)), 1});
            flat.properties = &s.values;
        }
        if (isOverlay) Graphics::DrawOverScreen(flat);
        else
            Graphics::DrawInWorld(flat, unit.root->Owner().World(), order++,
                                  {.camera = CameraOf(unit.root), .layer = unit.root->Owner().Layer()});
    }
}

bool InterfaceTree::IsInside(const Scope& scope, Vector2 screen) {
    // The clip already includes the windows further up, so one rectangle is enough.
    if (scope.isClipped && !scope.clip.Contains(screen)) return false;
    if (scope.shapeScope < 0) return true;
    const Scope& shape = Now().scopes[size_t(scope.shapeScope)];
    Vector2 local;
    if (!shape.rect->ScreenToLocal(screen, local)) return false;
    const Rect rect = shape.rect->GetRect();
    const Vector2 half = rect.Size() * 0.5f, from = local - rect.Center();
    const float radius = Clamp(shape.shape->radius, 0.0f, Min(half.x, half.y));
    // How far the point lies past the centre of the nearest corner's circle, 0 along the straight
    // sides. With half 50 by 30 and radius 10, a point 45, 28 from the middle gives 5, 8: 89
    // against 100, inside. At 49, 29 it is 9, 9: 162, outside.
    const Vector2 beyond(Max(Abs(from.x) - half.x + radius, 0.0f), Max(Abs(from.y) - half.y + radius, 0.0f));
    return beyond.LengthSquared() <= radius * radius + 0.001f;
}

// Appends to the list without clearing it, frontmost first. It asks the scopes rather than
// wasVisible, so it needs no picture drawn before.
void InterfaceTree::CollectHits(Vector2 screen, std::vector<Ref<Graphic>>& into, bool frontOnly) {
    State& s = Now();
    Layout::Settle();
    Refresh();
    EvaluateScopes();
    // Both loops run backwards, as what is drawn last lies on top; with frontOnly the first hit is
    // therefore the front one.
    for (size_t u = s.units.size(); u-- > 0;) {
        const Unit& unit = s.units[u];
        for (size_t i = unit.nodes.size(); i-- > 0;) {
            const Node& node = unit.nodes[i];
            Graphic* const graphic = node.graphic.Get();
            const Scope& scope = s.scopes[size_t(node.scope)];
            if (!graphic || !graphic->IsActiveAndEnabled() || !scope.isVisible || !scope.blocks ||
                !graphic->IsRaycastTarget())
                continue;
            if (!IsInside(s.scopes[size_t(node.cutScope)], screen)) continue;
            Vector2 local;
            if (!graphic->GetRectTransform().ScreenToLocal(screen, local) || !graphic->IsHit(local)) continue;
            into.push_back(graphic);
            if (frontOnly) return;
        }
    }
}

}  // namespace engine
