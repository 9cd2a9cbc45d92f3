#include "game/race/braids/LaneColours.h"

#include "engine/core/Log.h"
#include "engine/picture/Material.h"
#include "game/race/braids/BraidCatalog.h"
#include "game/race/flow/mechanics/ColorManager.h"
#include "game/race/track/TubeSceneController.h"

#include <algorithm>

namespace flumeway {

using namespace engine;

LaneColours::Colour LaneColours::ResolveLaneMaterial(int laneIndex) {
    const Ref<ColorManager> colours = ColorManager::Registered();
    if (!colours || colours->ActiveTubeMaterials.size() <= 1) return nullptr;
    if (laneIndex <= 1) _laneMaterialsInUse.assign(1, ColorManager::TubeMaterial());
    const ColorManager::Palette& palette = colours->ActiveTubeMaterials;
    for (size_t i = 1; i <= palette.size(); ++i) {
        const Colour candidate = palette[(i + size_t(colours->CurrentColorIndex)) % palette.size()];
        if (candidate && !LooksLikeAny(candidate, _laneMaterialsInUse))
            return _laneMaterialsInUse.emplace_back(candidate);
    }
    Log::Warning(
        "Lane {0} has no visually distinct tube material left in the active tube palette; it keeps the level colour.",
        laneIndex);
    return nullptr;
}

bool LaneColours::LooksLikeAny(Colour candidate, std::span<const Colour> used) {
    return std::any_of(used.begin(), used.end(), [&](const Colour& one) {
        return one && (one == candidate || (one->MainTexture() && one->MainTexture() == candidate->MainTexture()));
    });
}

void LaneColours::ColourJunction(const Ref<TubeSceneController>& piece, const std::array<Colour, 3>& colourOfSlot) {
    const auto colourOf = [&](int slot) {
        return colourOfSlot[slot] ? colourOfSlot[slot] : ColorManager::TubeMaterial();
    };
    const int leftmostOther =
        piece->BraidSlot() == BraidCatalog::LeftSlot ? BraidCatalog::CentreSlot : BraidCatalog::LeftSlot;
    piece->SetBraidJunctionLaneMaterials(colourOf(leftmostOther), colourOf(BraidCatalog::RightSlot));
}

}  // namespace flumeway
