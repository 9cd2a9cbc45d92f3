/*
 * Chooses the material of the main slide for a race and publishes it, with its tiling, in statics
 * that can be read without an instance. Init draws an index, lets an override replace it, and then
 * lets a forced material for the first cup replace the draw. The draw depends on the level seed,
 * so Init must run after the seed is set and before tubes read the material.
 */
#include "game/race/flow/mechanics/ColorManager.h"

#include "engine/core/Random.h"
#include "engine/picture/Material.h"
#include "game/foundation/FeatureManager.h"
#include "game/foundation/records/PresentationRecords.h"
#include "game/race/flow/phases/RaceInCups.h"
#include "game/race/track/LevelRandom.h"
#include "game/race/track/PoolController.h"
#include "game/sdk/TolvexBrume.h"

#include <algorithm>
#include <set>

namespace flumeway {

using namespace engine;

FIELDS(ColorManager, newTubeMaterials, texturedTilingY, WaterMaterial, PoolWaterMaterial)

namespace {

constexpr uint32_t ColorSalt = 1280266800;
constexpr int LEGACY_MAIN_LANE_PALETTE_RANDOM_EXCLUSIVE = 5;
constexpr std::array FULL_POOL_EXCLUDED_NEW_TUBE_MATERIAL_NAMES{"SlideRainbow_01", "SlideFlat_01", "SlideRainbow_02",
                                                                "SlideFlat_02"};

Static<Ref<Material>> tubeMaterial;
// Readers get 5 until Init replaces it with the component's own texturedTilingY.
Static<float> tubeTextureTilingY(5.0f);
Static<std::set<std::string>> loggedMissingNames;

// With a seed, the salt and the 0 are the same on each call, so the result hangs on the seed and
// the count alone. Changing how many materials can be drawn may therefore change the colour of a
// known level.
int Draw(int count) {
    return LevelRandom::HasSeed() ? LevelRandom::Derive(ColorSalt, 0, count) : Random::Range(0, count);
}

}  // namespace

Ref<Material> ColorManager::TubeMaterial() { return *tubeMaterial; }
void ColorManager::SetTubeMaterial(Ref<Material> material) { tubeMaterial = material; }
float ColorManager::TubeTextureTilingY() { return *tubeTextureTilingY; }

void ColorManager::Init() {
    const NewVFXRemoteConfiguration& effects = FeatureManager::Configuration().NewVFX.Config();
    ActiveTubeMaterials = newTubeMaterials;
    const int picked = PickRandomMainLaneColorIndex(effects);
    // Any negative override means none. The draw has already been made by then, whether or not it
    // is used.
    CurrentColorIndex = ColorIndexOverride >= 0 ? ColorIndexOverride : picked;
    // An index outside the palette, such as too high an override, makes at() throw.
    tubeMaterial = newTubeMaterials.at(size_t(CurrentColorIndex));
    tubeTextureTilingY = texturedTilingY;
    TryApplyForcedFirstCupMaterial(effects);
}

int ColorManager::PickRandomMainLaneColorIndex(const NewVFXRemoteConfiguration& effects) const {
    int index = 0;
    if (effects.UsesFullNewTubeMaterialRandomPool() && TryPickRandomFullPoolNewTubeMaterialIndex(index)) return index;
    // This draws from the first five entries whatever the palette's size, so the palette must have
    // at least five.
    return Draw(LEGACY_MAIN_LANE_PALETTE_RANDOM_EXCLUSIVE);
}

// The list holds palette indices, so the number drawn has to be mapped back. With six materials
// and those at 1 and 3 excluded, it is 0, 2, 4, 5, and a draw of 2 gives index 4. Empty entries
// are skipped too. If nothing is left, index stays untouched and the caller falls back to the
// legacy draw.
bool ColorManager::TryPickRandomFullPoolNewTubeMaterialIndex(int& index) const {
    std::vector<int> eligible;
    for (int i = 0; i < int(newTubeMaterials.size()); ++i) {
        const Ref<Material>& material = newTubeMaterials[size_t(i)];
        const auto& excluded = FULL_POOL_EXCLUDED_NEW_TUBE_MATERIAL_NAMES;
        if (material && std::find(excluded.begin(), excluded.end(), material->Name()) == excluded.end())
            eligible.push_back(i);
    }
    if (eligible.empty()) return false;
    index = eligible[size_t(Draw(int(eligible.size())))];
    return true;
}

// The first races of a new player have the finest slides.
void ColorManager::TryApplyForcedFirstCupMaterial(const NewVFXRemoteConfiguration& effects) {
    const std::optional<RaceInCups>& race = RaceInCups::Current();
    // An override outranks the forced material, which applies only to races of cup number 1.
    if (ColorIndexOverride >= 0 || !race || race->cupNumber != 1) return;
    std::string name;
    if (!effects.HasForcedFirstCupMaterialName(race->raceInCup, name)) return;
    const auto found =
        std::find_if(newTubeMaterials.begin(), newTubeMaterials.end(),
                     [&](const Ref<Material>& material) { return material && material->Name() == name; });
    if (found != newTubeMaterials.end()) {
        tubeMaterial = *found;
        // The index moves along with the material, so that both still name the same palette entry.
        CurrentColorIndex = int(found - newTubeMaterials.begin());
    } else if (loggedMissingNames->insert(name).second) {
        TolvexBrume::LogException(
            std::runtime_error("ColorManager: forced first-cup tube material '" + name + "' was not found."));
    }
}

void ColorManager::ApplyActivePoolWaterMaterials() { PoolController::ApplyAllPoolWaterMaterials(); }

}  // namespace flumeway
