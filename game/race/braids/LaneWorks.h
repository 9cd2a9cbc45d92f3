// What all builders of lanes share for one track: its sections, the tubes beside its list, and the steps that lay, swap
// and take back tubes.
//
// Builders keep nodes of the track's list while others work on it: replace the tube in a node, never the node.
// A strand can be measured and joined to at once, but gets its meshes later, a few in each frame.
#pragma once

#include "game/race/braids/BraidCatalog.h"
#include "game/race/braids/BraidRaceType.h"
#include "game/race/braids/BraidSection.h"
#include "game/race/braids/LaneColours.h"
#include "game/race/braids/geometry/LaneLine.h"

#include <deque>
#include <memory>

namespace flumeway {

class SceneManager;

class LaneWorks {
public:
    using Tube = engine::Ref<TubeSceneController>;
    using Segment = engine::Ref<BraidSegment>;
    using Colour = LaneColours::Colour;

    static constexpr const char* FanId = "BR_Split_Fan";
    static constexpr const char* FunnelId = "BR_Merge_Funnel";
    static constexpr const char* ShortcutForkId = "BR_Split_ShortcutFork";
    static constexpr const char* SideForkId = "BR_Split_SideFork";
    static constexpr const char* SideJoinId = "BR_Merge_SideJoin";

    explicit LaneWorks(SceneManager& track) : track(track) {}

    SceneManager& track;
    std::vector<std::shared_ptr<BraidSection>> sections;  // in the order in which they were begun
    LaneChain sideTubes;
    BraidRaceType plannedType = BraidRaceType::None;
    BraidRaceType rolledType = BraidRaceType::None;
    std::string skipReason;
    LaneColours colours;

    void Clear();  // gives the side tubes back

    // The catalog.
    engine::Ref<BraidCatalog> Catalog() const;  // may be none
    Segment Split(std::string_view id) const;
    Segment Merge(std::string_view id) const;
    bool HasPlainStrand() const;
    bool JunctionsFitSlides() const;
    // Why this race's track takes no lanes; empty where it does.
    std::string Refusal(bool mayBeRecorded) const;
    static int BraidRaceNumber();

    // New tubes, joined to the end of another one and in no list yet.
    Tube CreatePiece(Segment segment, int slot, Tube predecessor, engine::Vector3 offset = {});
    struct Stretch {
        const LaneLine& lane;
        const LaneLine& tangents;
        int first = 0;
        int last = 0;
        bool isTunnel = false;
    };
    Tube CreateStrand(const Stretch& stretch, Tube predecessor);
    Tube CreateStrand(const LaneLine& lane, engine::Vector3 endDirection, Tube predecessor);  // along all of it

    // A junction's pieces. The main one goes into the list; `sides` names the other chains' slots, -1 for none.
    struct SidePiece {
        int slot = -1;
        Colour colour;
    };
    LaneChains PlaceSplit(Segment split, TrackNode entry, int mainSlot, std::array<SidePiece, 2> sides);
    void RemoveSplit(TrackNode entry, const LaneChains& chains);
    static void AlignMerge(const std::array<Tube, 3>& pieceOfSlot);  // so that its pieces end in one point
    // After each chain's last tube. Gives the node of the main piece.
    TrackNode PlaceMerge(Segment merge, TrackNode lastMain, LaneChains& chains, std::array<int, 3> endSlotOfChain,
                         std::array<Colour, 3> colourOfChain);

    // The lists.
    TrackNode LastNode() const;
    TrackNode InsertAfter(TrackNode node, Tube tube);
    void Append(Tube tube);  // counts in the track's length
    void Replace(TrackNode node, Tube tube);
    void Remove(TrackNode node);
    void ReplaceJunctionWithPlainStrand(std::optional<TrackNode> node);
    void AddSideTube(Tube tube, Colour colour);
    void RemoveSideTube(Tube tube);  // nothing for one that is none
    BraidSection& BeginSection(Tube entry);
    BraidSection& RegisterSection(TrackNode entry, const LaneChains& chains, TrackNode lastMain);

    bool HasWaitingMeshes() const { return !waitingStrands.empty(); }
    void BuildWaitingMesh();

private:
    std::deque<Tube> waitingStrands;
};

}  // namespace flumeway
