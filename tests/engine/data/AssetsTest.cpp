// Templates, scenes and data assets from files: what they may say, who shares them, and what is reported.
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/scene/Loop.h"
#include "engine/scene/Scene.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>

#include <unistd.h>

using namespace engine;
using testing::ElementsAre;

namespace {

std::vector<std::string> seen;

class Paint : public DataAsset {
    OBJECT_TYPE(Paint, DataAsset)
public:
    float gloss = 0.5f;
    Ref<Paint> under;
    int loads = 0;

protected:
    void OnLoaded() override { ++loads; }
};
FIELDS(Paint, gloss, under)

class Door : public Component {
    COMPONENT_TYPE(Door, Component)
public:
    int width = 1;
    Ref<Door> next;
    Ref<SceneObject> handle;
    Ref<Paint> paint;
    std::vector<MethodCall> onOpen;
    int opened = 0, reads = 0;
    void Open() { ++opened; }

protected:
    void OnCreate() override { seen.push_back("create " + Owner().Name()); }
    void OnStart() override { seen.push_back("start " + Owner().Name()); }
    void OnFieldsRead() override { ++reads; }
};
FIELDS(Door, width, next, handle, paint, onOpen)
METHODS(Door, Open)

struct AssetsTest : testing::Test {
    std::string folder = testing::TempDir() + "flumeway-assets-" + std::to_string(getpid());
    LogCapture log;

    void SetUp() override {
        std::filesystem::remove_all(folder);
        Loop::Restart();
        Time::UseManualClock(0);
        SetWorkersInline(true);
        seen.clear();
    }
    void TearDown() override {
        Loop::Restart();
        std::filesystem::remove_all(folder);
    }
    void Write(const std::string& name, std::string_view text) {
        const std::string path = folder + "/" + name;
        std::filesystem::create_directories(path.substr(0, path.rfind('/')));
        std::ofstream(path) << text;
    }
    void Mount() { Assets::Mount(folder); }
    void ExpectNoProblems() const {
        for (const Log::Line& line : log.Lines()) ADD_FAILURE() << line.text;
    }
};

TEST_F(AssetsTest, RowsOfATableAreAssets) {
    Write("all.table", R"([
        {"address": "paints/*", "asset": {"type": "Paint", "gloss": 0.5, "under": "base/*"}, "rows": {"red": {"gloss": 1}, "tan": {}}},
        {"address": "base/*", "asset": {"type": "Paint"}, "rows": ["red", "tan"]}])");
    Write("broken.table", "[\n{}]");
    Mount();
    EXPECT_TRUE(log.Has("broken.table:2"));
    EXPECT_THAT(Assets::AddressesBelow("paints"), ElementsAre("paints/red", "paints/tan"));
    const AssetHandle<Paint> tan = Assets::Load<Paint>("paints/tan");
    Loop::RunFrames(2, 0.02f);
    EXPECT_EQ(tan.Result()->gloss, 0.5f);
    EXPECT_EQ(tan.Result()->under, Assets::Get<Paint>("base/tan"));
    EXPECT_EQ(Assets::Get<Paint>("paints/red")->gloss, 1);
}

TEST_F(AssetsTest, ReadsTemplatesThatBuildOnOthers) {
    Write("props/door.json", R"({
        "tag": "gate", "layer": 9, "position": [1, 2, 3], "rotation": [0, 90, 0], "scale": 2,
        "components": [{"type": "Door", "width": 4, "handle": "#Frame/Handle", "paint": "paints/red", "onOpen": ["#.Open"]}],
        "children": [{"name": "Frame", "children": [{"name": "Handle"}, {"name": "Lock"}]}]})");
    Write("props/wide.json", R"({
        "extends": "props/door",
        "components": [{"type": "Door", "width": 9}, {"type": "Door", "width": 10, "next": "#"}],
        "changes": {"Frame/Handle": {"scale": 3, "components": [{"type": "Door", "next": "#Inner"}]}, "Frame/Lock": {"remove": true}},
        "children": [{"template": "props/door", "name": "Inner", "active": false, "components": [{"type": "Door", "remove": true}, {"type": "Door"}]}]})");
    Write("paints/red.json", R"({"type": "Paint", "gloss": 0.75, "under": "paints/white"})");
    Write("paints/white.json", R"({"type": "Paint", "under": "paints/red"})");
    Mount();
    const Ref<SceneObject> wide = Assets::Template("props/wide");
    ASSERT_TRUE(wide);
    EXPECT_EQ(wide->Name(), "wide");
    EXPECT_TRUE(wide->HasTag("gate") && wide->Layer() == 9 && wide->LocalScale() == Vector3(2, 2, 2));
    EXPECT_THAT(seen, ElementsAre()) << "templates sleep";

    SceneObject& copy = Copy(*wide);
    const auto doors = copy.GetComponents<Door>();
    ASSERT_EQ(doors.size(), 2u);
    EXPECT_TRUE(doors[0]->width == 9 && doors[1]->width == 10 && doors[1]->next == doors[0]);
    EXPECT_EQ(doors[0]->handle, copy.Find("Frame/Handle"));
    EXPECT_FALSE(copy.Find("Frame/Lock"));
    EXPECT_EQ(copy.Find("Frame/Handle")->GetComponent<Door>()->next, copy.Find("Inner")->GetComponent<Door>());
    doors[0]->onOpen[0]();
    EXPECT_EQ(doors[0]->opened, 1);
    EXPECT_EQ(wide->GetComponent<Door>()->reads, 1);
    const Ref<Paint> red = doors[0]->paint;
    EXPECT_TRUE(red && red == Assets::Get<Paint>("paints/red") && red->gloss == 0.75f && red->loads == 1);
    EXPECT_EQ(red->under->under, red) << "assets may refer to each other";
    Paint& mixed = Copy(*red);
    mixed.ImportFromJson(R"({"gloss": 1})");
    EXPECT_TRUE(mixed.gloss == 1 && mixed.under == red->under && red->gloss == 0.75f);
    Destroy(&mixed);
    EXPECT_TRUE(Assets::ExistsAsTemplate("props/wide") && !Assets::ExistsAsTemplate("paints/red") &&
                !Assets::ExistsAsTemplate("props"));
    ExpectNoProblems();
}

TEST_F(AssetsTest, NamesFileLineAndFieldOfWhatIsWrong) {
    Write("good.json", R"({"components": [{"type": "Door"}]})");
    Write("cut.json", "{\"components\": [\n{\"type\"");
    Write("a.json", R"({"extends": "b"})");
    Write("b.json", "{\n\"children\": [{\"template\": \"a\"}]}");
    Write("bad.json", R"({
        "components": [{"type": "Door",
            "width": "wide",
            "height": 3,
            "next": "#Nowhere",
            "paint": "paints/none",
            "onOpen": ["#.Close"],
            "handle": "good"},
          {"type": "Window"}],
        "size": 3})");
    Mount();
    EXPECT_FALSE(Assets::Template("cut"));
    EXPECT_FALSE(Assets::Template("nothing"));
    Assets::Template("a");
    const Ref<SceneObject> bad = Assets::Template("bad");
    ASSERT_TRUE(bad && bad->GetComponent<Door>()) << "the rest goes on";
    EXPECT_EQ(bad->GetComponent<Door>()->handle, Assets::Template("good"));
    for (const char* const line :
         {"cut.json:2:", "'nothing'", "b.json:2: a loop", "bad.json:3: Door.width",
          "bad.json:4: Door.height: unknown field", "bad.json:5: Door.next", "bad.json:6: Door.paint",
          "bad.json:7: Door.onOpen", "bad.json:9:", "bad.json:10: unknown field 'size'"})
        EXPECT_TRUE(log.Has(line)) << line;
    const size_t lines = log.Lines().size();
    Assets::Template("cut");
    Assets::Template("nothing");
    EXPECT_EQ(log.Lines().size(), lines) << "reported once";
}

TEST_F(AssetsTest, LoadsAreSharedAndFreedWhenNobodyHoldsThem) {
    Write("red.json", R"({"type": "Paint"})");
    Write("door.json", R"({"components": [{"type": "Door", "paint": "red"}]})");
    Mount();
    AssetHandle<SceneObject> first = Assets::Load<SceneObject>("door"), second = Assets::Load<SceneObject>("door");
    EXPECT_FALSE(first.IsDone());
    Loop::RunFrames(3);
    ASSERT_TRUE(first.Succeeded());
    EXPECT_EQ(first.Result(), second.Result());
    EXPECT_TRUE(Assets::Load<SceneObject>("door").IsDone()) << "at once when it is there";
    EXPECT_TRUE(Assets::Load<SceneObject>("").IsDone() && !Assets::Load<SceneObject>("").Succeeded());
    const Ref<SceneObject> door = first.Result();
    const Ref<Paint> paint = door->GetComponent<Door>()->paint;
    SceneObject& copy = Copy(*door);
    first.Release();
    first.Release();
    Assets::UnloadUnused();
    EXPECT_TRUE(door && paint);
    second.Release();
    Assets::UnloadUnused();
    EXPECT_FALSE(door);
    EXPECT_TRUE(paint) << "something that lives still uses it";
    Destroy(&copy);
    Assets::UnloadUnused();
    EXPECT_FALSE(paint);
    ExpectNoProblems();
}

// A loader as the rooms register them: what it makes owns another object, as a model owns its meshes.
class Wheel : public DataAsset {
    OBJECT_TYPE(Wheel, DataAsset)
};
FIELDS(Wheel)
class Cart : public DataAsset {
    OBJECT_TYPE(Cart, DataAsset)
public:
    std::unique_ptr<Wheel> wheel = std::make_unique<Wheel>();
};
FIELDS(Cart)
class Driver : public Component {
    COMPONENT_TYPE(Driver, Component)
public:
    Ref<Wheel> wheel;
};
FIELDS(Driver, wheel)

TEST_F(AssetsTest, OtherRoomsLoadTheirFiles) {
    Write("red.cart", "broken");
    Write("blue.cart", "fine");
    Assets::Register(TypeOf<Cart>(), {{".cart"},
                                      [](const std::string& path) {
                                          std::string word;
                                          std::ifstream(path) >> word;
                                          return std::make_shared<std::string>(word);
                                      },
                                      [](std::shared_ptr<void> data, std::string_view) -> Object* {
                                          if (*static_cast<std::string*>(data.get()) != "fine")
                                              throw std::runtime_error("no cart");
                                          return new Cart;
                                      }});
    Mount();
    EXPECT_FALSE(Assets::Get<Cart>("red"));
    EXPECT_TRUE(log.Has("red.cart: no cart"));
    AssetHandle<Cart> blue = Assets::Load<Cart>("blue");
    Loop::RunFrames(2);
    ASSERT_TRUE(blue.Succeeded());
    Driver& driver = SceneObject::Create("driver").AddComponent<Driver>();
    driver.wheel = blue.Result()->wheel.get();
    blue.Release();
    Assets::UnloadUnused();
    EXPECT_TRUE(driver.wheel) << "what is part of an asset keeps it";
    driver.wheel = nullptr;
    const Ref<Cart> cart = Assets::Load<Cart>("blue").Result();
    Assets::UnloadUnused();
    EXPECT_FALSE(cart);
}

TEST_F(AssetsTest, ScenesWaitForTheirActivation) {
    Write("door.json", R"({"components": [{"type": "Door"}]})");
    Write("scenes/Hall.json", R"({"settings": [{"type": "Paint", "gloss": 1}], "roots": [
        {"template": "door", "name": "A", "components": [{"type": "Door", "next": "#B/Inner"}]},
        {"name": "B", "children": [{"template": "door", "name": "Inner"}]}]})");
    Write("scenes/Yard.json",
          R"({"roots": [{"template": "door", "name": "C", "components": [{"type": "Door", "next": "@Hall/A"}]}]})");
    Mount();
    SceneLoad hall = Scenes::Load("scenes/Hall", false);
    Loop::RunFrames(5);
    EXPECT_TRUE(!hall.IsDone() && hall.Progress() == 0.9f && seen.empty());
    hall.AllowActivation();
    Loop::RunFrame(0.02f);
    ASSERT_TRUE(hall.IsDone() && !hall.Failed());
    EXPECT_THAT(seen, ElementsAre("create A", "create Inner", "start A", "start Inner"));
    EXPECT_EQ(hall.GetScene()->Settings<Paint>()->gloss, 1);
    const SceneLoad yard = Scenes::Load("scenes/Yard"), missing = Scenes::Load("scenes/None");
    Loop::RunFrames(5);
    ASSERT_TRUE(yard.IsDone() && missing.Failed());
    EXPECT_EQ(yard.GetScene()->FindRoot("C")->GetComponent<Door>()->next,
              hall.GetScene()->FindRoot("A")->GetComponent<Door>());
    EXPECT_EQ(log.Lines().size(), 2u) << "of the missing one";
    Scenes::Unload(hall.GetScene());
    EXPECT_EQ(Scenes::Find("Hall"), nullptr);
}

TEST_F(AssetsTest, TheCheckReadsEverything) {
    Write("settings/layers.json", R"({"names": {"9": "tube", "12": "Coin"}, "touches": {"Coin": ["tube"]}})");
    Write("door.json", R"({"layer": "tube", "components": [{"type": "Door"}]})");
    Write("scenes/A.json",
          R"({"roots": [{"template": "door", "name": "X", "components": [{"type": "Door", "next": "@B/Y"}]}]})");
    Write("scenes/B.json",
          R"({"roots": [{"template": "door", "name": "Y", "components": [{"type": "Door", "next": "@A/X"}]}]})");
    Write("notes/other.json", R"({"anything": [1, 2]})");
    Mount();
    EXPECT_THAT(Assets::CheckAll(), ElementsAre());
    EXPECT_TRUE(Layers::Collide(9, 12) && !Layers::Collide(12, 12) && Layers::Collide(9, 9));
    Write("scenes/C.json",
          "{\"roots\": [\n{\"template\": \"door\", \"components\": [{\"type\": \"Door\", \"next\": \"@B/Z\"}]}]}");
    Write("broken.json", "{");
    Write("config/lanes.json", R"({"extends": "live"})");
    Loop::Restart();
    Mount();
    const std::vector<std::string> problems = Assets::CheckAll();
    ASSERT_EQ(problems.size(), 2u) << "each problem is one line";
    EXPECT_NE(problems[0].find("broken.json:1"), std::string::npos);
    EXPECT_NE(problems[1].find("C.json:2: Door.next"), std::string::npos);
    EXPECT_THAT(seen, ElementsAre()) << "nothing wakes";
}

}  // namespace
