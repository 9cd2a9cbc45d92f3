// The loop that lays a generated track, tube by tube and spread over frames, and what happens when it is complete.
#include "game/race/track/SceneManager.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/flow/EventBus.h"
#include "game/race/flow/LevelMechanics.h"
#include "game/race/flow/RaceManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr int TubesPerFrame = 4;
constexpr float MaxSceneLengthMultiplier = 8;

}  // namespace

Routine SceneManager::GenerateNormalLevelAsync() {
    struct Suppress {
        bool& flag;
        explicit Suppress(bool& flag) : flag(flag) { flag = true; }
        ~Suppress() { flag = false; }
    };
    PrewarmRuntimeTubePools();
    const Tube previousFinishTube = finishTube;
    const Suppress suppress(suppressSpawnRecurse);
    {
        const LevelRandom::Scope scope;
        if (startingTube) FirstTubeLoaded(startingTube);
        else GenerateTube(m_FirstTubeObject);
    }
    for (int spawned = 1; finishTube == previousFinishTube; ++spawned) {
        SpawnTube();
        if (finishTube == previousFinishTube && spawned % TubesPerFrame == 0) co_await NextFrame();
    }
}

void SceneManager::AppendTube(const Tube& tube) {
    tubes.push_back(tube);
    spawnedSceneLength += tube->Length();
}

void SceneManager::FirstTubeLoaded(const Tube& tube) {
    AppendTube(tube);
    if (FeatureManager::Configuration().LevelMechanics)
        LevelMechanicsManager::Instance()->Process(LevelMechanicProcessingType::PreProcess, tube, tubes);
    tube->SetPosition(0, nullptr);
    startingTube = tube;
    if (!suppressSpawnRecurse) SpawnTube();
}

void SceneManager::MiddleTubeLoaded(const Tube& tube) {
    const int index = int(tubes.size());
    const Tube previous = tubes.back();
    AppendTube(tube);
    if (FeatureManager::Configuration().LevelMechanics)
        LevelMechanicsManager::Instance()->Process(LevelMechanicProcessingType::Default, tube, tubes);
    braids.ApplyDownhillJump(*tube);
    tube->SetPosition(index, previous);
    braids.TryBuildDownhillBraid();
    braids.TryBuildIntertwinedSection();
    if (!suppressSpawnRecurse) SpawnTube();
}

void SceneManager::FinishTubeLoaded(const Tube& tube) {
    const int index = int(tubes.size());
    const Tube previous = tubes.back();
    AppendTube(tube);
    if (FeatureManager::Configuration().LevelMechanics)
        LevelMechanicsManager::Instance()->Process(LevelMechanicProcessingType::PostProcess, tube, tubes);
    tube->SetPosition(index, previous);
    finishTube = tube;
    AllTubesLoaded();
}

void SceneManager::AllTubesLoaded() {
    braids.FinishBraidTrack();
    braids.FinishIntertwinedTrack();
    isTrackComplete = true;
    braids.CompleteBraidSections();
    braids.ReportDownhillBraids();
    EventBus::OnLevelGenerated.Raise();
}

// One placement.

void SceneManager::SpawnTube() {
    const LevelRandom::Scope scope;
    SpawnTubeInternal();
}

void SceneManager::SpawnTubeInternal() {
    if (braids.TryStepBraid()) return;
    const bool isGenerationOn = bool(FeatureManager::Configuration().LevelGeneration);
    int index = -1;
    if (generateNewScene) {
        index = isGenerationOn ? linearTubes.SelectLinearTubeIndex() : TubePatterns();
        currentScene.push_back(index);
    } else {
        const int placed = braids.AuthoredTubeCount();
        if (int(currentScene.size()) >= placed && placed > 0) index = currentScene[size_t(placed - 1)];
    }
    const bool goesOn = !isGenerationOn ? spawnedSceneLength + braids.IntertwinedExtraLength() < RaceManager::Instance()->SceneLength
                                        : linearTubes.IsRampPartIndex(index) || !HasReachedMinStartFinishDistance();
    if (index < 0 || !goesOn) return GenerateTube(m_FinishTubeObject);
    if (index >= int(m_TubeObjects.size())) index = Random::Range(2, int(m_TubeObjects.size()));
    LoadSceneByIndex(index);
}

bool SceneManager::HasReachedMinStartFinishDistance() const {
    const LevelGenerationRemoteConfig& generation = FeatureManager::Configuration().LevelGeneration.Config();
    const float sceneLength = RaceManager::Instance()->SceneLength;
    if (spawnedSceneLength >= sceneLength * MaxSceneLengthMultiplier) {
        Log::Warning("Level generation hit the {0}x length ceiling ({1:F0} units) before reaching minStartFinishDistance {2:F0}; "
                     "placing the finish here.",
                     MaxSceneLengthMultiplier, spawnedSceneLength, generation.minStartFinishDistance);
        return true;
    }
    if (!startingTube || tubes.empty()) return false;
    if (generation.minStartFinishDistance <= 0) return spawnedSceneLength >= sceneLength;
    const Vector3 way = tubes.back()->GetLastPointPosition() - startingTube->Owner().Position();
    const float distance = generation.poolForwardEnabled ? Dot(way, startingTube->Owner().Forward()) : way.XZ().Length();
    return distance >= generation.minStartFinishDistance;
}

void SceneManager::LoadSceneByIndex(int index) {
    GenerateTube(m_TubeObjects[size_t(index)]);
    if (FeatureManager::Configuration().LevelGeneration && !tubes.empty()) linearTubes.MeasureSegmentShape(index, *tubes.back());
}

void SceneManager::GenerateTube(const Template& prefab) {
    const Tube tube = PopPooledTube(prefab);
    if (tube->isFirstScene) FirstTubeLoaded(tube);
    else if (tube->isFinishScene) FinishTubeLoaded(tube);
    else MiddleTubeLoaded(tube);
}

// Codes: each stands for a few tubes, the first of them by chance.

int SceneManager::TubePatterns() {
    const int code = currentLevelPatterns.at(size_t(currentPatternIndex));
    const int count = code == 0 ? 1 : code == 1 || code == 2 ? 4 : 2, last = int(m_TubeObjects.size()) - 1;
    if (++currentPatternSpawnedAmount > count) return NewTubePattern();
    if (currentPatternSpawnedAmount == 1) return code >= 0 && code <= 4 ? Random::Range(2, 10) : Random::Range(6, 8);
    switch (code) {
    case 1: return 0;
    case 2: return 1;
    case 3: return last - 1;
    case 4: return last;
    default: return last - 2;
    }
}

int SceneManager::NewTubePattern() {
    currentPatternIndex = (currentPatternIndex + 1) % int(currentLevelPatterns.size());
    currentPatternSpawnedAmount = 0;
    return TubePatterns();
}

// Racing lanes.

int SceneManager::LaneCount() const { return 0; }
const TubeList* SceneManager::GetLaneSequence(int) { return nullptr; }
bool SceneManager::IsLaneComplete(int) const { return true; }
bool SceneManager::MultiLaneRequested() { NOT_BUILT_YET(); return false; }

}  // namespace flumeway
