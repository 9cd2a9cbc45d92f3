// The three mechanics that make something else of plain tubes: roofs, steep drops, and gaps that riders jump. They work
// in runs: once the track is long enough, the next few tubes are changed, then a new distance is drawn.
#pragma once

#include "game/race/flow/mechanics/LevelMechanics.h"

namespace engine {
class Material;
class PathGenerator;
class SlideGenerator;
class TubeGenerator;
}  // namespace engine

namespace flumeway {

struct PathTransformInfo {  // where a mechanic's mesh stands below its tube
    engine::Vector3 Position, EulerAngles;
    static const engine::FieldTable& Fields();
};

class TubeMechanic : public LevelMechanic {
    COMPONENT_TYPE(TubeMechanic, LevelMechanic)

public:
    bool IsMidSequence() const override {
        return currentSequenceLength >= 1 && currentSequenceLength < nextSequenceLength;
    }
    void Dispose() override;

protected:
    // From `from` on, after a distance that the settings give, a run whose length they give too.
    template <class Settings>
    void DrawNextRun(float from, const Settings& settings);
    // Whether this tube is to be changed: it is the next one of a
    // run, and plain. After a run's end the next one is drawn.
    template <class Settings>
    bool TakesTube(const Tube& tube, const Settings& settings);

    int currentSequenceLength = 0;  // tubes of the run so far
    int nextSequenceLength = 0;
    float nextSpawnDistance = 0;  // length of the track from which the next run may begin
    std::vector<engine::Ref<engine::SceneObject>> created;
};

class ClosedTubeLevelMechanicConfiguration : public engine::DataAsset {
    OBJECT_TYPE(ClosedTubeLevelMechanicConfiguration, engine::DataAsset)

public:
    float StartSpawnOffset = 100;
    float SpawnDistanceMin = 100, SpawnDistanceMax = 200;
    int SequenceLengthMix = 1, SequenceLengthMax = 3;  // shortest run, and the length that none reaches
    engine::Ref<engine::Material> TransparentMaterial;
};

class ClosedTubeLevelMechanic : public TubeMechanic {
    COMPONENT_TYPE(ClosedTubeLevelMechanic, TubeMechanic)

public:
    engine::Ref<engine::TubeGenerator> ClosedTubePrefab;
    engine::Ref<ClosedTubeLevelMechanicConfiguration> configuration;

    LevelMechanicType Type() const override { return LevelMechanicType::ClosedTube; }
    void Initialize() override;
    void Process(Tube tube, const TubeList& tubes) override;

protected:
    void OnCreate() override;
};

class DownwardTubeLevelMechanicConfiguration : public engine::DataAsset {
    OBJECT_TYPE(DownwardTubeLevelMechanicConfiguration, engine::DataAsset)

public:
    float StartSpawnOffset = 100;
    float SpawnDistanceMin = 100, SpawnDistanceMax = 200;
    int SequenceLengthMix = 1, SequenceLengthMax = 3;
    std::vector<PathTransformInfo> PathTransformsInfo;  // of the first, the middle and the last tube of a run
};

class DownwardTubeLevelMechanic : public TubeMechanic {
    COMPONENT_TYPE(DownwardTubeLevelMechanic, TubeMechanic)

public:
    engine::Ref<engine::PathGenerator> startPath, middlePath, endPath;
    engine::Ref<DownwardTubeLevelMechanicConfiguration> configuration;

    LevelMechanicType Type() const override { return LevelMechanicType::DownwardTube; }
    void Initialize() override;
    void Process(Tube tube, const TubeList& tubes) override;
    bool ConvertsNext(float spawnedLength, float nextLength) const override;
    float DistanceToNextRun(float spawnedLength) const override;
};

class CutTubeLevelMechanicConfiguration : public engine::DataAsset {
    OBJECT_TYPE(CutTubeLevelMechanicConfiguration, engine::DataAsset)

public:
    bool DisablePlayerControl = false;  // during the jump
    float StartSpawnOffset = 100;
    float FinishSpawnOffset = 100;  // no gap so near the end of the track
    float SpawnDistanceMin = 200, SpawnDistanceMax = 300;
    PathTransformInfo IntroPathTransform, OutroPathTransform;
    // Where a flight keeps the speed of its take-off, instead of a configured one, it does not carry as far.
    PathTransformInfo ShortFlightOutroPathTransform;
};

class CutTubeLevelMechanic : public TubeMechanic {
    COMPONENT_TYPE(CutTubeLevelMechanic, TubeMechanic)

public:
    engine::Ref<engine::PathGenerator> introPath, outroPath;  // the slide before the gap, and after it
    engine::Ref<CutTubeLevelMechanicConfiguration> configuration;

    LevelMechanicType Type() const override { return LevelMechanicType::CutTube; }
    void Initialize() override;
    void Process(Tube tube, const TubeList& tubes) override;
    // Also for tubes that others mark as cut; those meshes belong to the tube alone.
    engine::PathGenerator& CreateIntroCut(TubeSceneController& tube);
    engine::PathGenerator& CreateOutroCut(TubeSceneController& tube);
};

}  // namespace flumeway
