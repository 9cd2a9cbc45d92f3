#include "game/race/flow/mechanics/TubeMechanics.h"

#include "engine/core/Random.h"
#include "engine/picture/Material.h"
#include "engine/space/SlideGenerator.h"
#include "game/foundation/records/CameraPositionRemoteConfig.h"
#include "game/race/flow/mechanics/ClosedTubeTransparency.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/LevelManager.h"
#include "game/race/track/RuntimeMeshCleanup.h"
#include "game/race/track/TubeSceneController.h"

namespace flumeway {

using namespace engine;

FIELDS(PathTransformInfo, Position, EulerAngles)
FIELDS(TubeMechanic)
FIELDS(ClosedTubeLevelMechanicConfiguration, StartSpawnOffset, SpawnDistanceMin, SpawnDistanceMax, SequenceLengthMix,
       SequenceLengthMax, TransparentMaterial)
FIELDS(ClosedTubeLevelMechanic, ClosedTubePrefab, configuration)
FIELDS(DownwardTubeLevelMechanicConfiguration, StartSpawnOffset, SpawnDistanceMin, SpawnDistanceMax, SequenceLengthMix,
       SequenceLengthMax, PathTransformsInfo)
FIELDS(DownwardTubeLevelMechanic, startPath, middlePath, endPath, configuration)
FIELDS(CutTubeLevelMechanicConfiguration, DisablePlayerControl, StartSpawnOffset, FinishSpawnOffset, SpawnDistanceMin,
       SpawnDistanceMax, IntroPathTransform, OutroPathTransform, ShortFlightOutroPathTransform)
FIELDS(CutTubeLevelMechanic, introPath, outroPath, configuration)

namespace {

constexpr int CutSequenceLength = 2;  // before the gap, and after it

float GeneratedLength() { return LevelManager::Instance()->LevelGenerator->SpawnedSceneLength(); }
bool IsPlain(const LevelMechanic::Tube& tube) {
    return tube && tube->GetTubeType() == TubeType::Normal && !tube->isCutTube && !tube->isCutTubeEnd;
}

}  // namespace

template <class Settings>
void TubeMechanic::DrawNextRun(float from, const Settings& settings) {
    currentSequenceLength = 0;
    nextSpawnDistance = from + Random::Range(settings.SpawnDistanceMin, settings.SpawnDistanceMax);
    if constexpr (requires { settings.SequenceLengthMix; })
        nextSequenceLength = Random::Range(settings.SequenceLengthMix, settings.SequenceLengthMax);
    else nextSequenceLength = CutSequenceLength;
}

template <class Settings>
bool TubeMechanic::TakesTube(const Tube& tube, const Settings& settings) {
    const float generated = GeneratedLength();
    if (generated < nextSpawnDistance) return false;
    if (currentSequenceLength == nextSequenceLength) {
        DrawNextRun(generated, settings);
        return false;
    }
    ++currentSequenceLength;
    return IsPlain(tube);
}

void TubeMechanic::Dispose() {
    for (const Ref<SceneObject>& object : std::exchange(created, {})) {
        RuntimeMeshCleanup::ReleaseTubeMeshes(object);
        Destroy(object);
    }
}

// Roofs.

void ClosedTubeLevelMechanic::OnCreate() {
    if (configuration && configuration->TransparentMaterial)
        ClosedTubeTransparency::RegisterTemplate(configuration->TransparentMaterial);
}

void ClosedTubeLevelMechanic::Initialize() { DrawNextRun(configuration->StartSpawnOffset, *configuration); }

void ClosedTubeLevelMechanic::Process(Tube tube, const TubeList&) {
    if (!TakesTube(tube, *configuration)) return;
    TubeGenerator& mesh = CopyOf(*ClosedTubePrefab, &tube->Owner());
    tube->SetupClosedTube(mesh);
    created.push_back(&mesh.Owner());
}

// Drops.

void DownwardTubeLevelMechanic::Initialize() { DrawNextRun(configuration->StartSpawnOffset, *configuration); }

void DownwardTubeLevelMechanic::Process(Tube tube, const TubeList&) {
    if (!TakesTube(tube, *configuration)) return;
    const bool isFirst = currentSequenceLength == 1, isLast = currentSequenceLength >= nextSequenceLength;
    const Ref<PathGenerator>& prefab = isFirst ? startPath : isLast ? endPath : middlePath;
    const PathTransformInfo& place = configuration->PathTransformsInfo.at(isFirst ? 0 : isLast ? 2 : 1);
    PathGenerator& mesh = CopyOf(*prefab, &tube->Owner());
    tube->SetupDownwardTube(mesh, place.Position, place.EulerAngles, !isLast, isFirst || isLast);
    created.push_back(&mesh.Owner());
}

bool DownwardTubeLevelMechanic::ConvertsNext(float spawnedLength, float nextLength) const {
    return IsMidSequence() || (currentSequenceLength == 0 && nextSpawnDistance <= spawnedLength + nextLength);
}

float DownwardTubeLevelMechanic::DistanceToNextRun(float spawnedLength) const {
    if (IsMidSequence()) return 0;
    return currentSequenceLength != 0 ? Infinity : Max(0.0f, nextSpawnDistance - spawnedLength);
}

// Gaps.

void CutTubeLevelMechanic::Initialize() { DrawNextRun(configuration->StartSpawnOffset, *configuration); }

void CutTubeLevelMechanic::Process(Tube tube, const TubeList& tubes) {
    const float lastPlace = RaceManager::Instance()->SceneLength - configuration->FinishSpawnOffset;
    if (GeneratedLength() > lastPlace || !TakesTube(tube, *configuration)) return;
    const bool isIntro = currentSequenceLength == 1;
    // Where the first tube of the pair was not plain, nobody jumps: a gap would end the race.
    if (!isIntro && !(tubes.size() > 1 && (*std::next(tubes.rbegin()))->isCutTube)) return;
    PathGenerator& mesh = isIntro ? CreateIntroCut(*tube) : CreateOutroCut(*tube);
    created.push_back(&mesh.Owner());
}

PathGenerator& CutTubeLevelMechanic::CreateIntroCut(TubeSceneController& tube) {
    PathGenerator& mesh = CopyOf(*introPath, &tube.Owner());
    tube.SetupCutTube(mesh, true, configuration->IntroPathTransform.Position,
                      configuration->IntroPathTransform.EulerAngles);
    return mesh;
}

PathGenerator& CutTubeLevelMechanic::CreateOutroCut(TubeSceneController& tube) {
    PathGenerator& mesh = CopyOf(*outroPath, &tube.Owner());
    const Ref<RemoteConfigsManager> remote = RemoteConfigsManager::Registered();
    const bool isFlightShort = remote && !remote->GetCameraPositionRemoteConfig().NewFlyingControlEnabled;
    const PathTransformInfo& place =
        isFlightShort ? configuration->ShortFlightOutroPathTransform : configuration->OutroPathTransform;
    tube.SetupCutTube(mesh, false, place.Position, place.EulerAngles);
    return mesh;
}

}  // namespace flumeway
