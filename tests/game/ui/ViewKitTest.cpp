// What all screens share: the check of their labels, and the back key.
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/interface/Interface.h"
#include "engine/interface/Label.h"
#include "engine/interface/Selectable.h"
#include "engine/scene/Loop.h"
#include "game/debug/ViewInspection.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace flumeway;

namespace {

struct ViewKitTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Assets::Mount("content");
        Graphics::Start();
        Interface::Start();
        Screen::Set(1080, 1920);
        canvas = &RectTransform::Create("Canvas", nullptr).Owner();
        canvas->AddComponent<Canvas>();
    }
    void TearDown() override { Loop::Restart(); }
    SceneObject* canvas = nullptr;
};

TEST_F(ViewKitTest, LabelsWithoutRoomAreFound) {
    const struct {
        const char *style, *text;
        bool isOnPlate;
        float x;
        const char* problem;
    } cases[] = {
        {"ink", "Fits", true, 0, nullptr},
        {"ink", "Shrinks until it has its room", false, 0, nullptr},
        {"ink", "Even at its smallest this one is much too long for the room that it was given", false, 0, "wide in"},
        {"message", "a\nb\nc\nd\ne\nf\ng\nh", false, 0, "high in"},
        {"ink", "Hangs over", true, 150, "leaves 'plate"},
        {"ink", "Hangs over", false, 500, "leaves the screen"},
    };
    for (const auto& one : cases) {
        SceneObject& parent = one.isOnPlate ? Copy(*Assets::Template("ui/widgets/plate"), canvas) : *canvas;
        SceneObject& label = Copy(*Assets::Template(std::string("ui/labels/") + one.style), &parent);
        label.GetComponent<Label>()->SetText(one.text);
        RectTransform::Of(label)->SetAnchoredPosition({one.x, 0});
        const std::vector<std::string> found = ViewInspection::LabelsWithoutRoom(label);
        if (one.problem) EXPECT_THAT(found, testing::ElementsAre(testing::HasSubstr(one.problem)));
        else EXPECT_THAT(found, testing::IsEmpty());
    }
}

TEST_F(ViewKitTest, TheBackKeyClosesOnlyTheDialogInFront) {
    std::string closed;
    for (const char* const name : {"behind ", "front "}) {
        SceneObject& dialog = Copy(*Assets::Template("ui/frames/dialog"), canvas);
        dialog.SetActive(true);
        dialog.Find("Panel/Close")->GetComponent<Button>()->Clicked.Add([&closed, &dialog, name] {
            closed += name;
            dialog.SetActive(false);
        });
    }
    InputField& name = RectTransform::Create("Name", canvas).Owner().AddComponent<InputField>();
    name.EndEdit.Add([&](const std::string&) { closed += "typed "; });
    name.Activate();
    Loop::RunFrames(2, 0.02f);
    for (const char* const wanted : {"typed front ", "typed front behind "}) {
        Input::PressKey(Key::Escape);
        Loop::RunFrame(0.02f);
        Input::ReleaseKey(Key::Escape);
        Loop::RunFrame(0.02f);
        EXPECT_EQ(closed, wanted);
    }
}

}  // namespace
