// Lays the main track from authored patterns with one or two single tubes between them. Each next piece is chosen on
// paper: it must lead towards the pool, sink at a steady rate and keep clear of older track, and should be something
// that neither this level nor the last races had. What is chosen is placed whole; only then may the finish come.
#pragma once

#include "game/race/track/PatternCatalogue.h"
#include "game/race/track/PointGrid.h"

#include <deque>
#include <set>

namespace flumeway {

class TubeSceneController;

class PatternTubes {
public:
    using Choice = PatternCatalogue::Choice;
    using Choices = PatternCatalogue::Choices;

    explicit PatternTubes(SceneManager& track) : track(track), catalogue(track) {}

    // Places the next tube, or the finish.
    void SpawnPatternTube();
    PatternCatalogue& Catalogue() { return catalogue; }

    // Also for racing lanes.
    float CrossRacePenalty(const PatternChoice& choice) const;
    void RecordPatternUse(const PatternChoice& choice) const;
    static void RememberChoice(std::deque<std::string>& recent, const std::string& id);
    static float RecentChoicePenalty(const std::deque<std::string>& recent, const std::string& id);
    static void AddTubeSamples(const TubeSceneController& tube, std::vector<engine::Vector3>& into);

private:
    // Where the next piece would begin, and what it should do.
    struct Situation {
        engine::Vector3 start, forward, right;  // the start tube's frame
        float startYaw = 0;
        engine::Vector3 entry;
        float entryYaw = 0;
        bool poolForward = false;  // towards the pool, or only never into itself
        bool needsDescent = false;
        float remainingForward = 0;
    };
    void BeginTrack();
    void EnqueueChoice(const Choice& choice);
    Choice SelectMainChoice();
    Choice SelectMainFrom(const Choices& choices, const Situation& at, bool excludeRecent = false,
                          bool recovery = false);
    bool Fits(const PatternChoice& choice, const Situation& at, bool recovery, float& progress) const;
    Situation FindSituation() const;
    void RebuildMainSelfGrid();

    SceneManager& track;
    PatternCatalogue catalogue;
    std::deque<PatternCatalogue::Template> _pendingMainPrefabs;
    std::deque<std::string> _recentMainChoices;  // oldest first
    std::set<std::string> _usedMainChoices;
    int _mainBridgeRemaining = 0;  // single tubes before the next pattern
    PointGrid _mainSelfGrid{12};   // of the track but for its newest part

    // What earlier races of this launch had; the sets live in the program's memory of all races.
    int raceNumber = 0;
    bool _ignoreRaceHistory = false;
};

}  // namespace flumeway
