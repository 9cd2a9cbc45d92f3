/*
 * Turns anchors, pivot, anchored position and size delta into a size and a local place, and hands
 * changes on down the tree. Setters store their inputs and call Follow, which computes both from
 * the parent's current rectangle. Reads that layout may affect call Layout::Settle first, and a
 * changed size marks the object for layout again. Where the scene object's position is written
 * directly, PlaceWritten turns it back into an anchored position.
 */
#include "engine/interface/RectTransform.h"

#include "engine/interface/Canvas.h"
#include "engine/interface/InterfaceTree.h"

namespace engine {

FIELDS(RectTransform, anchor, margins, anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta)

RectTransform& RectTransform::Create(std::string name, SceneObject* parent) {
    return SceneObject::Create(std::move(name), parent).AddComponent<RectTransform>();
}
RectTransform::~RectTransform() { InterfaceTree::Changed(); }

void RectTransform::Follow() {
    SceneObject& owner = Owner();
    const Ref<SceneObject> above = owner.Parent();
    const RectTransform* const parent = above ? Of(*above) : nullptr;
    const Vector2 before = size;
    Canvas::RootPlace root;
    const bool mayBeRoot = !parent && owner.GetScene();  // a template keeps the size that its copies will need
    const Ref<Canvas> canvas = mayBeRoot ? owner.GetComponent<Canvas>() : nullptr;
    // A root canvas takes its rectangle from FindRootPlace instead of the anchors, so its pivot,
    // size delta and anchored position are overwritten here.
    if (canvas && canvas->FindRootPlace(root)) {
        pivot = {0.5f, 0.5f};
        size = sizeDelta = root.size;
        reference = root.position.XY();
        anchoredPosition = {};
        owner.KeepAt(root.position);
        if (owner.LocalRotation() != root.rotation) owner.SetLocalRotation(root.rotation);
        const Vector3 scale = Vector3::One() * root.scale;
        if (owner.LocalScale() != scale) owner.SetLocalScale(scale);
    } else {
        const Vector2 room = parent ? parent->size : Vector2();
        // With a parent 400 wide, anchors 0 to 1 and a size delta of -40, the width is 360.
        // Anchors both at 0 under a parent pivot of 0.5 give a reference of 400 * (0 - 0.5) =
        // -200, the parent's left edge.
        size = room * (anchorMax - anchorMin) + sizeDelta;
        reference = parent ? room * (anchorMin + (anchorMax - anchorMin) * pivot - parent->pivot) : Vector2();
        const Vector2 place = reference + anchoredPosition;
        owner.KeepAt({place.x, place.y, owner.KeptPosition().z});
    }
    // Children depend on this size and pivot, not on its place, so a mere move ends here and does
    // not walk the subtree.
    if (size == before && pivot == followedPivot) return;
    followedPivot = pivot;
    for (SceneObject* const child : owner.Children())
        if (RectTransform* const rect = Of(*child)) rect->Follow();
    if (size != before) Layout::Mark(owner);
}

void RectTransform::BeforeRead() { Layout::Settle(); }

void RectTransform::PlaceWritten() {
    // The written place is read before settling, which could replace it. With a reference of -200,
    // a place of -150 becomes an anchored position of 50.
    const Vector3 place = Owner().KeptPosition();
    Layout::Settle();  // may move it
    anchoredPosition = place.XY() - reference;
    Owner().KeepAt(place);
}
void RectTransform::ParentChanged() {
    Follow();
    InterfaceTree::Changed();
    Layout::Mark(Owner());
}
void RectTransform::ChildrenChanged() {
    InterfaceTree::Changed();
    Layout::Mark(Owner());
}
// Expands the short form from data into anchors, then clears it, so that reading fields again does
// not lay old margins over later changes.
void RectTransform::TakeAnchor() {
    struct Range {
        float low, high;
    };
    constexpr Range start{0, 0}, middle{0.5f, 0.5f}, end{1, 1}, all{0, 1};
    struct Known {
        Range x, y;
    };
    // Indexed by Anchor, so the rows must keep the order of that enum; the first, for Custom, is a
    // filler because `own` is taken instead.
    constexpr Known known[] = {{middle, middle}, {middle, middle}, {start, middle}, {end, middle},  {middle, end},
                               {middle, start},  {start, end},     {end, end},      {start, start}, {end, start},
                               {all, all},       {all, end},       {all, middle},   {all, start},   {start, all},
                               {middle, all},    {end, all}};
    const Known own{{anchorMin.x, anchorMax.x}, {anchorMin.y, anchorMax.y}};  // margins alone keep the anchors
    const Known one = anchor == Anchor::Custom ? own : known[size_t(anchor)];
    anchorMin = {one.x.low, one.y.low};
    anchorMax = {one.x.high, one.y.high};
    const auto stretch = [](const Range& range, float before, float after, float share, float& length,
                            float& position) {
        // Where the anchors meet, size and position stay as given. Else margins of 20 and 20 with
        // a pivot of 0.5 give a size delta of -40 and a position of 20 - 20 = 0.
        if (range.low == range.high) return;
        length = -before - after;
        position = before + length * share;
    };
    stretch(one.x, margins.x, margins.z, pivot.x, sizeDelta.x, anchoredPosition.x);
    stretch(one.y, margins.y, margins.w, pivot.y, sizeDelta.y, anchoredPosition.y);
    anchor = Anchor::Custom;
    margins = {};
}

void RectTransform::OnFieldsRead() {
    if (anchor != Anchor::Custom || margins != Vector4()) TakeAnchor();
    Follow();
    Layout::Mark(Owner());
}

Vector2 RectTransform::AnchoredPosition() const {
    Layout::Settle();
    return anchoredPosition;
}
Vector2 RectTransform::SizeDelta() const {
    Layout::Settle();
    return sizeDelta;
}
Vector2 RectTransform::OffsetMin() const { return AnchoredPosition() - sizeDelta * pivot; }
Vector2 RectTransform::OffsetMax() const { return AnchoredPosition() + sizeDelta * (Vector2::One() - pivot); }

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    anchorMin = min;
    anchorMax = max;
    Follow();
}
void RectTransform::SetAnchorMax(Vector2 value) {
    SetAnchors({Min(value.x, anchorMin.x), Min(value.y, anchorMin.y)}, value);
}
void RectTransform::SetPivot(Vector2 value) {
    pivot = value;
    Follow();
}
void RectTransform::SetAnchoredPosition(Vector2 value) {
    Layout::Settle();
    anchoredPosition = value;
    Follow();
}
void RectTransform::SetSizeDelta(Vector2 value) {
    Layout::Settle();
    sizeDelta = value;
    Follow();
}
// The upper right corner stays: with it at 50 and a pivot of 0.5, a new minimum of -70 gives a
// size delta of 120 and an anchored position of -10.
void RectTransform::SetOffsetMin(Vector2 value) {
    const Vector2 max = OffsetMax();
    sizeDelta = max - value;
    anchoredPosition = value + sizeDelta * pivot;
    Follow();
}
void RectTransform::SetOffsetMax(Vector2 value) {
    const Vector2 min = OffsetMin();
    sizeDelta = value - min;
    anchoredPosition = min + sizeDelta * pivot;
    Follow();
}
void RectTransform::Stretch(float left, float bottom, float right, float top) {
    anchorMin = {};
    anchorMax = {1, 1};
    sizeDelta = {-left - right, -bottom - top};
    anchoredPosition = Vector2(left, bottom) + sizeDelta * pivot;
    Follow();
}
void RectTransform::SetSize(Vector2 value) {
    const Vector2 stretched = Size() - sizeDelta;  // exactly 0 where the anchors lie together
    SetSizeDelta(value - stretched);
}

Vector2 RectTransform::Size() const {
    Layout::Settle();
    return size;
}
Rect RectTransform::GetRect() const {
    Layout::Settle();
    return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

std::array<Vector3, 4> RectTransform::WorldCorners() const {
    const Rect rect = GetRect();
    const Matrix4& world = Owner().World();
    return {world.Point({rect.x, rect.y}), world.Point({rect.x, rect.Top()}), world.Point({rect.Right(), rect.Top()}),
            world.Point({rect.Right(), rect.y})};
}
Rect RectTransform::WorldRect() const {
    const auto corners = WorldCorners();
    Vector3 low = corners[0], high = corners[0];
    for (const Vector3 corner : corners) {
        low = Min(low, corner);
        high = Max(high, corner);
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Visits the tree depth first, passing through objects that have no rectangle. `tree` itself
// counts even when inactive, as the test is on children; without any rectangle the bounds stay at
// their default.
Bounds RectTransform::RelativeBounds(const SceneObject& tree) const {
    const Matrix4 here = Owner().World().AffineInverse();
    Bounds bounds;
    bool any = false;
    const auto add = [&](const auto& self, const SceneObject& object) -> void {
        if (const RectTransform* const rect = Of(object)) {
            for (const Vector3 corner : rect->WorldCorners()) {
                if (std::exchange(any, true)) bounds.Encapsulate(here.Point(corner));
                else bounds = {here.Point(corner), {}};
            }
        }
        for (const SceneObject* const child : object.Children())
            if (child->IsActive()) self(self, *child);
    };
    add(add, tree);
    return bounds;
}

bool RectTransform::ScreenToLocal(Vector2 screen, Vector2& local) const {
    const Ray ray = InterfaceTree::ScreenRay(RootCanvas(), screen);
    const Matrix4& world = Owner().World();
    if (Cross(world.Column(0), world.Column(1)) == Vector3()) return false;  // shrunk to nothing, it is nowhere
    float distance = 0;
    // A failed cast with a distance other than 0 is let through and its point is used; false with
    // 0 is the case of a ray along the plane.
    if (!Plane::Through(world.Position(), Owner().Forward()).Raycast(ray, distance) && distance == 0) return false;
    local = world.AffineInverse().Point(ray.At(distance)).XY();
    return true;
}
Vector2 RectTransform::LocalToScreen(Vector2 local) const {
    return InterfaceTree::WorldToScreen(RootCanvas(), Owner().ToWorld(Vector3(local)));
}
bool RectTransform::ContainsScreenPoint(Vector2 screen) const {
    Vector2 local;
    return ScreenToLocal(screen, local) && GetRect().Contains(local);
}

Ref<Canvas> RectTransform::GetCanvas() const { return FindAbove<Canvas>(); }
Ref<Canvas> RectTransform::RootCanvas() const {
    const Ref<Canvas> canvas = GetCanvas();
    return canvas ? canvas->Root() : nullptr;
}

}  // namespace engine
