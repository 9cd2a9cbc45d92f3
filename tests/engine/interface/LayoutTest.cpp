// Rectangles and layout groups: right in the very call that asks.
#include "engine/core/Static.h"
#include "engine/input/Screen.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/PooledList.h"
#include "engine/interface/SafeArea.h"
#include "engine/picture/Camera.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"

#include <gmock/gmock.h>

using namespace engine;

namespace {

struct LayoutTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        // Half of the 1080 by 1920 units that the canvas is laid out for, so one unit is half a
        // pixel in the tests below until the screen changes.
        Screen::Set(540, 960);
        canvas = &RectTransform::Create("Canvas", nullptr);
        canvas->Owner().AddComponent<Canvas>();
        canvas->Owner().AddComponent<CanvasScaler>();
    }
    void TearDown() override { Loop::Restart(); }
    RectTransform& Make(std::string name, RectTransform& parent, Vector2 size = {100, 100}) {
        RectTransform& rect = RectTransform::Create(std::move(name), &parent.Owner());
        rect.SetSizeDelta(size);
        return rect;
    }
    RectTransform* canvas = nullptr;
};

TEST_F(LayoutTest, RectanglesFollowAnchorsAndScreen) {
    EXPECT_EQ(canvas->Size(), Vector2(1080, 1920));
    RectTransform& all = Make("all", *canvas);
    // The margins are left, bottom, right and top: 1080 - 10 - 30 = 1040 and 1920 - 20 - 40 =
    // 1860. The upper offsets are negative because they are measured inwards from the far corner.
    all.Stretch(10, 20, 30, 40);
    EXPECT_EQ(all.Size(), Vector2(1040, 1860));
    EXPECT_EQ(all.OffsetMin(), Vector2(10, 20));
    EXPECT_EQ(all.OffsetMax(), Vector2(-30, -40));
    EXPECT_EQ(all.WorldRect(), Rect(5, 10, 520, 930)) << "pixels";

    RectTransform& corner = Make("corner", all, {200, 100});
    corner.SetAnchors({1, 1}, {1, 1});
    corner.SetPivot({1, 1});
    // Counted from the parent's upper right corner, at pixel (525, 940): 2 and 3 pixels inwards
    // gives (523, 937), and taking off 100 by 50 pixels gives (423, 887).
    corner.SetAnchoredPosition({-4, -6});
    EXPECT_EQ(corner.WorldRect(), Rect(423, 887, 100, 50));
    // Nobody runs a frame or asks for a layout here; the new screen size must show in the next
    // question.
    Screen::Set(1080, 1920);
    EXPECT_EQ(corner.WorldRect(), Rect(846, 1774, 200, 100));
    Screen::Set(540, 1170);
    EXPECT_EQ(canvas->Size(), Vector2(1080, 2340)) << "a taller screen gives its room to the height";
    // The scale is the smaller of the two ratios, here 960 / 1920 = 0.5 and not 1280 / 1080, so
    // the width becomes 1280 / 0.5 = 2560 units.
    Screen::Set(1280, 960);
    EXPECT_EQ(canvas->Size(), Vector2(2560, 1920)) << "a wider one to the width";
    Screen::Set(540, 1170);

    corner.Owner().SetPosition({500, 1000, 0});
    // The pivot is the upper right corner, so the object's position and corner 2 are the same
    // point.
    EXPECT_EQ(corner.WorldCorners()[2], Vector3(500, 1000, 0));
    const Vector2 place = corner.AnchoredPosition();
    SceneObject& copy = Copy(corner.Owner(), &all.Owner());
    EXPECT_EQ(RectTransform::Of(copy)->AnchoredPosition(), place);
    EXPECT_EQ(copy.Position(), corner.Owner().Position());
    // With a place given, the copy takes it as its local position, unlike the copy above, which
    // keeps its place from the anchors.
    SceneObject& moved = Copy(corner.Owner(), Vector3(1, 2, 3), Quaternion::Identity(), &all.Owner());
    EXPECT_EQ(moved.LocalPosition(), Vector3(1, 2, 3));

    // By default a change of parent keeps the place in the world; with false, as below, the local
    // values are kept instead.
    corner.Owner().SetParent(&canvas->Owner());
    EXPECT_EQ(corner.WorldCorners()[2], Vector3(500, 1000, 0));
    corner.Owner().SetParent(&all.Owner(), false);
    corner.Owner().SetLocalEuler({0, 0, 90});
    // From the upper left to the lower left corner was 50 pixels down; a quarter turn to the left
    // makes that 50 to the right.
    EXPECT_TRUE(NearlyEqual(corner.WorldCorners()[0] - corner.WorldCorners()[1], Vector3(50, 0, 0)))
        << "turned upright";
    Vector2 local;
    // Ten pixels to the right are 20 units, and undoing the quarter turn makes them 20 downwards
    // in the rectangle's own terms.
    EXPECT_TRUE(corner.ScreenToLocal({corner.Owner().Position().x + 10, corner.Owner().Position().y}, local));
    EXPECT_TRUE(NearlyEqual(local, Vector2(0, -20)));
}

TEST_F(LayoutTest, TemplatesWithCanvasesKeepTheirAnchors) {
    SceneObject& page = SceneObject::CreateTemplate("page");
    page.AddComponent<RectTransform>().Stretch();
    page.AddComponent<Canvas>();
    RectTransform::Of(page)->SetPivot({0.5f, 0.5f});  // looks at its place again, now as a canvas without a parent
    // Below another canvas the copy stretches over its parent, in the parent's units. Without a
    // parent and without a scaler it measures the screen in pixels, 540 by 960.
    EXPECT_EQ(RectTransform::Of(Copy(page, &canvas->Owner()))->Size(), canvas->Size());
    EXPECT_EQ(RectTransform::Of(Copy(page))->Size(), Vector2(540, 960)) << "alone it takes the screen";
}

TEST_F(LayoutTest, WhatIsSqueezedStaysInsideItsRow) {
    RectTransform& row = Make("row", *canvas, {300, 100});
    auto& group = row.Owner().AddComponent<HorizontalLayoutGroup>();
    OverwriteFromJson(group, R"({"controlWidth": true, "childAlignment": "Center"})");
    RectTransform& wide = Make("wide", row);
    LayoutWish& wish = wide.Owner().AddComponent<LayoutWish>();
    wish.preferredWidth = 500;
    // The wish was written straight into a field, so the layout has to be told of it.
    wish.Changed();
    // 500 wished for in a row of 300: the child is narrowed to the row. Kept at its wish and
    // centred, it would stick out by 100 on either side.
    EXPECT_EQ(wide.WorldRect(), row.WorldRect());
}

TEST_F(LayoutTest, GroupsAreRightInTheCallThatActivates) {
    RectTransform& column = Make("column", *canvas, {300, 10});
    column.SetPivot({0.5f, 1});
    VerticalLayoutGroup& group = column.Owner().AddComponent<VerticalLayoutGroup>();
    // The order is left, right, top, bottom, as the heights below show: 7 + 40 + 9 = 56 with one
    // child, and 56 + 10 + 100 = 166 with two.
    group.SetPadding({5, 5, 7, 9});
    group.SetSpacing(10);
    column.Owner().AddComponent<SizeFitter>().vertical = SizeFitter::Fit::Preferred;
    RectTransform& first = Make("first", column, {50, 40});
    EXPECT_EQ(column.Height(), 56);
    SceneObject& second = Make("second", column, {60, 100}).Owner();
    EXPECT_EQ(column.Height(), 166);
    second.SetActive(false);
    EXPECT_EQ(column.Height(), 56);
    second.SetActive(true);
    // The column's pivot is the middle of its upper edge, so its left edge is at -150, and the
    // padding makes that -145. Downwards come 7 + 40 + 10 = 57. The child's own centre adds half
    // of its 60 by 100.
    EXPECT_EQ(second.LocalPosition(), Vector3(-145 + 30, -57 - 50, 0)) << "also through the scene object";
    second.SetAsFirstSibling();
    // Now below the other child: 7 + 100 + 10 and half of its own 40 make 137.
    EXPECT_EQ(first.AnchoredPosition(), Vector2(30, -137));
    first.SetHeight(60);
    EXPECT_EQ(column.Height(), 186);
    Destroy(&second);
    // What is left is 7 + 60 + 9; the gap goes together with the child, within the same call.
    EXPECT_EQ(column.Height(), 76);
}

TEST_F(LayoutTest, RowsShareRoomAndGridsBreak) {
    // The whole row is built as a template, so the copy has to bring along group, children and
    // wishes, and be laid out without a frame.
    SceneObject& source = SceneObject::CreateTemplate("row");
    source.AddComponent<RectTransform>().SetSizeDelta({400, 100});
    HorizontalLayoutGroup& group = source.AddComponent<HorizontalLayoutGroup>();
    OverwriteFromJson(group,
                      R"({"controlWidth": true, "controlHeight": true, "expandHeight": true, "spacing": 10,
                                "padding": {"left": 20}})");
    for (const float width : {50.0f, 100.0f}) {
        SceneObject& child = SceneObject::Create("child", &source);
        child.AddComponent<RectTransform>();
        LayoutWish& element = child.AddComponent<LayoutWish>();
        element.preferredWidth = width;
        // The second child alone has a share in what is left over: 400 - 20 - 10 - 50 - 100 = 220,
        // which makes it 320 wide. With the row at 500 it gets 100 more.
        element.widthShare = width == 100 ? 1 : 0;
    }
    SceneObject& row = Copy(source, &canvas->Owner());
    EXPECT_EQ(RectTransform::Of(*row.Child(0))->Size(), Vector2(50, 100));
    EXPECT_EQ(RectTransform::Of(*row.Child(1))->Size(), Vector2(320, 100));
    RectTransform::Of(row)->SetWidth(500);
    EXPECT_EQ(RectTransform::Of(*row.Child(1))->Width(), 420);

    RectTransform& grid = Make("grid", *canvas, {320, 10});
    GridLayoutGroup& cells = grid.Owner().AddComponent<GridLayoutGroup>();
    cells.SetCellSize({100, 50});
    cells.SetSpacing({10, 5});
    grid.Owner().AddComponent<SizeFitter>().vertical = SizeFitter::Fit::Preferred;
    for (int i = 0; i < 4; ++i) Make("cell", grid);
    // Three cells and two gaps fill the width of 320 exactly, so the fourth cell begins a second
    // row: 50 + 5 + 50 = 105.
    EXPECT_EQ(grid.Height(), 105);
    EXPECT_EQ(RectTransform::Of(*grid.Owner().Child(3))->AnchoredPosition(), Vector2(50, -80));
    cells.SetColumns(2);
    // With two columns it moves to the second one, 100 + 10 + 50 = 160 from the left, and stays in
    // the second row.
    EXPECT_EQ(RectTransform::Of(*grid.Owner().Child(3))->AnchoredPosition(), Vector2(160, -80));
}

TEST_F(LayoutTest, SafeAreasLeaveOutNotches) {
    RectTransform& bar = Make("bar", *canvas);
    SafeArea& safe = bar.Owner().AddComponent<SafeArea>();
    int refreshed = 0;
    safe.Refreshed.Add([&] { ++refreshed; });
    EXPECT_EQ(bar.Size(), canvas->Size());
    // In pixels from below: 20 are left out at the bottom and 960 - 910 = 50 at the top, which are
    // 100 units of the canvas.
    Screen::SetSafeArea({0, 20, 540, 890});
    Loop::RunFrames(2, 0.02f);
    EXPECT_EQ(refreshed, 1);
    EXPECT_EQ(bar.WorldRect().y, 20);
    EXPECT_FLOAT_EQ(bar.WorldRect().Top(), 910);
    EXPECT_FLOAT_EQ(safe.TopBandHeight(), 100);
}

// Gives its object the name of its item, so a test can read which item a cell shows, and counts
// the fillings. The counter is shared by all cells and has to be reset before a test counts.
class NameCell : public ListCell {
    COMPONENT_TYPE(NameCell, ListCell)
public:
    static inline int fills = 0;
    void SetData(const Ref<Object>& item) override {
        ListCell::SetData(item);
        Owner().SetName(item->Name());
        ++fills;
    }
};
FIELDS(NameCell)

TEST_F(LayoutTest, ListsReuseTheirCells) {
    RectTransform& window = Make("window", *canvas, {400, 300});
    ScrollView& view = window.Owner().AddComponent<ScrollView>();
    RectTransform& content = Make("content", window, {400, 100});
    view.content = &content;
    PooledList& list = content.Owner().AddComponent<PooledList>();
    SceneObject& cell = SceneObject::CreateTemplate("cell");
    cell.AddComponent<RectTransform>().SetSizeDelta({90, 90});
    cell.AddComponent<NameCell>();
    list.cell = &cell;
    list.columns = 4;
    list.spacing = {10, 10};
    std::vector<Ref<SceneObject>> items;
    for (int i = 0; i < 100; ++i) items.push_back(&SceneObject::CreateTemplate(std::to_string(i)));
    NameCell::fills = 0;
    list.SetItems(items);
    // 100 items in 4 columns make 25 rows of 90 with a gap of 10, less the gap that would follow
    // the last row.
    EXPECT_EQ(content.Height(), 25 * 100 - 10);
    view.SetVerticalPosition(1);
    Loop::RunFrame(0.02f);
    // A window of 300 touches at most four rows of 100, with four cells each.
    EXPECT_LE(content.Owner().ChildCount(), 16) << "as many as are in view";
    EXPECT_TRUE(list.CellOf(0) && !list.CellOf(50));
    list.ScrollTo(50);
    ASSERT_TRUE(list.CellOf(50));
    EXPECT_EQ(list.CellOf(50)->Name(), "50");
    EXPECT_NEAR(window.RelativeBounds(*list.CellOf(50)).center.y, 0, 1) << "in the middle of the window";
    EXPECT_LE(content.Owner().ChildCount(), 16);
    const int fills = NameCell::fills;
    Loop::RunFrames(3, 0.02f);
    EXPECT_EQ(NameCell::fills, fills) << "standing still costs nothing";
    // The newest item comes first after this, so index 50 shows item 99 - 50 = 49. The cells in
    // view must be filled anew within the call.
    list.Sort([](const Ref<Object>& a, const Ref<Object>& b) { return a->InstanceId() > b->InstanceId(); });
    EXPECT_EQ(list.CellOf(50)->Name(), "49");
    list.SetItems(std::vector<Ref<SceneObject>>());
    EXPECT_FALSE(list.CellOf(0));
}

TEST_F(LayoutTest, CanvasesStandInFrontOfTheirCamera) {
    Camera& camera = SceneObject::Create("camera").AddComponent<Camera>();
    // Turned by 90 degrees about the upright axis the camera looks along x, so a canvas 20 in
    // front of it stands at 10 + 20 = 30.
    camera.Owner().SetPlace({10, 5, 0}, Quaternion::Euler(0, 90, 0));
    Canvas& pane = *canvas->Owner().GetComponent<Canvas>();
    pane.SetMode(CanvasMode::Camera);
    pane.SetCamera(&camera);
    pane.SetPlaneDistance(20);
    EXPECT_EQ(canvas->Size(), Vector2(1080, 1920));
    EXPECT_TRUE(NearlyEqual(canvas->Owner().Position(), Vector3(30, 5, 0)));
    RectTransform& corner = Make("corner", *canvas, {0, 0});
    // A rectangle without size at the lower right corner, so its origin is that corner and has to
    // meet the screen's own, (540, 0).
    corner.SetAnchors({1, 0}, {1, 0});
    const Vector2 seen = corner.LocalToScreen({});
    EXPECT_NEAR(seen.x, 540, 0.1f);
    EXPECT_NEAR(seen.y, 0, 0.1f);
    Vector2 local;
    // 48 pixels above the middle of the screen, at half a pixel for each unit, are 96 units,
    // however large the canvas is in the world.
    EXPECT_TRUE(canvas->ScreenToLocal({270, 480 + 48}, local));
    EXPECT_NEAR(local.y, 96, 0.1f);
}

}  // namespace
