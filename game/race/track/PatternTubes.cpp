#include "game/race/track/PatternTubes.h"

#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/Static.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/TrackRecords.h"
#include "game/race/braids/downhill/DownhillBraidRaces.h"
#include "game/race/flow/phases/RaceManager.h"
#include "game/race/track/GenerationTuning.h"
#include "game/race/track/SceneManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;
using namespace GenerationTuning;

namespace {

constexpr float ConeSampleSlack = 20;
constexpr float PatternOvershootAllowance = 150, MainBackfoldAllowance = 30;
constexpr float SampleSpacing = 6;
// Scores.
constexpr float DescentGainWeight = 1, DescentExcessWeight = 0.3f;
constexpr float PreviousRacePatternPenalty = 60, SessionFrequencyPenalty = 8;
constexpr int SessionFrequencyCap = 5;

Static<std::map<int, std::set<std::string>>> PatternsUsedByRace;  // since the program started

bool Has(const std::deque<std::string>& list, const std::string& id) {
    return std::find(list.begin(), list.end(), id) != list.end();
}

}  // namespace

void PatternTubes::BeginTrack() {
    _pendingMainPrefabs.clear();
    _recentMainChoices.clear();
    _usedMainChoices.clear();
    _mainBridgeRemaining = 0;

    raceNumber = RaceManager::Instance()->raceNumber;
    _ignoreRaceHistory = DownhillBraidRaces::HasCurrent();
    (*PatternsUsedByRace)[raceNumber].clear();

    const Choice opening = catalogue.OpeningChoice(SceneManager::DownwardOnly());
    if (!opening) return;
    EnqueueChoice(opening);
    _mainBridgeRemaining = Random::Range(BridgeMinElements, BridgeMaxElements + 1);
}

void PatternTubes::EnqueueChoice(const Choice& choice) {
    _pendingMainPrefabs.insert(_pendingMainPrefabs.end(), choice->Prefabs.begin(), choice->Prefabs.end());
    RememberChoice(_recentMainChoices, choice->Id);
    _usedMainChoices.insert(choice->Id);
}

void PatternTubes::SpawnPatternTube() {
    catalogue.EnsurePatternChoicesBuilt(track.PatternRepository());
    if (track.Tubes().size() <= 1) BeginTrack();
    if (_pendingMainPrefabs.empty()) {
        if (track.HasReachedMinStartFinishDistance()) return track.GenerateTube(track.m_FinishTubeObject);
        const Choice choice = SelectMainChoice();
        if (!choice) {
            Log::Warning("Pattern generation: nothing fits the cone from here; placing the finish early.");
            return track.GenerateTube(track.m_FinishTubeObject);
        }
        EnqueueChoice(choice);
        if (choice->IsPattern) {
            RecordPatternUse(*choice);
            _mainBridgeRemaining = Random::Range(BridgeMinElements, BridgeMaxElements + 1);
        } else if (_mainBridgeRemaining >= 1) {
            --_mainBridgeRemaining;
        }
    }
    const PatternCatalogue::Template next = _pendingMainPrefabs.front();
    _pendingMainPrefabs.pop_front();
    track.SpawnMainElement(next);
}

PatternTubes::Situation PatternTubes::FindSituation() const {
    const SceneObject& start = track.StartingTube()->Owner();
    const Pose exit = track.Tubes().back()->LastPoint();
    const LevelGenerationRemoteConfig& generation = FeatureManager::Configuration().LevelGeneration.Config();
    Situation at{start.Position(), start.Forward(), start.Right(),
                 start.Euler().y,  exit.position,   exit.rotation.ToEuler().y};
    at.poolForward = generation.poolForwardEnabled;
    const Vector3 way = at.entry - at.start;
    const float advance = at.poolForward ? Dot(way, at.forward) : way.XZ().Length();
    at.remainingForward = generation.minStartFinishDistance > 0
                              ? generation.minStartFinishDistance - advance
                              : RaceManager::Instance()->SceneLength - track.SpawnedSceneLength();
    at.needsDescent = -way.y < TargetDescentRatio * Max(advance, 0.0f) - DescentBand;
    return at;
}

PatternTubes::Choice PatternTubes::SelectMainChoice() {
    const Situation at = FindSituation();
    if (!at.poolForward) RebuildMainSelfGrid();
    const bool wantsBridge = _mainBridgeRemaining >= 1;
    Choice choice =
        wantsBridge ? SelectMainFrom(catalogue.Bridges(), at) : SelectMainFrom(catalogue.Patterns(), at, true);
    if (!choice) choice = SelectMainFrom(catalogue.Patterns(), at);
    if (wantsBridge) return choice;
    if (!choice) choice = SelectMainFrom(catalogue.Elements(), at);
    if (!choice) choice = SelectMainFrom(catalogue.Elements(), at, false, true);
    return choice;
}

bool PatternTubes::Fits(const PatternChoice& choice, const Situation& at, bool recovery, float& progress) const {
    const Quaternion turn = Quaternion::Euler(0, at.entryYaw, 0);
    const Vector3 exit = at.entry + turn * choice.ExitOffset;
    if (at.poolForward) {
        const auto forward = [&](Vector3 p) { return Dot(p - at.start, at.forward); };
        const auto isInCone = [&](Vector3 p, float slack) {
            return Abs(Dot(p - at.start, at.right)) <=
                   Max(forward(p), 0.0f) * ConeHalfAngleTangent + ConeMinHalfWidth + slack;
        };
        if (!recovery) {
            if (Abs(DeltaAngle(at.startYaw, at.entryYaw + choice.YawDelta)) > MaxHeadingDeviationDegrees) return false;
            for (size_t i = 0; i < choice.LocalSamples.size(); i += 2) {
                const Vector3 sample = at.entry + turn * choice.LocalSamples[i];
                if (!isInCone(sample, ConeSampleSlack) || forward(sample) <= -ConeSampleSlack) return false;
            }
            if (!isInCone(exit, 0)) return false;
        }
        progress = forward(exit) - forward(at.entry);
        return !choice.IsPattern || progress <= at.remainingForward + PatternOvershootAllowance;
    }
    for (const Vector3 sample : choice.LocalSamples)
        if (_mainSelfGrid.AnyWithin(at.entry + turn * sample, LaneCrossClearance)) return false;
    progress = (exit - at.start).XZ().Length() - (at.entry - at.start).XZ().Length();
    return !choice.IsPattern ||
           (progress >= -MainBackfoldAllowance && progress <= at.remainingForward + PatternOvershootAllowance);
}

PatternTubes::Choice PatternTubes::SelectMainFrom(const Choices& choices, const Situation& at, bool excludeRecent,
                                                  bool recovery) {
    Choice best;
    float bestScore = 0;
    for (const Choice& choice : choices) {
        if (choice->IsPattern && !_recentMainChoices.empty() &&
            (choice->Id == _recentMainChoices.back() || (excludeRecent && Has(_recentMainChoices, choice->Id))))
            continue;
        float progress = 0;
        if (!Fits(*choice, at, recovery, progress)) continue;

        float score = 0.1f * Max(progress, 0.0f) +
                      choice->Drop * (at.needsDescent ? DescentGainWeight : -DescentExcessWeight) -
                      RecentChoicePenalty(_recentMainChoices, choice->Id) - CrossRacePenalty(*choice);
        if (at.poolForward) {
            const Vector3 exit = at.entry + Quaternion::Euler(0, at.entryYaw, 0) * choice->ExitOffset - at.start;
            const float halfWidth = Max(Dot(exit, at.forward), 0.0f) * ConeHalfAngleTangent + ConeMinHalfWidth;
            score -= 30 * Abs(Dot(exit, at.right)) / Max(halfWidth, 1.0f) +
                     0.5f * Abs(DeltaAngle(at.startYaw, at.entryYaw + choice->YawDelta));
        }
        if (!_usedMainChoices.contains(choice->Id)) score += UnusedSegmentBonus;
        if (choice->IsPattern) score += PatternPreferenceBonus + PatternLengthBonus * float(choice->Prefabs.size());
        score += VarietyJitter * Random::Value();
        if (best && score <= bestScore) continue;
        best = choice;
        bestScore = score;
    }
    return best;
}

void PatternTubes::AddTubeSamples(const TubeSceneController& tube, std::vector<Vector3>& into) {
    if (!tube.splineComputer) return;
    const int count = Max(2, CeilToInt(tube.Length() / SampleSpacing));
    for (int i = 0; i <= count; ++i) into.push_back(tube.splineComputer->Curve().Evaluate(double(i) / count).position);
}

void PatternTubes::RebuildMainSelfGrid() {
    _mainSelfGrid.Clear();
    float after = 0;  // track behind the tube
    for (const auto& tube : track.Tubes()) after += tube->Length();
    std::vector<Vector3> samples;
    for (const auto& tube : track.Tubes()) {
        after -= tube->Length();
        if (after < LaneOwnRunway) break;
        AddTubeSamples(*tube, samples);
    }
    _mainSelfGrid.AddRange(samples);
}

void PatternTubes::RecordPatternUse(const PatternChoice& choice) const {
    if (choice.IsPattern) (*PatternsUsedByRace)[raceNumber].insert(choice.Id);
}

float PatternTubes::CrossRacePenalty(const PatternChoice& choice) const {
    if (!choice.IsPattern || _ignoreRaceHistory) return 0;
    int others = 0;
    bool wasInPrevious = false;
    for (const auto& [race, used] : *PatternsUsedByRace) {
        if (race == raceNumber || !used.contains(choice.Id)) continue;
        ++others;
        wasInPrevious |= race == raceNumber - 1;
    }
    return (wasInPrevious ? PreviousRacePatternPenalty : 0) +
           SessionFrequencyPenalty * float(Min(others, SessionFrequencyCap));
}

void PatternTubes::RememberChoice(std::deque<std::string>& recent, const std::string& id) {
    recent.push_back(id);
    if (recent.size() > RecentSegmentMemory) recent.pop_front();
}

float PatternTubes::RecentChoicePenalty(const std::deque<std::string>& recent, const std::string& id) {
    float penalty = 0;
    for (size_t i = 0; i < recent.size(); ++i)
        if (recent[i] == id) penalty += float(i + 1) / float(recent.size()) * RepeatPenalty;
    return penalty;
}

}  // namespace flumeway
