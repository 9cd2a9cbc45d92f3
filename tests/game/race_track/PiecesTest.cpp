// The generator's parts, each by itself: its chance, its lists, its mechanics, and what it puts on the slides.
#include "tests/support/TrackBench.h"

#include "engine/core/Random.h"
#include "engine/space/Collider.h"
#include "game/foundation/GameObjectPool.h"
#include "game/foundation/records/MetaRecords.h"
#include "game/presentation/camera/CameraController.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/mechanics/NearTubeSpawnManager.h"
#include "game/race/flow/mechanics/ObstacleTrampManager.h"
#include "game/race/flow/mechanics/TubeMechanics.h"
#include "game/race/flow/phases/GameManager.h"
#include "game/race/riders/CharController.h"
#include "game/race/riders/PathFollower.h"
#include "game/race/riders/PlayerController.h"
#include "game/race/track/BoosterController.h"
#include "game/race/track/CollectableController.h"
#include "game/race/track/CollectableSpawnManager.h"
#include "game/race/track/CuratedLevelSeeds.h"
#include "game/race/track/CustomLevelRuntimeOptimizer.h"
#include "game/race/track/DecoElementComponent.h"
#include "game/race/track/LinearTubes.h"
#include "game/race/track/PointGrid.h"
#include "game/race/track/RaceGemManager.h"
#include "game/race/track/SpawnedCollectablePattern.h"
#include "game/race/track/TubeElementPlacementUtility.h"

#include <gmock/gmock.h>

#include <set>

using namespace flumeway;
using namespace engine;
using testing::ElementsAre;

namespace {

TEST(LevelRandom, FoldsSeedsIntoItsPool) {
    for (const auto& [given, kept] : {std::pair{1u, 1u}, {1000u, 1000u}, {1001u, 1u}, {0u, 296u}}) {
        LevelRandom::Set(given);
        EXPECT_EQ(LevelRandom::Seed(), kept);
    }
    std::set<uint32_t> fresh;
    for (int i = 0; i < 50; ++i) fresh.insert(LevelRandom::NewSeed());
    EXPECT_GT(fresh.size(), 30u);
    EXPECT_TRUE(LevelRandom::IsInPool(*fresh.begin()) && LevelRandom::IsInPool(*fresh.rbegin()));
}

TEST(LevelRandom, ScopesGoOnWithOneSequence) {
    const auto draw = [](std::vector<int> counts, bool disturb) {
        LevelRandom::Set(77);
        std::vector<int> drawn;
        for (const int count : counts) {
            const LevelRandom::Scope outer;
            const LevelRandom::Scope inner;
            for (int i = 0; i < count; ++i) drawn.push_back(Random::Range(0, 1 << 20));
            if (disturb) LevelRandom::Derive(3, 0, 10);
        }
        return drawn;
    };
    Random::Seed(5);
    const int outside = Random::Range(0, 1 << 20);
    const std::vector<int> whole = draw({6}, false);
    Random::Seed(5);
    EXPECT_EQ(draw({1, 2, 3}, true), whole);
    EXPECT_EQ(Random::Range(0, 1 << 20), outside) << "scopes leave the engine's own source alone";
    EXPECT_EQ(LevelRandom::Derive(9, 4, 4), 4);
    EXPECT_EQ(LevelRandom::Derive(9, 0, 1000), LevelRandom::Derive(9, 0, 1000));
}

TEST(PointGrid, FindsPointsInNeighbouringCells) {
    PointGrid grid(12);
    grid.Add({-0.5f, 11.9f, 100});
    EXPECT_TRUE(grid.AnyWithin({5, 12.5f, 95}, 12));
    EXPECT_FALSE(grid.AnyWithin({11.5f, 11.9f, 100}, 12)) << "strictly nearer";
    EXPECT_FALSE(grid.AnyWithin({-0.5f, 11.9f, 120}, 12));
}

TEST(LinearTubes, ReadsTurnsFromNames) {
    EXPECT_EQ(LinearTubes::EstimateTurnSign("tube smooth l"), -1);
    EXPECT_EQ(LinearTubes::EstimateTurnSign("tube r wide"), 1);
    EXPECT_EQ(LinearTubes::EstimateTurnSign("tube l r"), 0);
    EXPECT_EQ(LinearTubes::EstimateTurnSign("tube roller"), 0);
}

TEST(CuratedSeeds, AreAllThere) {
    const TrackBench bench;
    const auto count = [](int arm) {
        size_t seeds = 0;
        for (int cup = 0; cup < 100; ++cup)
            for (int race = 0; race < 20; ++race) seeds += CuratedLevelSeeds::GetCupPool(arm, cup, race).size();
        return seeds;
    };
    EXPECT_THAT((std::vector{count(0), count(3), count(4), count(5)}), ElementsAre(3557u, 3737u, 3530u, 4321u));
    EXPECT_TRUE(LevelRandom::IsInPool(CuratedLevelSeeds::PickFromCup(0, 1, 1)));
    EXPECT_EQ(CuratedLevelSeeds::PickFromCup(0, 999, 1), 0u);
}

TEST(Mechanics, ComeAsTheLevelsListSays) {
    const TrackBench bench;
    LevelMechanicsConfiguration list;
    EXPECT_EQ(list.GetLevelMechanicsForLevel(3), LevelMechanicType::None);
    list.LevelMechanics = {1, 6};
    EXPECT_EQ(list.GetLevelMechanicsForLevel(-1), LevelMechanicType::None);
    EXPECT_EQ(list.GetLevelMechanicsForLevel(4), LevelMechanicType::ClosedTube);
    EXPECT_TRUE(list.IsLevelMechanicEnabled(3, LevelMechanicType::CutTube));

    LevelMechanicsManager& mechanics = *LevelMechanicsManager::Instance();
    mechanics.ForceMechanic(LevelMechanicType::DownwardTube);
    EXPECT_TRUE(mechanics.ActiveMechanic(LevelMechanicType::DownwardTube));
    EXPECT_FALSE(mechanics.ActiveMechanic(LevelMechanicType::CutTube));
    EXPECT_EQ(mechanics.GetMechanic<ClosedTubeLevelMechanic>(LevelMechanicType::CutTube), nullptr);
    mechanics.Clear();
    EXPECT_FALSE(mechanics.ActiveMechanic(LevelMechanicType::DownwardTube));
}

TEST(Mechanics, LeaveNoGapWithoutAJump) {
    const TrackBench bench;
    LevelMechanicsManager& mechanics = *LevelMechanicsManager::Instance();
    mechanics.ForceMechanic(LevelMechanicType::CutTube);
    for (const TubeType first : {TubeType::Normal, TubeType::Closed}) {
        mechanics.Initialize();
        bench.Track().AddSceneLength(1000);
        TubeList tubes;
        for (const TubeType type : {first, TubeType::Normal}) {
            tubes.push_back(bench.Track().PopPooledTube(bench.Track().m_TubeObjects[0]));
            tubes.back()->tubeType = type;
            mechanics.Process(LevelMechanicProcessingType::Default, tubes.back(), tubes);
        }
        const bool jumps = first == TubeType::Normal;
        EXPECT_EQ(tubes.front()->isCutTube, jumps);
        EXPECT_EQ(tubes.back()->GetTubeType(), jumps ? TubeType::Cut : TubeType::Normal);
        bench.Track().AddSceneLength(-1000);
    }
}

TEST(Shortcuts, LieBetweenEndsThatTurn) {
    const TrackBench bench;
    NearTubeSpawnManager& beside = *NearTubeSpawnManager::Instance();
    NearTubeShortcutConfiguration config;
    config.findShortcutsMaxDistanceThreshold = 60;
    std::vector<NearTubeSpawnManager::TubePoint> points;  // a right angle after each
    for (const Vector3 at : {Vector3(0, 0, 0), {0, 0, 50}, {50, 0, 50}, {50, 0, 0}, {90, 0, 0}, {90, 0, 30}})
        points.push_back({{at, Quaternion::Euler(0, 90 * float(points.size()), 0)}});
    auto fewer = points;
    fewer.pop_back();
    EXPECT_TRUE(beside.FindShortcuts(fewer, config).empty());
    const auto found = beside.FindShortcuts(points, config);
    ASSERT_EQ(found.size(), 1u);
    EXPECT_EQ(found[0].StartPoint.position, points[2].place.position);
    EXPECT_TRUE(beside.FindShortcuts(points, config).empty()) << "each is used once in a level";

    config.shortcutDetectionMode = ShortcutDetectionMode::ShortcutAvoidingTurns;
    points[3].isBraid = true;
    NearTubeSpawnManager::DetectTurns(points, config);
    EXPECT_EQ(points.size(), 3u) << "the ends, and the lane that joins";
}

struct OnATrack : testing::Test {
    OnATrack() {
        SceneObject::Create("Camera").AddComponent<CameraController>();  // riders show particles before it
        LevelMechanicsManager::Instance()->ForceMechanic(LevelMechanicType::ClosedTube);
        bench.Generate(12);
    }
    TubeSceneController& Tube(int index) const { return **std::next(bench.Track().Tubes().begin(), index); }
    TrackBench bench;
};

TEST_F(OnATrack, ObstaclesKeepTheStartsOfTubesFree) {
    const LevelRandom::Scope scope;
    ObstacleTrampManager& obstacles = *ObstacleTrampManager::Instance();
    const auto count = [&](TubeSceneController& tube) { return tube.Owner().ChildCount(); };
    std::vector<int> before;
    for (const Ref<TubeSceneController>& tube : bench.Track().Tubes()) before.push_back(count(*tube));
    obstacles.Spawn(500);
    int found = 0, index = 0;
    for (const Ref<TubeSceneController>& tube : bench.Track().Tubes()) {
        for (int i = before[size_t(index++)]; i < count(*tube); ++i, ++found) {
            const Vector3 at = tube->Owner().Child(i)->Position();
            EXPECT_GE(tube->DistanceFromStart() + tube->Length(), 500);
            if (tube->GetTubeType() != TubeType::Closed) {
                EXPECT_GT(tube->splineComputer->Curve().Project(at), 0.29) << tube->Owner().Name();
            }
        }
    }
    EXPECT_GT(found, 5);
    EXPECT_EQ(found, obstacles.NumberOfObstaclesSpawned());
    obstacles.Spawn(LevelManager::Instance()->GetTotalTubesLength());
    EXPECT_EQ(obstacles.NumberOfObstaclesSpawned(), 0);
}

TEST(BakedCoins, LieInReachAndAreBackOnAPooledTube) {
    TrackBench bench;
    const auto coinsOf = [&](uint32_t seed) {
        std::vector<Vector3> places;
        for (const Ref<TubeSceneController>& tube : bench.Generate(seed))
            for (const Ref<CoinController>& coin : tube->Owner().FindAllBelow<CoinController>()) {
                const SplineCurve& curve = tube->splineComputer->Curve();
                places.push_back(coin->Owner().Position());
                EXPECT_LT(Distance(curve.Evaluate(curve.Project(places.back())).position, places.back()), 3.6f)
                    << tube->Owner().Name();
                coin->Collect();
            }
        return places;
    };
    const std::vector<Vector3> first = coinsOf(11);
    EXPECT_GT(first.size(), 60u);
    EXPECT_EQ(coinsOf(11), first);
}

TEST_F(OnATrack, RowsOfCollectablesEndWhereTheyShould) {
    CollectableSpawnManager& manager = *CollectableSpawnManager::Instance();
    const float end = CollectableSpawnManager::GetOffsetFromPercentage(50);
    const auto row =
        manager.SpawnCollectablesWithResult(CollectableType::Coins, 50, 3, false, 10, 0, 0, CollectableType::Keys);
    ASSERT_EQ(row.size(), 3u);
    for (int i = 0; i < 3; ++i) {
        TrackPlacement place;
        ASSERT_TRUE(CollectableSpawnManager::TryGetCollectablePlacementData(end - float(2 - i) * 10, 0, place));
        EXPECT_LT(Distance(row[size_t(i)]->Owner().Position(), place.position), 0.001f);
        EXPECT_TRUE(row[size_t(i)]->Owner().Parent().Get() == &place.tube->Owner());
    }
    TrackPlacement beyond;
    EXPECT_FALSE(CollectableSpawnManager::TryGetCollectablePlacementData(end * 2 + 1, 0, beyond));
}

TEST_F(OnATrack, PatternsComeBackAsTheyWereSaved) {
    CollectableSpawnManager& manager = *CollectableSpawnManager::Instance();
    const std::string coin = manager._config->TryGetPrefab(CollectableType::Coins)->Owner().Name();
    SpawnedCollectablePatternData data{
        {"row", {{{0, 0}, coin}, {{3, 1}, coin}, {{6, 2}, coin}}}, 4, false, {}, {}, {}, {}};
    auto made = manager.SpawnCollectablePattern(data, nullptr, 1);
    ASSERT_EQ(made.size(), 3u);
    made[1]->Owner().SetPosition(made[1]->Owner().Position() + Vector3(0.5f, 1, -2));
    made[1]->freePosition = true;
    made[2]->ConfigureDistanceLod(true, 40, 50);
    const SpawnedCollectablePatternData saved = SpawnedCollectablePatternData::CaptureFromScene(data, made, &Tube(5));
    EXPECT_THAT(saved.collectableFreePositions, ElementsAre(0, 1, 0));
    const auto again = manager.SpawnCollectablePattern(saved, nullptr, 1);
    ASSERT_EQ(again.size(), 3u);
    for (size_t i = 0; i < 3; ++i)
        EXPECT_LT(Distance(again[i]->Owner().Position(), made[i]->Owner().Position()), 0.001f);
    EXPECT_TRUE(again[2]->OverrideDistanceLod && again[2]->ActiveDistance == 40);
}

TEST_F(OnATrack, SavedPlacesAreFoundAgain) {
    const std::vector<Ref<TubeSceneController>> tubes(bench.Track().Tubes().begin(), bench.Track().Tubes().end());
    SceneObject& thing = SceneObject::Create("Palm");
    thing.SetPlace(Tube(7).Owner().Position() + Vector3(9, -3, 12), Quaternion::Euler(10, 70, 3));
    const TubeElementPlacementUtility::Anchor anchor =
        TubeElementPlacementUtility::CaptureDecoSplineAnchor(thing, tubes, tubes[0]);
    ASSERT_GE(anchor.tubeIndex, 0);
    DecoElementPlacement placement;
    placement.UseSplineAnchor = true;
    placement.AnchorTubeIndex = anchor.tubeIndex;
    placement.AnchorSplinePercent = anchor.splinePercent;
    placement.LocalPosition = anchor.localOffsetFromSpline;
    placement.LocalEulerAngles = anchor.localEulerAngles;
    const Pose found = TubeElementPlacementUtility::ResolveSavedPlacement(placement, tubes, tubes[0]);
    EXPECT_LT(Distance(found.position, thing.Position()), 0.01f);
    EXPECT_LT(Angle(found.rotation, thing.Rotation()), 0.1f);
}

TEST_F(OnATrack, BoostersRideAheadOfThePlayer) {
    PlayerController& player = *Copy(*Assets::Template("riders/Player")).GetComponent<PlayerController>();
    PathFollower& path = *player.characterController->pathFollower;
    player.characterController->SetDefaultSpeed(25);
    path.InitFollower();
    path.SetFollowOffsetDistance(300);
    path.FollowerDistancePassed = 300;

    const GameObjectPool::Pool pool = GameObjectPool::GetOrCreatePool(Assets::Template("track/pickups/Booster"));
    const Ref<BoosterController> booster = pool->Pop({})->GetComponent<BoosterController>();
    booster->Init();
    const float start = 300 + booster->SpawnDistanceFromPlayer, speed = 25 - booster->SpeedLessFromPlayer;
    EXPECT_NEAR(booster->pathFollower->FollowerDistancePassed, start, 0.01f);
    const float roll = booster->ControlGO->LocalEuler().z;
    Loop::RunFrames(60, 1.0f / 60);
    EXPECT_NEAR(booster->pathFollower->FollowerDistancePassed, start + speed, 1);
    EXPECT_NEAR(booster->ControlGO->LocalEuler().z, roll, 0.01f);
    EXPECT_NEAR(Distance(booster->VisualGO->Position(), booster->ControlGO->Position()), 2, 0.6f)
        << "on the slide's wall";

    booster->pathFollower->SetFollowOffsetDistance(path.SequenceTotalLength() - 2);
    Loop::RunFrames(60, 1.0f / 60);
    EXPECT_FALSE(booster->Owner().IsActiveInTree()) << "it went back to its pool at the finish";
}

TEST_F(OnATrack, PickupsComeWithTheRaceAndGoWithIt) {
    PlayerController& player = *Copy(*Assets::Template("riders/Player")).GetComponent<PlayerController>();
    player.characterController->pathFollower->InitFollower();
    FeatureManager::Configuration().HybridMeta.Config().IsEnabled = true;
    bench.Race().BoostersEnabled = true;
    SceneManager& track = bench.Track();
    const auto boosters = [&] { return track.Owner().FindAllBelow<BoosterController>().size(); };
    const auto gems = [&] { return track.Owner().FindAllBelow<RaceGemController>().size(); };
    const auto race = [&] {
        track.OnRaceStart(1);
        Loop::RunFor(21, 0.1f);
        EXPECT_EQ(boosters(), 0u) << "the time before the start does not count";
        GameManager::SetGameStarted(true);
        for (int i = 0; i < 2; ++i) EventBus::OnRaceStart.Raise();  // the second is one too many
        Loop::RunFor(21, 0.1f);
        GameManager::SetGameStarted(false);
    };
    track.Content().HasCustomCollectables = true;
    race();
    EXPECT_EQ(boosters() + gems(), 0u) << "authored levels have their own";

    track.Content().HasCustomCollectables = false;
    race();
    EXPECT_GE(boosters(), 1u);
    EXPECT_EQ(gems(), 1u);
    EventBus::OnGameCompleted.Raise();
    EXPECT_EQ(gems(), 0u);

    const size_t tubes = track.Tubes().size();
    track.PrepareForMainMenuReuse();
    EXPECT_EQ(boosters(), 0u);
    EXPECT_TRUE(track.Tubes().size() == tubes && track.IsTrackComplete()) << "the track stays for the menu";
}

TEST(Decorations, KeepOneVolume) {
    const TrackBench bench;
    const auto make = [](Vector3 size) -> SceneObject& {
        SceneObject& palm = SceneObject::Create("Palm");
        SceneObject& trunk = SceneObject::Create("Trunk");
        trunk.SetParent(&palm);
        trunk.SetLocalScale({2, 2, 2});
        trunk.AddComponent<BoxCollider>().SetSize(size);
        return palm;
    };
    DecoElementPlacement placement;
    DecoColliderUtility::CaptureColliderData(&make({1, 4, 1}), placement);
    EXPECT_EQ(placement.ColliderType, DecoColliderType::Box);
    EXPECT_EQ(placement.ColliderSize, Vector3(2, 8, 2));
    SceneObject& other = make({3, 3, 3});
    DecoColliderUtility::ApplyColliderPolicy(&other, placement);
    EXPECT_EQ(other.FindBelow<BoxCollider>()->Size(), Vector3(1, 4, 1));
    placement.HasCollider = false;
    DecoColliderUtility::ApplyColliderPolicy(&other, placement);
    Loop::RunFrame(0);
    EXPECT_FALSE(other.FindBelow<BoxCollider>());
}

TEST(CustomLevels, DefaultsHoldWhereAFileIsSilent) {
    const CustomLevelData level;
    EXPECT_TRUE(level.SpawnRandomCollectables && level.SpawnRandomObstacles && !level.HasLanes() &&
                !level.HasBakedLevel());
    const auto distances = CustomLevelRuntimeOptimizer::ResolveDistanceLod(true, 50, 20);
    EXPECT_GE(distances.inactive, distances.active) << "what wakes doesn't sleep at once";
}

}  // namespace
