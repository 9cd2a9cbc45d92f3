// The lanes of the race's track, for the generator that lays it: braids from ready pieces, downhill lanes, intertwined
// lanes and authored ones. It plans them before the first tube, looks at the track as it grows, and closes the books
// when the finish stands.
#pragma once

#include "game/race/track/ILevelGenerator.h"

namespace flumeway {

class SceneManager;

class TrackBraids {
public:
    explicit TrackBraids(SceneManager& track) : track(track) {}

    // Before the first tube.
    void ResolveIntertwinedRace();
    bool PlanDownhillBraids();  // whether the race took a downhill design
    void NoteDownhillRaceForIntertwined();
    void PlanBraidSection();
    void PrewarmBraidPrefabs();

    // While tubes are laid.
    bool TryStepBraid();  // whether it placed something: the generator's step then ends
    void ApplyDownhillJump(TubeSceneController& tube);
    void TryBuildDownhillBraid();
    void TryBuildIntertwinedSection();
    int AuthoredTubeCount() const;         // tubes so far, without the main pieces of braids
    float IntertwinedExtraLength() const;  // that sections add to the track

    // When the finish stands, and when the track goes.
    void FinishBraidTrack();
    void FinishIntertwinedTrack();
    void CompleteBraidSections();
    void ReportDownhillBraids();
    void DeleteBraidTubes();

    static bool IntertwinedRaceRequested();

private:
    SceneManager& track;
};

// Races whose lanes follow one of the authored downhill designs.
struct DownhillBraidRaces {
    static uint32_t Seed();                           // of its level; 0 for none
    static bool HasCurrent();                         // this race is one
    static int GenerationRaceNumber(int raceNumber);  // the race whose track it is built on
    static bool TryGetGenerationCupRace(int& cup,
                                        int& race);  // false, and both unchanged, when it has a track of its own
};

}  // namespace flumeway
