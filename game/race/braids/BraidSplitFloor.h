// A place on the floor that the lanes of a split still share. A rider there may roll over into the lane beside; this
// tells when it has, and where it is then. It holds for one step.
#pragma once

#include "engine/space/SplineCurve.h"
#include "game/race/braids/BraidCatalog.h"
#include "game/race/braids/BraidSection.h"

#include <memory>

namespace flumeway {

class TrackBraids;

class BraidSplitFloor {
public:
    using Tube = engine::Ref<TubeSceneController>;

    static std::optional<BraidSplitFloor> At(const TrackBraids& braids, Tube tube, double percent);  // none elsewhere
    static float DistanceAlongJunction(const TubeSceneController& piece, double percent);

    const std::shared_ptr<const BraidSection>& Section() const { return section; }
    int Slot() const { return slot; }
    Tube FindBraidSplitStrand(int ofSlot) const;  // none where the split has no such lane

    engine::Vector3 Levelled(engine::Vector3 body) const;  // moved along the lane to this place
    // The slot beside that a levelled body is over, or pushed towards; -1 for none.
    int NeighbourUnder(engine::Vector3 body, int pushedSide, float minRollDeg) const;
    // The place on a lane from which a rider that faces `yaw` has the body across; it looks the way riders go.
    static engine::SplineSample PlaceBeside(const TubeSceneController& lane, engine::Vector3 body, float yaw);

private:
    bool IsOver(int other, engine::Vector3 body, float minRollDeg) const;

    std::shared_ptr<const BraidSection> section;
    int slot = -1;
    engine::SplineSample axis;
};

}  // namespace flumeway
