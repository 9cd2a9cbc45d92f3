// Where lanes run through closed tubes. A piece is open or closed as a whole, and no tunnel begins where its lane tips
// over or flattens out.
#pragma once

#include "game/race/braids/geometry/LaneLine.h"

#include <array>

namespace flumeway {

struct DownhillTunnelPlan {
    struct Stretch {  // shares of a lane's length
        float From = 0;
        float To = 0;
    };
    std::array<std::vector<Stretch>, 3> _tunnels;  // by slot

    DownhillTunnelPlan OnlySlot(int slot) const;

    static DownhillTunnelPlan Alternating();
    static DownhillTunnelPlan OpenCloseHold();
    static DownhillTunnelPlan Frequent();
    static DownhillTunnelPlan StaggeredExits();
};

struct DownhillTunnelGeometry {
    struct Range {  // points of a lane
        int from = 0;
        int to = 0;
        bool operator==(const Range&) const = default;
    };
    using SlotRanges = std::array<std::vector<Range>, 3>;

    // Pieces of three lanes, cut wherever one of them enters or leaves a tunnel.
    struct LanePieces {
        std::vector<int> starts;                  // the point where each begins, and the last one
        std::vector<int> seedPiece;               // the piece of track that each lies in
        std::array<std::vector<bool>, 3> tunnel;  // by slot
    };

    static SlotRanges Ranges(const std::array<LaneLine, 3>& lanes, const DownhillTunnelPlan& plan);
    static LanePieces Pieces(const std::vector<int>& pieceStarts, SlotRanges ranges);
    // For a lane without a plan: which of its pieces are closed.
    static std::vector<bool> ShortcutTunnels(const LaneLine& lane, const std::vector<int>& starts);
};

}  // namespace flumeway
