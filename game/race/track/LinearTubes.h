// Chooses the tubes of a track one at a time, by where the slide has come so far: towards the pool, down at a steady
// rate, and never the same for long. What a template does is told by its name (" l", " r", "90", "down", "360") until
// it has been placed once and measured.
#pragma once

#include "game/race/track/ILevelGenerator.h"

#include <array>
#include <deque>
#include <map>
#include <set>
#include <string>

namespace flumeway {

class SceneManager;

class LinearTubes {
public:
    explicit LinearTubes(SceneManager& track) : track(track) {}

    int SelectLinearTubeIndex();
    bool IsRampPartIndex(int index) const;
    void MeasureSegmentShape(int index, const TubeSceneController& tube);  // that was just placed
    static float EstimateTurnSign(const std::string& lowerName);           // -1 left, 1 right

private:
    enum RampPart { RampStart, RampMiddle, RampEnd };
    struct SegmentShape {
        float TurnSign = 0;     // -1 left, 1 right
        float DropPerUnit = 0;  // for each unit of horizontal run
        bool IsSharpTurn = false, IsDownSegment = false;
        bool Measured = false;
    };

    // Where the track has come to, seen from its start.
    struct Situation {
        bool isTooHigh = false;
        float lateral = 0;     // to the right
        float wantedTurn = 0;  // -1 left, 1 right, 0: none
        float drift = 0;       // 0 on course, 1 at the edge of the corridor
    };

    void BuildLinearCandidates();
    void BeginTrack();
    Situation FindSituation() const;
    int SelectFreeSegment(const Situation& at, bool isDown);  // -1: there is none
    float ScoreOf(int index, const Situation& at);
    int SelectDownwardOnlyIndex(bool& placeBridge);
    int ResolveRampPartIndex(RampPart part);
    void EnqueueRampParts(int middleCount);
    int TakePendingRampPart();
    float RecentUsePenalty(int index) const;
    void RememberSegment(int index);
    int LegacyIndex();

    SceneManager& track;
    std::vector<int> _linearCandidates;
    std::map<int, std::string> _segmentKeys;  // lower-case names
    std::map<int, SegmentShape> _segmentShapes;
    std::array<int, 3> _rampPartIndices{-1, -1, -1};
    int _distinctSegmentTarget = 0;  // different names that a level should have

    // Of the level.
    std::deque<int> _recentSegments;  // oldest first
    std::set<std::string> _usedSegmentKeys;
    std::deque<int> _pendingRampParts;
    int _freeSegmentsPlaced = 0;
    bool _mainHasTurn = false;
    int _mainForcedTurnSlot = 0;  // choices after which a turn must come
    bool _downwardOnlyEnded = false, _downwardOnlyLastWasBridge = false;
};

}  // namespace flumeway
