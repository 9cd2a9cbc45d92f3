// The colours of one track's lanes: they stand out from the track's and from each other.
#pragma once

#include "game/race/braids/BraidSection.h"

#include <span>

namespace engine {
class Material;
}

namespace flumeway {

class LaneColours {
public:
    using Colour = engine::Ref<engine::Material>;  // none: that of the track

    Colour ResolveLaneMaterial(int laneIndex);  // lane 1 begins a new set
    void Clear() { _laneMaterialsInUse.clear(); }

    static bool LooksLikeAny(Colour candidate, std::span<const Colour> used);
    // One piece of a junction carries the floor of all its lanes; nothing happens to the others.
    static void ColourJunction(const engine::Ref<TubeSceneController>& piece,
                               const std::array<Colour, 3>& colourOfSlot);

private:
    std::vector<Colour> _laneMaterialsInUse;
};

}  // namespace flumeway
