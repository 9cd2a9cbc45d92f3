// One slide segment of the track: its spline, its type, its flags and its surfaces. The track generator takes it from a
// pool, initialises it, joins it to the tube before and gives it back; level mechanics and lane builders change it in
// between. Whatever they change, PrepareForPoolReturn puts back, so a new field that changes belongs into Authored.
//
// A tube joins the one before by place and by turn about the vertical alone: all templates enter and leave with the
// same slope. The race world keeps a copy of its geometry and learns of changes through RebuildProceduralMeshes.
#pragma once

#include "engine/space/SplineFollower.h"

#include <optional>
#include <string>

namespace engine {
class Material;
class PathGenerator;
class Renderer;
class SlideGenerator;
class TubeGenerator;
}  // namespace engine

namespace flumeway {

class BraidSegment;

enum class TubeType { Normal = 0, Closed = 1, Downward = 2, Cut = 3 };
ENUM_NAMES(TubeType, Normal, Closed, Downward, Cut)

class TubeSceneController : public engine::Component {
    COMPONENT_TYPE(TubeSceneController, engine::Component)

public:
    static constexpr int SPLINE_SAMPLE_RATE = 95;  // samples between two points of the spline
    static constexpr float LevelGenerationSampleSpacing = 0.5f;
    static constexpr int LevelGenerationMinSampleRate = 8;

    bool fixedMaterial = false;  // keeps its own material whatever the race's colour
    bool isBooster = false;
    bool isBrake = false;
    bool isBraidStrand = false;
    bool ObstaclesAvailable = true;
    engine::Ref<engine::Spline> splineComputer;                                  // that riders follow
    engine::SplineDirection followDirection = engine::SplineDirection::Forward;  // of riders along the spline
    bool isFirstScene = false;
    bool isFinishScene = false;
    bool isLaneFinishEnd = false;  // last piece of a racing lane
    bool isCutTube = false;        // the slide ends here and riders jump
    bool isCutTubeEnd = false;     // the slide goes on here
    bool isDownwardStartOrEnd = false;
    bool isDownwardTubeType = false;  // the template is downward, or the tube is a downhill booster
    bool isClosedTubeType = false;    // the template is closed
    TubeType tubeType = TubeType::Normal;
    bool isDownhillLane = false;
    std::string SegmentElementId;  // of the level element that it stands for
    int SegmentOrderIndex = -1;    // -1: none

    // One renderer for each type; those that the template lacks come with a mechanic's mesh.
    engine::Ref<engine::Renderer> meshRenderer, closedTubeMeshRenderer, downwardTubeMeshRenderer, cutTubeMeshRenderer;

    TubeType GetTubeType() const { return tubeType; }
    TubeType GetConfiguredTubeType() const;                        // of the template
    TubeType RideTubeType() const;                                 // how riders ride it
    float Length() const { return length; }                        // along the spline
    float DistanceFromStart() const { return distanceFromStart; }  // of its entry, along the track
    void SetDistanceFromStart(float way) { distanceFromStart = way; }
    void RunAlong(float from, float to);  // stretches its pattern and water to this part of the track
    bool IsBackward() const { return followDirection == engine::SplineDirection::Backward; }
    bool IsBrake() const { return isBrake; }
    bool IsBraidStrand() const { return isBraidStrand; }
    bool IsDownhillLane() const { return isDownhillLane; }
    void SetDownhillLane(bool value) { isDownhillLane = value; }

    // Placing. `offset` is added to where the tube before ends; index 0 is the start of a track.
    void Initialize(TubeType type, bool rebuildUsers);
    void SetPosition(int index, engine::Ref<TubeSceneController> previous, engine::Vector3 offset = {});
    void SetPositionOnly(int index, engine::Ref<TubeSceneController> previous, engine::Vector3 offset = {});
    void SetWorldPose(engine::Vector3 position, engine::Quaternion rotation);
    void ResampleSplinesAndRebuildMesh();
    void ResampleBakedSplines();
    void RebuildProceduralMeshes();
    void DrawEndAcross(bool entry, engine::Vector3 up);  // what is seen alone, not what is ridden on
    void PrepareForPoolReturn();

    // Where riders come in and leave, in the world, looking the way they travel.
    engine::Pose FirstPoint() const { return EndPose(true); }
    engine::Pose LastPoint() const { return EndPose(false); }
    engine::Vector3 GetFirstPointPosition() const { return FirstPoint().position; }
    engine::Quaternion GetFirstPointRotation() const { return FirstPoint().rotation; }
    engine::Vector3 GetFirstPointDirection() const { return EndDirection(true); }
    engine::Vector3 GetLastPointPosition() const { return LastPoint().position; }
    engine::Quaternion GetLastPointRotation() const { return LastPoint().rotation; }
    engine::Vector3 GetLastPointDirection() const { return EndDirection(false); }

    // What a level mechanic makes of it. The mesh stands below the tube already; from now on the tube owns it.
    void SetupClosedTube(engine::TubeGenerator& mesh);
    void SetupDownwardTube(engine::PathGenerator& mesh, engine::Vector3 localPosition, engine::Vector3 localEulerAngles,
                           bool booster, bool downwardStartOrEnd);
    void SetupCutTube(engine::PathGenerator& mesh, bool isIntroCutTube, engine::Vector3 localPosition,
                      engine::Vector3 localEulerAngles);

    // Lanes.
    void SetBraidPiece(engine::Ref<BraidSegment> segment, int slot);
    engine::Ref<BraidSegment> GetBraidSegment() const { return braidSegment; }
    int BraidSlot() const { return braidSlot; }  // -1: none
    bool TryGetBraidJunction(engine::Ref<BraidSegment>& segment, int& slot) const;
    void SetBraidBoost();
    void SetDownhillBoost();
    engine::Ref<engine::Renderer> BraidJunctionSurface();  // none where the lanes share no surface

    // Looks.
    engine::Ref<engine::Renderer> GetMeshRenderer() const;  // of its type
    void SetMaterial(engine::Ref<engine::Material> material, bool updateScale);
    void SetTextureTilingY(engine::Renderer& renderer);
    void SetBraidJunctionLaneMaterials(engine::Ref<engine::Material> left, engine::Ref<engine::Material> right);
    bool ShouldUseClosedTubeMesh() const { return tubeType == TubeType::Closed || isClosedTubeType; }
    bool ShouldBypassSegmentVisibilityLod() const;
    void GetSegmentHeightRange(float& minY, float& maxY) const;
    void SetSegmentMeshesVisible(bool visible);
    bool ShowsArrows() const;  // of a boost; steep tubes boost without

protected:
    void OnCreate() override;
    float length = 0;

private:
    // What the template says of things that change.
    struct Authored {
        struct Generator {
            engine::Ref<engine::SlideGenerator> generator;
            engine::Ref<engine::Spline> spline;
            float size = 1, exposure = 0, height = 0;
            bool isEnabled = true;
        };
        struct Look {
            engine::Ref<engine::Renderer> renderer;
            std::vector<engine::Ref<engine::Material>> materials;
        };
        engine::Ref<engine::Spline> spline;
        engine::SplineDirection followDirection;
        bool isBooster, isBrake, isCutTube, isCutTubeEnd, isDownwardTubeType, ObstaclesAvailable;
        std::string elementId;
        int orderIndex, childCount;
        std::vector<Generator> generators;
        std::vector<Look> looks;
    };
    struct MeshGeneratorScaleState {
        engine::Ref<engine::SlideGenerator> generator;
        float size = 1, exposure = 0, height = 0;
    };

    void CaptureAuthored();
    void RestoreLooks();
    void ResampleSplines();
    void MeasureLength();
    void ScaleMeshGenerators();
    void BindClosedTubeGenerators();
    void PlaceClosedTubeEntrances();
    void TakeMesh(engine::SlideGenerator& mesh);
    void UseSplineOf(engine::PathGenerator& mesh, engine::Vector3 localPosition, engine::Vector3 localEulerAngles);
    void ShowRendererOfType();
    void ShowProps(bool visible);
    engine::Pose EndPose(bool entry) const;
    engine::Vector3 EndDirection(bool entry) const;
    engine::SplineSample EndSample(bool entry) const;
    void ApplyRaceMaterial(engine::Renderer& renderer);
    const std::vector<engine::Ref<engine::Renderer>>& ExtraNormalRenderers();
    void SetJunctionMaterial(int submesh, engine::Ref<engine::Material> material);
    void ApplyClosedTubeTransparency();
    void ApplyClosedTubePattern();

    float distanceFromStart = 0;
    engine::Ref<BraidSegment> braidSegment;
    int braidSlot = -1;
    std::optional<Authored> authored;
    std::vector<MeshGeneratorScaleState> _meshGeneratorScaleStates;
    std::vector<engine::Ref<engine::SceneObject>> _mechanicMeshes;
    std::optional<std::vector<engine::Ref<engine::Renderer>>> _extraNormalRenderers;  // found at the first question
    std::optional<std::vector<engine::Ref<engine::SceneObject>>> _cachedWaterVisualRoots;
    std::optional<engine::Ref<engine::Renderer>> _braidJunctionSurface;
};

}  // namespace flumeway
