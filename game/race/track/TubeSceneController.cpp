#include "game/race/track/TubeSceneController.h"

#include "engine/core/Log.h"
#include "engine/picture/Renderer.h"
#include "engine/space/SlideGenerator.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/RaceRecords.h"
#include "game/race/braids/BraidCatalog.h"
#include "game/race/bridge/DotsRaceSimulation.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

FIELDS(TubeSceneController, fixedMaterial, isBooster, isBrake, isBraidStrand, ObstaclesAvailable, splineComputer,
       followDirection, meshRenderer, closedTubeMeshRenderer, downwardTubeMeshRenderer, isFirstScene, isFinishScene,
       isLaneFinishEnd, isCutTube, isCutTubeEnd, isDownwardStartOrEnd, isDownwardTubeType, isClosedTubeType,
       FIELD_AS(tubeType, "TubeType"))

namespace {

constexpr Vector3 FirstTubePlace{0, 0, -5.78f};
constexpr float CutGapLength = 40, CutGapDrop = 60;

bool IsPath(const SlideGenerator& generator) { return dynamic_cast<const PathGenerator*>(&generator); }
float ExposureOf(const SlideGenerator& generator) {
    const auto* const path = dynamic_cast<const PathGenerator*>(&generator);
    return path ? path->shapeExposure : 0;
}
void Resize(SlideGenerator& generator, float size, float exposure, float height) {
    generator.size = size;
    generator.offset.y = height;
    if (auto* const path = dynamic_cast<PathGenerator*>(&generator)) path->shapeExposure = exposure;
}

// Samples between two points of a spline.
int SampleRateOf(const Spline& spline, bool bySpacing) {
    const std::span<const SplinePoint> points = spline.Points();
    const bool isSpaced = bySpacing || (FeatureManager::IsOn(&FeatureConfiguration::LevelGeneration));
    if (!isSpaced || points.size() < 2) return TubeSceneController::SPLINE_SAMPLE_RATE;
    float way = 0;
    for (size_t i = 1; i < points.size(); ++i) way += Distance(points[i - 1].position, points[i].position);
    const float samples = way / float(points.size() - 1) / TubeSceneController::LevelGenerationSampleSpacing;
    return Clamp(CeilToInt(samples), TubeSceneController::LevelGenerationMinSampleRate,
                 TubeSceneController::SPLINE_SAMPLE_RATE);
}

}  // namespace

void TubeSceneController::OnCreate() { CaptureAuthored(); }

TubeType TubeSceneController::GetConfiguredTubeType() const {
    return isClosedTubeType ? TubeType::Closed : isDownwardTubeType ? TubeType::Downward : TubeType::Normal;
}

TubeType TubeSceneController::RideTubeType() const {
    return isDownhillLane && isDownwardTubeType ? TubeType::Downward : tubeType;
}

void TubeSceneController::CaptureAuthored() {
    if (authored) return;
    authored = Authored{splineComputer,
                        followDirection,
                        isBooster,
                        isBrake,
                        isCutTube,
                        isCutTubeEnd,
                        isDownwardTubeType,
                        ObstaclesAvailable,
                        SegmentElementId,
                        SegmentOrderIndex,
                        Owner().ChildCount(),
                        {},
                        {}};
    for (const Ref<SlideGenerator>& generator : Owner().FindAllBelow<SlideGenerator>(true))
        authored->generators.push_back({generator, generator->spline, generator->size, ExposureOf(*generator),
                                        generator->offset.y, generator->IsEnabled()});
    for (const Ref<Renderer>& renderer : Owner().FindAllBelow<Renderer>(true))
        authored->looks.push_back({renderer, renderer->materials});
}

void TubeSceneController::Initialize(TubeType type, bool rebuildUsers) {
    CaptureAuthored();
    if (!splineComputer) splineComputer = authored->spline;
    for (const Authored::Generator& known : authored->generators)
        if (known.generator && !known.generator->spline) known.generator->spline = known.spline;

    tubeType = type;
    ResampleSplines();
    if (rebuildUsers) splineComputer->Rebuild();
    MeasureLength();
}

void TubeSceneController::MeasureLength() { length = splineComputer->Curve().Length(); }

// Joining.

SplineSample TubeSceneController::EndSample(bool entry) const {
    const bool atStart = entry != IsBackward();
    const SplineCurve& curve = splineComputer->Curve();
    return curve.EvaluatePoint(atStart ? 0 : int(splineComputer->Points().size()) - 1);
}

Vector3 TubeSceneController::EndDirection(bool entry) const {
    return EndSample(entry).forward * float(followDirection);
}

Pose TubeSceneController::EndPose(bool entry) const {
    const SplineSample sample = EndSample(entry);
    const Quaternion turn = IsBackward() ? Quaternion(0, 1, 0, 0) : Quaternion();
    return {sample.position, sample.Rotation() * turn};
}

void TubeSceneController::SetPositionOnly(int index, Ref<TubeSceneController> previous, Vector3 offset) {
    if (index == 0) {
        distanceFromStart = 0;
        Owner().SetPlace(offset + FirstTubePlace, {});
        return;
    }
    if (!previous) return;
    const Pose exit = previous->LastPoint();
    Vector3 position = exit.position + offset;
    if (tubeType == TubeType::Cut && !isCutTube)
        position += previous->GetLastPointDirection() * CutGapLength + Vector3::Down() * CutGapDrop;
    distanceFromStart = previous->distanceFromStart + previous->length;
    Owner().SetPlace(position, YawOnly(exit.rotation));
}

void TubeSceneController::SetPosition(int index, Ref<TubeSceneController> previous, Vector3 offset) {
    const Ref<Renderer> renderer = GetMeshRenderer();
    if (!renderer) {
        Log::Error("Tube '{0}' has no active mesh renderer for type {1}.", Owner().Name(), EnumName(tubeType));
        return;
    }
    ApplyRaceMaterial(*renderer);
    SetPositionOnly(index, previous, offset);
    ResampleSplinesAndRebuildMesh();
}

void TubeSceneController::SetWorldPose(Vector3 position, Quaternion rotation) {
    Owner().SetPlace(position, rotation);
    ResampleSplinesAndRebuildMesh();
}

// Surfaces.

void TubeSceneController::ResampleSplines() {
    for (const Ref<Spline>& spline : Owner().FindAllBelow<Spline>(true))
        spline->SetSampleRate(SampleRateOf(*spline, isBraidStrand));
}

void TubeSceneController::ResampleSplinesAndRebuildMesh() {
    ResampleSplines();
    ShowRendererOfType();
    RebuildProceduralMeshes();
}

void TubeSceneController::ResampleBakedSplines() {
    for (const Ref<Spline>& spline : Owner().FindAllBelow<Spline>()) spline->SetSampleRate(SPLINE_SAMPLE_RATE);
    DotsRaceSimulation::MarkTubeDirty(this);
}

void TubeSceneController::RebuildProceduralMeshes() {
    if (ShouldUseClosedTubeMesh()) BindClosedTubeGenerators();
    ScaleMeshGenerators();
    for (const Ref<SlideGenerator>& generator : Owner().FindAllBelow<SlideGenerator>()) {
        if (!generator->spline) continue;
        generator->SetEnabled(true);  // in the pool they are off, so that nothing is built in a size that is never used
        generator->Rebuild();
        if (DotsRaceSimulation::CooksPhysXSlides()) generator->RebuildCollider();
    }
    if (ShouldUseClosedTubeMesh()) PlaceClosedTubeEntrances();
    RunAlong(distanceFromStart, distanceFromStart + length);
    DotsRaceSimulation::MarkTubeDirty(this);
}

void TubeSceneController::DrawEndAcross(bool entry, Vector3 up) {
    const SplineSample end = EndSample(entry);
    const float pitch = SignedAngle(end.up, up, end.Right());
    for (const Ref<SlideGenerator>& generator : Owner().FindAllBelow<SlideGenerator>()) {
        (entry != IsBackward() ? generator->pitchOfEnds.x : generator->pitchOfEnds.y) = pitch;
        generator->Rebuild();
    }
}

// How wide and high slides are is the same for the whole race; templates are made for multipliers of 1.
void TubeSceneController::ScaleMeshGenerators() {
    const std::vector<Ref<SlideGenerator>> generators = Owner().FindAllBelow<SlideGenerator>(true);
    if (_meshGeneratorScaleStates.size() != generators.size()) {
        std::vector<MeshGeneratorScaleState> states;
        for (const Ref<SlideGenerator>& generator : generators) {
            const auto known =
                std::find_if(_meshGeneratorScaleStates.begin(), _meshGeneratorScaleStates.end(),
                             [&](const MeshGeneratorScaleState& state) { return state.generator == generator; });
            states.push_back(
                known != _meshGeneratorScaleStates.end()
                    ? *known
                    : MeshGeneratorScaleState{generator, generator->size, ExposureOf(*generator), generator->offset.y});
        }
        _meshGeneratorScaleStates = std::move(states);
    }
    static const WideTubeRemoteConfig defaults;
    const WideTubeRemoteConfig& wide =
        FeatureManager::HasConfiguration() && FeatureManager::Configuration().WideTube.Record()
            ? FeatureManager::Configuration().WideTube.Config()
            : defaults;
    const float slideWidth =
        ShouldUseClosedTubeMesh() ? wide.TubeWidthMultiplier : wide.GetEffectiveSlideWidthMultiplier();
    for (const MeshGeneratorScaleState& state : _meshGeneratorScaleStates)
        if (state.generator)
            Resize(*state.generator, state.size * (IsPath(*state.generator) ? slideWidth : wide.TubeWidthMultiplier),
                   state.exposure * wide.TubeHeightMultiplier, state.height * wide.TubeHeightMultiplier);
}

void TubeSceneController::ShowRendererOfType() {
    const auto show = [](const Ref<Renderer>& renderer, bool visible) {
        if (renderer) renderer->Owner().SetActive(visible);
    };
    show(meshRenderer, tubeType == TubeType::Normal);
    show(closedTubeMeshRenderer, tubeType == TubeType::Closed);
    if (tubeType == TubeType::Downward || tubeType == TubeType::Cut) show(GetMeshRenderer(), true);
}

// A closed tube is an open slide under a roof: all that stands below its renderer follows the tube's spline.
void TubeSceneController::BindClosedTubeGenerators() {
    if (!closedTubeMeshRenderer) return;
    for (const Ref<SlideGenerator>& generator : closedTubeMeshRenderer->Owner().FindAllBelow<SlideGenerator>(true))
        generator->spline = splineComputer;
}

void TubeSceneController::PlaceClosedTubeEntrances() {
    const Ref<SceneObject> entrances = closedTubeMeshRenderer ? closedTubeMeshRenderer->Owner().Child(1) : nullptr;
    if (!entrances || entrances->ChildCount() < 2) return;
    const Pose entry = FirstPoint(), exit = LastPoint();
    entrances->Child(0)->SetPlace(entry.position, entry.rotation);
    entrances->Child(1)->SetPlace(exit.position, exit.rotation);
}

// Mechanics.

void TubeSceneController::ShowProps(bool visible) {
    if (const Ref<SceneObject> props = Owner().Find("Props")) props->SetActive(visible);
}

bool TubeSceneController::ShowsArrows() const {
    if (!isBooster) return false;
    if (Owner().Find("Arrows")) return true;  // a lane's
    const Ref<SceneObject> props = Owner().Find("Props");
    return !isDownwardTubeType && props && props->IsActive();
}

// A mesh that another mechanic gave before is out of use.
void TubeSceneController::TakeMesh(SlideGenerator& mesh) {
    for (const Ref<SceneObject>& before : _mechanicMeshes)
        if (before) before->SetActive(false);
    _mechanicMeshes.push_back(&mesh.Owner());
    if (meshRenderer) mesh.Owner().SetParent(meshRenderer->Owner().Parent().Get(), false);
}

void TubeSceneController::SetupClosedTube(TubeGenerator& mesh) {
    Initialize(TubeType::Closed, true);
    TakeMesh(mesh);
    if (meshRenderer) mesh.Owner().SetLocalPosition(meshRenderer->Owner().LocalPosition());
    closedTubeMeshRenderer = mesh.GetComponent<Renderer>();
    BindClosedTubeGenerators();
}

void TubeSceneController::UseSplineOf(PathGenerator& mesh, Vector3 localPosition, Vector3 localEulerAngles) {
    TakeMesh(mesh);
    mesh.Owner().SetLocalPlace(localPosition, Quaternion::Euler(localEulerAngles));
    splineComputer = mesh.spline;
    for (const Ref<SlideGenerator>& generator : Owner().FindAllBelow<SlideGenerator>())
        generator->spline = splineComputer;
    followDirection = SplineDirection::Backward;
    ShowProps(false);
    ResampleSplines();
}

void TubeSceneController::SetupDownwardTube(PathGenerator& mesh, Vector3 localPosition, Vector3 localEulerAngles,
                                            bool booster, bool downwardStartOrEnd) {
    Initialize(TubeType::Downward, true);
    UseSplineOf(mesh, localPosition, localEulerAngles);
    downwardTubeMeshRenderer = mesh.GetComponent<Renderer>();
    isBooster = booster;
    isDownwardStartOrEnd = downwardStartOrEnd;
}

void TubeSceneController::SetupCutTube(PathGenerator& mesh, bool isIntroCutTube, Vector3 localPosition,
                                       Vector3 localEulerAngles) {
    Initialize(TubeType::Cut, true);
    UseSplineOf(mesh, localPosition, localEulerAngles);
    cutTubeMeshRenderer = mesh.GetComponent<Renderer>();
    isCutTube = isIntroCutTube;
}

// Lanes.

void TubeSceneController::SetBraidPiece(Ref<BraidSegment> segment, int slot) {
    braidSegment = segment;
    braidSlot = slot;
}

bool TubeSceneController::TryGetBraidJunction(Ref<BraidSegment>& segment, int& slot) const {
    segment = braidSegment;
    slot = braidSlot;
    return braidSegment && braidSegment->HasJunction() && braidSlot >= 0;
}

void TubeSceneController::SetBraidBoost() {
    isBooster = true;
    isDownhillLane = true;
}

void TubeSceneController::SetDownhillBoost() {
    isBooster = true;
    isDownwardStartOrEnd = false;
    isDownwardTubeType = true;
}

// Back to the pool.

void TubeSceneController::PrepareForPoolReturn() {
    DotsRaceSimulation::ReleaseTube(this);
    CaptureAuthored();
    for (const Ref<SceneObject>& mesh : std::exchange(_mechanicMeshes, {})) Destroy(mesh);
    for (int i = Owner().ChildCount(); i-- > authored->childCount;) Destroy(Owner().Child(i));

    if (authored->spline) splineComputer = authored->spline;
    followDirection = authored->followDirection;
    isBooster = authored->isBooster;
    isBrake = authored->isBrake;
    isCutTube = authored->isCutTube;
    isCutTubeEnd = authored->isCutTubeEnd;
    isDownwardTubeType = authored->isDownwardTubeType;
    ObstaclesAvailable = authored->ObstaclesAvailable;
    SegmentElementId = authored->elementId;
    SegmentOrderIndex = authored->orderIndex;
    isDownwardStartOrEnd = isLaneFinishEnd = isDownhillLane = false;
    SetBraidPiece(nullptr, -1);

    if (!isDownwardTubeType) downwardTubeMeshRenderer = nullptr;
    if (!isClosedTubeType) closedTubeMeshRenderer = nullptr;
    cutTubeMeshRenderer = nullptr;
    for (const Authored::Generator& known : authored->generators) {
        if (!known.generator) continue;
        known.generator->SetEnabled(known.isEnabled);
        if (known.spline) known.generator->spline = known.spline;
        known.generator->pitchOfEnds = {};
        Resize(*known.generator, known.size, known.exposure, known.height);
    }
    tubeType = GetConfiguredTubeType();
    const auto show = [&](const Ref<Renderer>& renderer, TubeType type) {
        if (renderer) renderer->Owner().SetActive(tubeType == type);
    };
    show(meshRenderer, TubeType::Normal);
    show(closedTubeMeshRenderer, TubeType::Closed);
    show(downwardTubeMeshRenderer, TubeType::Downward);
    SetSegmentMeshesVisible(true);
    ShowProps(true);
    RestoreLooks();
    _meshGeneratorScaleStates.clear();
    length = distanceFromStart = 0;
}

}  // namespace flumeway
