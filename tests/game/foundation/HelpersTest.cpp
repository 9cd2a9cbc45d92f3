// Sequences of routines, scroll views that focus, texts, names, shapes, and what is loaded by address.
#include "engine/core/FormatCulture.h"
#include "engine/core/Time.h"
#include "engine/picture/Graphics.h"
#include "engine/scene/Loop.h"
#include "game/foundation/AddressablesUtils.h"
#include "game/foundation/SceneLoader.h"
#include "game/foundation/Vector3Utils.h"
#include "game/foundation/data/JsonValidate.h"
#include "game/foundation/interface/DrawUtils.h"
#include "game/foundation/interface/FormatUtils.h"
#include "game/foundation/interface/InterfaceHelpers.h"
#include "game/foundation/interface/RandomizePseudo.h"
#include "game/foundation/interface/SceneDecorations.h"
#include "game/foundation/interface/ScrollRectExtensions.h"
#include "game/foundation/motion/CalculationEasing.h"
#include "game/foundation/motion/CoroutineSequence.h"
#include "game/foundation/motion/WaitForSecondsCache.h"
#include "game/race/track/PathFollowerUtils.h"
#include "game/race/track/TubeSceneController.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;

namespace {

// Runs the foundation helpers against a real engine loop: coroutine sequences, scroll focus, text
// forms, random names, mesh building, tube lookup and loading by address. The fixture restarts the
// loop and sets a manual clock before each test, so timed steps move on with the frames that a
// test runs. Runner is an empty component that gives sequences a host, and Tube opens up the
// length that the chain lookup adds up. Where a helper answers bad input with a message, a
// LogCapture made beforehand collects it.
class Runner : public Component {
    COMPONENT_TYPE(Runner, Component)
};
FIELDS(Runner)

class Tube : public TubeSceneController {
    COMPONENT_TYPE(Tube, TubeSceneController)
public:
    using TubeSceneController::length;
};
FIELDS(Tube)

struct HelpersTest : testing::Test {
    // Content has to be mounted and graphics started before the loading test at the end can fetch
    // a model.
    void SetUp() override {
        Loop::Restart();
        Time::UseManualClock(0);
        Assets::Mount("content");
        Graphics::Start();  // knows how to load models
        SetWorkersInline(true);
    }
    void TearDown() override { Loop::Restart(); }
};

TEST_F(HelpersTest, SequencesRunStepByStep) {
    Runner& host = SceneObject::Create("host").AddComponent<Runner>();
    std::vector<std::string> ran;
    // The returned lambda keeps its own copy of the pointer what and refers only to ran, so it can
    // run long after note has returned.
    const auto note = [&](const char* what) { return [&ran, what] { ran.push_back(what); }; };
    CoroutineSequence sequence(host);
    // Start runs the first step within the call, before any frame; the others wait for the loop.
    sequence.Then(note("first")).WaitForSeconds(1).Then(note("second")).WaitForNextFrame().Then(note("third")).Start();
    EXPECT_THAT(ran, ElementsAre("first"));
    sequence.Pause();
    // Two seconds outlast the wait of one, so only the pause can be holding the second step.
    Loop::RunFor(2, 0.1f);
    EXPECT_THAT(ran, ElementsAre("first")) << "the wait is over, the next step is held";
    sequence.Continue();
    Loop::RunFrame(0.1f);
    EXPECT_EQ(ran.back(), "second");
    // The third step waits for the next frame, and Stop comes before that frame, so it is dropped.
    sequence.Stop();
    Loop::RunFor(1, 0.1f);
    EXPECT_EQ(ran.back(), "second");
    {
        // The sequence object leaves its scope while a step is still to come; the step runs all
        // the same, since the host carries the routine.
        CoroutineSequence shortLived(host);
        shortLived.WaitForNextFrame().Then(note("after its end")).Start();
    }
    Loop::RunFrame(0.1f);
    EXPECT_EQ(ran.back(), "after its end") << "the component keeps it going";

    const LogCapture log;
    // An inactive host can't run routines: Start logs it and hands back something that isn't
    // active, and the step doesn't run.
    host.Owner().SetActive(false);
    EXPECT_FALSE(CoroutineSequence(host).Then(note("never")).Start().IsActive());
    EXPECT_TRUE(log.Has("is inactive"));
}

TEST_F(HelpersTest, ScrollViewsFocus) {
    SceneObject& root = RectTransform::Create("view", nullptr).Owner();
    RectTransform::Of(root)->SetSize({100, 200});
    RectTransform& content = RectTransform::Create("content", &root);
    content.SetSize({100, 1000});
    RectTransform& item = RectTransform::Create("item", &content.Owner());
    item.SetSize({50, 50});
    ScrollView& view = root.AddComponent<ScrollView>();
    view.content = &content;
    // The point is brought to the middle of the view: 1000 of content less 200 of view leaves 800
    // to scroll, and (500 - 100) / 800 = 0.5.
    EXPECT_FLOAT_EQ(ScrollRectExtensions::CalculateFocusedScrollPosition(&view, Vector2(50, 500)).y, 0.5f);
    // (20 - 100) / 800 would be -0.1, so the result is held at 0.
    EXPECT_FLOAT_EQ(ScrollRectExtensions::CalculateFocusedScrollPosition(&view, Vector2(50, 20)).y, 0);
    EXPECT_FLOAT_EQ(ScrollRectExtensions::CalculateFocusedScrollPosition(&view, item).y, 0.5f)
        << "it stands in the middle";

    int done = 0;
    view.SetVerticalPosition(0);
    ScrollRectExtensions::FocusOnItem(&view, item, 1, [&] { ++done; });
    Loop::RunFrame(0.1f);
    // A second FocusOnItem completes the first one: its callback runs and the view is at 0.5
    // before another frame passes.
    ScrollRectExtensions::FocusOnItem(&view, item, 1);
    EXPECT_TRUE(done == 1 && std::abs(view.NormalizedPosition().y - 0.5f) < 0.01f)
        << "the old motion jumped to its end";
    ScrollRectExtensions::FocusOnItem(&view, item, 1, [&] { ++done; });
    // FocusAtPoint instead drops the running motion where it is, without its callback, so done
    // stays 1. The point 1000 would give 1.125 and is held at 1.
    ScrollRectExtensions::FocusAtPoint(&view, {50, 1000}, 0.2f);
    Loop::RunFor(0.5f, 0.05f);
    EXPECT_TRUE(done == 1 && view.NormalizedPosition().y > 0.99f) << "the old motion was cancelled";
}

TEST_F(HelpersTest, WritesAndReadsTexts) {
    // Separators and the place of the currency sign depend on the culture, so it is fixed before
    // any text is compared.
    Culture::SetCurrent(*Culture::Find("en-US"));
    EXPECT_EQ(FormatUtils::FormatPosition(2), "2nd");
    // 12 is the exception to the last digit rule, which alone would give 12nd.
    EXPECT_EQ(FormatUtils::FormatPosition(12), "12th");
    EXPECT_TRUE(FormatUtils::FormatDistance(1234.6f).starts_with("1,235 "));
    EXPECT_EQ(LocalizedPriceFormatter::Format(12.5, "USD"), "$12.50");
    // A currency code that isn't known is written after the number instead of a sign.
    EXPECT_EQ(LocalizedPriceFormatter::Format(12.5, "QQQ"), "12.50 QQQ");
    // Waits are rounded to tenths and never below 0. Ties go to the even tenth: 2.5 tenths become
    // 2, and 3.5 become 4.
    for (const auto& [asked, given] : std::map<float, float>{{-1, 0}, {0.25f, 0.2f}, {0.35f, 0.4f}})
        EXPECT_FLOAT_EQ(WaitForSecondsCache::QuantizeSeconds(asked), given);
    EXPECT_EQ(Vector3Utils::TryParse("1.5, 2 ,3"), Vector3(1.5f, 2, 3));
    // A part that is no number becomes 0 by itself and the others are kept, while a wrong count of
    // parts gives the zero vector.
    EXPECT_EQ(Vector3Utils::TryParse("a,2,3"), Vector3(0, 2, 3));
    EXPECT_EQ(Vector3Utils::TryParse("1,2"), Vector3());
    EXPECT_EQ(Vector3Utils::TryParse(""), Vector3());
    const LogCapture log;
    EXPECT_TRUE(JsonValidate::IsValidJson(" [1, 2] "));
    // An open bracket, an empty text and a bare number are refused without a log line; the closed
    // object without a value below is refused with one.
    EXPECT_FALSE(JsonValidate::IsValidJson("[1, 2") || JsonValidate::IsValidJson("") || JsonValidate::IsValidJson("7"));
    EXPECT_TRUE(log.Lines().empty());
    EXPECT_FALSE(JsonValidate::IsValidJson(R"({"a": })"));
    EXPECT_EQ(log.Lines().size(), 1u);
}

TEST_F(HelpersTest, NamesAndPicturesRepeatLittle) {
    PseudoPool& pool = *new PseudoPool;
    pool._strings = {"Ana", "Bo", "Çiğdem"};
    const LogCapture log;
    // Asking for as many names as the pool holds gives each of them once, in any order.
    std::vector<std::string> names = RandomizePseudo::GetRandomPseudos(&pool, 3);
    EXPECT_THAT(names, testing::UnorderedElementsAre("Ana", "Bo", "Çiğdem"));
    // Five names can't differ in a pool of three, so some repeat, and the message comes once for
    // the call.
    EXPECT_EQ(RandomizePseudo::GetRandomPseudos(&pool, 5).size(), 5u);
    EXPECT_EQ(log.Count("to have no duplicate"), 1);
    // The name has 6 characters but 8 bytes in UTF-8, so counted in bytes it would miss the range
    // from 5 to 7.
    EXPECT_EQ(pool.GetRandomString(5, 7), "Çiğdem") << "characters, not bytes";
    // An equal pair finds nothing although Ana has three characters, and neither does a reversed
    // pair.
    EXPECT_EQ(pool.GetRandomString(3, 3), "");
    EXPECT_EQ(pool.GetRandomString(5, 2), "");
    EXPECT_TRUE(log.Has("No string selection found") && log.Has("Error string size asked"));
    EXPECT_TRUE(RandomizePseudo::GetRandomPseudos(nullptr, 3).empty());
    Destroy(&pool);

    // A value outside the known curves gives an empty function, so callers have to test the result
    // before calling it.
    EXPECT_FALSE(CalculationEasing::GetEasingFunction(EasingCurve(32)));
    EXPECT_FLOAT_EQ(CalculationEasing::GetEasingFunction(EasingCurve::Spring)(2, 5, 1), 5);
    // 1 - (1 - 0.5)^4 = 1 - 0.0625 = 0.9375.
    EXPECT_FLOAT_EQ(CalculationEasing::GetEasingFunction(EasingCurve::EaseOutQuart)(0, 1, 0.5f), 0.9375f);
}

TEST_F(HelpersTest, ShapesAreMadeOfTriangles) {
    GraphicMesh mesh;
    DrawUtils::DrawArc(mesh, {}, {1, 1}, 0, 2 * Pi, 4, Color::White(), Color::White());
    // One centre and five points on the rim: four segments need five, as the full circle ends on a
    // second vertex at its start. The four triangles all share vertex 0.
    EXPECT_EQ(mesh.vertices.size(), 6u);
    EXPECT_THAT(mesh.indices, ElementsAre(0, 2, 1, 0, 3, 2, 0, 4, 3, 0, 5, 4));
    DrawUtils::DrawLine(mesh, {{0, 0}, {5, 0}}, 2, Color::White());
    // The arc's indices are gone: each draw replaces what the mesh held.
    EXPECT_THAT(mesh.indices, ElementsAre(0, 1, 2, 1, 3, 2));
    // Vertex 1 lies the full thickness of 2 away from its point, not half of it.
    EXPECT_EQ(mesh.vertices[1].position, Vector3(0, 2, 0));
    // A single point gives its two vertices but no segment, hence no triangles.
    DrawUtils::DrawLine(mesh, {{0, 0}}, 2, Color::White());
    EXPECT_TRUE(mesh.vertices.size() == 2 && mesh.indices.empty());
    // Each quad has four vertices of its own, so the second repeats the first six indices plus 4.
    EXPECT_THAT(ShapeTopology::TriangleQuad(2), ElementsAre(0, 1, 2, 2, 3, 0, 4, 5, 6, 6, 7, 4));
}

TEST_F(HelpersTest, FindsTubesAlongTheirChain) {
    TubeList tubes;
    for (const float length : {10.0f, 20.0f, 30.0f}) {
        Tube& tube = SceneObject::Create("tube").AddComponent<Tube>();
        tube.length = length;
        tubes.push_back(&tube);
    }
    // The tubes start at 0, 10 and 30 and the chain ends at 60. A distance on a border belongs to
    // the tube that starts there, so 10 is in the second, and 60 is past the last: no tube, with
    // the whole length before it.
    const PathFollowerUtils::Place second = PathFollowerUtils::FindTube(tubes, 10),
                                   none = PathFollowerUtils::FindTube(tubes, 60);
    EXPECT_TRUE(second.tube == *std::next(tubes.begin()) && second.distanceBefore == 10);
    EXPECT_TRUE(!none.tube && none.distanceBefore == 60);
    EXPECT_EQ(PathFollowerUtils::FindTube(tubes, tubes.back()).distanceBefore, 30);
}

TEST_F(HelpersTest, AWheelTurnsOnAfterItWasHiddenAndItsSeatStaysUpright) {
    SceneObject& wheel = SceneObject::Create("Wheel");
    SceneObject& seat = SceneObject::Create("Seat", &wheel);
    wheel.AddComponent<karusselController>().Speed = 30;
    seat.AddComponent<karuselCapsule>();
    // Shown, hidden and shown for a second each: at 30 degrees a second only the two shown ones
    // count, which makes 60.
    for (const bool isShown : {true, false, true}) {
        wheel.SetActive(isShown);
        Loop::RunFor(1);
    }
    EXPECT_NEAR(wheel.Euler().y, 60, 2);
    // The seat is a child of the wheel, so without its own correction its forward x would be about
    // sin 60 = 0.87.
    EXPECT_NEAR(seat.Forward().x, 0, 0.001f);
}

TEST_F(HelpersTest, MissingAssetsAndScenesAreReported) {
    const LogCapture log;
    using Loaded = AddressablesAsset<SceneObject>;
    // A load that finds nothing still succeeds as a task; callers have to ask the result whether
    // it is valid.
    const Task<Loaded> empty = AddressablesUtils::LoadAssetAsync<SceneObject>("", "");
    const Task<Loaded> missing = AddressablesUtils::LoadAssetAsync<SceneObject>("nowhere");
    const Task<Loaded> fallback = AddressablesUtils::LoadAssetAsync<SceneObject>("nowhere", "models/coin");
    Loop::RunFrames(3);
    ASSERT_TRUE(empty.Succeeded() && missing.Succeeded() && fallback.Succeeded());
    EXPECT_FALSE(empty.Result().IsValid() || missing.Result().IsValid());
    // Two loads ask for this address, yet the message is there once.
    EXPECT_EQ(log.Count("[AddressablesUtils] Load failed for address: nowhere"), 1);
    Loaded coin = fallback.Result();
    EXPECT_TRUE(coin.IsValid() && coin.Asset());
    coin.Release();
    // A second Release must do no harm, so the handle may be released from more than one place.
    coin.Release();
    EXPECT_FALSE(coin.IsValid());

    SceneLoader unnamed(""), nowhere("scenes/nowhere");
    // An empty scene name is logged and the task succeeds, while a name that leads nowhere makes
    // the task fail.
    const Task<> done = unnamed.LoadAsync(), failed = nowhere.LoadAsync();
    Loop::RunFrames(3);
    EXPECT_TRUE(done.Succeeded() && failed.Failed() && !nowhere.IsLoaded());
    EXPECT_TRUE(log.Has("Main menu scene name is empty."));
}

}  // namespace
