// Elements that follow the device, grey-outs, the button for videos, and columns on foldable phones.
#include "tests/support/ViewBench.h"

#include "engine/core/Time.h"
#include "engine/input/Screen.h"
#include "engine/interface/Label.h"
#include "engine/scene/Ownership.h"
#include "game/foundation/interface/FoldableLayout.h"
#include "game/foundation/interface/InterfaceComponents.h"

using namespace flumeway;
using namespace engine;

namespace {

struct ComponentsTest : ViewBench {
    RectTransform& Place(std::string name, SceneObject& parent, Vector2 size = {400, 400}) {
        RectTransform& rect = RectTransform::Create(std::move(name), &parent);
        rect.SetSizeDelta(size);
        return rect;
    }
};

TEST_F(ComponentsTest, HeightsFollowTheCanvasAndItsSafeArea) {
    Screen::Set(1080, 2400);
    RectTransform& free = Place("free", manager->Owner());
    free.Owner().AddComponent<AdjustRectTransformHeight>();
    EXPECT_FLOAT_EQ(free.Height(), 500);
    EXPECT_FALSE(DeviceHelper::HasSafeArea());
    Screen::SetSafeArea({0, 100, 1080, 2300});
    EXPECT_TRUE(DeviceHelper::HasSafeArea());
    RectTransform& safe = Place("safe", manager->Owner());
    safe.Stretch();
    safe.Owner().AddComponent<SafeArea>();
    RectTransform& inside = Place("inside", safe.Owner());
    inside.Owner().AddComponent<AdjustRectTransformHeight>();
    EXPECT_FLOAT_EQ(inside.Height(), 450);
    Screen::Set(1080, 1920);
    Loop::RunFrames(2);
    EXPECT_FLOAT_EQ(free.Height(), 400);
}

TEST_F(ComponentsTest, GreyOutsAreTakenBack) {
    RectTransform& root = Place("root", manager->Owner());
    Label& label = Place("label", root.Owner()).Owner().AddComponent<Label>();
    label.SetColor({1, 0, 0});
    Image& image = Place("image", root.Owner()).Owner().AddComponent<Image>();
    Button& button = image.Owner().AddComponent<Button>();
    Image& exception = Place("exception", root.Owner()).Owner().AddComponent<Image>();
    SceneObject& object = SceneObject::CreateInactive("grey");
    Grayscale& grey = object.AddComponent<Grayscale>();
    Material& material = UntilRestart(Material::Create("interface", "grey"));
    grey.material = &material;
    grey.roots = {&root};
    grey.exceptions = {&exception};
    grey.objectsToDisable = {&exception.Owner()};
    grey.Apply(true);  // by somebody who was there first
    object.SetActive(true);
    grey.Apply();
    EXPECT_TRUE(image.GetMaterial() == Ref(&material) && !exception.GetMaterial() && button.Interactable());
    EXPECT_TRUE(label.GetColor() == Color(0.5f, 0.5f, 0.5f) && !exception.Owner().IsActive());
    grey.Revert();
    grey.Revert();
    EXPECT_TRUE(!image.GetMaterial() && label.GetColor() == Color(1, 0, 0) && exception.Owner().IsActive());
    grey.Apply();
    EXPECT_FALSE(button.Interactable());
    grey.Revert();
    EXPECT_TRUE(button.Interactable());
    Destroy(&material);
}

TEST_F(ComponentsTest, TheLoadingIconEndsWithItsButton) {
    RectTransform& place = Place("button", manager->Owner());
    place.Owner().SetActive(false);
    Image& icon = place.Owner().AddComponent<Image>();
    Button& button = place.Owner().AddComponent<Button>();
    place.Owner().AddComponent<RVButton>()._rvImage = &icon;
    place.Owner().SetActive(true);
    Wait(0.3f);
    EXPECT_TRUE(!button.Interactable() && icon.GetColor().a == 0.5f);
    EXPECT_NEAR(icon.Owner().Euler().z, 270, 31) << "thirty degrees in each twelfth of a second, with the clock";
    place.Owner().SetActive(false);
    LogCapture log;
    Wait(0.3f);
    Destroy(&place.Owner());
    Wait(0.3f);
    EXPECT_TRUE(log.Lines().empty());
}

TEST_F(ComponentsTest, OpenedPhonesGetAColumn) {
    const auto column = [](Vector2 screen, float banner) {
        return FoldableLayout::GetColumn(screen, {0, 0, screen.x, screen.y}, banner);
    };
    const Rect open = column({2208, 1768}, 0);
    EXPECT_NEAR(open.x, 441.0f / 2208, 1e-6f);
    EXPECT_NEAR(open.width, 1326.0f / 2208, 1e-6f);
    EXPECT_TRUE(open.y == 0 && open.height == 1);
    EXPECT_EQ(column({1080, 2340}, 150), Rect(0, 150.0f / 2340, 1, 1 - 150.0f / 2340));
    const FoldableLayout::Scaling authored{{1080, 1920}, 0};
    EXPECT_EQ(FoldableLayout::GetScaling(authored, {0, 0, 1, 1}), authored);
    EXPECT_EQ(FoldableLayout::GetScaling(authored, {0, 0, 1, 0.05f}), (FoldableLayout::Scaling{{1080, 19200}, 1}));
    const struct {
        int hinge;
        bool before, after;
    } hinges[] = {{FoldableLayout::HingeUnknown, true, true},
                  {FoldableLayout::HingeClosed, true, false},
                  {FoldableLayout::HingeFullyOpen, false, true},
                  {FoldableLayout::HingePartiallyOpen, false, true}};
    for (const auto& one : hinges) EXPECT_EQ(FoldableLayout::ShouldAllowLandscape(one.hinge, one.before), one.after);

    Screen::Set(2208, 1768);
    manager->Owner().AddComponent<CanvasScaler>();
    RectTransform& page = Place("page", manager->Owner());
    page.Stretch();
    auto& control = SceneObject::Create("fold").AddComponent<FoldableOrientationController>();
    control.Owner().AddComponent<FoldableCanvasColumn>();
    Wait(0.5f);
    EXPECT_EQ(page.AnchorMin(), Vector2()) << "no hinge was seen";
    control.ApplyHingeStatus(FoldableLayout::HingeFullyOpen);
    EXPECT_TRUE(Screen::AllowsLandscape());
    for (int i = 0; i < 2; ++i) {  // from the authored anchors each time
        Wait(0.5f);
        EXPECT_NEAR(page.AnchorMin().x, open.x, 1e-6f);
        EXPECT_NEAR(page.AnchorMax().x, open.Right(), 1e-6f);
    }
    Screen::Set(1080, 2340);
    Wait(0.5f);
    EXPECT_EQ(page.AnchorMax(), Vector2(1, 1));
}

}  // namespace
