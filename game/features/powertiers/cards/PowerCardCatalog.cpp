/*
 * Completes a catalogue once it is loaded: levels that the asset lacks are generated from the
 * recipes, and texts that it lacks are filled in for each effect. Icons have no such fallback and
 * stay as loaded. The lookups below then search the presentations by effect.
 */
#include "game/features/powertiers/cards/PowerCardCatalog.h"

#include "game/features/powertiers/cards/PowerCardRecipes.h"

namespace flumeway {

using namespace engine;

FIELDS(PowerCardPresentation, effect, titleLocKey, titleFallback, descriptionLocKey, descriptionFallbackFormat,
       valueKind, icon)
FIELDS(PowerCardCatalog, data, presentations, generatorVersion, recipeHash)

void PowerCardCatalog::OnLoaded() {
    // Levels decide for the whole of `data`: without them, caps from the asset are replaced too.
    if (data.levels.empty()) {
        const std::vector<PowerCardRecipe> recipes = PowerCardRecipes::BuildLevels();
        data = PowerCardCatalogBuilder::Build(recipes);
        recipeHash = PowerCardRecipes::GetHash(recipes);
        generatorVersion = PowerCardRecipes::GeneratorVersion;
    }
    for (PowerCardPresentation& shown : presentations) {
        // The title key alone decides. An entry that has one keeps its other texts and its value
        // kind as loaded, even empty ones.
        if (!shown.titleLocKey.empty()) continue;
        shown.titleLocKey = PowerCardTexts::GetTitleLocKey(shown.effect);
        shown.titleFallback = PowerCardTexts::GetTitle(shown.effect);
        shown.descriptionLocKey = PowerCardTexts::GetDescriptionLocKey(shown.effect);
        shown.descriptionFallbackFormat = PowerCardTexts::GetDescriptionFormat(shown.effect);
        shown.valueKind = PowerCardTexts::GetValueKind(shown.effect);
    }
}

const PowerCardPresentation* PowerCardCatalog::GetPresentation(PowerCardEffect effect) const {
    for (const PowerCardPresentation& shown : presentations)
        if (shown.effect == effect) return &shown;
    return nullptr;
}

Ref<Sprite> PowerCardCatalog::GetIcon(PowerCardEffect effect) const {
    const PowerCardPresentation* const shown = GetPresentation(effect);
    return shown ? shown->icon : nullptr;
}

}  // namespace flumeway
