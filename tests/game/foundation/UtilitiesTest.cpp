// The shared small functions, where they round, wrap, throw or wait.
#include "engine/interface/Canvas.h"
#include "engine/scene/Loop.h"
#include "game/foundation/ListUtils.h"
#include "game/foundation/Utilities.h"

#include <gmock/gmock.h>

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;

namespace {

class Host : public Component {
    COMPONENT_TYPE(Host, Component)
};
FIELDS(Host)

struct UtilitiesTest : testing::Test {
    void SetUp() override {
        Loop::Restart();
        Time::UseManualClock(0);
        host = &SceneObject::Create("host").AddComponent<Host>();
    }
    void TearDown() override { Loop::Restart(); }
    Ref<Host> host;
};

TEST_F(UtilitiesTest, InvokesLater) {
    std::vector<std::string> ran;
    const auto note = [&](const char* what) { return [&ran, what] { ran.push_back(what); }; };
    bool open = false;
    Utilities::Invoke(*host, note("true at once"), [] { return true; });
    Utilities::Invoke(*host, note("no motion"), TweenHandle());
    Utilities::InvokeAfterFrame(*host, note("no frames"), 0);
    EXPECT_THAT(ran, ElementsAre("true at once", "no motion", "no frames"));
    ran.clear();
    Utilities::Invoke(*host, note("no delay"), 0.0f);
    Utilities::Invoke(*host, note("open"), [&] { return open; });
    Utilities::InvokeAfterFrame(*host, note("two frames"), 2);
    EXPECT_TRUE(ran.empty());
    Loop::RunFrame(0.1f);
    open = true;
    Loop::RunFrame(0.1f);
    EXPECT_THAT(ran, ElementsAre("no delay", "open", "two frames"));
}

TEST_F(UtilitiesTest, AnimatesCurvesAndCycles) {
    std::vector<float> curve;
    std::vector<int> cycle;
    Utilities::AnimateCurve(
        *host, [&](float v) { curve.push_back(v); }, Curve::Linear(0, 0, 1, 1), 10, 0.5f);
    Utilities::LerpCycle<int>(
        *host, [&](int v) { cycle.push_back(v); }, 0, 5, 0.5f, 0, 0);
    for (int i = 0; i < 5; ++i) Loop::RunFrame(0.25f);
    EXPECT_THAT(curve, ElementsAre(0, 5, 10));
    EXPECT_THAT(cycle, ElementsAre(0, 2, 5, 5, 0)) << "whole numbers round halves to even";
}

TEST_F(UtilitiesTest, PicksByChance) {
    for (int i = 0; i < 50; ++i) EXPECT_EQ(Utilities::RandomExcept(0, 2, 0), 1);
    EXPECT_THROW(Utilities::RandomExcept(0, 1, 0), std::runtime_error);

    const std::vector<WeightedItem<char>> items{{'a', 0}, {'b', 3}, {'c', 1}};
    std::map<char, int> drawn;
    for (int i = 0; i < 8000; ++i) ++drawn[WeightedItemExtensions::GetRandomWeightedItem(items)->Item()];
    EXPECT_EQ(drawn.size(), 2u);
    EXPECT_NEAR(drawn['b'], 6000, 200);
    EXPECT_EQ(WeightedItemExtensions::GetRandomWeightedItem(std::vector<WeightedItem<char>>()), nullptr);

    std::array<int, 4> last{};
    for (int i = 0; i < 8000; ++i) {
        std::vector<int> list{0, 1, 2, 3};
        ++last[size_t(Utilities::ShuffleList(list)[3])];
        ListUtils::ShuffleList(list);
        ++last[size_t(list[3])];
    }
    for (const int count : last) EXPECT_NEAR(count, 4000, 300);
}

TEST_F(UtilitiesTest, ShiftsAndRefuses) {
    for (const auto& [offset, expected] :
         std::map<int, std::vector<int>>{{1, {4, 1, 2, 3}}, {-1, {2, 3, 4, 1}}, {0, {1, 2, 3, 4}}, {3, {2, 3, 4, 1}}}) {
        std::vector<int> list{1, 2, 3, 4};
        ExtensionMethodsList::Shift(list, offset);
        EXPECT_EQ(list, expected) << offset;
    }
    const LogCapture log;
    std::vector<int> list{1, 2, 3, 4};
    ExtensionMethodsList::Shift(list, 4);
    ExtensionMethodsList::Swap(list, 1, 7);
    ExtensionMethodsList::SwapRange(list, 0, 1, 2, 3);
    EXPECT_THAT(list, ElementsAre(3, 4, 1, 2));
    EXPECT_TRUE(log.Has("Can't shift, the list does not have enough elements"));
    EXPECT_TRUE(log.Has("Can't swap indexes, the list is out of range : 7 > 4"));
    EXPECT_TRUE(ExtensionMethodsList::ContainsAll(list, {4, 4, 1}) && !ExtensionMethodsList::ContainsAll(list, {5}));
}

TEST_F(UtilitiesTest, CountsAndRounds) {
    EXPECT_FLOAT_EQ(Utilities::RoundToNearest(7.5f, 5), 10);
    EXPECT_FLOAT_EQ(Utilities::RoundToNearest(2.5f, 0), 2);
    EXPECT_FLOAT_EQ(Utilities::RoundWithPrecision(1.2345f, 2), 1.23f);
    EXPECT_EQ(Utilities::CheckPowerAmount(999, 1000), 0);
    EXPECT_EQ(Utilities::CheckPowerAmount(1'500'000, 1000), 1);
    EXPECT_EQ(Utilities::GetDigitAmount(1203), 4);
    EXPECT_EQ(Utilities::GetDigitAmount(-5), 0);
    EXPECT_EQ(Utilities::GetFloatLength(-12.5), 3);
    EXPECT_EQ(Utilities::LayerMaskToLayer({1u << 31}), 31);
    EXPECT_TRUE(Utilities::AreAllFlagsSet(7, 1, 4) && !Utilities::AreAllFlagsSet(5, 1, 2) &&
                Utilities::AreAllFlagsSet(0));
    EXPECT_FLOAT_EQ(Utilities::Remap(5.0f, 0.0f, 10.0f, 100.0f, 200.0f), 150);
}

TEST_F(UtilitiesTest, FindsPlaces) {
    EXPECT_FLOAT_EQ(Utilities::GetAngleFromPosition({0, 0, -1}), 270);
    EXPECT_TRUE(NearlyEqual(Utilities::SnapDirection({1, 5, 0.9f}, 90), Vector3::Right()));
    EXPECT_TRUE(NearlyEqual(Utilities::RotateBy(Vector3(1, 0, 5), 90), Vector3(0, 1, 0)));
    SceneObject& far = SceneObject::Create("far");
    far.SetPosition({10, 0, 0});
    EXPECT_EQ(Utilities::CalculateCenterPoint({&far}), Vector3(5, 0, 0));
    EXPECT_EQ(Utilities::CalculateCenterOfObjects({&far, &host->Owner()}), Vector3(5, 0, 0));
    EXPECT_TRUE(Utilities::GetClosestTransform({&far, &host->Owner()}, host->Owner()) == Ref(&host->Owner()));
    EXPECT_FALSE(Utilities::GetClosestTransform({}, far));
    far.SetParent(&host->Owner());
    far.SetActive(false);
    far.AddComponent<Host>();
    far.AddComponent<Host>();
    EXPECT_EQ(Utilities::GetAllComponentsInChildren<Host>(host->Owner()).size(), 2u);
}

}  // namespace
