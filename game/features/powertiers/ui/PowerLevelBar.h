// The bar of the power levels: how full it is, the number beside its end, and a mark at each level that brings a tier.
#pragma once

#include "engine/interface/Image.h"
#include "engine/interface/Label.h"

#include <array>

namespace flumeway {

class PowerLevelBar {
public:
    PowerLevelBar(const engine::Ref<engine::Image>& fill, const engine::Ref<engine::Label>& progress)
        : fill(fill), progress(progress) {}

    void ShowLevel(int level);
    void ShowMarker(int tier, int level, bool isUnlocked);  // tier: 1 or 2

private:
    struct Marker {
        engine::Ref<engine::Image> line, icon;
    };
    void Build(Marker& marker, int tier);

    const engine::Ref<engine::Image>& fill;      // below the bar's track, beside which the markers stand
    const engine::Ref<engine::Label>& progress;  // below the track too
    std::array<Marker, 2> markers;
};

}  // namespace flumeway
