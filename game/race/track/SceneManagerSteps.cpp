// One placement step of a generated track: which tube comes next, and how it joins the others.
#include "game/race/track/SceneManager.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/flow/mechanics/LevelMechanics.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

namespace {

constexpr float MaxSceneLengthMultiplier = 8;

int TubePatternLength(int code) { return code == 0 ? 1 : code == 1 || code == 2 ? 4 : 2; }

}  // namespace

void SceneManager::SpawnTube() {
    const LevelRandom::Scope scope;
    SpawnTubeInternal();
}

void SceneManager::SpawnTubeInternal() {
    if (braids.TryStepBraid()) {
        if (!_suppressSpawnRecurse) SpawnTube();
        return;
    }
    const bool isGenerationOn = bool(FeatureManager::Configuration().LevelGeneration);
    int index = -1;
    if (generateNewScene) {
        if (UsesPatternGeneration()) return patternTubes.SpawnPatternTube();
        index = isGenerationOn ? linearTubes.SelectLinearTubeIndex() : TubePatterns();
        currentScene.push_back(index);
    } else {
        const int placed = braids.AuthoredTubeCount();
        if (placed >= 1 && placed <= int(currentScene.size())) index = currentScene[size_t(placed - 1)];
    }
    const bool goesOn =
        !isGenerationOn ? spawnedSceneLength + braids.IntertwinedExtraLength() < RaceManager::Instance()->SceneLength
                        : linearTubes.IsRampPartIndex(index) || !HasReachedMinStartFinishDistance();
    if (index < 0 || !goesOn) return GenerateTube(m_FinishTubeObject);
    if (index >= int(m_TubeObjects.size())) index = Random::Range(2, int(m_TubeObjects.size()));
    LoadSceneByIndex(index);
}

bool SceneManager::HasReachedMinStartFinishDistance() const {
    const LevelGenerationRemoteConfig& generation = FeatureManager::Configuration().LevelGeneration.Config();
    const float sceneLength = RaceManager::Instance()->SceneLength;
    if (spawnedSceneLength >= sceneLength * MaxSceneLengthMultiplier) {
        Log::Warning(
            "Level generation hit the {0}x length ceiling ({1:F0} units) before reaching minStartFinishDistance "
            "{2:F0}; "
            "placing the finish here.",
            MaxSceneLengthMultiplier, spawnedSceneLength, generation.minStartFinishDistance);
        return true;
    }
    if (!startingTube || tubes.empty()) return false;
    if (generation.minStartFinishDistance <= 0) return spawnedSceneLength >= sceneLength;
    const Vector3 way = tubes.back()->GetLastPointPosition() - startingTube->Owner().Position();
    const float distance =
        generation.poolForwardEnabled ? Dot(way, startingTube->Owner().Forward()) : way.XZ().Length();
    return distance >= generation.minStartFinishDistance;
}

void SceneManager::LoadSceneByIndex(int index) {
    GenerateTube(m_TubeObjects[size_t(index)]);
    if (FeatureManager::Configuration().LevelGeneration && !tubes.empty())
        linearTubes.MeasureSegmentShape(index, *tubes.back());
}

void SceneManager::GenerateTube(const Template& prefab) {
    const Tube tube = PopPooledTube(prefab);
    if (tube->isFirstScene) FirstTubeLoaded(tube);
    else if (tube->isFinishScene) FinishTubeLoaded(tube);
    else MiddleTubeLoaded(tube);
}

void SceneManager::AppendTube(const Tube& tube) {
    tubes.push_back(tube);
    spawnedSceneLength += tube->Length();
}

void SceneManager::PositionLastTube() {
    const Tube previous = tubes.size() > 1 ? *std::next(tubes.rbegin()) : nullptr;
    tubes.back()->SetPosition(int(tubes.size()) - 1, previous);
}

// A tube that pattern generation has chosen.
void SceneManager::SpawnMainElement(const Template& prefab) {
    const Tube tube = PopPooledTube(prefab);
    AppendTube(tube);
    if (FeatureManager::Configuration().LevelMechanics)
        LevelMechanicsManager::Instance()->Process(LevelMechanicProcessingType::Default, tube, tubes);
    ApplyCutTubeMechanic(*tube);
    PositionLastTube();
    SignalEarlyMenuIfReady();
    if (!_suppressSpawnRecurse) SpawnTube();
}

// Codes: each stands for a few tubes, the first of them by chance.

int SceneManager::TubePatterns() {
    const int code = currentLevelPatterns.at(size_t(currentPatternIndex));
    const int last = int(m_TubeObjects.size()) - 1;
    if (++currentPatternSpawnedAmount > TubePatternLength(code)) return NewTubePattern();
    if (currentPatternSpawnedAmount == 1) return code >= 0 && code <= 4 ? Random::Range(2, 10) : Random::Range(6, 8);
    switch (code) {
        case 1: return 0;
        case 2: return 1;
        case 3: return last - 1;
        case 4: return last;
        default: return last - 2;
    }
}

bool SceneManager::IsAtTubePatternBoundary() const {
    return currentLevelPatterns.empty() ||
           currentPatternSpawnedAmount >= TubePatternLength(currentLevelPatterns[size_t(currentPatternIndex)]);
}

int SceneManager::NewTubePattern() {
    currentPatternIndex = (currentPatternIndex + 1) % int(currentLevelPatterns.size());
    currentPatternSpawnedAmount = 0;
    return TubePatterns();
}

}  // namespace flumeway
