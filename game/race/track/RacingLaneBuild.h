// One racing lane while it grows. It begins beside and above the start, and is steered, choice by choice, to a point
// above the pool, clear of all other slides and of itself. Out of a dead end it takes its last choice back, a few
// times. Whoever makes or steps it opens a LevelRandom scope.
#pragma once

#include "game/race/track/ILevelGenerator.h"
#include "game/race/track/PatternTubes.h"

namespace engine {
class Material;
}

namespace flumeway {

class RacingLaneBuild {
public:
    RacingLaneBuild(SceneManager& track, PatternTubes& patterns, int laneIndex, TubeList& lane);  // lays its first tube

    void CollectLaneObstaclePoints();  // before the first step, when the lanes before it are complete
    bool StepRacingLane();             // one tube; false when it has arrived or is given up
    void FinishRacingLane();           // one that has not arrived gets no finish

private:
    using Choice = PatternCatalogue::Choice;
    using Choices = PatternCatalogue::Choices;
    struct Situation {
        engine::Vector3 entry;
        float yaw = 0;
        engine::Vector3 target;  // where the finish is to begin
        float distance = 0;      // to that, in the plan
        int side = 0;            // of the main track
    };

    Situation FindSituation() const;
    Choice SelectLaneChoice(const Situation& at);
    Choice SelectLaneFrom(std::initializer_list<const Choices*> lists, const Situation& at, bool excludeRecent);
    std::optional<float> Score(const PatternChoice& choice, const Situation& at) const;  // none: it does not fit
    void Take(const Choice& choice);
    bool BacktrackLane();
    void DrawBridge();
    bool HasRoomForFinish(engine::Vector3 entry, float yaw) const;
    void AddLaneTube(engine::Ref<TubeSceneController> tube);
    void SyncOwnPoints();
    size_t NearestMainSample(engine::Vector3 point) const;
    int SideOfMain(engine::Vector3 point) const;

    SceneManager& track;
    PatternTubes& patterns;
    int LaneIndex;
    TubeList& Lane;
    engine::Ref<engine::Material> material;
    engine::Vector3 Target;  // over the pool
    float TargetY = 0;
    float _trampForwardLength = 0;  // of the finish, in the plan

    std::vector<engine::Vector3> finishSamples;  // as seen from its entry
    std::vector<engine::Vector3> _mainLaneSamples;
    PointGrid _obstacleGrid;
    PointGrid OwnGrid;  // without its newest part
    size_t OwnSampledCount = 0;

    std::vector<Choice> Groups;  // what follows the first tube
    std::deque<PatternCatalogue::Template> Pending;
    std::set<std::pair<size_t, std::string>> Banned;  // after so many groups, this led nowhere
    int BridgeRemaining = 0;                          // single tubes before the next pattern
    int Backtracks = 0;
    bool Arrived = false;
};

}  // namespace flumeway
