// The lanes of the race's track. For the generator that lays it, this plans them before the first tube, looks at the
// track as it grows, and closes the books when the finish stands; riders and analytics ask it what was built.
//
// A race has at most one family of lanes, each with a builder of its own: braids from ready pieces (catalog/), a
// downhill design (downhill/), lanes that weave along the track (intertwined/), or authored ones (custom/). What cannot
// be built stays plain track.
#pragma once

#include "game/race/track/ILevelGenerator.h"

#include <memory>
#include <string>

namespace flumeway {

class BraidSection;
class CatalogBraids;
class CustomBraids;
class DownhillBraids;
class IntertwinedBraids;
class LaneWorks;
class SceneManager;
enum class BraidRaceType;

class TrackBraids {
public:
    using Tube = engine::Ref<TubeSceneController>;
    using Section = std::shared_ptr<const BraidSection>;

    explicit TrackBraids(SceneManager& track);
    ~TrackBraids();

    // Before the first tube.
    void ResolveIntertwinedRace();  // before the level's mechanics, which depend on it
    void PlanLanes();
    void PrewarmBraidPrefabs();

    // While tubes are laid.
    bool TryStepBraid();                                // whether it placed a tube: the generator's step then ends
    void ApplyDownhillJump(TubeSceneController& tube);  // to a middle tube, before it is joined
    void MiddleTubeJoined();
    bool HasWaitingMeshes() const;
    void BuildWaitingMesh();
    int AuthoredTubeCount() const;         // tubes so far, without the main pieces of braids
    float IntertwinedExtraLength() const;  // that counts against the length which the track is to have

    // When the finish stands, and when the track goes.
    void FinishBraidTrack();
    void CompleteBraidSections();  // after the track's own obstacles
    void RestoreBraidStrandObstacles();
    void DeleteBraidTubes();

    // For riders. Only sections of a complete track are found.
    static TrackBraids* WithSections();  // of the current track; null where it has no lanes
    const std::vector<std::shared_ptr<BraidSection>>& BraidSections() const;
    bool HasBraidSections() const { return !BraidSections().empty(); }
    bool ContainsSection(const Section& section) const;
    Section FindBraidSectionByEntry(Tube tube) const;
    bool TryFindBraidPiece(Tube tube, Section& section, int& chain, int& piece) const;
    const std::vector<Tube>& SideTubes() const;
    bool IsDownhillBraidRace() const;
    bool IsIntertwinedRace() const;
    bool IsCustomBraidRace() const;
    bool UsesBraidFloorSwitch() const { return IsDownhillBraidRace() || IsIntertwinedRace() || IsCustomBraidRace(); }
    float BraidSideRollThresholdDeg() const;  // a player rolled further takes a side lane
    int BotSlot(const BraidSection& section, int racerStream) const;

    // For analytics.
    BraidRaceType BuiltBraidRaceType() const;
    BraidRaceType RolledBraidRaceType() const;
    const std::string& BraidSkipReason() const;

    static bool IntertwinedRaceRequested();

    LaneWorks& Works() const { return *works; }
    DownhillBraids& Downhill() const { return *downhill; }
    IntertwinedBraids& Intertwined() const { return *intertwined; }
    CustomBraids& Custom() const { return *custom; }

private:
    void SpawnBraidStrandContent(const BraidSection& section);

    std::unique_ptr<LaneWorks> works;
    std::unique_ptr<CatalogBraids> catalog;
    std::unique_ptr<DownhillBraids> downhill;
    std::unique_ptr<IntertwinedBraids> intertwined;
    std::unique_ptr<CustomBraids> custom;
};

}  // namespace flumeway
