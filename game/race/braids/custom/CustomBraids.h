// Lays the braid sections and free curves of an authored level, each in one go. A section that is not valid is left out
// with a message, and the others are built.
//
// What an author places by hand names its tube by a number: those of the main track count from 0, the elements of
// custom lanes from 1000, section by section and from the left.
#pragma once

#include "game/race/braids/LaneWorks.h"
#include "game/race/braids/custom/CustomBraidSections.h"

namespace flumeway {

class CatalogBraids;

class CustomBraids {
public:
    using Tube = LaneWorks::Tube;

    CustomBraids(LaneWorks& works, CatalogBraids& catalog) : works(works), catalog(catalog) {}

    bool IsCustomBraidLevelRequested() const;                          // for the race to come
    void PlanCustomBraidSections(engine::Ref<CustomLevelData> level);  // before the first tube
    void PlaceCustomBraidSectionAfter(int elementIndex);
    // In no list yet. None, and a complaint that names `where`, if it cannot be built.
    Tube BuildCustomCurveTube(const BraidCurve* curve, Tube predecessor, const std::string& where);
    void Reset() { race = {}; }

    TubeList GetAnchorTubes() const;  // of the main track
    void AppendCustomLaneAnchors(std::vector<Tube>& tubes) const;
    const LaneChain& CustomLaneTubes() const { return race.laneTubes; }
    bool TrySpawnCustomLaneCollectablePattern(
        const SpawnedCollectablePatternData& pattern) const;  // whether it is on a lane

private:
    struct Entry {
        int section = 0;
        int reservedAnchors = 0;  // where it is left out: those after it keep their numbers
    };
    struct Anchor {
        Tube tube;  // none where it is only reserved
        size_t content = 0;
        int indexInContent = 0;
    };
    struct Lane {  // while it is laid
        int slot = 0;
        int chain = 0;
        LaneWorks::Colour colour;
        Tube tail;
        LaneChain content;          // its elements, curves and closer
        std::vector<int> elements;  // places in that
    };

    bool IsKnownLevelElement(std::string_view id) const;
    int KnownLaneElementCount(const BraidSectionPlacement& placement) const;
    void PrewarmCustomLanes(const BraidSectionPlacement& placement) const;
    BraidPlan PlanOf(const BraidSectionPlacement& placement) const;

    void PlaceCustomLaneSection(int index, int sectionNumber, int depth);
    std::vector<Lane> OpenLanes(BraidSection& section, const BraidPlan& plan, int hostSlot);
    void PlaceJunction(BraidSection& section, LaneWorks::Segment segment, std::vector<Lane>& lanes);
    void PlaceLaneEntry(BraidSection& section, Lane& lane, const BraidLane& authored, int entry, int sectionNumber);
    void PlaceClosers(BraidSection& section, const BraidSectionPlacement& placement, std::vector<Lane>& lanes,
                      const LaneEnd& splitExit, int sectionNumber);
    void AddToLane(BraidSection& section, Lane& lane, Tube tube);
    void RecordCustomLaneAnchors(const std::vector<Lane>& lanes);
    void ReserveCustomLaneAnchors(int count);

    LaneWorks& works;
    CatalogBraids& catalog;
    struct Race {
        engine::Ref<CustomLevelData> level;
        std::vector<Entry> entries;  // of the sections that are not nested, in riding order
        size_t cursor = 0;
        std::set<int> skipped;
        LaneChain laneTubes;
        std::vector<Anchor> anchors;
        std::vector<TubeList> contents;
    } race;
};

}  // namespace flumeway
