// Whole tracks, laid in each of the generator's ways: they end, join without a seam, keep clear of themselves, and
// repeat with their seed. FLUME_SEEDS says how many seeds of each way are tried.
#include "tests/support/OwnProcess.h"
#include "tests/support/TrackBench.h"

#include "engine/core/Time.h"
#include "engine/data/Json.h"
#include "engine/picture/Renderer.h"
#include "engine/space/SlideGenerator.h"
#include "game/foundation/GameObjectPool.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/bridge/DotsRaceSimulation.h"
#include "game/race/bridge/RacePhysics.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/PointGrid.h"

#include <gmock/gmock.h>

#include <cstdio>
#include <cstdlib>

#include <malloc.h>

using namespace flumeway;
using namespace engine;

namespace {

enum class Way { Codes, Linear, Patterns, SelfAvoiding };
constexpr const char* wayNames[] = {"Codes", "Linear", "Patterns", "SelfAvoiding"};

// `Codes` is what plays when level generation is off.
void Choose(TrackBench& bench, Way way) {
    LevelGenerationRemoteConfig& config = FeatureManager::Configuration().LevelGeneration.Config();
    config.isEnabled = way != Way::Codes;
    config.laneCount = 1;
    config.poolForwardEnabled = way == Way::Patterns;
    if (way == Way::Linear) bench.Track()._elementsRepository = nullptr;
}

int SeedCount() {
    const char* const wanted = std::getenv("FLUME_SEEDS");
    return wanted ? std::atoi(wanted) : 100;
}

struct Measure {
    float place = 0, way = 0;  // how far the places and the ways at a joint lie apart, in metres and degrees
    float nearest = Infinity;  // older track to what is laid after it
};
Measure MeasureTrack(const TubeList& tubes) {
    Measure worst;
    for (auto tube = std::next(tubes.begin()); tube != tubes.end(); ++tube) {
        const TubeSceneController& before = **std::prev(tube);
        if (before.isCutTube) continue;  // riders jump
        worst.place = Max(worst.place, Distance(before.GetLastPointPosition(), (*tube)->GetFirstPointPosition()));
        worst.way = Max(worst.way, Angle(before.GetLastPointDirection(), (*tube)->GetFirstPointDirection()));
    }
    std::vector<Vector3> course;
    for (const Ref<TubeSceneController>& tube : tubes)
        for (int i = 0; i < 10; ++i) course.push_back(tube->splineComputer->Curve().Evaluate(i / 10.0).position);
    for (size_t a = 0; a < course.size(); ++a)
        for (size_t b = a + 20; b < course.size(); ++b)
            worst.nearest = Min(worst.nearest, Distance(course[a], course[b]));
    return worst;
}

// Where the finish begins, the track lies or points outside the cone that patterns keep to.
bool HasLeftItsCone(const TubeList& tubes) {
    const SceneObject& start = tubes.front()->Owner();
    const Vector3 way = tubes.back()->GetFirstPointPosition() - start.Position();
    const float halfWidth = Dot(way, start.Forward()) * Tan(20 * DegreesToRadians) + 60;
    return Abs(Dot(way, start.Right())) > halfWidth ||
           Abs(DeltaAngle(start.Euler().y, tubes.back()->Owner().Euler().y)) > 45;
}

uint64_t Fingerprint(const TubeList& tubes) {  // of every bit of where they are and what stands on them
    uint64_t hash = 1469598103934665603u;
    const auto add = [&](const Vector3& v) {
        for (const float f : {v.x, v.y, v.z}) hash = (hash ^ std::bit_cast<uint32_t>(f)) * 1099511628211u;
    };
    for (const Ref<TubeSceneController>& tube : tubes) {
        hash = (hash ^ uint64_t(tube->GetTubeType())) * 1099511628211u;
        for (const SplineSample& sample : tube->splineComputer->Curve().Samples()) add(sample.position), add(sample.up);
        for (SceneObject* const child : tube->Owner().Children())
            if (!child->HasTag("tubeWater")) add(child->Position());  // water lifts itself in its first frame
    }
    return hash;
}

struct TrackWays : testing::TestWithParam<Way> {};

TEST_P(TrackWays, EndWhereTheyShouldWithoutASeam) {
    TrackBench bench;
    Choose(bench, GetParam());
    const float sceneLength = bench.Race().SceneLength;
    Measure worst;
    int endedEarly = 0;
    float least = Infinity, most = 0, lowest = 0, highest = Infinity;
    for (int seed = 1; seed <= SeedCount(); ++seed) {
        LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType(seed % 8));
        const LogCapture log;
        const TubeList& tubes = bench.Generate(uint32_t(seed), 2 + seed % 7);
        ASSERT_TRUE(bench.Track().IsTrackComplete()) << "seed " << seed;
        ASSERT_EQ(bench.Track().FinishTube(), tubes.back()) << "seed " << seed;
        const Measure here = MeasureTrack(tubes);
        EXPECT_LT(here.place, 0.001f) << "seed " << seed;
        EXPECT_LT(here.way, 0.1f) << "seed " << seed;
        worst.nearest = Min(worst.nearest, here.nearest);
        for (const Log::Line& line : log.Lines()) EXPECT_LT(line.level, LogLevel::Error) << line.text;
        if (log.Has("placing the finish early")) {
            EXPECT_TRUE(GetParam() == Way::Patterns && seed % 8 > 1 && HasLeftItsCone(tubes))
                << "only a gap or a drop in place of a bend leads a pattern astray; seed " << seed;
            ++endedEarly;
            bench.Track().Clear();
            continue;
        }
        const float length = LevelManager::Instance()->GetTotalTubesLength();
        const float descent = -tubes.back()->GetLastPointPosition().y;
        least = Min(least, length), most = Max(most, length), lowest = Max(lowest, descent),
        highest = Min(highest, descent);
        bench.Track().Clear();
    }
    EXPECT_LE(endedEarly, SeedCount() / 10);
    EXPECT_GE(least, sceneLength);
    EXPECT_LT(most, sceneLength + 600) << "a pattern, or a ramp, and the finish";
    EXPECT_GT(highest, sceneLength * 0.08f) << "always down";
    if (GetParam() == Way::SelfAvoiding) { EXPECT_GT(worst.nearest, 12 - 3) << "samples of the check lie 6 apart"; }
    std::printf("%s: length %.0f to %.0f, descent %.0f to %.0f, nearest %.1f\n", wayNames[int(GetParam())],
                double(least), double(most), double(highest), double(lowest), double(worst.nearest));
}
INSTANTIATE_TEST_SUITE_P(, TrackWays, testing::Values(Way::Codes, Way::Linear, Way::Patterns, Way::SelfAvoiding),
                         [](const auto& info) { return wayNames[int(info.param)]; });

// The same seed in another process: run by the test below.
TEST(Track, DISABLED_PrintsItsFingerprints) {
    for (const Way way : {Way::Codes, Way::Linear, Way::Patterns}) {
        TrackBench bench;
        Choose(bench, way);
        LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType(7));
        std::printf("fingerprint %016llx\n", static_cast<unsigned long long>(Fingerprint(bench.Generate(684))));
    }
}

TEST(Track, RepeatsWithItsSeedInEveryProcess) {
    const auto run = [] { return LinesOfOwnTest("Track.DISABLED_PrintsItsFingerprints", "fingerprint"); };
    const std::vector<std::string> first = run();
    EXPECT_EQ(first.size(), 3u);
    EXPECT_EQ(first, run());
}

TEST(Track, FirstRacesFollowTheirRecordedLists) {
    TrackBench bench;
    const SceneManager& track = bench.Track();
    for (const int race : {0, 1, 2}) {
        const TubeList& tubes = bench.Generate(31, race);
        const std::vector<int> list = race == 0   ? track.FirstLevelScene
                                      : race == 1 ? track.SecondLevelScene
                                                  : track.CurrentScene();
        ASSERT_GT(tubes.size(), 20u);
        EXPECT_EQ(race == 2, list != track.FirstLevelScene && list != track.SecondLevelScene);
        int index = 0;
        for (auto tube = std::next(tubes.begin()); *tube != tubes.back(); ++tube)
            EXPECT_EQ((*tube)->Owner().Name(), track.m_TubeObjects[size_t(list[size_t(index++)])]->Name())
                << "race " << race;
        bench.Track().Clear();
    }
}

TEST(Track, ComesOutTheSameInOneGoAndTubeByTube) {
    const auto lay = [](bool isSlow, int& frames) {
        TrackBench bench;
        Choose(bench, Way::Patterns);
        Time::UseManualClock(0);
        if (isSlow)
            for (const Ref<SceneObject>& prefab : bench.Track().PatternRepository()->GetAllElements())
                GameObjectPool::GetOrCreatePool(prefab, 2)->OnInstancePopped.Add(
                    [](const auto&) { Time::MoveManualClock(0.005); });
        const int before = Loop::FrameNumber();
        const uint64_t print = Fingerprint(bench.Generate(77));
        frames = Loop::FrameNumber() - before;
        return print;
    };
    int oneGo = 0, many = 0;
    EXPECT_EQ(lay(false, oneGo), lay(true, many));
    EXPECT_EQ(oneGo, 0);
    EXPECT_GT(many, 20);
}

TEST(Track, ClearInTheMiddleLeavesNothing) {
    TrackBench bench;
    int completed = 0;
    EventBus::OnLevelGenerated.Add([&] { ++completed; });
    bench.Begin(5);
    Loop::RunFrames(2);
    EXPECT_GT(bench.Track().Tubes().size(), 4u);
    EXPECT_FALSE(bench.Track().IsTrackComplete());
    bench.Track().Clear();
    EXPECT_TRUE(bench.Track().Tubes().empty() && !bench.Track().StartingTube() &&
                bench.Track().SpawnedSceneLength() == 0);
    EXPECT_FALSE(bench.Track().Owner().FindBelow<TubeSceneController>(true)) << "all went back to their pools";
    Loop::RunFrames(60);
    EXPECT_TRUE(bench.Track().Tubes().empty());
    EXPECT_EQ(completed, 0);

    const uint64_t interrupted = Fingerprint(bench.Generate(6));
    EXPECT_EQ(completed, 1);
    bench.Track().Clear();
    EXPECT_EQ(Fingerprint(bench.Generate(6)), interrupted);
}

// All fields of all components of a tree, what they refer to, and how it looks.
std::string Describe(const SceneObject& object) {
    std::string text = Format("{0} active {1} tag {2} at {3} {4}\n", object.Name(), object.IsActive(), object.Tag(),
                              object.LocalPosition().x, object.LocalPosition().y);
    for (Component* const component : object.Components()) {
        text += Format("  {0} enabled {1}\n", component->GetType().name, component->IsEnabled());
        for (const Field& field : component->GetType().fields().All()) {
            std::string value = field.type->GetKind() == ValueType::Kind::Reference
                                    ? ""
                                    : field.type->Write(field.address(component)).ToText();
            field.type->EachReference(field.address(component),
                                      [&](Object& target) { value += " @" + Format("{0}", target.InstanceId()); });
            text += Format("  {0}.{1} {2}\n", component->GetType().name, field.key, value);
        }
        if (const auto* const renderer = dynamic_cast<const Renderer*>(component))
            text += renderer->HasProperties() ? "  tinted\n" : "";
    }
    for (SceneObject* const child : object.Children()) text += Describe(*child);
    return text;
}

TEST(Track, TubesComeBackFromTheirPoolAsTheyWere) {
    TrackBench bench;
    const Ref<SceneObject> prefab = Assets::Template("track/tubes/Tube booster");
    const auto pop = [&] { return bench.Track().PopPooledTube(prefab); };
    for (const LevelMechanicType mechanic :
         {LevelMechanicType::ClosedTube, LevelMechanicType::CutTube, LevelMechanicType::DownwardTube}) {
        const Ref<TubeSceneController> tube = pop();
        const std::string fresh = Describe(tube->Owner());
        EXPECT_EQ(tube->GetTubeType(), TubeType::Normal);

        LevelMechanicsManager& mechanics = *LevelMechanicsManager::Instance();
        mechanics.ForceMechanic(mechanic);
        mechanics.Initialize();
        TubeList tubes{tube};
        // Far enough along for any run to begin.
        bench.Track().AddSceneLength(1000);
        mechanics.Process(LevelMechanicProcessingType::Default, tube, tubes);
        bench.Track().AddSceneLength(-1000);
        EXPECT_NE(tube->GetTubeType(), TubeType::Normal);
        tube->SetPosition(0, nullptr);
        tube->ObstaclesAvailable = false;
        tube->SetBraidPiece(nullptr, 2);
        tube->SetDownhillBoost();
        tube->isBrake = tube->isLaneFinishEnd = true;
        tube->SetMaterial(Assets::Get<Material>("track/materials/SlideFlat_01"), true);
        SceneManager::ApplySegmentMetadata(tube, "0F", 3);
        Copy(*Assets::Template("track/obstacles/Roller"), &tube->Owner());

        bench.Track().RecycleTube(tube);
        mechanics.Clear();
        const Ref<TubeSceneController> again = pop();
        ASSERT_EQ(again, tube) << "the one that was given back last comes first";
        EXPECT_EQ(Describe(again->Owner()), fresh);
        EXPECT_EQ(again->BraidSlot(), -1);
        bench.Track().RecycleTube(again);
        Loop::RunFrame(0);
    }
}

// What a racer feels of the floor and the walls, right across the joints: the way from the spline to the slide.
TEST(Track, RidesWithoutAStep) {
    TrackBench bench;
    LevelRandom::Set(3);
    DotsRaceSimulation::PrepareForRace();
    LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType::ClosedTube | LevelMechanicType::DownwardTube);
    const TubeList& tubes = bench.Generate(3);
    Loop::RunFrames(2);
    float worst = 0;
    for (const float roll : {-75.0f, -40.0f, 0.0f, 25.0f, 60.0f}) {
        float before = -1;
        for (const Ref<TubeSceneController>& tube : tubes) {
            const SplineCurve& curve = tube->splineComputer->Curve();
            const bool isForward = tube->followDirection == SplineDirection::Forward;
            for (float way = 0.05f; way < tube->Length(); way += 0.4f) {
                const Pose pose =
                    PoseOn(curve, curve.PercentAt(isForward ? way : tube->Length() - way), tube->followDirection);
                const Vector3 down = pose.rotation * Quaternion::Euler(0, 0, roll) * Vector3::Down();
                RaceHit hit;
                ASSERT_TRUE(RacePhysics::Raycast(pose.position, down, hit, 10, LayerMask::Of({"tube"})))
                    << tube->Owner().Name() << " at " << way << ", roll " << roll;
                if (before >= 0) worst = Max(worst, Abs(hit.distance - before));
                before = hit.distance;
            }
        }
    }
    EXPECT_LT(worst, 0.03f);
}

TEST(Track, MemoryDoesNotGrow) {
    TrackBench bench;
    const auto kilobytesAfter = [&](int tracks) {
        for (int i = 0; i < tracks; ++i) {
            DotsRaceSimulation::PrepareForRace();
            bench.Generate(uint32_t(i % 50 + 1), 2);
            bench.Track().Clear();
            Loop::RunFrame(0);
        }
        return int(mallinfo2().uordblks >> 10);
    };
    kilobytesAfter(50);
    const int before = kilobytesAfter(50);
    EXPECT_LT(kilobytesAfter(50), before + 50);
}

}  // namespace
